#pragma once
#include <map>
#include <set>
#include <string>

#include "practice/server/Figures.h"
#include "stage/base/Value.h"

namespace practice {

using namespace stage;

class Land;
class World;

// The monsters of all scenes: where they live, how they fight back, and what they leave.
class Monsters {
public:
    Monsters(World& world, Land& land) : world_(world), land_(land) {}

    // Those who live in a scene from the beginning, and those who come only when something happens there.
    void populate(const std::string& scene);
    void summon(const std::string& scene);
    // The same as soon as somebody is near enough to see them come.
    void wake(const std::string& scene) { awake_.insert(scene); }
    Monster* find(const std::string& name);
    // Lets each do what is its turn now.
    void act(double now);
    // One of them was beaten.
    void fall(Monster& monster, const Figure& killer);

private:
    const Monster* settle(const std::string& scene, const Value& place);
    void greet();
    void act(Monster& monster, double now);
    void fight(Monster& monster, Visitor& enemy, double now);
    void notice(const Monster& monster, const std::string& skill);
    void strikePet(const Monster& monster, Visitor& owner, const std::string& skill, int damage);
    void burst(Monster& monster);
    void chase(Monster& monster, const Visitor& enemy);
    void followOnto(Monster& monster, const Visitor& enemy);
    void drop(const Monster& monster, const std::string& item, const std::string& killer);
    void comeBack(Monster& monster);

    World& world_;
    Land& land_;
    std::map<std::string, Monster> monsters_;  // by name
    std::set<std::string> awake_;              // scenes whose guests wait for somebody
    int lastItem_ = 0;
};

}  // namespace practice
