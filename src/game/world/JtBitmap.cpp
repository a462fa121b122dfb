/*
 * Takes an animation from AnimationManager by its path in setSource(), and has its file fetched
 * only in load().
 */
#include "game/world/JtBitmap.h"

#include "game/world/AnimationManager.h"

namespace game {

void JtBitmap::setSource(std::string_view path, bool highPriority) {
    setDef(AnimationManager::inst().getAnimation(path));
    if (highPriority) def()->decodeFirst();
}

void JtBitmap::load() {
    if (defined()) AnimationManager::inst().loadAnimation(def()->id);
}

}  // namespace game
