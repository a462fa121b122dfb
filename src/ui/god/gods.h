#pragma once
#include <string>
#include <vector>

#include "stage/base/Value.h"
#include "stage/display/Container.h"

// How all windows show a god, by a record of the server.
namespace ui {

using namespace stage;

// The target of requests that can also be for the player, a pet or a mount.
constexpr int ofGod = 3;
// His `status`; at all other times he rests.
constexpr int POSSESSING = 1, FIGHTING = 2;

// His definition.
std::string godKind(const Value& god);
// That of his kind when he has none of his own.
std::string godName(const Value& god);

// All of the player's gods, whom the server lists in three groups.
std::vector<Value> allGods(const Value& groups);

// From 0 for a god without stars to 5 for one who has all twenty.
int godTier(int stars);
// Markup: "[仙]" in the colour of the tier, nothing for tier 0; the name in the colour of how rare he is; and both.
// Where gods spar, the third tier is darker.
std::string tierMarkup(const Value& god, const char* thirdTier = "#0000ff");
std::string plainNameMarkup(const Value& god);
std::string nameMarkup(const Value& god, const char* thirdTier = "#0000ff");
// Writes such markup into the panel's "name_txt".
void showName(const Container& panel, const Value& god, const std::string& markup);
// So many stars shine in a clip of the panel.
void showStars(const Container& panel, std::string_view clip, const Value& stars);

}  // namespace ui
