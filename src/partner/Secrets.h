#pragma once
#include <initializer_list>
#include <string>
#include <string_view>

#include "stage/base/Value.h"

// What only the player, the game and its servers may know.
namespace partner {

using namespace stage;

// As 32 small hexadecimal digits.
std::string md5(std::string_view text);

// Signs a request to the entry server: the values, in the order that the request fixes, and the key.
std::string ckey(std::initializer_list<std::string_view> values, std::string_view key);

// What a server or a channel said, for the log: without tokens, passwords and signed parts.
std::string loggable(const Value& said);

}  // namespace partner
