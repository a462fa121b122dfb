#pragma once
#include <memory>
#include <optional>

#include <pango/pangocairo.h>

#include "stage/text/TextFormat.h"

namespace stage {

// A font at a size, ready for Pango. Its line metrics depend on the size alone, so that a line keeps
// its height whether it holds Chinese, Latin or both.
struct TextFont {
    PangoFontDescription* description;
    double ascent, height;

    // Kept for the whole run; unknown fonts give the standard one.
    static const TextFont& find(const TextFormat& format);

    // The advance of an ideographic space, measured when it is first asked for.
    double fullWidth() const;

private:
    mutable std::optional<double> fullWidth_;
};

// A format with every property set, and its font. Texts share their styles.
struct TextStyle {
    explicit TextStyle(const TextFormat& full) : format(full), font(TextFont::find(full)) {}
    TextStyle(const TextStyle&) = delete;

    // The style of new text fields.
    static const std::shared_ptr<const TextStyle>& standard();

    const TextFormat format;
    const TextFont& font;

    // Whether text is laid out alike in both.
    bool sameShape(const TextStyle& other) const;
};
using StyleRef = std::shared_ptr<const TextStyle>;

// The one context in which all text is laid out.
PangoContext* textContext();

}  // namespace stage
