/*
 * Moves two copies of one picture, side by side, to the left behind a mask, so that the scene has
 * no visible seam. build() waits for the library and then makes the strip; start() and stop()
 * switch the timer and fetch or release the picture.
 */
#include "ui/login/ScrollingBackground.h"

#include <algorithm>
#include <cmath>

#include "core/SwfLib.h"
#include "core/ports/GamePort.h"
#include "game/Timers.h"

namespace ui {

using core::SwfLib;
using game::Timers;

static constexpr const char *library = "login_pics", *background = "登录界面背景";

static Ref<Image> loadPicture() { return SwfLib::createImage(background, library); }

void ScrollingBackground::prepare() { SwfLib::prepareImage(background, library); }

void ScrollingBackground::build() {
    // Tries again through a one-shot timer until the library is there. Until then iStrip and
    // container_ are null, which is why the other methods test them.
    if (!SwfLib::ready(library)) {
        SwfLib::loadSwf(library);
        return Timers::inst().add(1, 1, {this, &ScrollingBackground::build});
    }
    const Ref<Image> picture = loadPicture();
    pictureWidth_ = picture->width();
    iStrip = make<Sprite>();
    for (Ref<Bitmap>& view : iViews) iStrip->add(view = make<Bitmap>(nullptr, true));
    iViews[1]->setX(pictureWidth_);
    show(picture);
    container_ = make<Sprite>();
    container_->add(iStrip);
    add(container_);
    pictureHeight_ = picture->height();
    place();
    if (parent()) start();
}

void ScrollingBackground::place() {
    if (!container_) return;
    const int screenWidth = core::GamePort::inst().screenWidth(), screenHeight = core::GamePort::inst().screenHeight();
    constexpr int hidden = 20;  // the strip never shows its end
    // There are screens larger than any picture of them.
    const double scale = std::max({1.0, screenHeight / pictureHeight_, screenWidth / (pictureWidth_ - hidden)});
    container_->setScaleX(scale);
    container_->setScaleY(scale);
    container_->setMask(Rect{0, 0, pictureWidth_ - hidden, pictureHeight_});
    container_->setY(std::trunc((screenHeight - pictureHeight_ * scale) / 2));
    graphics().clear().fill(0x000000).rect(0, 0, screenWidth, screenHeight);
}

void ScrollingBackground::show(const Ref<Image>& picture) {
    for (const Ref<Bitmap>& view : iViews) view->setImage(picture);
}

void ScrollingBackground::start() {
    constexpr int ticks = 3;
    // A second timer would double the speed.
    if (Timers::walkSupport().exists({this, &ScrollingBackground::scroll})) return;
    Timers::walkSupport().add(ticks, 0, {this, &ScrollingBackground::scroll});
    if (iStrip && !iViews[0]->image()) show(loadPicture());
}

void ScrollingBackground::stop() {
    Timers::walkSupport().remove({this, &ScrollingBackground::scroll});
    if (iStrip) show({});
}

void ScrollingBackground::scroll() {
    if (!iStrip) return;
    iStrip->setX(iStrip->x() - 1);
    // With a width of 1000, x reaches -1001 and becomes -1, where the second copy's view is
    // repeated by the first.
    if (iStrip->x() < -pictureWidth_) iStrip->setX(iStrip->x() + pictureWidth_);
}

}  // namespace ui
