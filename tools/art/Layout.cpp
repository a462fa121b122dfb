/*
 * Turns the YAML of a theme and of a library's layout into trees of Element. An element is read
 * from a stack of layers: its own map first, then its kind, then the kinds which that is like.
 * find() takes a key from the nearest layer that has it, while places, sizes and children are
 * joined by rules of their own. The Theme must be complete before a Layout is read, since its
 * kinds and screen classes decide which keys are allowed. Layout::read() and readChild() call each
 * other down the tree and hand on the parent's box, tint and frame count.
 */
#include "Layout.h"

#include <algorithm>
#include <charconv>
#include <set>
#include <sstream>

#include "Skins.h"

namespace {

using Layers = std::vector<YAML::Node>;

// The file being read, for messages.
std::string reading;

// Since it does not return, functions with a result, such as as() and oneOf(), can end in it.
[[noreturn]] void fail(const YAML::Node& where, const std::string& text) {
    throw LayoutError(reading, where.Mark(), text);
}

YAML::Node load(const std::string& path) {
    reading = path;
    // A parse error knows its place in the file, which goes into the message. A file that cannot
    // be read has no such place, so that error names just the path.
    try {
        return YAML::LoadFile(path);
    } catch (const YAML::ParserException& error) {
        throw LayoutError(path, error.mark, error.msg);
    } catch (const YAML::BadFile&) {
        throw stage::Error(path + ": the file cannot be read");
    }
}

template <class T>
T as(const YAML::Node& node, const char* what) {
    // The conversion errors of yaml-cpp become a LayoutError with file and line. `what` completes
    // the sentence, as in "here should be a number".
    try {
        return node.as<T>();
    } catch (const YAML::Exception&) {
        fail(node, std::string("here should be ") + what);
    }
}
double number(const YAML::Node& node) { return as<double>(node, "a number"); }
// A key with nothing after it is null and reads as an empty text.
std::string text(const YAML::Node& node) { return node.IsNull() ? "" : as<std::string>(node, "a text"); }

std::vector<double> numbers(const YAML::Node& node, size_t least, size_t most) {
    // Both bounds are included. Places ask for 2 to 4 numbers, so a list of three passes here and
    // their readers refuse it afterwards.
    if (!node.IsSequence() || node.size() < least || node.size() > most)
        fail(node, "here should be a list of " + std::to_string(least) +
                       (least == most ? "" : " to " + std::to_string(most)) + " numbers");
    std::vector<double> values;
    for (const YAML::Node& item : node) values.push_back(number(item));
    return values;
}

std::vector<std::string> texts(const YAML::Node& node) {
    // A single text counts as a list of one. An empty list stays empty, and the caller decides
    // whether that will do.
    if (!node.IsSequence()) return {text(node)};
    std::vector<std::string> values;
    for (const YAML::Node& item : node) values.push_back(text(item));
    return values;
}

uint32_t color(const YAML::Node& node) {
    const std::string value = text(node);
    const char* end = value.data() + value.size();
    uint32_t color = 0;
    // The length is checked first, so there is a first character to look at. The digits must be
    // used up to the end: '#2e8b7a' gives 0x2E8B7A, but '#2e8b7g' stops at the g and is refused.
    if (value.size() != 7 || value[0] != '#' || std::from_chars(value.data() + 1, end, color, 16).ptr != end)
        fail(node, "a colour is written '#rrggbb'");
    return color;
}

// Gives the position of the text among the choices. Callers use it as a value, so the order of
// their list matters: for "scaling" it must be that of the enumerators of Element::Scaling.
int oneOf(const YAML::Node& node, const std::vector<std::string>& choices) {
    auto found = std::find(choices.begin(), choices.end(), text(node));
    if (found != choices.end()) return int(found - choices.begin());
    std::string all;
    for (const std::string& choice : choices) all += (all.empty() ? "" : ", ") + choice;
    fail(node, "'" + text(node) + "' is none of " + all);
}

// The first layer that has the key counts.
YAML::Node find(const Layers& layers, const char* key) {
    // What counts is that the key is there, not what it holds: a null in the element still hides
    // the value of its kind. The layers are const, so asking for a missing key does not add it.
    for (const YAML::Node& layer : layers)
        if (const YAML::Node node = layer[key]) return node;
    // An undefined node is false in a condition, which is how callers see that no layer has the
    // key.
    return YAML::Node(YAML::NodeType::Undefined);
}

// The words may come in either order, and a direction that is not named keeps its value. "bottom
// right" sets both anchors to 2, while "middle" alone leaves anchorX at 0.
void readAnchor(Element& element, const YAML::Node& node) {
    std::istringstream words(text(node));
    for (std::string word; words >> word;) {
        if (word == "left")
            element.anchorX = 0;
        else if (word == "center")
            element.anchorX = 1;
        else if (word == "right")
            element.anchorX = 2;
        else if (word == "top")
            element.anchorY = 0;
        else if (word == "middle")
            element.anchorY = 1;
        else if (word == "bottom")
            element.anchorY = 2;
        else
            fail(node, "an anchor is left, center or right and top, middle or bottom");
    }
}

void readLooks(Element& element, const Layers& layers) {
    // Kept for a clip given by its number of frames, which repeats this skin. So "skin" has to be
    // read before "frames".
    std::string skin;
    if (auto node = find(layers, "skin")) element.frames = {skin = text(node)};
    if (auto node = find(layers, "frames")) {
        if (node.IsSequence()) {
            element.frames = texts(node);
            // Later code relies on at least one frame: the counts of captions and colours and the
            // range of "on" are checked against it.
            if (element.frames.empty()) fail(node, "a clip needs a frame");
        } else {
            double count = number(node);
            // Checked before the number becomes a size and before it serves as the upper end of
            // the clamp below, which must not be less than 1.
            if (count < 1 || count > 5000) fail(node, "a clip has 1 to 5000 frames");
            // With the skin "coin", `frames: 12` gives twelve entries "coin" and 12 steps;
            // `pictures: 4` beside it lowers the steps to 4. A list of frames leaves the steps at
            // 1.
            element.frames.assign(size_t(count), skin);
            if (!skin.empty()) element.steps = int(count);
            // Each stays for a few frames, which makes a smaller file.
            if (auto pictures = find(layers, "pictures")) element.steps = int(std::clamp(number(pictures), 1.0, count));
        }
    }
    for (auto [key, looks] : {std::pair("over", &element.over), std::pair("down", &element.down)}) {
        auto node = find(layers, key);
        // A null leaves the looks empty, so an element can drop those of its kind. texts() would
        // make it one empty look for the first frame instead.
        if (!node || node.IsNull()) continue;
        *looks = texts(node);
        // Fewer looks than frames are filled up: frames a, b, c with the one look x become x, b,
        // c.
        if (looks->size() > element.frames.size()) fail(node, std::string("more looks for '") + key + "' than frames");
        // The frames that are not listed look as ever.
        for (size_t i = looks->size(); i < element.frames.size(); ++i) looks->push_back(element.frames[i]);
    }
}

void readText(Element& element, const Layers& layers, size_t parentFrames) {
    // A text takes its colours by the frames of its parent, other elements by their own. This
    // needs the flag "is-text" and the frames, so readFlags() and readLooks() have to run before.
    size_t frames = element.text ? parentFrames : element.frames.size();
    if (auto node = find(layers, "caption")) {
        element.captions = texts(node);
        // A text has exactly one caption, whatever the frames of its parent. Another element may
        // have one for each of its own frames.
        if (element.captions.size() != 1 && (element.text || element.captions.size() != frames))
            fail(node, "there should be one caption, or one for each frame");
    }
    if (auto node = find(layers, "label")) element.captionName = text(node);
    // One key serves two fields: what can be read as a number is a size, and anything else is the
    // name of a font.
    if (auto node = find(layers, "font")) {
        try {
            element.fontSize = node.as<double>();
        } catch (const YAML::Exception&) {
            element.fontName = text(node);
        }
    }
    if (auto node = find(layers, "color")) {
        // The default white has to go first, or the listed colours would be added behind it and
        // the count would be wrong.
        element.colors.clear();
        if (node.IsSequence())
            for (const YAML::Node& item : node) element.colors.push_back(color(item));
        else
            element.colors = {color(node)};
        // An empty list fails here too, because there is at least one frame.
        if (element.colors.size() != 1 && element.colors.size() != frames)
            fail(node, "there should be one colour, or one for each frame");
    }
    if (auto node = find(layers, "align")) element.align = oneOf(node, {"left", "center", "right"});
    if (auto node = find(layers, "allowed")) element.allowed = text(node);
    if (auto node = find(layers, "longest")) element.maxLength = int(number(node));
    // Exactly four numbers are asked for because the copy fills the four places of `inset` without
    // a check of its own.
    if (auto node = find(layers, "padding")) std::ranges::copy(numbers(node, 4, 4), element.inset);
}

void readFlags(Element& element, const Layers& layers) {
    const std::pair<const char*, bool Element::*> flags[] = {
        {"bold", &Element::bold},         {"editable", &Element::editable},   {"multiline", &Element::multiline},
        {"password", &Element::password}, {"pressable", &Element::pressable}, {"untouched", &Element::untouched},
        {"solid", &Element::solid},       {"hidden", &Element::hidden},       {"plays", &Element::plays},
        {"screen", &Element::screen},     {"is-text", &Element::text},        {"is-picture", &Element::picture},
        {"centered", &Element::centered},
    };
    // A flag that no layer has keeps its default. An element can switch off what its kind switches
    // on, since its own `false` is found first.
    for (auto [key, member] : flags)
        if (auto node = find(layers, key)) element.*member = as<bool>(node, "true or false");
}

// The keys allowed in symbols, children and kinds alike. A key that is newly read somewhere must
// be added here, or checkKeys() refuses it; no kind can have its name then.
const std::set<std::string> known = {
    "at",        "size",    "fill",    "anchor",  "alpha",    "skin",      "frames",   "over",
    "down",      "tint",    "icon",    "caption", "label",    "font",      "color",    "align",
    "allowed",   "longest", "padding", "bold",    "editable", "multiline", "password", "pressable",
    "untouched", "solid",   "hidden",  "plays",   "pictures", "screen",    "is-text",  "is-picture",
    "centered",  "on",      "of",      "scaling", "children"};

// `kindKey` is the one further key that fits the place: "like" in a kind, "kind" in a symbol, and
// the name of the kind itself in a child.
void checkKeys(const YAML::Node& map, const std::string& kindKey, const Theme& theme) {
    if (!map.IsMap()) fail(map, "here should be keys and values");
    std::set<std::string> seen;
    for (const auto& entry : map) {
        std::string key = text(entry.first);
        // The map can hold a key twice, but a look-up finds just one of them, so the other value
        // would be lost without a word.
        if (!seen.insert(key).second) fail(entry.first, "'" + key + "' is given twice");
        if (key != kindKey && !known.contains(key) && !theme.isOfClass(key))
            fail(entry.first, "unknown key '" + key + "'");
    }
}

}  // namespace

