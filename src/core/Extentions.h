#pragma once
#include <string>

#include "game/jta/AniDef.h"
#include "game/loader/BulkLoader.h"

namespace core {

// What the game does with resources as they arrive. The download manager and the cache of animations
// are given these handlers at start.
class Extentions {
public:
    // Definition tables go to Defs, asset libraries to SwfLib, by the `category` and `name` of the load.
    // It leaves every item to others, too. What cannot be read is an Error.
    static bool downloadContentHandler(game::LoadingItem& item);
    // Leaves out frames that make no difference on a small screen, and sets how fast the rest follow.
    static void AniContentHandler(game::AniDef& animation);

    // Where a data file or an asset library lies among the resources.
    static std::string getVersionedFilePath(const std::string& folder, const std::string& file) {
        return folder + "/" + file;
    }
};

}  // namespace core
