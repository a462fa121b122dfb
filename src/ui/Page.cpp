/*
 * Ends the page's waits once it leaves the stage, and covers or uncovers the window around it.
 */
#include "ui/Page.h"

namespace ui {

void Page::onMade() {
    Sprite::onMade();
    listen(Event::REMOVED_FROM_STAGE, {this, "gone", [this](Event&) { endWaits(); }});
}

coe::Window* Page::window() const {
    Container* above = parent();
    while (above && !dynamic_cast<coe::Window*>(above)) above = above->parent();
    return static_cast<coe::Window*>(above);
}

void Page::onCovered(bool covered) {
    // Remembered here, so that uncovering reaches the same window even if the page is no longer
    // inside it.
    if (covered) covering_ = window();
    if (coe::Window* window = covering_.get()) window->coverForPage(covered);
}

}  // namespace ui
