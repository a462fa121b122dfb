#pragma once
#include <string>
#include <vector>

#include "stage/text/TextFormat.h"

namespace stage {

// A part of a marked up text with what its tags say of it.
struct MarkupPart {
    std::string text;
    TextFormat format;
};

// Reads font, a, b, i, u, p and br tags and entities. Other tags give their content, and what is not
// well formed or nests too deeply is one part, as written.
std::vector<MarkupPart> readMarkup(std::string_view markup);

}  // namespace stage
