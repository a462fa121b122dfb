#pragma once

namespace core {

// What the buttons and keys of the main screen do. The player's settings have the keys' functions by these numbers.
enum GameFunction : int {
    FN_CHARACTER = 1,
    FN_BACKPACK = 2,
    FN_COMPANIONS = 3,
    FN_CHANGE_ROLE = 5,
    FN_SKILLS = 6,
    FN_QUESTS = 7,
    FN_SOCIAL = 8,
    FN_TREASURES = 9,
    FN_AUTO_PLAY = 10,
    FN_RANKINGS = 11,
    FN_MALL = 12,
    FN_ACTIVITIES = 13,
    FN_MAP = 14,
    FN_TEAM = 15,
    FN_SETTINGS = 16,
    FN_ACHIEVEMENTS = 17,
    FN_VIP = 18,
    FN_GODS = 19,
    FN_ATTACK = 22,  // the nearest
    FN_QUEST_DETAILS = 27,
};

}  // namespace core
