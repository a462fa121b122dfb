/*
 * Turns records into finished icons and saves them, either small as icons of items and skills or
 * at full size for layouts. A record that names a thing is looked up in the tables of drawing
 * functions, while skills go to drawSkill; both paths give a Relief, whose image is then saved
 * under the entry's key. Errors are thrown at once, so files saved before a bad entry remain.
 */
#include "Icons.h"

#include <algorithm>

#include "Colors.h"
#include "IconFile.h"
#include "Skills.h"
#include "Skin.h"
#include "Things.h"
#include "stage/base/Error.h"

namespace drawing {

using namespace stage;

namespace {

// The first table that knows the kind draws it, so a name used in two tables would reach only the
// earlier one.
Relief thing(const Record& source) {
    const std::string kind = source.str("thing");
    for (const Things* all :
         {&weapons(), &clothes(), &jewels(), &petGear(), &medicines(), &gems(), &papers(), &finds()}) {
        auto found = all->find(kind);
        if (found == all->end()) continue;
        Relief icon;
        // A level of zero or below counts as 1, which the drawing functions may rely on.
        const Look look{readColor(source.get("color"), rgb(0xdfe8ea)), std::max(1, source.integer("level")),
                        source.str("style")};
        found->second(icon, look);
        return icon;
    }
    throw Error("there are no icons of " + kind);
}

Relief skill(const Record& source) {
    Relief icon;
    drawSkill(icon, source);
    return icon;
}

// The result refers into the list itself, so it must not outlive it.
const Record& described(const Record::Entry& icon) {
    if (!icon.value.record()) throw Error("the icon " + std::string(icon.key.view()) + " is empty");
    return *icon.value.record();
}

}  // namespace

void drawIcons(const Record& list, const std::string& folder) {
    for (auto [category, draw] : {std::pair("item", &thing), {"skill", &skill}}) {
        const Record* icons = list.record(category);
        if (!icons) throw Error(std::string("there are no icons for ") + category);
        for (const Record::Entry& icon : *icons)
            saveIcon(*draw(described(icon)).image(), folder + "/" + category + "/" + std::string(icon.key.view()));
    }
}

void drawIconSkins(const Record& list, const std::string& folder) {
    for (const Record::Entry& icon : list) {
        const Record& source = described(icon);
        // As large as it can be: layouts make it smaller.
        saveSkin(*(source.has("thing") ? thing(source) : skill(source)).image(1),
                 folder + "/" + std::string(icon.key.view()));
    }
}

}  // namespace drawing
