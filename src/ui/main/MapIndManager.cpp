/*
 * Chooses the marker that a thing gets on the small map and stamps its picture into an image. The
 * symbols are drawn once, on first use, into images that remember where their origin was; after
 * that drawIndicator just copies pixels. Callers take the kind from getIndType and have to leave
 * out IND_NONE, which is -1 and no index into the pictures.
 */
#include "ui/main/MapIndManager.h"

#include <cmath>
#include <vector>

#include "core/SwfLib.h"
#include "mv/Player.h"
#include "mv/ThingType.h"
#include "mv/thing/Critter.h"

namespace ui {

namespace {

struct Picture {
    Ref<Image> image;
    Point offset;
};

const Picture& pictureOf(MapIndManager::Indicator kind) {
    static const auto& all = *new std::vector<Picture>([] {
        std::vector<Picture> made;
        for (int each = 0; each < MapIndManager::COUNT; ++each) {
            Ref<DisplayObject> symbol = MapIndManager::createIndicator(MapIndManager::Indicator(each));
            const Rect box = symbol->bounds();
            // Rounded up so that no edge is lost, and at least 1 so that an empty symbol still
            // gives an image.
            auto image = make<Image>(std::max(1, int(std::ceil(box.width))), std::max(1, int(std::ceil(box.height))));
            // A symbol may reach left of its origin or above it, so it is shifted to start at 0,
            // 0. With a box that begins at -6, a marker for x 50 is copied to 44.
            image->draw(*symbol, {.matrix = {.tx = -box.x, .ty = -box.y}});
            made.push_back({image, {box.x, box.y}});
        }
        return made;
    }());
    return all[kind];
}

}  // namespace

Ref<DisplayObject> MapIndManager::createIndicator(Indicator kind) {
    // Symbols count from 1, so IND_NPC, which is 0, takes the one that ends in 1.
    return core::SwfLib::common().createObject("小地图光标" + std::to_string(kind + 1));
}

void MapIndManager::drawIndicator(Indicator kind, Image& target, int x, int y) {
    const Picture& picture = pictureOf(kind);
    target.copyFrom(*picture.image, picture.image->rect(), {x + picture.offset.x, y + picture.offset.y}, true);
}

MapIndManager::Indicator MapIndManager::getIndType(const game::Thing& thing) {
    const Record& data = *thing.data();
    const mv::Player& player = mv::Player::inst();
    switch (thing.iType) {
        case mv::EXIT:
            return IND_NONE;
        case mv::USER: {
            // Tested before the team, since the player's own team would match as well.
            if (&thing == player.user()) return IND_PLAYER;
            const std::string team = data.str("team_id");
            // Without the test for an empty id, users without a team would be mates of a player
            // without one.
            return !team.empty() && team == player.teamId() ? IND_TEAMMATE : IND_USER;
        }
        case mv::NPC: {
            if (data.flag("kill")) return data.flag("sth") ? IND_NONE : IND_MONSTER;
            const int quest = data.integer("task");
            if (quest == 0) return IND_NPC;
            return quest == 1 ? IND_NPC_TASK1 : quest == 2 ? IND_NPC_TASK2 : IND_NPC_TASK3;
        }
        default:
            return data.flag("is_tanbao") ? IND_TAN_BAO : IND_NONE;
    }
}

}  // namespace ui
