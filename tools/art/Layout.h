#pragma once
#include <yaml-cpp/yaml.h>

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "stage/base/Error.h"

// An error of a layout, with its file and line.
class LayoutError : public stage::Error {
public:
    LayoutError(const std::string& file, const YAML::Mark& mark, const std::string& text)
        : Error(file + ":" + std::to_string(mark.line + 1) + ": " + text) {}
};

// A class of screens and the sizes of text on them.
struct ScreenClass {
    std::string suffix;
    double width = 0, height = 0;
    std::map<std::string, double> fonts;
    double finger = 0;  // the smallest width that can be pressed with ease
};

// What art/skins/theme.yaml says: the screen classes, the largest first, and the kinds of elements.
// A kind is a set of ready-made keys; what an element says itself wins.
struct Theme {
    explicit Theme(const std::string& path);
    static bool endsInClass(const std::string& symbol);
    bool isOfClass(const std::string& key) const;  // "at_480x320" or "size_480x320"

    std::string path;
    std::vector<ScreenClass> classes;
    std::map<std::string, YAML::Node> kinds;
};

// A symbol or a child of one as it was written, in the pixels of the largest class. The keys are
// explained in art/README.md.
struct Element {
    enum class Scaling { even, text, finger, never };

    YAML::Mark mark;
    std::string name;
    double x = 0, y = 0, width = 0, height = 0, alpha = 1;
    bool ownSize = false;  // and not that of its kind or skin
    bool centered = false;
    int anchorX = 0, anchorY = 0;  // 0 left or top, 1 centre, 2 right or bottom
    // Where it stands in other classes, in their own pixels: x, y and, if it differs, its size.
    std::map<std::string, std::vector<double>> places;
    std::map<std::string, std::vector<double>> sizes;  // in other classes, in their own pixels

    std::vector<std::string> frames = {""}, over, down;  // skins; "" shows nothing
    int steps = 1;                                       // in which the frames show their skin
    std::string tint, icon;

    bool text = false, picture = false;
    std::vector<std::string> captions;  // one, or one for each frame
    std::string captionName, fontName = "small", allowed;
    double fontSize = 0;
    std::vector<uint32_t> colors = {0xFFFFFF};
    int align = 0, maxLength = 0;
    bool bold = false, editable = false, multiline = false, password = false;
    double inset[4] = {0, 0, 0, 0};  // of the text within the skin
    bool framed = false;             // it must stay within its box

    bool pressable = false, untouched = false, solid = false, hidden = false, plays = false;
    int firstFrame = 0, lastFrame = 0;

    std::string uses;  // another symbol
    bool screen = false;
    Scaling scaling = Scaling::even;
    std::vector<Element> children;
};

class Skins;

// Reads a library's layout.
class Layout {
public:
    Layout(const Theme& theme, Skins& skins, std::string path);

    std::vector<Element> symbols;  // named, in their order
    std::string path;

private:
    struct Box {
        double width, height;
        std::string tint;
    };
    Element read(const std::vector<YAML::Node>& layers, const Box& parent, size_t parentFrames);
    Element readChild(const YAML::Node& node, const Box& parent, size_t parentFrames);
    void readPlaces(Element& element, const YAML::Node& layer);
    void readSizes(Element& element, const std::vector<YAML::Node>& layers);
    void readPlace(Element& element, const std::vector<YAML::Node>& layers, const YAML::Node& placing,
                   const Box& parent);
    std::vector<YAML::Node> layersOf(const YAML::Node& own, std::string kind) const;

    const Theme& theme_;
    Skins& skins_;
};
