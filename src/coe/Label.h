#pragma once
#include "stage/text/TextField.h"

namespace coe {

using namespace stage;

// The text of a control, in the toolkit's font. Presses go through it to the control, except on texts
// with markup, which may hold links. One line high, at first. What is too long is written smaller.
class Label : public TextField {
public:
    explicit Label(double size, uint32_t color, Align align = Align::left, bool bold = true);

    void show(std::string_view text);
    void showMarkup(std::string_view markup);
    void setColor(uint32_t color);
    // Between the top and the bottom of something so high.
    void centerIn(double height);

    // The height of a field with one line of that size.
    static double lineHeight(double size);
};

}  // namespace coe
