/*
 * Sets up the fishing scene from values written out here: it marks the bridge as built, then hands
 * the world one pet.
 */
#include "ui/main/TestUI.h"

#include "mv/MyPVTest.h"
#include "mv/World.h"

namespace ui {

void TestUI::show() {
    mv::MyPVTest::fishBridgeStatus = mv::MyPVTest::BRIDGE_BUILT;
    // The record is made anew at each call but with the same rid, so a second call hands over a
    // pet with an id already given.
    mv::World::inst().addPet(makeRecord({{"rid", "p2@nYF49de_pG"},
                                         {"name", "松鼠"},
                                         {"owner", 460},
                                         {"ind", 879},
                                         {"eid", "s77"},
                                         {"pos_x", 118},
                                         {"pos_y", 63},
                                         {"status", 2},
                                         {"stm", make<List>()},
                                         {"air", 0},
                                         {"env", 0},
                                         {"dead", 0}}));
}

}  // namespace ui
