/*
 * Draws a translucent sheet of the given size and, in its middle, one of two signs: the plain
 * circle or the titled one.
 */
#include "ui/ModalWaitingUI.h"

#include "core/SwfLib.h"

namespace ui {

void ModalWaitingUI::onMade() {
    spinner_ = core::SwfLib::createObject("进度圆圈", "qie_tu");
    titled_ = core::SwfLib::createObject<Container>("切图", "qie_tu");
    // The constructor only stores the size, as the signs to be placed do not exist before this
    // point.
    resize(width_, height_);
}

void ModalWaitingUI::resize(double width, double height) {
    width_ = width;
    height_ = height;
    graphics().clear().fill(0x333333, 0.2).rect(0, 0, width_, height_).endFill();
    for (const Ref<DisplayObject>& sign : {spinner_, Ref<DisplayObject>(titled_)})
        sign->setPosition(width_ / 2, height_ / 2);
}

void ModalWaitingUI::show(core::WaitKind kind) {
    const bool plain = kind == core::WaitKind::none;
    // The number of the kind is the frame of the title clip, so the order of the enum and that of
    // the frames must agree.
    if (!plain) titled_->need<Clip>("mcTitle")->gotoAndStop(static_cast<int>(kind));
    remove(plain ? titled_.get() : spinner_.get());
    add(plain ? spinner_ : titled_);
    if (Container* root = core::GamePort::inst().root()) root->add(this);
}

}  // namespace ui