// The classes are read before the kinds because checkKeys() asks isOfClass() about keys such as
// "at_480x320", and that looks through `classes`.
Theme::Theme(const std::string& path) : path(path) {
    YAML::Node file = load(path);
    for (const auto& entry : file["classes"]) {
        std::vector<double> screen = numbers(entry.second["screen"], 2, 2);
        // The name of a class is put right behind "at" and "size" to form keys, so it brings its
        // own underscore, as in "_480x320".
        ScreenClass one{text(entry.first), screen[0], screen[1], {}, number(entry.second["finger"])};
        for (const auto& font : entry.second["fonts"]) one.fonts[text(font.first)] = number(font.second);
        classes.push_back(std::move(one));
    }
    if (classes.empty()) fail(file, "a theme needs screen classes");
    for (const auto& entry : file["kinds"]) {
        checkKeys(entry.second, "like", *this);
        std::string name = text(entry.first);
        // In a child the kind is a key beside the others. A kind called "skin" could not be told
        // from the key.
        if (known.contains(name)) fail(entry.first, "a kind cannot be called like the key '" + name + "'");
        // The node is kept as it is. Its "like" is followed when an element uses the kind, so it
        // may name one that comes later in the file.
        kinds[name] = entry.second;
    }
}

bool Theme::endsInClass(const std::string& symbol) {
    auto isNumber = [](std::string_view part) {
        return !part.empty() && part.find_first_not_of("0123456789") == std::string_view::npos;
    };
    // Without an underscore rfind() gives npos, and adding 1 makes that 0, so `end` is the whole
    // symbol. The comparison of sizes then says no: "button_480x320" ends in a class, "480x320"
    // alone does not.
    const std::string_view end = std::string_view(symbol).substr(symbol.rfind('_') + 1);
    const size_t times = end.find('x');
    return end.size() < symbol.size() && times != std::string_view::npos && isNumber(end.substr(0, times)) &&
           isNumber(end.substr(times + 1));
}

