/*
 * Puts a background, an icon and a form into a modal window, and lets the form's content decide
 * the size.
 */
#include "ui/PromptWindow.h"

#include "core/SwfLib.h"

namespace ui {

namespace {
constexpr double formLeft = 60;
}

void PromptWindow::onMade() {
    Window::onMade();
    setModal(true);
    constexpr double iconPlace = 5;
    background_ = core::SwfLib::createObject("信息框背景", "ui_common");
    icon_ = core::SwfLib::createObject("信息框图标", "ui_common");
    icon_->setPosition(iconPlace, iconPlace);
    iForm = make<coe::Form>();
    iForm->setLineBackground("");
    iForm->setPosition(formLeft, 6);
    // The order is that of drawing: the background has to come first to lie behind the others.
    for (const Ref<DisplayObject>& part : {background_, icon_, Ref<DisplayObject>(iForm)}) contentPane()->add(part);
}

int PromptWindow::textWidth() { return coe::CoeConfig::RES_SUFFIX == coe::SCREEN_1280x720 ? 400 : 280; }

void PromptWindow::fitToForm() {
    iForm->updateLayout();
    // A form 280 wide gives 60 + 280 + 8 = 348. The background takes its size from the window, so
    // it follows after this.
    setSize(formLeft + iForm->formWidth() + 8, iForm->formHeight() + 15);
    background_->setWidth(getWidth());
    background_->setHeight(getHeight());
}

}  // namespace ui
