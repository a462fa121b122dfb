/*
 * Gives an empty address for what is not a resource path and leaves the rest to locate(), which
 * subclasses override.
 */
#include "game/world/ResLocation.h"

#include "game/utils/Paths.h"

namespace game {

std::string ResLocation::getURL(const std::string& path) const {
    return isResourcePath(path) ? locate(path) : std::string();
}

std::string ResLocation::withSeparator(std::string path) {
    if (!path.empty() && !path.ends_with('/') && !path.ends_with('\\')) path += '/';
    return path;
}

}  // namespace game