bool Theme::isOfClass(const std::string& key) const {
    return std::ranges::any_of(
        classes, [&](const ScreenClass& one) { return key == "at" + one.suffix || key == "size" + one.suffix; });
}

Layout::Layout(const Theme& theme, Skins& skins, std::string path) : path(path), theme_(theme), skins_(skins) {
    YAML::Node file = load(path);
    if (!file.IsMap()) fail(file, "a library is a list of 'name: symbol'");
    std::set<std::string> names;
    for (const auto& entry : file) {
        std::string name = text(entry.first);
        if (!names.insert(name).second) fail(entry.first, "the symbol " + name + " is there already");
        checkKeys(entry.second, "kind", theme);
        YAML::Node kind = entry.second["kind"];
        // A symbol has no parent, so it gets an empty box without a tint and a single frame.
        // Without the key "kind" it is a "group", which the theme must then define.
        Element symbol = read(layersOf(entry.second, kind ? text(kind) : "group"), {0, 0, ""}, 1);
        symbol.name = name;
        // read() has marked the map below the name; a symbol is marked at its name instead.
        symbol.mark = entry.first.Mark();
        symbols.push_back(std::move(symbol));
    }
}

// Gives the element's own map, then its kind, then what each kind is like: a "button" that is like
// "base" makes own, button, base. The order matters, since find() takes the first hit.
std::vector<YAML::Node> Layout::layersOf(const YAML::Node& own, std::string kind) const {
    Layers layers = {own};
    while (!kind.empty()) {
        auto found = theme_.kinds.find(kind);
        if (found == theme_.kinds.end()) fail(own, "unknown kind '" + kind + "'");
        // Up to ten kinds may follow each other. Two kinds that are like one another would
        // otherwise keep this loop going for ever.
        if (layers.size() > 10) fail(own, "the kind '" + kind + "' is like itself");
        layers.push_back(found->second);
        kind = found->second["like"] ? text(found->second["like"]) : "";
    }
    return layers;
}

