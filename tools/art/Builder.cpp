/*
 * Turns the symbols of a layout into trees of nodes with pixel positions and picture numbers, one
 * root for each symbol and screen class that needs its own. build() first notes all symbols by
 * name, then root() finds or makes each one through make(), clip() and add(). An element that uses
 * another symbol leads from add() back to root(), so symbols can be made before their turn;
 * file_.symbols sees to it that each is made once. place() works out the boxes, and look() asks
 * the skins for pictures of the fitting size. The first class of the theme is the largest, and all
 * scales are relative to it.
 */
#include "Builder.h"

#include <algorithm>
#include <cmath>

using stage::ArtFile;
using Flag = ArtFile::Flag;

namespace {

constexpr double lineHeight = 1.18;  // of the font, in its size
constexpr double textMargin = 2;     // around the text of a field
constexpr double smallestFont = 9;
constexpr double fullest = 0.74;  // of a box may be filled by its caption

// Roughly; Chinese characters are as wide as high.
double widthOf(const std::string& text, double fontSize) {
    double width = 0;
    // Counts UTF-8 by its first bytes: ASCII is 0.56 wide, a byte from 0xC0 up begins a wider
    // character, and those between only continue one and add nothing. An "A" with one Chinese
    // character gives 1.56, at size 20 thus 31.2.
    for (unsigned char byte : text)
        if (byte < 0x80)
            width += 0.56;
        else if (byte >= 0xC0)
            width += 1;
    return width * fontSize;
}

}  // namespace

void Builder::build() {
    // All names must be known before the first root(), as a symbol may use one that is written
    // further down. The pointers lead into the layout, which must outlive the builder's work.
    for (const Element& symbol : layout_.symbols) written_[symbol.name] = &symbol;
    for (const Element& symbol : layout_.symbols) {
        const ScreenClass& largest = theme_.classes.front();
        root(symbol.name, largest, symbol.mark);
        // A name that ends in a class was written by hand for that class alone. The others get one
        // root name for each class, and root() prefers a version written by hand where there is
        // one.
        if (Theme::endsInClass(symbol.name)) continue;
        for (const ScreenClass& screen : theme_.classes) root(symbol.name + screen.suffix, screen, symbol.mark);
    }
}

uint32_t Builder::root(const std::string& symbol, const ScreenClass& screen, const YAML::Mark& asker) {
    if (auto made = file_.symbols.find(symbol); made != file_.symbols.end()) return made->second;
    // making_ holds the symbols begun but not finished, the outermost first. Meeting one of them
    // again would otherwise recurse without end.
    if (std::ranges::find(making_, symbol) != making_.end()) fail(asker, "the symbol " + symbol + " contains itself");
    making_.push_back(symbol);
    uint32_t result;
    if (auto written = written_.find(symbol); written != written_.end()) {
        const ScreenClass& own = classOf(symbol);
        // Written by hand for its class, so its places hold as they are, at scale 1, while its
        // skins still shrink from the largest class.
        result = make(*written->second, {&own, 1, scaleOf(*written->second, own)});
    } else {
        // The minimum keeps the length from wrapping below zero when the name is shorter than the
        // suffix. Whether the name really ends in it is checked only afterwards.
        std::string plain = symbol.substr(0, symbol.size() - std::min(symbol.size(), screen.suffix.size()));
        written = written_.find(plain);
        if (!symbol.ends_with(screen.suffix) || written == written_.end()) fail(asker, "there is no symbol " + symbol);
        // Nothing would differ from the plain symbol here, so both names get the same root number.
        bool same = &screen == &theme_.classes.front() || written->second->scaling == Element::Scaling::never;
        double scale = scaleOf(*written->second, screen);
        result = same ? root(plain, theme_.classes.front(), asker) : make(*written->second, {&screen, scale, scale});
    }
    making_.pop_back();
    file_.symbols[symbol] = result;
    return result;
}

double Builder::scaleOf(const Element& symbol, const ScreenClass& screen) const {
    const ScreenClass& largest = theme_.classes.front();
    if (symbol.scaling == Element::Scaling::finger) return screen.finger / largest.finger;
    if (symbol.scaling == Element::Scaling::text) return screen.fonts.at("small") / largest.fonts.at("small");
    // The smaller ratio, so that the whole still fits: from 1000 x 800 to 500 x 600 it is 0.5, not
    // 0.75.
    return std::min(screen.width / largest.width, screen.height / largest.height);
}

