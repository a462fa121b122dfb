#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/Packet.h"
#include "game/mappath/PathInfo.h"
#include "practice/server/Figures.h"
#include "practice/server/Monsters.h"
#include "practice/server/Role.h"
#include "stage/base/Value.h"
#include "stage/loop/SystemTimer.h"

namespace practice {

using namespace stage;
using core::Packet;

struct CompanionKind;
class Session;
class World;

// The scenes as the servers know them: who and what is where, and who hears of it. answers/ let the players act in it,
// Monsters those who fight back.
class Land : public Object {
public:
    static constexpr int wild = 4;  // flag of the places where monsters live

    // The folder of the build, in which the maps and the places of the scenes lie.
    Land(World& world, std::string folder) : world_(world), folder_(std::move(folder)), monsters_(world, *this) {}

    // Monsters wander about, and so do passers-by. Tests are quieter without.
    bool lively = false;
    // One of the people whom nobody plays walks about there from now on; who comes next sees him.
    void bring(const Role& person, const std::string& scene);
    // Of the people whom nobody plays, those who walk about.
    const std::vector<Inhabitant>& passersBy() const { return passersBy_; }
    int weather = 0, beatsOfWeather = 0;  // and for how long it has been so
    // Some scenes lie under a roof, or under the earth.
    int weatherIn(const std::string& scene) const;
    // A day lasts an hour, and the first begins at noon. Daily things follow the real days, since 1970.
    static int64_t time();  // as the client wants it, in seconds
    static int hour();      // as the client shows it
    static int today();
    // Who meditates does so no more.
    void standUp(Visitor& visitor);
    // Somebody leapt onto another layer.
    std::function<void(const Visitor&)> onShifted;

    // The message with which a scene begins for the role, which stands there from now on: by the exit that leads
    // back to where he came from, or where he stood before.
    Value enter(const Role& role, const std::string& scene, bool staysInPlace = false);
    void leave(const Role& role);
    // A pet, mount or god of this definition comes along with the role, in place of the one before; empty for none.
    void accompany(const Role& role, const CompanionKind& kind, const std::string& definition);
    // Somebody talks to him: until his next step or blow, for a minute at most, nothing bites him, and who is to come
    // along waits for the end of the story.
    void beginTalk(Visitor& visitor);
    void endTalk(Visitor& visitor);
    Visitor* visitor(const std::string& role);
    std::map<std::string, Visitor>& visitors() { return visitors_; }
    Monster* monster(const std::string& name) { return monsters_.find(name); }
    // Where somebody stands, played or not; null for who is in no scene.
    const Figure* figureOf(const std::string& role);
    std::vector<Item>& items() { return items_; }
    // Takes away what lies there under this name; nothing when it is gone.
    std::optional<Item> clear(const std::string& name);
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
    void summon(const std::string& scene) { monsters_.summon(scene); }
    void wake(const std::string& scene) { monsters_.wake(scene); }
    // Now and then a few steps, around his own place.
    void wander(Inhabitant& one, double now);

private:
    void tick();
    void recover(double now);
    void join(const Role& role, const CompanionKind& kind, Visitor owner);
    Cell petPlace(const Visitor& owner);
    void invitePassersBy(const std::string& scene);
    Visitor arrive(const Role& role, const std::string& scene, bool staysInPlace);
    Cell arrival(const std::string& scene, const std::string& from);
    Cell besideOthers(const Role& role, const std::string& scene, Cell cell);
    Value thingsFor(const Role& role, const std::string& scene);
    Ref<List> peopleIn(const std::string& scene, Record& peaceful, Record& hostile);

    World& world_;
    const std::string folder_;
    std::map<std::string, Value> places_;
    std::map<std::string, Ref<game::PathInfo>> grids_;
    Monsters monsters_;
    std::map<std::string, Visitor> visitors_;
    std::map<std::string, int> numbers_;  // of players, in the order in which they came
    std::vector<Inhabitant> passersBy_;
    std::vector<Item> items_;
    double nextRecovery_ = 0;
    Ref<SystemTimer> timer_;
};

}  // namespace practice
