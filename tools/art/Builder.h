#pragma once
#include "Layout.h"
#include "Skins.h"

// Turns a layout into the symbols of a library, for all screen classes.
class Builder {
public:
    Builder(const Theme& theme, const Layout& layout, Skins& skins, stage::ArtFile& file)
        : theme_(theme), layout_(layout), skins_(skins), file_(file) {}
    void build();

private:
    using Node = stage::ArtFile::Node;
    // What is made now: for which class, how much smaller than it was written, and how much smaller
    // than for the largest class the skins are. The two differ in symbols written for a class by hand.
    struct Target {
        const ScreenClass* screen;
        double scale, skinScale;
    };
    struct Box {
        double x, y, width, height;
    };

    // The symbol that a class shows under this name, made first where it is missing.
    uint32_t root(const std::string& symbol, const ScreenClass& screen, const YAML::Mark& asker);
    uint32_t make(const Element& symbol, const Target& target);
    double scaleOf(const Element& symbol, const ScreenClass& screen) const;
    const ScreenClass& classOf(const std::string& symbol) const;
    Box place(const Element& element, const Target& target, bool anchored) const;

    void add(const Element& element, const Target& target, const Box& box, std::vector<Node>& to);
    Node common(const Element& element, const Box& box) const;
    Node picture(const Element& element, const Target& target, const Box& box);
    Node clip(const Element& element, const Target& target, const Box& box);
    Node text(const Element& element, const Target& target, const Box& box, const std::string& caption);
    void addCaptions(const Element& element, const Target& target, Node& clip);
    std::vector<uint32_t> looks(const Element& element, const std::vector<std::string>& skins, const Target& target,
                                const Box& box);
    uint32_t look(const Element& element, const std::string& skin, const Target& target, const Box& box, int step = 0,
                  int steps = 1);
    [[noreturn]] void fail(const YAML::Mark& mark, const std::string& text) const {
        throw LayoutError(layout_.path, mark, text);
    }

    const Theme& theme_;
    const Layout& layout_;
    Skins& skins_;
    stage::ArtFile& file_;
    std::map<std::string, const Element*> written_;
    std::vector<std::string> making_;  // to find symbols that contain themselves
};