const ScreenClass& Builder::classOf(const std::string& symbol) const {
    for (const ScreenClass& screen : theme_.classes)
        if (symbol.ends_with(screen.suffix)) return screen;
    // A name without a class counts as written for the largest.
    return theme_.classes.front();
}

uint32_t Builder::make(const Element& symbol, const Target& target) {
    // A root is not anchored, as it has no screen around it; whoever uses it is placed instead.
    Box box = place(symbol, target, false);
    Node node = symbol.picture ? picture(symbol, target, box) : clip(symbol, target, box);
    // Name and position belong to the use of a symbol, not to the symbol itself.
    node.name.clear();
    node.x = node.y = 0;
    file_.roots.push_back(std::move(node));
    // Taken only after the node is added: making it may have added the roots of the symbols it
    // uses, which come before it.
    return uint32_t(file_.roots.size() - 1);
}

// What is written for the class goes first: four numbers give the whole box, two only its corner,
// with the size from `sizes` or scaled. Without them the box is derived from the measures for the
// largest class.
Builder::Box Builder::place(const Element& element, const Target& target, bool anchored) const {
    const ScreenClass& largest = theme_.classes.front();
    anchored = anchored && target.scale != 1;  // what was written for its class stands where it should
    // Scales a distance from the edge or centre that the element is anchored to.
    auto scaled = [&](double at, int anchor, double from, double to) {
        // Anchor 0 measures from the near edge, 1 from the centre, 2 from the far edge. With
        // anchor 2, 900 of 1000 becomes 600 + (900 - 1000) * 0.5 = 550 on a screen of 600: half
        // the distance from the same edge. Without anchoring it would be 450.
        return anchored ? to * anchor / 2 + (at - from * anchor / 2) * target.scale : at * target.scale;
    };
    // Makes a size follow the skins where places do not scale: at scale 1 and skinScale 0.5 a
    // width of 100 becomes 50. In derived symbols both scales are equal and this is 1. A size of
    // the element's own stays out of it.
    double grown = element.ownSize ? 1 : target.skinScale / target.scale;
    const auto size = element.sizes.find(target.screen->suffix);
    const bool sized = size != element.sizes.end();
    if (auto own = element.places.find(target.screen->suffix); own != element.places.end()) {
        const std::vector<double>& at = own->second;
        if (at.size() == 4) return {at[0], at[1], at[2], at[3]};
        if (sized) return {at[0], at[1], size->second[0], size->second[1]};
        return {at[0], at[1], std::round(element.width * target.scale * grown),
                std::round(element.height * target.scale * grown)};
    }
    double left = std::round(scaled(element.x, element.anchorX, largest.width, target.screen->width));
    double top = std::round(scaled(element.y, element.anchorY, largest.height, target.screen->height));
    if (sized) return {left, top, size->second[0], size->second[1]};
    // The edges are rounded, not the width, so that neighbours still touch. At scale 0.5, x 1 and
    // width 3 reach from 1 to 2, where an element at x 4 begins; a width rounded by itself would
    // be 2 and overlap it.
    double right =
        std::round(scaled(element.x + element.width * grown, element.anchorX, largest.width, target.screen->width));
    double bottom =
        std::round(scaled(element.y + element.height * grown, element.anchorY, largest.height, target.screen->height));
    return {left, top, right - left, bottom - top};
}

void Builder::add(const Element& element, const Target& target, const Box& box, std::vector<Node>& to) {
    if (element.text) {
        if (!element.frames.front().empty()) {
            to.push_back(picture(element, target, box));
            // The name goes to the text alone, so that code looking for it finds the field and not
            // its background.
            to.back().name.clear();
        }
        to.push_back(text(element, target, box, element.captions.empty() ? "" : element.captions.front()));
        return;
    }
    if (!element.uses.empty()) {
        Node use = common(element, box);
        use.kind = ArtFile::Kind::use;
        // A use without a class follows the class being made; one that names a class keeps it on
        // all screens.
        bool derived = !Theme::endsInClass(element.uses);
        use.root = root(derived ? element.uses + target.screen->suffix : element.uses, *target.screen, element.mark);
        to.push_back(std::move(use));
        return;
    }
    // What code cannot reach and never changes can be a plain picture.
    bool plain = element.name.empty() && element.frames.size() == 1 && !element.frames.front().empty() &&
                 element.children.empty() && element.captions.empty() && element.icon.empty() && !element.pressable &&
                 !element.plays && !element.centered;
    to.push_back(plain ? picture(element, target, box) : clip(element, target, box));
}

