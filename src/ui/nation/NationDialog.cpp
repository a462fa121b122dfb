/*
 * Builds the common parts of the nation's dialogs and deals with the answers to their requests. A
 * derived class calls this build first, as panel_ is made here.
 */
#include "ui/nation/NationDialog.h"

#include <cmath>

#include "core/Texts.h"
#include "ui/nation/NationPanel.h"
#include "ui/panels.h"

namespace ui::nation {

void NationDialog::build() {
    panel_ = art().createObject<Container>(symbol_);
    contentPane()->add(panel_);
    if (title_.empty()) {
        setSize(panel_->width(), panel_->height());
        closeWith(panel_->need<DisplayObject>("btnClose"));
    } else {
        panel_->need<DisplayObject>("mcBg")->setVisible(false);  // the frame is one
        setTitle(core::Texts::text(title_));
        setTitleVisible(true);
        panel_->setY(coe::CoeConfig::WINDOW_TITLEBAR_HEIGHT);
        setSizeForContent(panel_->width(), panel_->height());
        onTap(*panel_, "btnClose", {this, &NationDialog::closeEventHandler});
    }
    // Only now is the size known, from either branch.
    setCenterPosition();
    onTap(*panel_, "queDing_btn", {this, &NationDialog::onOk});
}

void NationDialog::placeForm(const Ref<coe::Form>& form) {
    form->updateLayout();
    // The form is centred in the space above the OK button. With a panel 301 wide and a form 200
    // wide, x is 50.5, cut to 50 so that it lies on a whole pixel.
    const double room = panel_->need<DisplayObject>("queDing_btn")->y();
    form->setPosition(std::trunc((panel_->width() - form->formWidth()) / 2),
                      std::trunc((room - form->formHeight()) / 2));
    panel_->add(form);
}

void NationDialog::onActed(const Value& result, int shown) {
    // An answer to a request from showing 1 leaves showing 2 open, but the nation's page is still
    // told below.
    if (shown == shown_) hide();
    if (result["code"].integer() == 0) NationPanel::onChanged();
}

}  // namespace ui::nation
