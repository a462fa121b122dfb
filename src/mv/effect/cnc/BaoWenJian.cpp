/*
 * Shows a sword animation over a creature, then flies it to the backpack button while it shrinks.
 * The end of the animation starts the flight, and the flight's own timer ends the scene. A second
 * timer ends it when no picture has come in time. View and sprite serve again at the next showing,
 * so play() resets the scale and onEnd() empties the sprite and detaches the view.
 */
#include "mv/effect/cnc/BaoWenJian.h"

#include "game/Timers.h"
#include "game/world/JtSprite.h"
#include "mv/World.h"
#include "mv/ports/MainPort.h"

namespace mv {

using game::Timers;

void BaoWenJian::show() {
    constexpr int half = 220;  // of the picture
    const game::Thing* keeper = World::inst().findThingByDefId("r36");
    if (keeper && MainPort::inst().screen())
        inst().play({double(keeper->screenX() - half), double(keeper->screenY() - half)});
}

void BaoWenJian::onMade() {
    view_ = make<Container>();
    view_->setTakesPointer(false);
    view_->setInsideTakesPointer(false);
    sword_ = make<game::JtSprite>();
    sword_->setTopLeftOrigin(true);
    sword_->iBitmap->setAllowEmpty(false);
    view_->add(sword_);
}

void BaoWenJian::play(Point place) {
    constexpr int patience = 240;
    begin({});
    start_ = place;
    view_->setPosition(place.x, place.y);
    view_->setScaleX(1);
    view_->setScaleY(1);
    sword_->create("effect/show/bao_wen_jian");
    sword_->setPlayEndingCallback({this, &BaoWenJian::startFlight});
    sword_->setPlaying(true);
    MainPort::inst().screen()->add(view_);
    Timers::inst().add(patience, 1, {this, &BaoWenJian::endUnseen});
}

void BaoWenJian::endUnseen() {
    if (!sword_->iBitmap->image()) end();
}

void BaoWenJian::startFlight() {
    // Another ending of the animation must not start the flight anew from tick 0.
    sword_->setPlayEndingCallback({});
    const DisplayObject* backpack = MainPort::inst().button("btnMyItems");
    if (!backpack) return end();
    target_ = backpack->toStage({});
    ticks_ = 0;
    Timers::inst().add(1, 0, {this, &BaoWenJian::fly});
}

void BaoWenJian::fly() {
    constexpr int duration = 36;
    // The first tick draws at the start with scale 0.98; the last, with ticks_ at 35, draws at
    // 35/36 of the way with scale 0.28.
    const double part = double(ticks_) / duration, scale = 1 - 0.02 * (ticks_ + 1);
    view_->setPosition(start_.x + (target_.x - start_.x) * part, start_.y + (target_.y - start_.y) * part);
    view_->setScaleX(scale);
    view_->setScaleY(scale);
    if (++ticks_ >= duration) end();
}

void BaoWenJian::onEnd() {
    Timers::inst().remove({this, &BaoWenJian::fly});
    Timers::inst().remove({this, &BaoWenJian::endUnseen});
    sword_->dispose();
    view_->removeFromParent();
}

}  // namespace mv
