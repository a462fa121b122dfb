#pragma once
#include <map>
#include <string>
#include <vector>

namespace drawing {

enum class Tone { light, main, accent, deep };

// A part of a motif: path data around the middle, 36 pixels to each side. With a `line` it is a stroke so wide.
// Flat ones lie on what is beneath them, others stand out.
struct Piece {
    Tone tone;
    const char* path;
    float line = 0;
    bool flat = false;
};

// What the icons of skills show, by name.
const std::map<std::string, std::vector<Piece>>& motifs();

}  // namespace drawing
