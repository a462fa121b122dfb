/*
 * Creates the named panel from the loaded art, which sizes and centers the window and brings its
 * close button.
 */
#include "ui/PanelScreen.h"

#include "ui/panels.h"

namespace ui {

void PanelScreen::build() {
    panel_ = art().createObject<Container>(symbol_);
    contentPane()->add(panel_);
    setSize(panel_->width(), panel_->height());
    setCenterPosition();
    closeWith(panel_->need<DisplayObject>("btnClose"));
}

}  // namespace ui
