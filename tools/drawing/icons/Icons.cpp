#include "Icons.h"

#include <algorithm>
#include <map>

#include "Colors.h"
#include "IconFile.h"
#include "Skills.h"
#include "Things.h"
#include "effects/Effect.h"
#include "stage/files/Files.h"

namespace drawing {

using namespace stage;

namespace {

constexpr int side = 96;

Ref<Image> thing(const Record& source) {
    const std::string kind = source.str("thing");
    for (const Things* all : {&weapons(), &clothes(), &jewels(), &medicines(), &gems(), &papers(), &finds()}) {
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

// An effect on a dark plate.
Ref<Image> skill(const Record& source) {
    if (source.has("motif")) {
        Relief icon;
        drawSkill(icon, source);
        return icon.image();
    }
    Ref<Image> icon = make<Image>(side, side);
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
            float away = std::hypot(float(x) - side * .4f, float(y) - side * .35f) / side;
            Vec tone = mix(rgb(0x3c6a70), rgb(0x14262e), smooth(0, .85f, away));
            icon->setPixel(
                x, y, 0xff000000 | uint32_t(tone.x * 255) << 16 | uint32_t(tone.y * 255) << 8 | uint32_t(tone.z * 255));
        }
    Ref<Image> effect = effectPicture(source);
    Rect seen = effect->visibleBounds();
    double scale = (side - 4) / std::max({seen.width, seen.height, 1.0});
    Ref<Image> small =
        effect->copy(seen)->resized(std::max(1, int(seen.width * scale)), std::max(1, int(seen.height * scale)));
    icon->copyFrom(*small, small->rect(), {double((side - small->width()) / 2), double((side - small->height()) / 2)},
                   true);
    return icon;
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
