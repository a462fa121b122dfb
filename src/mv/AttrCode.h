#pragma once

namespace mv {

// The attributes of things, as the server numbers them in its changes and in what a hit does.
enum AttrCode : int {
    ATTR_MAX_HP = 1,
    ATTR_EFF_HP = 2,
    ATTR_HP = 3,
    ATTR_FISH_BRIDGE = 4,
    ATTR_MAX_MP = 7,
    ATTR_MP = 8,
    ATTR_LVL = 9,
    ATTR_KILL = 10,  // of users: whether they fight other players
    ATTR_PET_STATUS = 11,
    ATTR_FAINT = 12,
    ATTR_AIR = 13,
    ATTR_HP_CHANGE = 14,
    ATTR_MP_CHANGE = 15,
    ATTR_DA_ZUO = 17,
    ATTR_XQ = 18,
    ATTR_MAX_XQ = 19,
    ATTR_ATTACK_INTERVAL = 22,
    // What a potion or a skill has added: only shown.
    ATTR_GAIN_MAX_HP = 23,
    ATTR_GAIN_MAX_SPIRIT = 24,
    ATTR_GAIN_MAX_MP = 25,
    ATTR_GAIN_XQ = 26,
    ATTR_GAIN_MAX_XQ = 27,
    ATTR_GAIN_ATTACK = 28,
    ATTR_GAIN_DEFENCE = 29,
    ATTR_DEATH = 30,
    ATTR_STEALTH = 31,
    ATTR_SEES_STEALTH = 32,
    ATTR_DIAO_YU = 34,
    ATTR_GAIN_HIT = 35,
    ATTR_GAIN_DODGE = 36,
    ATTR_GAIN_CRITICAL = 37,
    ATTR_GAIN_MAX_FOOD = 38,
    ATTR_GAIN_MAX_POWER = 39,
    ATTR_DODGED = 47,
    ATTR_EVAL = 73,
    ATTR_NATION_DUTY = 74,
    ATTR_SKILL_JLTX = 75,
    ATTR_SKILL_BNCF = 76,
    ATTR_SKILL_CTZW = 77,
    ATTR_ZDZ_STATUE = 78,
    ATTR_BIAN_SHEN = 80,  // of mounts: 1 for their other form
    ATTR_NU_QI = 81,
};

// Those that are texts.
enum TextAttrCode : int { TEXT_ATTR_TITLE = 1, TEXT_ATTR_NAME = 2, TEXT_ATTR_TEAM = 3 };

}  // namespace mv