Element Layout::readChild(const YAML::Node& node, const Box& parent, size_t parentFrames) {
    if (!node.IsMap()) fail(node, "a child is written 'kind: name' with further keys");
    // The order of the keys matters here: the first entry is the kind with the child's name, and
    // the rest are ordinary keys.
    auto first = *node.begin();
    std::string kind = text(first.first);
    if (!theme_.kinds.contains(kind)) fail(first.first, "a child begins with its kind; '" + kind + "' is none");
    checkKeys(node, kind, theme_);
    Element element = read(layersOf(node, kind), parent, parentFrames);
    element.name = text(first.second);
    return element;
}

// The order of the steps counts. Flags and looks come before the text, which needs both, and the
// children come last, because they need the finished size, tint and frames of this element.
Element Layout::read(const Layers& layers, const Box& parent, size_t parentFrames) {
    Element element;
    element.mark = layers[0].Mark();
    readFlags(element, layers);
    readLooks(element, layers);
    readText(element, layers, parentFrames);
    element.tint = parent.tint;
    // color() is called for its check alone; the tint stays a text, as it is later put into the
    // SVG.
    if (auto node = find(layers, "tint")) color(node), element.tint = text(node);
    if (auto node = find(layers, "icon")) element.icon = text(node);
    if (auto node = find(layers, "alpha")) element.alpha = std::clamp(number(node), 0.0, 1.0);
    if (auto node = find(layers, "anchor")) readAnchor(element, node);
    if (auto node = find(layers, "of")) element.uses = text(node);
    if (auto node = find(layers, "scaling"))
        element.scaling = Element::Scaling(oneOf(node, {"even", "text", "finger", "never"}));
    if (auto node = find(layers, "on")) {
        // Frames count from 1, and a single number is a range of one: 3 becomes 3 to 3. Without
        // "on" both fields stay 0.
        std::vector<double> range = node.IsSequence() ? numbers(node, 2, 2) : std::vector(2, number(node));
        if (range[0] < 1 || range[0] > range[1] || range[1] > double(parentFrames))
            fail(node, "the parent has frames 1 to " + std::to_string(parentFrames));
        element.firstFrame = int(range[0]);
        element.lastFrame = int(range[1]);
    }
    // Where a kind stands by itself counts until the element says it.
    const auto places = [](const YAML::Node& layer) { return layer["at"].IsDefined() || layer["fill"].IsDefined(); };
    // "at" and "fill" are looked for together, layer by layer. With find() for each, the "at" of a
    // kind would win over the "fill" of the element, as readPlace() asks for "at" first.
    auto placing = std::ranges::find_if(layers, places);
    if (placing == layers.end()) placing = layers.begin();
    readPlace(element, layers, *placing, parent);
    // Goes from the placing layer back to the element itself, so that nearer places overwrite
    // farther ones. Layers behind the placing one are left out: an element with its own "at" does
    // not take "at_480x320" from its kind.
    for (auto layer = placing + 1; layer != layers.begin();) readPlaces(element, *--layer);
    readSizes(element, layers);

    Box box{element.width, element.height, element.tint};
    // Unlike other keys, children of all layers are kept. Each farther layer is put in front: own
    // child c and the kind's a and b give a, b, c.
    for (const YAML::Node& layer : layers)
        if (YAML::Node children = layer["children"]) {
            // A kind's own children lie beneath those of the element.
            std::vector<Element> these;
            for (const YAML::Node& child : children) these.push_back(readChild(child, box, element.frames.size()));
            element.children.insert(element.children.begin(), these.begin(), these.end());
        }
    return element;
}

