#pragma once
#include <map>
#include <string>
#include <vector>

#include "game/utils/Cell.h"
#include "stage/base/Value.h"

// Who and what stands in the scenes.
namespace practice {

using game::Cell;

// Somebody in a scene. The kinds are those of the client's ThingType.
struct Figure {
    int kind = 0, index = 0;
    std::string name, scene;
    Cell cell;
    int env = 0;  // the number of the floating scene that carries it
    int level = 1, hp = 0, maxHp = 0;
    bool alive() const { return hp > 0; }
};

// One who has a place of his own and wanders around it.
struct Inhabitant : Figure {
    Cell home;
    double nextAct = 0;
};

struct Monster : Inhabitant {
    bool gathers = false;  // force for a great blow, which comes with its next act
    double nextCry = 0;    // 0 until a fight has begun
    std::string enemy;     // the id of a role
    int blows = 0;         // that he has dealt
    double revivesAt = 0;
};

// What tires and is healed: a player's and his pet's.
enum class Vital { hp, mp, petHp, petMp };
struct Gauge {
    int now = 0, most = 0;
};

struct CompanionKind;

// A role while it plays.
struct Visitor : Figure {
    Gauge mp, petHp, petMp;  // the pet's are nothing while none is out
    bool meditates = false, flies = false;
    int fishing = 0;                            // counts how often he has begun; 0 while he does not fish
    bool bites = false;                         // now is the moment to pull
    std::map<std::string, double> coolsUntil;   // by skill
    double listensUntil = 0;                    // to what somebody tells him
    std::vector<const CompanionKind*> joining;  // who comes along once that is over
};

// What lies there to be picked up, or a monster's body.
struct Item {
    std::string name, scene;
    int index;
    std::string dead = {};                  // whose body it is
    stage::Ref<stage::Record> record = {};  // as the list of things has it, for who comes later
};

}  // namespace practice
