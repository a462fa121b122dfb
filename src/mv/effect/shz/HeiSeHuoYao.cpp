/*
 * Plays an explosion in the middle of the screen with the dialogue hidden, and ends the scene when
 * the animation ends. The sprite is kept for the next showing; onEnd() empties and detaches it and
 * brings the dialogue back.
 */
#include "mv/effect/shz/HeiSeHuoYao.h"

#include "core/ports/GamePort.h"
#include "game/Timers.h"
#include "game/world/JtSprite.h"
#include "mv/ports/NpcPort.h"

namespace mv {

using core::GamePort;
using game::Timers;

void HeiSeHuoYao::show() {
    // Without a root there is nothing to hold the explosion, so the scene doesn't begin.
    if (GamePort::inst().root()) inst().play();
}

void HeiSeHuoYao::onMade() {
    explosion_ = make<game::JtSprite>();
    explosion_->setTakesPointer(false);
    explosion_->setInsideTakesPointer(false);
}

void HeiSeHuoYao::play() {
    constexpr int patience = 240;
    begin({.wideScreen = true});
    explosion_->create("effect/show/hei_se_huo_yao");
    explosion_->setRandom(false);
    explosion_->setPosition(GamePort::inst().screenWidth() / 2, GamePort::inst().screenHeight() / 2);
    explosion_->setPlayEndingCallback({this, &ScriptedScene::end});
    explosion_->setPlaying(true);
    GamePort::inst().root()->add(explosion_);
    NpcPort::inst().showTalk(false);
    Timers::inst().add(patience, 1, {this, &HeiSeHuoYao::endUnseen});
}

void HeiSeHuoYao::endUnseen() {
    // Once there is an image, the end of the animation is left to end the scene.
    if (!explosion_->iBitmap->image()) end();
}

void HeiSeHuoYao::onEnd() {
    Timers::inst().remove({this, &HeiSeHuoYao::endUnseen});
    explosion_->dispose();
    explosion_->removeFromParent();
    NpcPort::inst().showTalk(true);
}

}  // namespace mv
