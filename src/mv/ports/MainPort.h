#pragma once
#include <string>

#include "game/Port.h"
#include "stage/display/Container.h"

namespace game {
class Thing;
}

namespace mv {

// What a panel of the main screen has to draw anew on its next tick. The world sets bits, the screen clears them.
struct MainUpdates {
    static constexpr int UPDATE_HP = 1, UPDATE_MP = 2, UPDATE_NUQI = 4, UPDATE_XQ = 8, UPDATE_LVL = 16,
                         UPDATE_STATUS = 32, UPDATE_ALL = -1;
    static inline int updatePlayerFlag = 0, updatePetFlag = 0, updateCritterFlag = 0, updateMountFlag = 0;
};

// The main screen.
struct MainPort : game::Port<MainPort> {
    // Effects that are to stand on the main screen are added to it; null before it exists.
    virtual stage::Container* screen() { return nullptr; }
    // One of its controls, such as "btnMyItems" or "btnSkill", at which obtained things fly; null for none.
    virtual stage::DisplayObject* button(const std::string& /*name*/) { return nullptr; }
    // Where the sign of auto-play stands, with which the centred shows are in line.
    virtual double guaJiSignY() { return 100; }

    virtual void reset() {}
    virtual void showFbTools() {}
    virtual void addQuitButton() {}
    virtual void showPkModel(int /*mode*/) {}
    virtual void updateStickVisible() {}
    virtual void updatePlayerInfo() {}
    virtual void setTime(double /*localSeconds*/) {}
    virtual void setWeather(int /*type*/) {}
    virtual void showCritterStatus(game::Thing* /*thing*/) {}
    virtual void showPetPanel(bool /*shown*/) {}
    virtual void showGuaJiSign() {}
    virtual void hideGuaJiSign() {}

    // The hotkey bar: an id is that of a skill, of an item, or "i_yao" for all potions.
    virtual void updateHotkeys() {}
    virtual void notifyPreparing(const std::string& /*id*/, int /*percent*/) {}
    virtual void notifyCooling(const std::string& /*id*/, int /*percent*/) {}
};

}  // namespace mv
