#pragma once
#include "mv/Player.h"
#include "mv/World.h"
#include "support/Play.h"

namespace test {

// The game's world with a role of the practice servers in it: a scene is entered when the server says so, with the
// map, the people and the figures of the practice world.
//
//     test::Journey journey;                     // stands in s1
//     journey.player().clickPoint({70, 90});
//     journey.until([&] { return ...; });
class Journey : public Play {
public:
    explicit Journey(int width = 1280, int height = 720) : Play(width, height) {}

    mv::World& world() { return mv::World::inst(); }
    mv::Player& player() { return mv::Player::inst(); }
    mv::Critter& me() { return *player().user(); }

    // Comes into a scene as the servers have it.
    void visit(const std::string& scene);
    // Comes into one with nobody and nothing in it but the player, on foot, and these things.
    void enter(const std::string& scene, const stage::Ref<stage::Record>& things = {});
    // Until the scene is there.
    void arrive();
    // The requests of that kind that the servers have got.
    int heard(int command);
};

}  // namespace test
