/*
 * Moves a creature in a timed leap to a cell and sets it down there, on another layer if asked.
 * begin() fixes the path, the time and whether it rises, and walkScript() moves it tick by tick.
 * dispose() ends the leap, whether it ran out or was cut short, and release() puts the creature on
 * its cell.
 */
#include "mv/effect/QingGong.h"

#include <algorithm>
#include <cmath>

#include "game/Timers.h"
#include "game/mappath/UtilsDir.h"
#include "game/world/Env.h"
#include "game/world/JtBitmap.h"
#include "game/world/thing/FloatingSceneBase.h"
#include "mv/thing/Critter.h"
#include "mv/thing/MountSprite.h"
#include "stage/base/Numbers.h"

namespace mv {

using game::AniDef;
using game::Timers;

void QingGong::play(Critter& critter, game::Cell cell, game::Env* destination) {
    critter.terminateFastMoving();  // puts it where this leap starts
    game::Pool::getInstance<QingGong>()->begin(critter, cell, destination);
}

void QingGong::begin(Critter& critter, game::Cell cell, game::Env* destination) {
    constexpr double pixelsAtSpeed = 220, longestPart = 0.7;  // of a second
    constexpr int shortest = 6, usualRate = 58;

    critter_ = &critter;
    target_ = cell;
    destination_ = destination;
    game::Env& env = *critter.env();
    landing_ = destination ? env.mainToLocalPathPosition(destination->localToMainPathPosition(cell)) : cell;
    // Cleared because the object is reused; it has to be set after this point to count.
    iRideOnAtEnd = false;
    critter.startFastMoving(this);
    Timers::walkSupport().add(1, 0, {this, &QingGong::walkScript});

    critter.setDirection(game::UtilsDir::getDirectionOfTwoCells(critter.pathPosition(), landing_));
    rises_ = true;
    if (MountSprite* mount = critter.mountSprite()) {
        rises_ = !mount->inSky() && mount->ridingAction() == AniDef::RIDE_STAND;
        if (!mount->inSky()) mount->playActionLoop(AniDef::WALK);
    }
    critter.playActionLoop(critter.walkActionCode());
    start_ = {double(whole(critter.x())), double(whole(critter.y()))};
    way_ = env.pathInfo()->getRealPosition(landing_) - start_;

    // The rate is not known in the first second of the run.
    const int rate = Timers::walkSupport().fps() > 0 ? Timers::walkSupport().fps() : usualRate;
    iTime = whole(std::hypot(way_.x, way_.y) / pixelsAtSpeed * SPEED);
    // 110 pixels take 24 ticks. At 60 ticks a second the limit is 42, so 440 pixels take 42
    // instead of 96. The minimum of 6 also keeps walkScript() from dividing by 0.
    iTime = std::max(shortest, std::min(iTime, whole(longestPart * rate)));
    ticks_ = 0;
}

void QingGong::walkScript() {
    constexpr double slope = 120;
    const double part = double(ticks_) / iTime;
    critter_->setXY(start_.x + way_.x * part, start_.y + way_.y * part);
    // Up and down in straight lines, 60 high halfway.
    if (rises_) critter_->setDistFromGround(whole(slope * std::min(part, 1 - part)));
    if (++ticks_ < iTime) return;
    // dispose() empties critter_, so the creature is held here for the call after it.
    Ref<Critter> critter = critter_;
    dispose();
    if (!critter->disposed()) critter->continueWalkTarget();
}

void QingGong::dispose() {
    // Taking critter_ away first makes a second call, also one from within release(), return at
    // once.
    Ref<Critter> critter = std::move(critter_);
    if (!critter) return;
    Ref<QingGong> alive(this);
    Timers::walkSupport().remove({this, &QingGong::walkScript});
    if (!critter->disposed()) release(*critter);
    game::Pool::returns(this);
}

void QingGong::release(Critter& critter) {
    if (critter.fastMoving() == this) critter.terminateFastMoving(true);
    if (MountSprite* mount = critter.mountSprite()) mount->playActionLoop(-1);
    critter.playActionLoop(-1);
    if (rises_) critter.setDistFromGround(0);
    // A scene that floated there may have gone meanwhile.
    const bool gone = destination_ && destination_->isFloating() && destination_->floatingScene()->disposed();
    // If the floating scene is gone, the creature lands on the matching cell of its own layer,
    // worked out at the start.
    if (destination_ && !gone)
        critter.shiftTo(destination_, target_);
    else
        critter.setPathPosition(landing_);
    if (iRideOnAtEnd) critter.rideOnMount();
}

}  // namespace mv
