#pragma once
#include <string_view>

#include "game/jta/AniBitmap.h"

namespace game {

// An animated bitmap that takes its animation from the cache.
class JtBitmap : public AniBitmap {
public:
    using AniBitmap::AniBitmap;

    // Fetches nothing yet. High priority is for the player's own character.
    void setSource(std::string_view path, bool highPriority = false);
    void load();
    void unload() { setDef(nullptr); }
};

}  // namespace game
