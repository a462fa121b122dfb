/*
 * Reads places and lists out of parsed scene values: point and points throw when the form is
 * wrong, while each quietly skips a key whose value is no list.
 */
#pragma once
#include <string_view>
#include <vector>

#include "Vec.h"
#include "stage/base/Error.h"
#include "stage/base/Value.h"

// How places and lists are written in practice/content/scenes.
namespace drawing {

inline Vec point(const stage::Value& value) {
    const stage::List* list = value.list();
    // Entries after the second are ignored, so [3, 4, 9] gives x 3, y 4 and height 0.
    if (!list || list->size() < 2) throw stage::Error("a place is written as [x, y]");
    return {float(list->get(0).num()), float(list->get(1).num()), 0};
}

inline std::vector<Vec> points(const stage::Value& value) {
    std::vector<Vec> all;
    if (!value.list()) throw stage::Error("a list of places is missing");
    for (const stage::Value& item : *value.list()) all.push_back(point(item));
    return all;
}

template <typename Use>
void each(const stage::Record& source, std::string_view key, Use use) {
    if (const stage::List* list = source.get(key).list())
        for (const stage::Value& item : *list) use(item);
}

}  // namespace drawing
