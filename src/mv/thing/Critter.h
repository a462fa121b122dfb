#pragma once
#include <string>

#include "game/world/thing/CritterBase.h"

namespace mv {

using namespace stage;

class Mount;
class MountSprite;
class Pet;
class Player;
class TianShen;
class TianShenSprite;

// A player, a monster or another person of the scene, and the base of pets. Its record decides its name, its looks
// and its companions; the server changes it by attribute codes.
class Critter : public game::CritterBase {
public:
    // Null for all but the player's own creature.
    Player* iPlayerLogic = nullptr;

    void processFlags() override;
    void setAttrValue(int code, int value) override;
    void setStringAttrValue(int code, const std::string& text) override;

    virtual void updateDisplayName();
    void updateTeamSign();
    void updateTaskSign();
    void handleSxs();
    void handleYinXing();
    // A chat line or what it has to say by itself; seconds.
    void speak(const std::string& text, int seconds = 10);
    bool teamMateWith(const Critter* other) const;

    // What it wears, by the items' instance ids.
    void takeOnEquip(const std::string& rid);
    void takeOffEquip(const std::string& rid);
    void updateEquips();

    // Its companions; null for none. Both sides of a link change together.
    Pet* pet() const;
    void setPet(Pet* pet);
    Mount* mount() const;
    void setMount(Mount* mount);
    TianShen* tianShen() const;
    void setTianShen(TianShen* god);
    MountSprite* mountSprite() const;
    TianShenSprite* tianShenSprite() const;

    // During a leap, both wait until it ends.
    void rideOnMount();
    void jumpDownMount();
    void mountBianShen(bool transformed);

    void faint(bool on);
    void startDaZuo();
    void terminateDaZuo();
    void startDiaoYu();
    void terminateDiaoYu();
    // Some time after another player's fishing: shows him again as the settings say.
    void afterDiaoYu();
};

}  // namespace mv
