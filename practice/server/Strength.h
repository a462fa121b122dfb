#pragma once
#include "practice/server/World.h"

namespace practice {

// What one has in a fight. The character window shows the same figures.
struct Strength {
    int health = 0, attack = 0, defence = 0;

    Strength operator+(const Strength& more) const {
        return {health + more.health, attack + more.attack, defence + more.defence};
    }
};

// By level and realm alone, by what somebody wears, and all together.
Strength bareStrength(const Role& role);
Strength wornStrength(const Role& role);
Strength strengthOf(const Role& role);
// Of a monster, by its definition.
Strength strengthOfMonster(const std::string& definition);
// Who is a danger at his own level, and calls out before his great blow, with the words in `cry`.
bool isBoss(const std::string& definition);

// What a blow takes, about.
int blowOf(int attack, int defence);
// Of a hundred blows of a role so many are strong ones, which take twice as much and throw monsters back.
int strongBlowsOf(const Role& role);
// Of a hundred blows of monsters he dodges so many.
int dodgesOf(const Role& role);

// What a piece of equipment gives to whoever wears it, with its gems.
Strength strengthOfItem(Record& item);

// The same in one figure.
int powerOf(const Strength& strength);
inline int powerOf(const Role& role) { return powerOf(strengthOf(role)); }

}  // namespace practice
