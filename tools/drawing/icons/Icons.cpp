#include "Icons.h"

#include <algorithm>

#include "Colors.h"
#include "IconFile.h"
#include "Skills.h"
#include "Things.h"
#include "stage/base/Error.h"

namespace drawing {

using namespace stage;

namespace {

Ref<Image> thing(const Record& source) {
    const std::string kind = source.str("thing");
    for (const Things* all :
         {&weapons(), &clothes(), &jewels(), &petGear(), &medicines(), &gems(), &papers(), &finds()}) {
        auto found = all->find(kind);
        if (found == all->end()) continue;
        Relief icon;
        const Look look{readColor(source.get("color"), rgb(0xdfe8ea)), std::max(1, source.integer("level")),
                        source.str("style")};
        found->second(icon, look);
        return icon.image();
    }
    throw Error("there are no icons of " + kind);
}

Ref<Image> skill(const Record& source) {
    Relief icon;
    drawSkill(icon, source);
    return icon.image();
}

}  // namespace

void drawIcons(const Record& list, const std::string& folder) {
    for (auto [category, draw] : {std::pair("item", &thing), {"skill", &skill}}) {
        const Record* icons = list.record(category);
        if (!icons) throw Error(std::string("there are no icons for ") + category);
        for (const Record::Entry& icon : *icons) {
            if (!icon.value.record()) throw Error("the icon " + std::string(icon.key.view()) + " is empty");
            saveIcon(*draw(*icon.value.record()), folder + "/" + category + "/" + std::string(icon.key.view()));
        }
    }
}

}  // namespace drawing
