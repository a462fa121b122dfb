#pragma once
#include <string>
#include <string_view>

// Texts come from people, too. Pango takes a time that grows with the square of some of them; these keep it short.
namespace stage::longtext {

// For each line Pango looks through all of a text that it cannot break, so it is given pieces. The end of that from a
// position on: behind a blank if there is one, and rather not between a letter and its accents.
size_t pieceEnd(std::string_view text, size_t from);

// In one line Pango measures each tab from the line's start, and each change between writing to the right and to the
// left sorts the line. Whether there are too many.
bool isTangled(std::string_view text);
// Blanks of the same length in bytes take the place of what tangles.
void untangle(std::string& text);

}  // namespace stage::longtext
