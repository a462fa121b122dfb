#pragma once
#include <string_view>

namespace game {

// What may be looked up or asked of the server: a relative path of plain segments that can neither
// leave the resource folder nor pass for another kind of address.
bool isResourcePath(std::string_view path);

// What may be unpacked: a name that stays within the target folder.
bool isPackedName(std::string_view name);

}  // namespace game