Builder::Node Builder::picture(const Element& element, const Target& target, const Box& box) {
    if (element.frames.size() != 1 || element.frames.front().empty()) fail(element.mark, "a picture needs a skin");
    Node node = common(element, box);
    node.kind = ArtFile::Kind::picture;
    node.frames = looks(element, element.frames, target, box);
    return node;
}

Builder::Node Builder::common(const Element& element, const Box& box) const {
    Node node;
    node.name = element.name;
    node.x = float(box.x);
    node.y = float(box.y);
    node.width = float(box.width);
    node.height = float(box.height);
    node.alpha = float(element.alpha);
    node.firstFrame = uint16_t(element.firstFrame);
    node.lastFrame = uint16_t(element.lastFrame);
    node.set(Flag::hidden, element.hidden);
    node.set(Flag::untouched, element.untouched);
    return node;
}

Builder::Node Builder::clip(const Element& element, const Target& target, const Box& box) {
    Node node = common(element, box);
    node.set(Flag::pressable, element.pressable);
    node.set(Flag::solid, element.solid);
    node.set(Flag::plays, element.plays);
    if (element.centered) {
        // The origin moves to the middle and the node with it, while the children are moved back
        // at the end, so nothing shifts. With x 10 and width 51 the origin is 26 and the node
        // stands at 36; a child at 0 goes to -26, which is 10 again.
        node.originX = float(std::round(box.width / 2));
        node.originY = float(std::round(box.height / 2));
        node.x += node.originX;
        node.y += node.originY;
    }
    node.frames = looks(element, element.frames, target, box);
    node.over = looks(element, element.over, target, box);
    node.down = looks(element, element.down, target, box);

    // Only children of an element that stands for the screen are anchored, because anchoring
    // measures against the edges of the screen.
    for (const Element& child : element.children)
        add(child, target, place(child, target, element.screen), node.children);
    if (!element.icon.empty()) {
        // The icon keeps the proportions of its skin and is not stretched to the box.
        Skins::Size size = skins_.size(element.icon);
        double width = std::round(size.width * target.skinScale), height = std::round(size.height * target.skinScale);
        Node icon;
        icon.kind = ArtFile::Kind::picture;
        icon.x = float(std::round((box.width - width) / 2));
        // Above a caption that has its place in the lower half.
        double below = element.captions.empty() ? 0 : element.inset[1] * target.skinScale;
        // In a box 100 high, a caption starting at 70 leaves a room of 70, and an icon 40 high
        // gets y 15. A caption starting at 30 is ignored, and the icon stands in the middle of the
        // box, at y 30.
        double room = below > box.height / 2 ? below : box.height;
        icon.y = float(std::round((room - height) / 2));
        icon.width = float(width);
        icon.height = float(height);
        icon.frames = {look(element, element.icon, target, {0, 0, width, height})};
        node.children.push_back(std::move(icon));
    }
    addCaptions(element, target, node);
    // Comes last, so that the icon and the captions are moved as well.
    for (Node& child : node.children) {
        child.x -= node.originX;
        child.y -= node.originY;
    }
    return node;
}

