/*
 * Moves a creature to a cell after a hit, using a pooled object. begin() starts a timer for each
 * tick and registers the object as the creature's fast move; frameScript() first counts down the
 * wait, and once play() has set up the slide, it moves the creature along it. Both ways end in
 * dispose(), which puts the creature on the target cell and returns the object to the pool.
 */
#include "game/world/effect/HitBack.h"

#include <algorithm>
#include <cmath>

#include "game/Timers.h"
#include "game/mappath/UtilsDir.h"
#include "game/utils/UtilsEase.h"
#include "game/world/Env.h"
#include "game/world/JtBitmap.h"
#include "game/world/thing/CritterBase.h"
#include "stage/base/Numbers.h"

namespace game {

namespace {
constexpr int longestWait = 48, shortestSlide = 2, longestSlide = 12;  // in ticks
constexpr double pixelsAtSpeed = 220;                                  // take SPEED ticks
}  // namespace

void HitBack::prepare(CritterBase& critter, Cell target) { Pool::getInstance<HitBack>()->begin(critter, target); }

void HitBack::begin(CritterBase& critter, Cell target) {
    critter_ = &critter;
    target_ = target;
    waiting_ = longestWait;
    iTime = 0;
    loopsAttacked_ = false;
    Timers::inst().add(1, 0, {this, &HitBack::frameScript});
    critter.startFastMoving(this);
}

void HitBack::play() {
    if (!critter_) return;
    waiting_ = 0;
    // Taken from the target to the present cell, so the creature faces against its slide.
    critter_->setDirection(UtilsDir::getDirectionOfTwoCells(target_, critter_->pathPosition()));
    const int shown = critter_->iPlaySettings->action;
    // Any other action that is being shown goes on undisturbed.
    if (shown == AniDef::STAND || shown == AniDef::PREPARE || shown == AniDef::ATTACKED) {
        critter_->playActionLoop(AniDef::ATTACKED);
        loopsAttacked_ = true;
    }
    start_ = {critter_->x(), critter_->y()};
    way_ = critter_->env()->pathInfo()->getRealPosition(target_) - start_;
    // 110 pixels take 110 / 220 * 20 = 10 ticks; 440 would take 40 and are cut to 12. The lower
    // limit also keeps iTime above 0, by which release() knows that a slide began.
    iTime = std::clamp(whole(std::hypot(way_.x, way_.y) / pixelsAtSpeed * SPEED), shortestSlide, longestSlide);
    ticks_ = 0;
}

void HitBack::frameScript() {
    if (waiting_ > 0) {
        if (--waiting_ == 0) dispose();
        return;
    }
    const double done = UtilsEase::expoOut(ticks_, iTime);
    critter_->setXY(whole(start_.x + way_.x * done), whole(start_.y + way_.y * done));
    if (++ticks_ >= iTime) dispose();
}

void HitBack::dispose() {
    // Emptied before anything else, so that a further dispose(), even one set off by release(),
    // returns at once and the object goes to the pool only once.
    Ref<CritterBase> critter = std::move(critter_);
    if (!critter) return;
    // Keeps this object alive while the timer and the creature let go of it.
    Ref<HitBack> alive(this);
    Timers::inst().remove({this, &HitBack::frameScript});
    if (!critter->disposed()) release(*critter);
    Pool::returns(this);
}

void HitBack::release(CritterBase& critter) {
    if (iTime > 0) critter.setDistFromGround(0);
    if (loopsAttacked_) critter.playActionLoop(-1);
    // Another fast move may have taken its place meanwhile, and that one must not be ended.
    if (critter.fastMoving() == this) critter.terminateFastMoving(true);
    critter.setPathPosition(target_);
    critter.continueWalkTarget();
}

}  // namespace game
