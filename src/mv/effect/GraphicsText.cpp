/*
 * Draws a line of text as pictures into one fixed bitmap and centres it. setWord() clears the
 * canvas and turns the words into keys, and draw() puts each picture to the right of the last and
 * moves end_ on. glyph() finds the picture for a key, or writes the text itself where the common
 * library has none, and keeps it for later calls.
 */
#include "mv/effect/GraphicsText.h"

#include "core/SwfLib.h"
#include "game/utils/Constants.h"
#include "stage/base/Numbers.h"
#include "stage/base/TextHash.h"
#include "stage/text/TextField.h"

namespace mv {

using core::SwfLib;
using game::Constants;

namespace {

// For words that nobody has drawn.
Ref<Image> written(const std::string& text) {
    constexpr int air = 10;
    auto edge = [](double angle) {
        return DropShadow{
            .distance = 1, .angle = angle, .color = 0x3D1F10, .alpha = 1, .blurX = 1, .blurY = 1, .strength = 10};
    };
    auto field = make<TextField>();
    field->setFitsText(true);
    field->setDefaultFormat(
        {.font = Constants::DEFAULT_FONT, .size = Constants::LARGE_FONT_SIZE, .color = 0xFFFFFF, .italic = true});
    // Two one-pixel shadows in nearly opposite directions give the letters a dark edge on both
    // sides.
    field->setFilters({edge(45), edge(222)});
    field->setText(text);
    auto image = make<Image>(whole(field->textWidth()) + air, whole(field->textHeight()) + air);
    image->draw(*field);
    return image;
}

const Image& glyph(const std::string& key) {
    static auto& glyphs = *new TextMap<Ref<Image>>;
    Ref<Image>& image = glyphs[key];
    if (!image) {
        const bool drawn = SwfLib::common().ready() && !SwfLib::common().getClass(key).empty();
        // The first byte of a key names the set and is not written: "N" and a word gives the word.
        // An empty key would throw here.
        image = drawn ? SwfLib::common().createImage(key) : written(key.substr(1));
    }
    return *image;
}

}  // namespace

void GraphicsText::onMade() {
    view_ = make<Bitmap>(make<Image>(WIDTH, HEIGHT));
    add(view_);
}

void GraphicsText::setWord(const std::vector<std::string>& words, const std::string& glyphs) {
    Image& canvas = *view_->image();
    canvas.fill(canvas.rect(), 0);
    end_ = 0;
    const std::string set = glyphs.empty() ? "N" : glyphs;
    for (const std::string& word : words) {
        if (!word.starts_with('#')) {
            draw(word, 2);
            continue;
        }
        // "#+12" in set Y asks for "Y加", "Y1" and "Y2". It goes byte by byte, so the signs have to
        // be ASCII.
        for (char sign : word.substr(1))
            draw(set + (sign == '+' ? "加" : sign == '-' ? "减" : std::string(1, sign)), 1);
    }
    view_->setX((WIDTH - end_) / 2);
}

void GraphicsText::draw(const std::string& key, int gap) {
    const Image& picture = glyph(key);
    view_->image()->copyFrom(picture, picture.rect(), {double(end_), double((HEIGHT - picture.height()) / 2)}, true);
    end_ += picture.width() + gap;
}

}  // namespace mv
