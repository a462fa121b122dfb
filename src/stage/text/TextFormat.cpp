/*
 * Combines formats property by property through eachProperty(), so a property added to TextFormat
 * must be listed there too or with() and shared() will pass over it.
 */
#include "stage/text/TextFormat.h"

namespace stage {

namespace {

// Every property once: calls with the same member of both formats.
template <class F>
void eachProperty(TextFormat& a, const TextFormat& b, F call) {
    call(a.font, b.font);
    call(a.size, b.size);
    call(a.color, b.color);
    call(a.bold, b.bold);
    call(a.italic, b.italic);
    call(a.underline, b.underline);
    call(a.url, b.url);
    call(a.target, b.target);
    call(a.align, b.align);
    call(a.leftMargin, b.leftMargin);
    call(a.rightMargin, b.rightMargin);
    call(a.indent, b.indent);
    call(a.leading, b.leading);
    call(a.letterSpacing, b.letterSpacing);
    call(a.kerning, b.kerning);
}

}  // namespace

TextFormat TextFormat::with(const TextFormat& other) const {
    TextFormat result = *this;
    eachProperty(result, other, [](auto& mine, const auto& given) {
        // An unset property leaves the old value, so with() can't unset anything.
        if (given) mine = given;
    });
    return result;
}

TextFormat TextFormat::shared(const TextFormat& other) const {
    TextFormat result = *this;
    eachProperty(result, other, [](auto& mine, const auto& given) {
        // Unset differs from every value: size 12 against no size gives no size, and further calls
        // to shared() can't bring it back.
        if (mine != given) mine.reset();
    });
    return result;
}

TextFormat TextFormat::ofParagraph() const {
    return {.align = align, .leftMargin = leftMargin, .rightMargin = rightMargin, .indent = indent, .leading = leading};
}

}  // namespace stage
