/*
 * Seats a creature in meditation with its light effect until terminate or its disposal ends it.
 * The running instance lies in the creature's record, where terminate finds it.
 */
#include "mv/effect/DaZuo.h"

#include <utility>

#include "game/jta/AniDef.h"
#include "mv/thing/Critter.h"

namespace mv {

using game::StatusType;

namespace {
constexpr const char *inRecord = "da_zuo_inst", *effect = "dazuo";
}

void DaZuo::play(Critter& critter) {
    if (critter.disposed()) return;
    // A creature that already sits keeps its instance, and begin just starts it anew.
    Ref<DaZuo> running(critter.data()->get(inRecord).as<DaZuo>());
    if (!running) {
        running = game::Pool::getInstance<DaZuo>();
        critter.data()->set(inRecord, running);
    }
    running->begin(critter);
}

void DaZuo::terminate(Critter& critter) {
    if (Ref<DaZuo> running{critter.data()->get(inRecord).as<DaZuo>()}) running->end();
}

void DaZuo::begin(Critter& critter) {
    owner_ = &critter;
    owner_->playActionLoop(game::AniDef::SITTED);
    owner_->adjustOutline();
    owner_->addStatusListener(StatusType::DISPOSED, {this, &DaZuo::end});
    owner_->playStatusEffect(effect);
}

void DaZuo::end() {
    // Clearing the owner first makes a second call harmless.
    Critter* owner = std::exchange(owner_, nullptr);
    if (!owner) return;
    Ref<DaZuo> alive(this);
    owner->data()->remove(inRecord);
    owner->removeStatusListener(StatusType::DISPOSED, {this, &DaZuo::end});
    // On disposal just the record and the listener are undone; the creature's animation is no
    // longer touched.
    if (!owner->disposed()) {
        owner->terminateStatusEffect(effect);
        owner->playActionLoop(-1);
        owner->adjustOutline();
    }
    game::Pool::returns(this);
}

}  // namespace mv
