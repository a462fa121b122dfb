/*
 * Plays one fixed route through both scenes with keys, taps and a fight, and saves a picture at
 * each stop. run goes through the steps in order, and each relies on the place and mount that the
 * one before has left. Waiting is done by require, which throws when its condition does not come
 * true in time, and by settle, which lets time pass before a picture.
 */
#include "practice/scene/Tour.h"

#include <algorithm>
#include <iostream>

#include "practice/scene/Person.h"
#include "practice/scene/Scene.h"
#include "support/Folders.h"
#include "support/TestStage.h"

namespace practice {

namespace {

class Tour {
public:
    void run() {
        require("the village", [&] { return !scene_->loadingScene() && me().ready(); });
        settle();
        save("village");

        walkTo({1330, 900});
        save("square");
        walkTo({1980, 720});
        walkTo({2290, 562});
        save("bridge");

        test_.key('2');
        settle();
        walkTo({2560, 440});
        save("riding");

        test_.key('3');
        settle();
        walkTo({2100, 1100});
        save("flying");
        // Back to a cell reached on the ground before: key 1 makes the player land, and
        // Scene::land refuses blocked ground.
        walkTo({2560, 440});
        test_.key('1');
        settle();

        // This walk ends in another scene, so there is no arrival to settle after.
        walkTo({2900, 372}, false);
        require("the bamboo sea", [&] { return scene_->sceneId() == "s2" && me().ready(); });
        settle();
        save("bamboo");
        fight();

        test_.key('4');
        test_.frames(2);
        save("night");
    }

private:
    // Needs a loaded scene, as the player is added at the end of loading.
    Person& me() { return *scene_->me(); }

    void require(const std::string& what, const std::function<bool()>& condition) {
        if (!test_.until(condition, 60000)) throw Error("The tour waits in vain for " + what);
    }
    // What is in view gets its pictures.
    void settle() {
        test_.frames(12);
        // The condition is never true, so this simply uses up its time.
        test_.until([] { return false; }, 1500);
    }
    void save(const std::string& name) {
        test_.save("play-" + name);
        std::cout << "build/screens/play-" << name << ".png\n";
    }

    // By taps, as far as one sees; the place is a pixel of the scene.
    void walkTo(Point place, bool arrive = true) {
        constexpr double margin = 100;
        const std::string scene = scene_->sceneId();
        const Cell goal = scene_->mainEnv()->pathInfo()->getPathPosition(place);
        // The condition also does the walking: each time the player stands idle it taps again. A
        // place beyond the view is clamped to 100 pixels inside its edge, so a far goal takes
        // several taps. A change of scene ends the walk as well.
        require("a walk", [&] {
            if (scene_->sceneId() != scene || scene_->loadingScene() || me().pathPosition() == goal) return true;
            if (!me().idle()) return false;
            Point at = scene_->envContainer()->toStage(place);
            test_.tap(std::clamp(at.x, margin, scene_->getWidth() - margin),
                      std::clamp(at.y, margin, scene_->getHeight() - margin));
            return false;
        });
        if (arrive) settle();
    }
    void fight() {
        Thing* fox = scene_->findThingByDefId("r101");
        walkTo({900, 960});
        scene_->clickObject(fox);
        // With 50 health the weakest blow, 12, leaves 0.76 and is enough.
        require("a blow", [&] { return me().fighting() && static_cast<Person*>(fox)->health() < 0.8; });
        test_.frames(30);
        save("fight");
    }

    // Must stay above scene_: members are made in this order, and Scene::open needs the stage.
    test::TestStage test_;
    Ref<Scene> scene_ = Scene::open(test::built());
};

}  // namespace

void tour() { Tour().run(); }

}  // namespace practice
