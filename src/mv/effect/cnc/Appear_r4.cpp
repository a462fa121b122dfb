/*
 * Hides a creature, plays an effect where it stands and lifts it out of the ground behind a mask.
 * Control passes through callbacks: show() waits for the animations, breakGround() for the hit of
 * the effect, and emerge() starts a timer that runs rise() until the feet are level with the
 * ground. A last timer then ends the scene. onEnd() removes both timers and restores the looks,
 * however far the scene has come.
 */
#include "mv/effect/cnc/Appear_r4.h"

#include <algorithm>

#include "game/Timers.h"
#include "game/world/addin/Label.h"
#include "game/world/addin/SignContainer.h"
#include "game/world/effect/SkillEffect.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/thing/Critter.h"
#include "stage/base/Numbers.h"

namespace mv {

using game::Timers;

void Appear_r4::show() {
    auto* critter = dynamic_cast<Critter*>(World::inst().findThingByDefId("r4"));
    if (!critter) return;
    inst().begin({.wideScreen = true, .view = true}, critter);
    critter->setDisplay(false);
    inst().prepare({"effect/show/tu_di_gong.jta", "npc/r4.jta"}, {&inst(), &Appear_r4::breakGround});
}

void Appear_r4::breakGround() {
    auto effect = game::Pool::getInstance<game::SkillEffect>("show/tu_di_gong");
    effect->play(actor()->env(), actor()->envX(), actor()->envY(), actor()->bodyHeight(), actor());
    effect->iOnHit = {this, &Appear_r4::emerge};
}

// Nothing of him is seen below his feet, so at first he is not seen at all.
void Appear_r4::emerge() {
    // The hit may come after the scene has ended, when the actor is null.
    if (!actor()) return;
    actor()->setDisplay(true);
    actor()->setMask(Rect{-100, -200, 200, 200});
    actor()->headSigns()->setVisible(false);
    actor()->label()->setVisible(false);
    actor()->setDistFromGround(-whole(actor()->outline().height));
    Timers::inst().add(1, 0, {this, &Appear_r4::rise});
}

void Appear_r4::rise() {
    constexpr int speed = 6, pause = 24;
    // From -120 it takes twenty ticks of 6 to reach 0; from -2, min() gives 0 instead of 4.
    const int height = std::min(0, actor()->distFromGround() + speed);
    actor()->setDistFromGround(height);
    if (height < 0) return;
    Timers::inst().remove({this, &Appear_r4::rise});
    stand();
    Timers::inst().add(pause, 1, {this, &ScriptedScene::end});
    Player::inst().startAutoRouting(World::inst().sceneId(), actor()->name());
}

void Appear_r4::stand() {
    actor()->setMask({});
    actor()->headSigns()->setVisible(true);
    actor()->label()->setVisible(true);
    // A creature on its way out gets back its mask and signs, but isn't shown again.
    if (actor()->disposed()) return;
    actor()->updateNameShown();
    actor()->setDistFromGround(0);
    actor()->setDisplay(true);
}

void Appear_r4::onEnd() {
    Timers::inst().remove({this, &Appear_r4::rise});
    Timers::inst().remove({this, &ScriptedScene::end});
    stand();
}

}  // namespace mv
