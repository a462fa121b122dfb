/*
 * Draws a button from stretched pictures and sizes it by the length of its caption. setText()
 * picks a width step, showPicture() fetches the picture for the current kind and size, and
 * layOut() fits the caption and touch area to it, so the picture has to be set first. A press
 * shows the second picture until the press ends anywhere on the stage.
 */
#include "coe/AutoFitButton.h"

#include <map>
#include <tuple>

#include "coe/Anywhere.h"
#include "coe/CoeAssets.h"
#include "coe/CoeConfig.h"
#include "coe/Form.h"
#include "stage/base/Numbers.h"
#include "stage/base/Utf.h"

namespace coe {

namespace {

constexpr Rect grid{37, 10, 76, 19};  // the part of the pictures that is stretched

int stepFor(int characters) { return characters <= 2 ? 2 : characters <= 4 ? 4 : characters <= 6 ? 6 : 8; }

}  // namespace

int AutoFitButton::getButtonHeight() { return CoeConfig::SMALL_FONT_SIZE + CoeConfig::SMALL_FONT_SIZE / 2 + 8; }

// Three characters fall into step 4, which gives five font sizes plus 8 pixels.
int AutoFitButton::widthFor(int characters) { return CoeConfig::SMALL_FONT_SIZE * (stepFor(characters) + 1) + 8; }

const AutoFitButton::Pictures& AutoFitButton::pictures() const {
    // Shared by all buttons and filled on demand. References into a std::map stay valid when
    // entries are added, so returning one is sound.
    static std::map<std::tuple<Kind, int, int>, Pictures> made;
    const int width = width_ ? width_ : widthFor(iStep), height = height_ ? height_ : getButtonHeight();
    Pictures& pictures = made[{kind_, width, height}];
    if (!pictures.released) {
        const std::string symbol = kind_ == Kind::main ? "主按钮底" : kind_ == Kind::quiet ? "次按钮底" : "按钮底";
        auto scaled = [&](const char* frame) {
            return CoeAssets::image(symbol + frame)->nineSlice(grid, width, height);
        };
        pictures = {scaled("01.png"), scaled("02.png")};
    }
    return pictures;
}

void AutoFitButton::onMade() {
    iPicture = make<Bitmap>();
    add(iPicture);
    const bool large = flags_ & Form::LARGE_FONT;
    iCaption = make<Label>(large ? CoeConfig::LARGE_FONT_SIZE : CoeConfig::SMALL_FONT_SIZE,
                           CoeConfig::BUTTON_TEXT_COLOR, Align::center);
    iCaption->setWidth(0);
    iCaption->setFilters(CoeConfig::BUTTON_TEXT_FILTERS);
    add(iCaption);
    setHandCursor(true);
    listen(PointerEvent::PRESS, {this, &AutoFitButton::onPress});
}

void AutoFitButton::setText(const std::string& text) {
    const int step = stepFor(static_cast<int>(utf::length(text)));
    if (step != iStep) {
        iStep = step;
        showPicture(false);
        layOut();
    }
    iCaption->show(text);
}

void AutoFitButton::layOut() {
    // Without a caption there is no picture to measure. Sizes set before then are only stored, and
    // take effect with the first text.
    if (iStep == 0) return;
    iCaption->setWidth(width());
    iCaption->centerIn(height());
    // The room between two lines of a form belongs to both.
    constexpr double reach = CoeConfig::FORM_LINE_MARGIN / 2.0;
    // This unseen rectangle catches touches above and below the picture.
    graphics().clear().fill(0, 0).rect(0, -reach, width(), height() + 2 * reach);
}

void AutoFitButton::setWidth(double width) {
    width_ = whole(width);
    showPicture(false);
    layOut();
}

void AutoFitButton::setHeight(double height) {
    height_ = whole(height);
    showPicture(false);
    layOut();
}

void AutoFitButton::setKind(Kind kind) {
    kind_ = kind;
    showPicture(false);
}

void AutoFitButton::setEnabled(bool enabled) {
    setTakesPointer(enabled);
    setFilters(enabled ? Filters{} : Filters{CoeConfig::GRAY_FILTER});
    iCaption->setColor(enabled ? CoeConfig::BUTTON_TEXT_COLOR : CoeConfig::BUTTON_GRAY_TEXT_COLOR);
    iCaption->setFilters(enabled ? CoeConfig::BUTTON_TEXT_FILTERS : Filters{});
}

void AutoFitButton::showPicture(bool pressed) {
    if (iStep == 0) return;
    iPicture->setImage(pressed ? pictures().pressed : pictures().released);
}

void AutoFitButton::onPress() {
    showPicture(true);
    // The finger may leave the button before it lifts, so the end of the press is awaited on the
    // whole stage. Both listeners are dropped at whichever end comes first.
    for (Name end : {PointerEvent::RELEASE, PointerEvent::PRESS_TAKEN})
        listenAnywhere(end, {this, &AutoFitButton::onRelease});
}

void AutoFitButton::onRelease() {
    for (Name end : {PointerEvent::RELEASE, PointerEvent::PRESS_TAKEN})
        unlistenAnywhere(end, {this, &AutoFitButton::onRelease});
    showPicture(false);
}

}  // namespace coe
