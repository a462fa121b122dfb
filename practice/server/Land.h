#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "core/Packet.h"
#include "game/mappath/PathInfo.h"
#include "game/utils/Cell.h"
#include "practice/server/Role.h"
#include "stage/base/Value.h"
#include "stage/loop/SystemTimer.h"

namespace practice {

using namespace stage;
using core::Packet;
using game::Cell;

struct CompanionKind;
class Session;
class World;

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
    double nextCry = 0;
    std::string enemy;  // the id of a role
    int blows = 0;      // that he has dealt
    double revivesAt = 0;
};

// What tires and is healed: a player's and his pet's.
enum class Vital { hp, mp, petHp, petMp };
struct Gauge {
    int now = 0, most = 0;
};

// A role while it plays.
struct Visitor : Figure {
    Gauge mp, petHp, petMp;  // the pet's are nothing while none is out
    bool meditates = false, flies = false;
    int fishing = 0;                           // counts how often he has begun; 0 while he does not fish
    bool bites = false;                        // now is the moment to pull
    std::map<std::string, double> coolsUntil;  // by skill
};

struct Item {
    std::string name, scene;
    int index;
};

// The scenes as the servers know them: where everybody stands, monsters that fight back, what they leave. answers/
// let the players act in it.
class Land : public Object {
public:
    static constexpr int wild = 4;  // flag of the places where monsters live

    // The folder of the build, in which the maps and the places of the scenes lie.
    Land(World& world, std::string folder) : world_(world), folder_(std::move(folder)) {}

    // Monsters wander about, and so do passers-by. Tests are quieter without.
    bool lively = false;
    // One of the people whom nobody plays walks about there from now on; who comes next sees him.
    void bring(const Role& person, const std::string& scene);
    // Of the people whom nobody plays, those who walk about.
    const std::vector<Inhabitant>& passersBy() const { return passersBy_; }
    int weather = 0;
    // Some scenes lie under a roof, or under the earth.
    int weatherIn(const std::string& scene) const;
    // A day lasts an hour, and the first begins at noon. Daily things follow the real days, since 1970.
    static int64_t time();  // as the client wants it, in seconds
    static int hour();      // as the client shows it
    static int today();
    // Somebody leapt onto another layer.
    std::function<void(const Visitor&)> onShifted;

    // The message with which a scene begins for the role, which stands there from now on: by the exit that leads
    // back to where he came from, or where he stood before.
    Value enter(const Role& role, const std::string& scene, bool staysInPlace = false);
    void leave(const Role& role);
    // A pet, mount or god of this definition comes along with the role, in place of the one before; empty for none.
    void accompany(const Role& role, const CompanionKind& kind, const std::string& definition);
    Visitor* visitor(const std::string& role);
    Monster* monster(const std::string& name);
    // Where somebody stands, played or not; null for who is in no scene.
    const Figure* figureOf(const std::string& role);
    std::vector<Item>& items() { return items_; }
    // Who and what the build has put into a scene.
    const Value& places(const std::string& scene);
    game::PathInfo& grid(const std::string& scene);

    // To all who play in the scene.
    void tell(const std::string& scene, int command, const Packet& body);
    void move(const Figure& figure, int kind, const std::vector<Cell>& cells);
    void change(const Figure& figure, std::initializer_list<std::pair<int, int>> attributes);
    void changeText(const Figure& figure, int attribute, const std::string& text);
    // Onto another layer. The pet and the mount of a player follow him.
    void shift(const Figure& figure);
    // An exit ("es") or a place where one can do something ("os") is there from now on, or no longer.
    void open(const std::string& scene, const char* kind, const Ref<Record>& place);
    void close(const std::string& scene, const char* kind, const std::string& id);
    // Takes so much health, and what follows of it.
    void strike(Figure& attacker, Figure& target, const std::string& skill, int damage);
    void heal(Visitor& visitor, const std::string& skill, int health);
    // Away from a place, as far as the ground lets him. He flies as soon as he is struck.
    void throwBack(Figure& figure, Cell from);
    // In a speech bubble, and in the chat under this name.
    void say(const Figure& speaker, const std::string& name, const std::string& words);
    // Changes one of them as far as it goes; what helps at once is seen to rise.
    void change(Visitor& visitor, Vital what, int by, bool seen = false);
    static Gauge gaugeOf(const Visitor& visitor, Vital what);
    // Those who come only when something happens.
    void summon(const std::string& scene);

private:
    void tick();
    void act(Monster& monster, double now);
    void fight(Monster& monster, Visitor& enemy, double now);
    void strikePet(const Monster& monster, Visitor& owner, const std::string& skill, int damage);
    void burst(Monster& monster);
    void wander(Inhabitant& one, double now);
    void chase(Monster& monster, const Visitor& enemy);
    void followOnto(Monster& monster, const Visitor& enemy);
    void fall(Monster& monster, const Figure& killer);
    void drop(const Monster& monster, const std::string& item, const std::string& killer);
    void comeBack(Monster& monster);
    void recover(double now);
    void populate(const std::string& scene);
    const Monster* settle(const std::string& scene, const Value& place);
    void invitePassersBy(const std::string& scene);
    Cell arrival(const std::string& scene, const std::string& from);
    Cell besideOthers(const Role& role, const std::string& scene, Cell cell);

    World& world_;
    const std::string folder_;
    std::map<std::string, Value> places_;
    std::map<std::string, Ref<game::PathInfo>> grids_;
    std::map<std::string, Monster> monsters_;
    std::map<std::string, Visitor> visitors_;
    std::map<std::string, int> numbers_;  // of players, in the order in which they came
    std::vector<Inhabitant> passersBy_;
    std::vector<Item> items_;
    int lastItem_ = 0;
    double nextRecovery_ = 0;
    Ref<SystemTimer> timer_;
};

}  // namespace practice