void Layout::readPlaces(Element& element, const YAML::Node& layer) {
    for (const ScreenClass& one : theme_.classes)
        if (YAML::Node node = layer["at" + one.suffix]) {
            // Overwrites what a farther layer has set, so the caller must come from the farthest
            // layer to the nearest.
            element.places[one.suffix] = numbers(node, 2, 4);
            if (node.size() == 3) fail(node, "a place is [x, y] or [x, y, width, height]");
        }
}

// The sizes in other classes count as long as nothing nearer to the element gives it another size.
void Layout::readSizes(Element& element, const Layers& layers) {
    // Goes from the nearest layer outwards, and try_emplace() keeps what is there already. The
    // check for a general size comes after the classes, so sizes beside it in the same layer still
    // count.
    for (const YAML::Node& layer : layers) {
        for (const ScreenClass& one : theme_.classes)
            if (YAML::Node node = layer["size" + one.suffix])
                element.sizes.try_emplace(one.suffix, numbers(node, 2, 2));
        if (layer["size"] || (layer["at"] && layer["at"].size() == 4)) return;
    }
}

// A size in "at" or "fill" wins over the key "size", and the size of the skin is asked for when
// there is neither.
void Layout::readPlace(Element& element, const Layers& layers, const YAML::Node& placing, const Box& parent) {
    bool sized = false;
    auto resize = [&](double width, double height, bool own = true) {
        element.width = width;
        element.height = height;
        element.ownSize = own;
        sized = true;
    };
    if (auto node = find(layers, "size")) {
        std::vector<double> size = numbers(node, 2, 2);
        resize(size[0], size[1], layers[0]["size"].IsDefined());
    }
    if (auto node = placing["at"]) {
        std::vector<double> place = numbers(node, 2, 4);
        if (place.size() == 3) fail(node, "a place is [x, y] or [x, y, width, height]");
        element.x = place[0];
        element.y = place[1];
        if (place.size() == 4) resize(place[2], place[3]);
    } else if (auto node = placing["fill"]) {
        std::vector<double> margins = numbers(node, 4, 4);
        element.x = margins[0];
        element.y = margins[1];
        // The margins are left, top, right, bottom. In a parent of 100 by 60, [10, 5, 10, 5] gives
        // the place 10, 5 and the size 80 by 50.
        resize(parent.width - margins[0] - margins[2], parent.height - margins[1] - margins[3]);
    }
    // This also catches a "fill" whose margins are larger than the parent.
    if (element.width < 0 || element.height < 0) fail(layers[0], "the size is negative");
    // An empty name shows nothing and has no size, so the first frame with a skin gives it.
    auto skin = std::ranges::find_if(element.frames, [](const std::string& name) { return !name.empty(); });
    try {
        if (!sized && skin != element.frames.end()) {
            Skins::Size size = skins_.size(*skin);
            resize(size.width, size.height, false);
        }
    } catch (const stage::Error& error) {
        // The error of Skins knows the SVG but not who asked for it; this adds the place in the
        // layout.
        fail(layers[0], error.what());
    }
}
