/*
 * Draws the figure of a pet or mount enlarged to suit a fixed box and centred in it. scaleFor()
 * chooses the scale from the size of the frames, and place() uses the container's scale to find
 * the middle.
 */
#include "ui/pet/PetImage.h"

#include <algorithm>

#include "mv/World.h"

namespace ui {

namespace {
constexpr int towardTheViewer = 4;
constexpr double largest = 2.5;  // more would be seen to be blurred
}  // namespace

PetImage::PetImage(int width, int height) : FigureImage(1, towardTheViewer) { setSize(width, height); }

void PetImage::onMade() {
    FigureImage::onMade();
    // The picture takes no presses, neither itself nor through its parts, so it does not catch
    // those meant for what it covers.
    setTakesPointer(false);
    setInsideTakesPointer(false);
}

void PetImage::setDefId(const std::string& id) { wear(0, mv::World::inst().getResourcePath(id)); }

// In the world most of them are small.
Point PetImage::scaleFor(const Rect& frames) const {
    // In a box of 200 by 170, frames of 60 by 50 would have room for 3.33 times their size and get
    // 2.5. The inner max keeps empty frames from dividing by zero. Figures without room to grow
    // are left to the base class.
    const double room = std::min(width_ / std::max(frames.width, 1.), height_ / std::max(frames.height, 1.));
    const double larger = std::clamp(room, 1., largest);
    return larger > 1 ? Point{larger, larger} : FigureImage::scaleFor(frames);
}

void PetImage::place(const Rect& frames) {
    // Scaling works from the top left corner, so the container is moved back by half of what it
    // gained: 200 wide at 2.5 starts at -150 and ends at 350, with its middle still at 100.
    container_->setPosition(width_ * (1 - container_->scaleX()) / 2, height_ * (1 - container_->scaleY()) / 2);
    playing_->drawOffset = {width_ / 2. - (frames.x + frames.width / 2), height_ / 2. - (frames.y + frames.height / 2)};
}

}  // namespace ui
