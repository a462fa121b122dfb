/*
 * Hides a creature until its animations are there, plays a burst at its place and shows it when a
 * timer ends the scene.
 */
#include "mv/effect/hd/Appear_r208.h"

#include "game/Timers.h"
#include "game/world/effect/SkillEffect.h"
#include "mv/World.h"
#include "mv/thing/Critter.h"

namespace mv {

using game::Timers;

void Appear_r208::show(Critter& critter) {
    inst().begin({.input = true}, &critter);
    critter.setDisplay(false);
    // The scene passes itself here, and onEnd() passes the same object to undo it.
    if (game::CritterBase* player = World::inst().player()) player->setDingShen(&inst());
    inst().prepare({"effect/show/ju_xie.jta", "npc/r208.jta"}, {&inst(), &Appear_r208::burst});
}

void Appear_r208::burst() {
    constexpr int duration = 72;
    game::Pool::getInstance<game::SkillEffect>("show/ju_xie")
        ->play(actor()->env(), actor()->envX(), actor()->envY(), actor()->bodyHeight(), actor());
    Timers::inst().add(duration, 1, {this, &ScriptedScene::end});
}

void Appear_r208::onEnd() {
    Timers::inst().remove({this, &ScriptedScene::end});
    // The end may come because the creature goes, and then it must stay as it is.
    if (!actor()->disposed()) actor()->setDisplay(true);
    if (game::CritterBase* player = World::inst().player()) player->unsetDingShen(this);
}

}  // namespace mv