// The text on a clip: one field, which code may reach by the label's name, or one for each frame.
void Builder::addCaptions(const Element& element, const Target& target, Node& clip) {
    std::vector<std::string> captions = element.captions;
    // A label with a name but no caption still gets an empty field, for code to fill.
    if (captions.empty() && !element.captionName.empty()) captions = {""};
    for (size_t i = 0; i < captions.size(); ++i) {
        // The copy carries font, insets and colours. What the clip itself already has, such as
        // being hidden or its alpha, is reset, or it would apply to the text once more.
        Element label = element;
        label.name = captions.size() == 1 ? element.captionName : "";
        // Frames count from 1: of three captions the second shows in frame 2 only. A single one
        // keeps 0 and is tied to no frame.
        label.firstFrame = label.lastFrame = captions.size() == 1 ? 0 : int(i + 1);
        label.hidden = false;
        label.untouched = true;
        label.alpha = 1;
        label.framed = true;
        clip.children.push_back(text(label, target, {0, 0, clip.width, clip.height}, captions[i]));
    }
}

Builder::Node Builder::text(const Element& element, const Target& target, const Box& box, const std::string& caption) {
    const auto& fonts = target.screen->fonts;
    // A size written on the element shrinks with the symbol. A named one comes from the fonts of
    // the class, which already fit it, and is not scaled.
    double size = element.fontSize * target.scale;
    if (!element.fontSize) {
        auto font = fonts.find(element.fontName);
        if (font == fonts.end()) fail(element.mark, "there is no font size '" + element.fontName + "'");
        size = font->second;
    }
    Box inner{box.x + element.inset[0] * target.skinScale, box.y + element.inset[1] * target.skinScale,
              box.width - (element.inset[0] + element.inset[2]) * target.skinScale,
              box.height - (element.inset[1] + element.inset[3]) * target.skinScale};
    // An empty field keeps its size, as its text is not known yet, and one with several lines is
    // not shrunk to a line.
    if (!caption.empty() && !element.multiline) {
        double room = inner.width - 2 * textMargin, width = widthOf(caption, size);
        // The width grows evenly with the size, so one ratio is enough. Ten ASCII letters at 30
        // are 168 wide; in a room of 100 the size becomes 17.8, and 17 after rounding down.
        size = std::min(size, size * room / width);
        if (element.framed) size = std::min(size, inner.height * fullest);
    }
    // The lower limit comes last and wins, even if the caption then does not fit, or if the insets
    // leave no room at all.
    size = std::max(smallestFont, std::floor(size));
    if (!element.multiline) {
        // The field is as high as its line, in the middle of the box.
        double height = std::ceil(size * lineHeight + 2 * textMargin);
        // Size 17 needs 17 * 1.18 + 4, rounded up 25. In a frame that is cut to the inner height;
        // without one the field may stand out equally above and below.
        if (element.framed) height = std::min(height, inner.height);
        inner.y += (inner.height - height) / 2;
        inner.height = height;
    }
    Node node = common(element, {std::round(inner.x), std::round(inner.y), std::max(0.0, std::round(inner.width)),
                                 std::round(inner.height)});
    node.kind = ArtFile::Kind::text;
    if (element.name.empty()) node.set(Flag::untouched, true);
    node.set(Flag::bold, element.bold);
    node.set(Flag::editable, element.editable);
    node.set(Flag::multiline, element.multiline);
    node.set(Flag::password, element.password);
    node.text = caption;
    node.allowed = element.allowed;
    node.fontSize = float(size);
    node.align = uint8_t(element.align);
    node.maxLength = uint16_t(element.maxLength);
    node.colors = element.colors;
    return node;
}

std::vector<uint32_t> Builder::looks(const Element& element, const std::vector<std::string>& skins,
                                     const Target& target, const Box& box) {
    std::vector<uint32_t> looks;
    // Spreads the steps over the skins by whole division: with 8 steps, 4 skins start at 0, 2, 4
    // and 6.
    for (size_t i = 0; i < skins.size(); ++i)
        looks.push_back(
            look(element, skins[i], target, box, int(i) * element.steps / int(skins.size()), element.steps));
    return looks;
}

uint32_t Builder::look(const Element& element, const std::string& skin, const Target& target, const Box& box, int step,
                       int steps) {
    // A frame without a skin keeps its place in the list, so that the numbers of the later ones
    // still hold.
    if (skin.empty()) return ArtFile::none;
    try {
        return skins_.picture({skin, element.tint, step, steps, target.skinScale, box.width, box.height});
    } catch (const stage::Error& error) {
        // The skins do not know where in the layout they were asked for, so the error is thrown
        // again with that place.
        fail(element.mark, error.what());
    }
}
