/*
 * Draws names and titles into an image of fixed size through one text field that all labels share.
 * The setters store their value and call changed(), which either draws at once or clears updated_,
 * so that a later update() does it. Drawing runs from updateNow() through internalUpdate(), which
 * builds the markup, to drawText(), which scales and centers it.
 */
#include "game/world/addin/Label.h"

#include <algorithm>
#include <cmath>

#include "game/utils/UtilsStr.h"
#include "game/world/thing/Thing.h"
#include "stage/base/Numbers.h"

namespace game {

namespace {

DropShadow edge(double angle) {
    return {.distance = 1, .angle = angle, .color = 0x3D1F10, .alpha = 1, .blurX = 1, .blurY = 1, .strength = 10};
}

std::string colored(const std::string& text, const std::string& color) {
    return "[color=" + color + "]" + text + "[/color]";
}

}  // namespace

Filters Label::cfg_textFilters = {edge(45), edge(222)};
TextFormat Label::cfg_textFormat = {
    .font = "Tahoma", .size = 12, .color = 0x80FF4D, .bold = false, .align = Align::center, .leading = 3};

TextField& Label::field() {
    // The Ref is allocated and never deleted, so the field outlives all static objects. Format and
    // filters are taken over on the first call; replacing the cfg_ values later does not reach the
    // field.
    static TextField& shared = *[] {
        auto field = new Ref<TextField>(make<TextField>());
        (*field)->setMultiline(true);
        // The edges take time, so they are drawn around the text only, not around all of the label.
        (*field)->setFitsText(true);
        (*field)->setDefaultFormat(cfg_textFormat);
        (*field)->setFilters(cfg_textFilters);
        return field->get();
    }();
    return shared;
}

void Label::init() {
    // The static runs staticInit() for the very first label only, whatever its class. It has to
    // come before the image is made, since it may change the label's size.
    static const bool prepared = (staticInit(), true);
    static_cast<void>(prepared);
    setTakesPointer(false);
    setInsideTakesPointer(false);
    image_ = make<Image>(cfg_labelWidth, cfg_labelHeight);
    view_ = make<Bitmap>(image_);
    add(view_);
    setX(-cfg_labelWidth / 2);
}

void Label::setNameAndTitle(const std::string& name, const std::string& title) {
    name_ = name;
    title_ = title;
    changed();
}

void Label::setColor(const std::string& color) {
    color_ = color;
    changed();
}

void Label::setTitleColor(const std::string& color) {
    titleColor_ = color;
    changed();
}

void Label::setVisible(bool visible) {
    if (visible)
        add(view_);
    else
        view_->removeFromParent();
    Container::setVisible(visible);
}

void Label::changed() {
    // A label without an owner, out of view or on a creature only notes the change, so several
    // setters in a row cost a creature one drawing.
    if (iOwner && iOwner->inView() && !iOwner->critter())
        updateNow();
    else
        updated_ = false;
}

bool Label::update() {
    if (updated_) return false;
    updateNow();
    return true;
}

void Label::updateNow() {
    updated_ = true;
    // Without this the new text would be drawn over the old one. When name and title are both
    // empty, the image stays blank and contentHeight_ stays 0.
    image_->fill(image_->rect(), 0);
    contentHeight_ = 0;
    if (!name_.empty() || !title_.empty()) internalUpdate();
}

void Label::internalUpdate() {
    std::string text = colored(name_, color_);
    if (!title_.empty()) text += "\n" + colored(title_, titleColor_);
    drawText(UtilsStr::markupOf(text));
}

void Label::drawText(const std::string& markup) {
    constexpr int air = 5, edges = 4;
    field().setMarkup(markup);
    // A long name is written smaller: without its ends it would be another one.
    const double scale = std::min(1., (cfg_labelWidth - edges) / field().width());
    // At a label width of 200, a text 392 wide gets scale 196 / 392 = 0.5 and left 2; one 100 wide
    // keeps scale 1 and gets left 50.
    const double left = std::round((cfg_labelWidth - field().width() * scale) / 2);
    image_->draw(field(), {.matrix = {.a = scale, .d = scale, .tx = left}});
    contentHeight_ = whole(field().textHeight() * scale + air);
}

}  // namespace game
