/*
 * Gives a place of action an unseen area for the pointer and, for some names, an animated effect.
 * onMade() builds both parts once, and processFlags() then picks the effect by the thing's name.
 * hasEffect_ tells the view callbacks whether there is anything to play, so the animation runs
 * only while the place is in view.
 */
#include "mv/thing/SceneOp.h"

#include "game/utils/UtilsStr.h"
#include "game/world/JtSprite.h"
#include "mv/effect/shz/HeiSeHuoYao.h"
#include "mv/ports/NpcPort.h"
#include "stage/display/Sprite.h"

namespace mv {

namespace {

std::string effectOf(const std::string& name) {
    if (name.starts_with("diaoyu")) return "effect/diao_yu_place";
    return game::UtilsStr::getIdFromRid(name) == "hq_xc" ? "effect/xian_cao_hd" : "";
}

}  // namespace

SceneOp::SceneOp() = default;
SceneOp::~SceneOp() = default;

void SceneOp::onMade() {
    // The square reaches from -56 to 54 on both axes, and hoverTest() works on the area drawn from
    // it.
    setOutline({-56, -56, 110, 110});
    iDepth = DEFAULT_DEPTH;
    area_ = make<Sprite>();
    area_->graphics().fill(0, 0).rect(outline().x, outline().y, outline().width, outline().height);
    area_->setHandCursor(true);
    add(area_);
    listenForHover(*area_);
    effect_ = make<game::JtSprite>();
    // The effect lies above the area, so it must let the pointer through or it would cover the
    // place it decorates.
    effect_->setTakesPointer(false);
    effect_->setInsideTakesPointer(false);
    add(effect_);
}

void SceneOp::processFlags() {
    if (data()->flag("no_manul")) setDisplay(false);
    const std::string effect = effectOf(name());
    hasEffect_ = !effect.empty();
    if (!hasEffect_) return;
    effect_->create(effect);
    effect_->setPlaying(inView());
}

void SceneOp::onEnterView() {
    if (hasEffect_) effect_->setPlaying(true);
}

void SceneOp::onLeaveView() { effect_->setPlaying(false); }

bool SceneOp::hoverTest() { return clickable() && area_->bounds().contains(area_->pointer()); }

void SceneOp::onDispose() {
    // Cleared first, so that a later onEnterView() does not start the disposed effect.
    hasEffect_ = false;
    effect_->dispose();
    leaveWorld();
}

void SceneOp::fire() {
    NpcPort::inst().runOperation(data());
    if (data()->str("id") == "hshy") HeiSeHuoYao::show();
}

}  // namespace mv
