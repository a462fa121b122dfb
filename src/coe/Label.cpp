/*
 * Sets up a text field as the caption of a control, one line high, with the height taken from a
 * measured sample. show() and showMarkup() also switch whether the text takes the pointer, so a
 * label that is used again follows its latest content.
 */
#include "coe/Label.h"

#include <cmath>
#include <map>

#include "coe/CoeConfig.h"

namespace coe {

Label::Label(double size, uint32_t color, Align align, bool bold) {
    setDefaultFormat({.font = CoeConfig::DEFAULT_FONT, .size = size, .color = color, .bold = bold, .align = align});
    setHeight(lineHeight(size));
    setShrinks(true);
    setTakesPointer(false);
}

// Measured once: to lay out every text of a long list only for this would take far too long.
double Label::lineHeight(double size) {
    static std::map<double, double> heights;
    // A new size enters the map as 0, which stands for not yet measured.
    double& height = heights[size];
    if (height == 0) {
        auto sample = make<TextField>();
        sample->setDefaultFormat({.font = CoeConfig::DEFAULT_FONT, .size = size});
        sample->setText("国");
        height = std::ceil(sample->textHeight() + 2 * margin);
    }
    return height;
}

// Rounds down to whole pixels: 19 in 30 gives 5, not 5.5.
void Label::centerIn(double height) { setY(std::floor((height - this->height()) / 2)); }

void Label::show(std::string_view text) {
    setText(text);
    setTakesPointer(false);
}

void Label::showMarkup(std::string_view markup) {
    setMarkup(markup);
    setTakesPointer(true);
}

void Label::setColor(uint32_t color) {
    setDefaultFormat({.color = color});
    setFormat({.color = color});
}

}  // namespace coe
