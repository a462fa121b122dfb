/*
 * Shows one button per row once the art library is loaded, and keeps the index of the selected one
 * in iSelected for getSelected.
 */
#include "ui/nation/RadioButton.h"

#include "core/EventConfig.h"
#include "stage/text/TextField.h"

namespace ui {

namespace {
// The other way round than check boxes.
constexpr int selectedFrame = 1, plainFrame = 2;
}  // namespace

void RadioButton::onMade() {
    iLib = make<core::SwfLib>("nation");
    iLib->load({this, &RadioButton::build});
}

void RadioButton::build() {
    for (const Row& row : iRows) {
        Ref<Clip> button = iLib->createObject<Clip>("RadioButton");
        button->need<TextField>("txt")->setText(row.label);
        button->setPosition(row.x, row.y);
        // The list is empty just for the first button, which matches iSelected starting at 0.
        button->gotoAndStop(iButtons.empty() ? selectedFrame : plainFrame);
        button->listen(core::EventConfig::CLICK, {this, &RadioButton::onTap});
        add(button);
        iButtons.push_back(button);
    }
    // With no rows this stays false even after loading.
    _ready = !iButtons.empty();
}

void RadioButton::onTap(Event& event) {
    // Sets the frame of all buttons, so the one selected before is cleared without being
    // remembered.
    for (size_t i = 0; i < iButtons.size(); ++i) {
        const bool tapped = iButtons[i].get() == event.currentTarget();
        if (tapped) iSelected = static_cast<int>(i);
        iButtons[i]->gotoAndStop(tapped ? selectedFrame : plainFrame);
    }
}

}  // namespace ui
