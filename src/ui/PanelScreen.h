#pragma once
#include "stage/display/Container.h"
#include "ui/Screen.h"

namespace ui {

// A window without the toolkit's frame: one panel of its art brings the background and the close button.
//
//     BoardUI() : PanelScreen("sortboard", "排行榜面板") {}
//     void BoardUI::build() {
//         PanelScreen::build();
//         onTap(*panel_, "btnGo", {this, &BoardUI::onGo});
//     }
class PanelScreen : public Screen {
protected:
    PanelScreen(std::string library, std::string panel)
        : Screen(std::move(library), false), symbol_(std::move(panel)) {}
    // Makes the panel, gives the window its size and stands it in the middle of the screen.
    void build() override;

    Ref<Container> panel_;

private:
    const std::string symbol_;
};

}  // namespace ui
