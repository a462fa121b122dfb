/*
 * Flies an icon from a point to a target and then hands the object back to the pool. play() turns
 * the target's origin into a stage point once, so a target that moves later is not followed.
 * begin() resets the state and joins the timer, and frameScript() moves the icon until its time is
 * over.
 */
#include "mv/effect/ObtainEffect.h"

#include "coe/UILoader.h"
#include "game/Timers.h"
#include "game/utils/UtilsEase.h"
#include "mv/ports/MainPort.h"

namespace mv {

ObtainEffect::ObtainEffect() = default;
ObtainEffect::~ObtainEffect() = default;

void ObtainEffect::play(const std::string& icon, Point from, DisplayObject* target) {
    if (target && MainPort::inst().screen())
        game::Pool::getInstance<ObtainEffect>()->begin(icon, from, target->toStage({}));
}

void ObtainEffect::onMade() {
    constexpr int side = 32;
    view_ = make<coe::UILoader>();
    view_->setTakesPointer(false);
    view_->setInsideTakesPointer(false);
    view_->setShrinkContent(true);
    view_->setWidth(side);
    view_->setHeight(side);
}

void ObtainEffect::begin(const std::string& icon, Point from, Point to) {
    from_ = from;
    to_ = to;
    ticks_ = 0;
    view_->setIconSrc(icon);
    view_->setPosition(from.x, from.y);
    MainPort::inst().screen()->add(view_);
    game::Timers::inst().add(1, 0, {this, &ObtainEffect::frameScript});
}

void ObtainEffect::frameScript() {
    constexpr int duration = 20;
    const double part = game::UtilsEase::expoOut(ticks_, duration);
    view_->setPosition(from_.x + (to_.x - from_.x) * part, from_.y + (to_.y - from_.y) * part);
    // Counts 0 to 19 place the icon; the twentieth call also ends the flight.
    if (++ticks_ < duration) return;
    // Leaving the timer and going back to the pool may drop other references, so this one keeps
    // the object until the method returns.
    Ref<ObtainEffect> alive(this);
    game::Timers::inst().remove({this, &ObtainEffect::frameScript});
    view_->clear();
    view_->removeFromParent();
    game::Pool::returns(this);
}

}  // namespace mv
