#pragma once
#include <string>

#include "game/world/AnimationManager.h"
#include "jta/AnimationWriter.h"

namespace test {

// A frame that is one rectangle, placed from the ground point.
inline jta::Frame block(int x, int y, int width, int height, uint32_t color = 0xFF3060A0) {
    return {x, y, width, height, stage::make<stage::Image>(width, height, color)->encodePng()};
}

// Gives the path an animation, as if it had been fetched. It still has to be decoded.
inline stage::Ref<game::AniDef> setFigure(const std::string& path, const std::vector<jta::Action>& actions) {
    game::AnimationManager& cache = game::AnimationManager::inst();
    stage::Ref<game::AniDef> figure = cache.getAnimation(path);
    cache.setAnimation(*figure, stage::make<stage::Blob>(jta::write({actions}).animation));
    figure->finishLoading();
    return figure;
}

}  // namespace test
