/*
 * Carries out the moves and fights that the server reports. Moves are sorted by kind: steps are
 * queued for walking, hits back and leaps are played when in view, and the rest are jumps to the
 * last cell. playAttack() drops the hits whose targets are gone, finds who plays the attacker and
 * the target, informs the player's and the pet's logic, and leaves the show to GenericSkill.
 */
#include "core/Defs.h"
#include "game/world/effect/HitBack.h"
#include "game/world/thing/FloatingSceneBase.h"
#include "mv/AttrCode.h"
#include "mv/PetLogic.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/effect/GenericSkill.h"
#include "mv/effect/QingGong.h"
#include "mv/ports/MainPort.h"
#include "mv/thing/Pet.h"
#include "mv/thing/TianShen.h"
#include "mv/thing/TianShenSprite.h"

namespace mv {

using core::Defs;
using game::Cell;
using game::Thing;

namespace {

enum MoveKind { STROLL = 0, WALK = 1, PLACE = 2, HIT_BACK = 3, LEAP = 4 };

// Needs at least one cell, which moveCritter() has checked.
void walk(Critter& critter, int kind, const std::vector<Cell>& cells) {
    constexpr double strollRatio = 0.6;
    constexpr size_t mostStepsBehind = 40;
    if (critter.isPlayer() || critter.isPlayerPet()) return;  // they walk by themselves
    // Nobody sees a single step out of view, so it is made at once. Longer ways are queued even
    // there.
    if (!critter.inView() && cells.size() == 1) {
        critter.cancelWalking();
        return critter.setPathPosition(cells.back());
    }
    // Set on each move, as otherwise an NPC that has strolled would go on at 0.6 when it walks.
    if (critter.iType == NPC) critter.setWalkSpeedRatio(kind == STROLL ? strollRatio : 1);
    // With 40 steps left the new ones are still added. With 41 the old ones are dropped: for the
    // cells A, B, C the critter is put on A and walks to B and C.
    if (critter.stepsLeft() <= mostStepsBehind) return critter.addWalkSteps(cells);
    // As after a sleep of the app: it is shown where it is, not on all the ways that it has gone meanwhile.
    critter.cancelWalking();
    critter.setPathPosition(cells.front());
    critter.addWalkSteps({cells.begin() + 1, cells.end()});
}

}  // namespace

void World::moveCritter(game::CritterBase* moved, int kind, const std::vector<Cell>& cells) {
    auto* critter = dynamic_cast<Critter*>(moved);
    if (!critter || cells.empty()) return;
    const Cell goal = cells.back();
    switch (kind) {
        case STROLL:
        case WALK:
            return walk(*critter, kind, cells);
        case HIT_BACK:
        case LEAP:
            // Out of view there is no effect to play, so it ends in the plain jump below.
            if (!critter->inView()) break;
            critter->clearWalkSteps(false);
            return kind == LEAP ? QingGong::play(*critter, goal) : game::HitBack::prepare(*critter, goal);
        case PLACE:
            // The player has been moved elsewhere, so what he was heading for no longer holds.
            if (critter->isPlayer()) Player::inst().cancelTargets();
            break;
        default:
            return;
    }
    critter->cancelWalking();
    critter->setPathPosition(goal);
    // After a jump of the player the view has to be brought to his new place.
    if (critter->isPlayer()) adjustViewPos();
}

void World::moveScene(Thing* moved, int, const std::vector<Cell>& cells) {
    auto* scene = dynamic_cast<game::FloatingSceneBase*>(moved);
    if (!scene || cells.empty()) return;
    // The kind of move plays no part for scenes: in view they glide along the cells, otherwise
    // they jump to the last.
    if (scene->inView()) return scene->addWalkSteps(cells);
    scene->cancelWalking();
    scene->setPathPosition(cells.back());
}

// Fights.

namespace {

Thing* hitThing(const World& world, const Value& hit) {
    // A name in the hit goes first; type and index count only without one.
    const std::string name = hit["rid"].str();
    return name.empty() ? world.findThing(hit["type"].integer(), hit["ind"].integer()) : world.findThing(name);
}

bool kills(const Value& attributes) {
    const List* pairs = attributes.list();
    // The list is flat, with codes at the even places and their values behind them. A value that
    // happens to equal ATTR_DEATH is therefore not mistaken for it, and a last code without a
    // value is not read.
    for (size_t i = 0; pairs && i + 1 < pairs->size(); i += 2)
        if (pairs->get(i).integer() == ATTR_DEATH) return true;
    return false;
}

// Those of the hits whose targets are still there. Who is to die waits for the hit from now on.
Ref<List> remainingHits(const World& world, const List* hits) {
    auto remaining = make<List>();
    for (size_t i = 0; hits && i < hits->size(); ++i) {
        Thing* thing = hitThing(world, hits->get(i));
        if (!thing) continue;
        if (thing->critter() && kills(hits->get(i)["attrs"])) thing->critter()->die(true);
        // Asked after die(true), so that a target disposed by that call would be left out as well.
        if (!thing->disposed()) remaining->add(hits->get(i));
    }
    return remaining;
}

// What plays a thing's part in a skill, and on which layer.
game::ISkillPartner* partnerOf(Thing* thing, game::Env*& env) {
    // A god is played by the sprite of its owner, on the owner's layer; without an owner it has no
    // part. Things that are not critters give null too, though env is then set.
    if (auto* god = dynamic_cast<TianShen*>(thing)) {
        if (!god->owner()) return nullptr;
        env = god->owner()->env();
        return god->owner()->tianShenSprite();
    }
    if (thing) env = thing->env();
    return thing ? thing->critter() : nullptr;
}

}  // namespace

void World::playAttack(const Ref<Record>& attack) {
    const Ref<List> hits = remainingHits(*this, attack->list("hs"));
    const std::string skill = attack->str("kid");
    const Value tricks = Defs::all->get("trick");
    // A skill without a definition is played as k6.
    const Value trick = tricks[skill].record() ? tricks[skill] : Value(Defs::getDef("trick", "k6"));

    Thing* attacker = findThing(attack->integer("srcType"), attack->integer("src"));
    game::Env *env = nullptr, *targetEnv = nullptr;
    game::ISkillPartner* source = partnerOf(attacker, env);
    if (!source) {
        // There is nothing to see, but what it did counts.
        for (const Value& hit : *hits)
            if (Thing* thing = hitThing(*this, hit); thing && thing->critter())
                thing->critter()->attacked(nullptr, nullptr, nullptr, trick, attack, hit["attrs"]);
        return;
    }

    // From here on attacker is not null, because partnerOf() answers null for a missing thing. So
    // a missing player or pet cannot match by both sides being null.
    if (attacker == player()) Player::inst().handleAttackResult(attack);
    if (attacker == Player::inst().pet()) Player::inst().iPetLogic->handleAttackResult(attack);

    // The kind of floating scenes stands for a cell.
    const int kind = attack->integer("dstType");
    Thing* target = kind == SCENE ? nullptr : findThing(kind, attack->integer("dst"));
    // The status shown is that of the opponent: the target when the player's side attacks, or the
    // attacker when somebody else's hit falls on the player.
    if (attacker->data()->flag("self")) {
        if (target) MainPort::inst().showCritterStatus(target);
    } else if (player()) {
        for (const Value& hit : *hits)
            if (hitThing(*this, hit) == player()) MainPort::inst().showCritterStatus(attacker);
    }

    if (game::ISkillPartner* aim = partnerOf(target, targetEnv))
        return GenericSkill::play(env, source, targetEnv, aim, trick, attack, hits);
    // Without a target that can play its part, the skill goes to the cell in pos, taken on the
    // attacker's layer.
    const Point place = env->pathInfo()->getRealPosition(game::cellOf(attack->get("pos")));
    GenericSkill::play(env, source, env, place, trick, attack, hits);
}

}  // namespace mv
