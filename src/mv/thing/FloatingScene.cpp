/*
 * Runs a floating scene within the world: it names the sources of its map, draws two thumbnails of
 * it, adds its effects and moves it between ground and sky. The thumbnails are made when the map
 * reports its image ready, and the effects are added in onPathReady. On disposal, leaping critters
 * are dealt with before the base class takes the scene down.
 */
#include "mv/thing/FloatingScene.h"

#include "core/Defs.h"
#include "game/world/WorldBase.h"
#include "game/world/map/AniMap.h"
#include "game/world/thing/CritterBase.h"
#include "mv/effect/hd/DoorOpen_s16.h"

namespace mv {

using namespace game;

void FloatingScene::onMade() {
    FloatingSceneBase::onMade();
    map()->listen(MapEvent::IMAGE_READY, {this, &FloatingScene::onImageReady});
}

void FloatingScene::onCreate() {
    FloatingSceneBase::onCreate();
    iSmallBmd = iNavBmd = nullptr;
    iSmallBmdOffset = iNavBmdOffset = {};
}

void FloatingScene::onDispose() {
    // The door effect needs the map, so it is started before the base disposal, and only if the
    // map is an AniMap.
    if (iDefId == "s76" && !world()->cleaningUp())
        if (auto* map = dynamic_cast<AniMap*>(this->map().get())) DoorOpen_s16::show(*map);
    if (!world()->cleaningUp()) landLeapers();
    iSmallBmd = iNavBmd = nullptr;
    FloatingSceneBase::onDispose();
}

// Who is just leaping down must not go with it.
void FloatingScene::landLeapers() {
    for (const Ref<Thing>& thing : world()->things()) {
        CritterBase* critter = thing->critter();
        if (critter && !critter->disposed() && critter->env() == childEnv()) critter->terminateFastMoving();
    }
}

void FloatingScene::setMapSource() { map()->load("maps/" + iDefId, "maps/floating/" + iDefId); }

void FloatingScene::onImageReady() {
    // The offsets are filled in by these calls and belong to the picture made with them.
    iSmallBmd = map()->createThumbnail(smallMapScale, iSmallBmdOffset);
    iNavBmd = map()->createThumbnail(navMapScale, iNavBmdOffset);
}

void FloatingScene::onPathReady() {
    Ref<Record> effects = core::Defs::all->get("scene_effect").record();
    // A missing scene_effect record or a scene without an entry in it adds nothing. The effects go
    // into childEnv(), the scene's own environment.
    if (const List* own = effects ? effects->list(iDefId) : nullptr) world()->addSceneEffectList(*own, childEnv());
}

void FloatingScene::setAttrValue(int code, int value) {
    constexpr int inSky = 13;
    if (code == inSky) shiftTo(value != 0 ? world()->skyEnv() : world()->mainEnv());
}

void FloatingScene::setEnv(Env* env) {
    FloatingSceneBase::setEnv(env);
    // This one is only seen by those who stand on it.
    const CritterBase* player = world()->player();
    if (iDefId == "s5" && player && player->env() != childEnv()) map()->removeFromParent();
}

}  // namespace mv
