/*
 * Picks and draws the silhouette that stands in while a creature's animation loads, and takes it
 * back into the pool afterwards.
 */
#include "mv/addin/LoadingSign.h"

#include "game/world/thing/Thing.h"
#include "mv/ThingType.h"
#include "mv/addin/CommonArt.h"

namespace mv {

Ref<LoadingSign> LoadingSign::getFor(const game::Thing& thing) {
    constexpr int female = 2;
    // The pet test comes first, so a pet's sex is not asked. Any sex other than 2 gets the male
    // figure.
    const char* symbol = thing.iType == PET                       ? "宠物加载剪影"
                         : thing.data()->integer("sex") == female ? "女形象加载剪影"
                                                                  : "男形象加载剪影";
    return game::Pool::getInstance<LoadingSign>(symbol);
}

void LoadingSign::onMade() {
    setTakesPointer(false);
    setInsideTakesPointer(false);
    setCached(true);
    add(commonArt(symbol_));
}

void LoadingSign::dispose() {
    removeFromParent();
    game::Pool::returns(this);
}

}  // namespace mv
