/*
 * Runs a creature's fishing from the cast to the end. play turns it to a fishing spot, seats it
 * and brings out the rod; for the player, playText then passes numbered texts on to the panel and
 * the rod. terminate ends it, with a pause once the outcome is decided. The creature's record
 * holds the running instance, by which all three find it.
 */
#include "mv/effect/DiaoYu.h"

#include <utility>

#include "game/Timers.h"
#include "game/jta/AniDef.h"
#include "game/mappath/UtilsDir.h"
#include "game/world/effect/SkillEffect.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/effect/DiaoYuPanel.h"
#include "mv/thing/Critter.h"
#include "mv/thing/Pet.h"
#include "stage/base/Utf.h"
#include "stage/loop/Clock.h"

namespace mv {

using game::StatusType;
using game::Timers;

namespace {

constexpr const char *inRecord = "diao_yu_inst", *effect = "diao_yu";

// The actions of the rod.
enum Rod { RESTS, NIBBLE, CAUGHT, LOST, CAST };

// The numbers of the texts that change more than the prompt.
enum Text { GONE = 6, PULL = 7, TOO_EARLY = 11, TOO_LATE = 12, GOT = 13, GOT_MORE = 14, BITES = 5 };

// A text that is not listed puts the rod back to rest.
Rod rodAfter(int text) {
    switch (text) {
        case BITES:
            return NIBBLE;
        case GONE:
        case TOO_EARLY:
        case TOO_LATE:
            return LOST;
        case GOT:
        case GOT_MORE:
            return CAUGHT;
        default:
            return RESTS;
    }
}

Ref<DiaoYu> fishingOf(Critter& critter) { return Ref<DiaoYu>(critter.data()->get(inRecord).as<DiaoYu>()); }

}  // namespace

void DiaoYu::play(Critter& critter) {
    if (Ref<DiaoYu> running = fishingOf(critter)) running->end();
    Ref<DiaoYu> fishing = game::Pool::getInstance<DiaoYu>();
    // Without water begin gives up before it has touched the creature, so the instance can go
    // straight back.
    if (critter.disposed() || !fishing->begin(critter)) game::Pool::returns(fishing.get());
}

bool DiaoYu::begin(Critter& critter) {
    const game::Thing* spot = World::inst().findNearsetDiaoYuChang(critter);
    if (!spot) return false;
    owner_ = &critter;
    // The instance may come from the pool with the flag of its last use.
    endsLater_ = false;
    critter.data()->set(inRecord, Ref<DiaoYu>(this));
    // end does not undo this itself; it has Critter::afterDiaoYu called 72 ticks later.
    if (!critter.own()) {
        critter.setIconized(true);
        if (critter.pet()) critter.pet()->setIconized(true);
    }
    critter.addStatusListener(StatusType::DISPOSED, {this, &DiaoYu::end});

    // Not all cast into the same place.
    const game::Cell water = spot->pathPosition();
    // For water at 40, 60 the draws 1 and 4 give the aim 42, 59. It serves just to turn the
    // creature; nobody moves there.
    const game::Cell aim{water.x + 3 - Chance::between(0, 5), water.y + 3 - Chance::between(0, 5)};
    critter.setDirection(game::UtilsDir::getDirectionOfTwoCells(critter.pathPosition(), aim));
    critter.playActionLoop(game::AniDef::SITTED);
    rod_ = critter.playStatusEffect(effect);
    rod_->setDirection(critter.direction());
    rod_->setAction(critter.own() ? CAST : RESTS);
    DiaoYuPanel::inst().load();
    return true;
}

void DiaoYu::terminate(Critter& critter) {
    constexpr int pause = 36;
    Ref<DiaoYu> fishing = fishingOf(critter);
    if (!fishing) return;
    // After a catch or a loss the rod's last action gets 36 ticks to be seen.
    if (fishing->endsLater_)
        Timers::inst().add(pause, 1, {fishing.get(), &DiaoYu::end});
    else
        fishing->end();
}

void DiaoYu::playText(const std::string& text) {
    constexpr int head = 6;  // characters before the number
    Critter* player = Player::inst().user();
    if (!player) return;
    // The number stands between the sixth character and the first semicolon: "prefix7;x" gives 7,
    // the call to pull. Without a semicolon the whole rest is read, and a player who is not
    // fishing gets nothing.
    if (Ref<DiaoYu> fishing = fishingOf(*player))
        fishing->show(Value(utf::slice(text.substr(0, text.find(';')), head)).integer());
}

void DiaoYu::show(int text) {
    DiaoYuPanel& panel = DiaoYuPanel::inst();
    panel.showPrompt(text);
    // The call to pull leaves the rod as it is; any other text takes that call away again.
    if (text == PULL) return panel.askToPull();
    panel.hidePull();
    const Rod rod = rodAfter(text);
    rod_->setAction(rod);
    if (rod == LOST || rod == CAUGHT) endsLater_ = true;
}

void DiaoYu::end() {
    constexpr int pause = 72;
    // A second call finds no owner and returns.
    Critter* owner = std::exchange(owner_, nullptr);
    if (!owner) return;
    Ref<DiaoYu> alive(this);
    // The pause set by terminate may still be running when disposal or a new cast ends the fishing
    // first; its timer must not hit the instance in its next use.
    Timers::inst().remove({this, &DiaoYu::end});
    owner->data()->remove(inRecord);
    owner->removeStatusListener(StatusType::DISPOSED, {this, &DiaoYu::end});
    rod_ = nullptr;
    // The panel is shared, so the end of someone else's fishing must not take away the player's
    // call to pull.
    if (owner->isPlayer()) DiaoYuPanel::inst().hidePull();
    if (!owner->disposed()) {
        owner->playActionLoop(-1);
        owner->terminateStatusEffect(effect);
        if (!owner->isPlayer()) Timers::inst().add(pause, 1, {owner, &Critter::afterDiaoYu});
    }
    game::Pool::returns(this);
}

}  // namespace mv
