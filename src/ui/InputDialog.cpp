/*
 * Builds a window around one form, which the caller fills before the first showing. OK runs the
 * stored handler only if the form validates and does not hide the dialog, so the handler has to do
 * that itself.
 */
#include "ui/InputDialog.h"

#include <algorithm>
#include <cmath>

#include "core/EventConfig.h"
#include "core/Texts.h"

namespace ui {

using core::EventConfig;
using core::Texts;

void InputDialog::onMade() {
    Window::onMade();
    setTitleVisible(true);
    iForm = make<coe::Form>();
    iForm->setY(coe::CoeConfig::WINDOW_TITLEBAR_HEIGHT);  // below the title
    contentPane()->add(iForm);
}

void InputDialog::addDefaultActions(Delegate<void()> handler) {
    handler_ = std::move(handler);
    iForm->addActionButton("btnOk", Texts::text("ok"))->listen(EventConfig::CLICK, {this, &InputDialog::submitHandler});
    addCancelButton();
}

void InputDialog::addCancelButton() {
    iForm->addActionButton("btnCancel", Texts::text("cancel"))
        ->listen(EventConfig::CLICK, {this, &InputDialog::cancelHandler});
}

void InputDialog::submitHandler() {
    if (iForm->validate()) handler_();
}

Value InputDialog::removeUserData(const std::string& key) {
    Value value = getUserData(key);
    iUserData->remove(key);
    return value;
}

void InputDialog::onShown() {
    if (!iForm->layoutUpdated()) {
        iForm->updateLayout();
        // The form sets the size, but never below 200 by 80.
        setSize(std::max(iForm->formWidth() + 8, 200), std::max(iForm->formHeight() + 35, 80));
        setCenterPosition();
        const Rect& drawn = iForm->bounds();
        // The drawn content need not begin at the form's own x, so its offset is taken off as
        // well: in a window 300 wide, content 200 wide that begins at 10, in a pane at 4, puts the
        // form at 50 - 10 - 4 = 36.
        iForm->setX(std::trunc((getWidth() - drawn.width) / 2 - drawn.x - contentPane()->x()));
    }
    iForm->focus();
}

}  // namespace ui
