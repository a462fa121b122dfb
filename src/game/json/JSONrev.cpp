/*
 * Makes a new encoder or decoder for each call, so no depth, count or cached key carries over.
 */
#include "game/json/JSONrev.h"

#include "game/json/JSONDecoder.h"
#include "game/json/JSONEncoder.h"

namespace game {

std::string JSONrev::encode(const stage::Value& value) { return JSONEncoder().encode(value); }

stage::Value JSONrev::decode(std::string_view text, const stage::Record* keyMap) {
    return JSONDecoder(text, keyMap).decode();
}

}  // namespace game
