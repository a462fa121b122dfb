/*
 * Plays a fixed route through a started test game and hands out a picture at each stop: the
 * village, the bridge, three windows, another scene and a fight. Progress hangs on conditions:
 * require() runs the game until one holds, and throws if it doesn't within the limit, which ends
 * the tour. settle() then gives the view time before save() calls the show function.
 */
#include "practice/play/Tour.h"

#include <algorithm>

#include "game/world/map/IMap.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/thing/Critter.h"
#include "support/StartedGame.h"

namespace practice {

namespace {

using Show = std::function<void(test::TestStage&, const std::string&)>;

class Tour {
public:
    explicit Tour(const Show& show) : show_(show) { test_.servers->land->lively = true; }

    void run() {
        if (!test_.enter([this](const std::string& button) { save(button); })) throw Error("The tour can't log in");
        arriveIn("s1");
        save("village");
        walkTo({1980, 720});
        walkTo({2290, 562});
        save("bridge");

        for (auto [key, window] : {std::pair('C', "character"), {'B', "backpack"}, {'M', "map"}}) {
            test_.key(key);
            settle();
            save(window);
            test_.key(key::escape);
            test_.frames(10);
        }

        test_.servers->land->lively = false;  // nobody is to come between them
        test_.game->handleCommand("move r101 s2");
        arriveIn("s2");
        save("bamboo");
        fight();
    }

private:
    mv::World& world() { return mv::World::inst(); }
    mv::Critter& me() { return *mv::Player::inst().user(); }

    void require(const std::string& what, const std::function<bool()>& condition) {
        if (!test_.until(condition, 60000)) throw Error("The tour waits in vain for " + what);
    }
    void arriveIn(const std::string& scene) {
        // The id is checked too, since the scene one is leaving may still count as ready.
        require(scene, [&] { return world().sceneReady && world().sceneId() == scene && me().ready(); });
        settle();
    }
    // What is in view gets its pictures.
    void settle() {
        test_.frames(12);
        // This condition never holds, and running out of time is no error here, unlike in
        // require().
        test_.until([] { return false; }, 5000);
    }
    void save(const std::string& name) { show_(test_, name); }

    // By taps, as far as one sees; the place is a pixel of the scene.
    void walkTo(Point place) {
        constexpr double margin = 200;
        const game::Cell goal = world().mainEnv()->pathInfo()->getPathPosition(place);
        require("a walk", [&] {
            if (me().pathPosition() == goal) return true;
            // While he walks nothing is tapped; the next tap waits until he stands still short of
            // the goal.
            if (!me().idle()) return false;
            const Point at = world().envContainer()->toStage(place);
            // Taps stay 200 from the edges: in a view 1280 wide, a place at x 1500 is tapped at
            // 1080, and the next tap goes on from there. clamp() needs a view of at least 400 each
            // way.
            test_.tap(std::clamp(at.x, margin, world().getWidth() - margin),
                      std::clamp(at.y, margin, world().getHeight() - margin));
            return false;
        });
        settle();
    }
    // Where no bamboo hides it.
    void fight() {
        constexpr double inTheOpen = 1100;
        Ref<game::Thing> fox;
        // If several foxes qualify, the last one is taken.
        for (const Ref<game::Thing>& thing : world().things())
            if (thing->iDefId == "r101" && thing->globalX() > inTheOpen) fox = thing;
        if (!fox) throw Error("The tour finds no fox");
        mv::Player::inst().clickObject(fox.get());
        require("a fight", [&] {
            return fox->data()->flag("showing_on_main") && fox->data()->num("hp") < fox->data()->num("max_hp");
        });
        test_.frames(18);  // the blow lands
        save("fight");
    }

    test::StartedGame test_;
    const Show& show_;
};

}  // namespace

void tour(const Show& show) { Tour(show).run(); }

}  // namespace practice
