#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "practice/server/Messages.h"
#include "practice/server/World.h"

namespace practice {

// Who leads an army.
struct Officer {
    std::string id;
    std::vector<std::string> soldiers = {};
};

// One of the two sides of the world: who holds its offices, and what it owns.
class Camp {
public:
    static constexpr size_t mostMinisters = 2, mostGenerals = 8;

    // Both of a world, as they are at its beginning.
    static void found(World& world);
    // That of a role.
    static Camp& of(const World& world, const Role& role);

    Camp(World& world, std::string id, std::string name);

    const std::string id;
    std::string name;
    Officer king;
    std::string queen;
    std::vector<Officer> ministers, generals;
    std::vector<std::string> captives;
    int muted = 0, imprisoned = 0;  // by the king
    double treasury = 80000;
    std::map<std::string, double> due;  // what waits for somebody
    std::vector<std::string> votes;     // against the king
    std::vector<std::string> logs;      // the latest first

    bool has(const Role& role) const { return (role.nation == "1") == (id == "1"); }
    // Everybody who leads an army, the king first.
    std::vector<Officer*> officers();
    Officer* officer(const std::string& role);
    // Who serves in an office or an army leaves it.
    void dismiss(const std::string& role);
    // Shows everybody's office over his head. To be called after changes.
    void showDuties();
    void log(const std::string& line) { logs.insert(logs.begin(), line); }
    // To all of the camp who play.
    void tell(Alert kind, const std::string& text);
    // Its people whom nobody plays, the strongest first.
    std::vector<Role*> people();

private:
    int dutyOf(const std::string& role) const;

    World& world_;
};

}  // namespace practice
