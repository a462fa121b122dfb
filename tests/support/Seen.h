#pragma once
#include <string>
#include <vector>

#include "coe/AutoFitButton.h"

namespace test {

// What a player can read in a part of the screen, from the lowest to the topmost: all texts, or those of buttons.
inline void collectTexts(stage::DisplayObject* object, bool buttons, std::vector<std::string>& found) {
    if (!object || !object->visible()) return;
    auto* button = dynamic_cast<coe::AutoFitButton*>(object);
    if (button) return found.push_back(button->text());
    auto* text = dynamic_cast<stage::TextField*>(object);
    if (text && !buttons && !text->text().empty()) found.push_back(text->text());
    if (auto* container = dynamic_cast<stage::Container*>(object))
        for (int i = 0; i < container->count(); ++i) collectTexts(container->at(i), buttons, found);
}

inline std::string joined(const std::vector<std::string>& texts, char between) {
    std::string all;
    for (const std::string& text : texts) all += (all.empty() ? "" : std::string(1, between)) + text;
    return all;
}

inline std::string textsIn(stage::DisplayObject* object) {
    std::vector<std::string> found;
    collectTexts(object, false, found);
    return joined(found, '\n');
}

inline std::string buttonsIn(stage::DisplayObject* object) {
    std::vector<std::string> found;
    collectTexts(object, true, found);
    return joined(found, ' ');
}

// The topmost control of that name that a player sees; null for none.
inline stage::DisplayObject* seenIn(const stage::Container& parent, const std::string& name) {
    for (int i = parent.count() - 1; i >= 0; --i) {
        stage::DisplayObject* child = parent.at(i);
        if (!child->visible()) continue;
        if (child->name() == name) return child;
        auto* container = dynamic_cast<stage::Container*>(child);
        if (stage::DisplayObject* found = container ? seenIn(*container, name) : nullptr) return found;
    }
    return nullptr;
}

// The first object of that class, and of that name if one is given, seen or not; null for none.
template <class T = stage::DisplayObject>
T* firstIn(const stage::Container& parent, std::string_view name = {}) {
    for (int i = 0; i < parent.count(); ++i) {
        stage::DisplayObject* child = parent.at(i);
        if (auto* found = dynamic_cast<T*>(child); found && (name.empty() || child->name() == name)) return found;
        auto* container = dynamic_cast<stage::Container*>(child);
        if (T* found = container ? firstIn<T>(*container, name) : nullptr) return found;
    }
    return nullptr;
}

// The topmost text that says exactly so; of a button that is its caption.
inline stage::DisplayObject* sayingIn(const stage::Container& parent, const std::string& text) {
    for (int i = parent.count() - 1; i >= 0; --i) {
        stage::DisplayObject* child = parent.at(i);
        if (!child->visible()) continue;
        auto* field = dynamic_cast<stage::TextField*>(child);
        if (field && field->text() == text) return child;
        auto* container = dynamic_cast<stage::Container*>(child);
        if (stage::DisplayObject* found = container ? sayingIn(*container, text) : nullptr) return found;
    }
    return nullptr;
}

// What a player would press who was told this name or caption.
inline stage::DisplayObject* controlIn(const stage::Container& parent, const std::string& called) {
    stage::DisplayObject* named = seenIn(parent, called);
    if (stage::DisplayObject* found = named ? named : sayingIn(parent, called)) return found;
    throw stage::Error("There is no " + called + " to press");
}

// The button that says so.
inline coe::AutoFitButton* buttonIn(stage::DisplayObject* object, const std::string& caption) {
    auto* button = dynamic_cast<coe::AutoFitButton*>(object);
    if (button) return button->text() == caption ? button : nullptr;
    auto* container = dynamic_cast<stage::Container*>(object);
    for (int i = 0; container && i < container->count(); ++i)
        if (auto* found = buttonIn(container->at(i), caption)) return found;
    return nullptr;
}

}  // namespace test
