#pragma once
#include <cstdint>
#include <optional>
#include <string>

namespace stage {

enum class Align { left, center, right };

// How characters and their paragraph look. Each property may be unset: applied to a range, a format
// changes only what it sets; read from a range, it holds what all its characters share. Alignment,
// margins, indent and leading belong to whole paragraphs.
struct TextFormat {
    std::optional<std::string> font;  // a list separated by commas: the first installed one wins
    std::optional<double> size;       // pixels
    std::optional<uint32_t> color;
    std::optional<bool> bold, italic, underline;
    std::optional<std::string> url, target;  // a link and the window it opens in
    std::optional<Align> align;
    std::optional<double> leftMargin, rightMargin, indent;
    std::optional<double> leading;        // added below each line
    std::optional<double> letterSpacing;  // added behind each character
    std::optional<bool> kerning;

    // This format with everything set that the other one sets.
    TextFormat with(const TextFormat& other) const;
    // What both formats have alike; the rest is unset.
    TextFormat shared(const TextFormat& other) const;
    // Only the properties that belong to whole paragraphs.
    TextFormat ofParagraph() const;
    friend bool operator==(const TextFormat&, const TextFormat&) = default;
};

}  // namespace stage
