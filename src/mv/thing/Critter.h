#pragma once
#include <optional>
#include <string>

#include "game/world/thing/CritterBase.h"
#include "mv/ThingType.h"

namespace mv {

using namespace stage;

class Mount;
class MountSprite;
class Pet;
class Player;
class QingGong;
class TianShen;
class TianShenSprite;

// A player, a monster or another person of the scene, and the base of pets. Its record decides its name, its looks
// and its companions; the server changes it by attribute codes.
//
// Critter.cpp has its life and its part in fights, the others are named below.
class Critter : public game::CritterBase {
public:
    // Null for all but the player's own creature.
    Player* iPlayerLogic = nullptr;

    // Also while it is still being made, when the world does not know its player yet.
    bool own() const { return isPlayer() || (iType == USER && data()->flag("self")); }
    virtual bool isPlayerPet() const { return false; }
    bool teamMateWith(const Critter* other) const;

    void processFlags() override;
    void die(bool delayed = false) override;
    void enterFightingMode() override;
    bool attack(game::ISkillPartner* target, const Value& skill, const Value& attack, game::CritterRef& enemy) override;
    void attacked(game::ISkillPartner* source, CritterBase* attacker, game::ISkillPartner* target, const Value& skill,
                  const Value& attack, const Value& attributes) override;
    void addEffect(const Ref<DisplayObject>& effect, game::EffectPlace place) override;
    // A chat line or what it has to say by itself.
    void speak(const std::string& text, int seconds = 10);

    // CritterAttributes.cpp: what the server changes.
    void setAttrValue(int code, int value) override;
    void setStringAttrValue(int code, const std::string& text) override;
    void faint(bool on);
    void startDaZuo();
    void terminateDaZuo();
    void startDiaoYu();
    void terminateDiaoYu();
    // Some time after another player's fishing: shows him again as the settings say.
    void afterDiaoYu();

    // CritterLooks.cpp: its name, its signs and what it wears, by the items' instance ids.
    virtual void updateDisplayName();
    // Whether its name shows is up to the settings and to the player's last tap.
    void updateNameShown();
    void updateTeamSign();
    void updateTaskSign();
    void handleSxs();
    void handleYinXing();
    void takeOnEquip(const std::string& rid);
    void takeOffEquip(const std::string& rid);
    void updateEquips();
    void addNationEffect(int duty = 1);

    // CritterCompanions.cpp: null for none. Both sides of a link change together.
    Pet* pet() const { return pet_; }
    void setPet(Pet* pet);
    Mount* mount() const { return mount_; }
    void setMount(Mount* mount);
    TianShen* tianShen() const { return tianShen_; }
    void setTianShen(TianShen* god);
    MountSprite* mountSprite() const { return mountSprite_; }
    TianShenSprite* tianShenSprite() const { return tianShenSprite_; }
    // During a leap, both wait until it ends.
    void rideOnMount();
    void jumpDownMount();
    void mountBianShen(bool transformed);

protected:
    void onCreate() override;
    void onDispose() override;
    void frameScript() override;
    void setAnimationSource(const std::string& id) override;
    void speakSomething() override;
    void updateNameTag();

    Ref<game::Shadow> createShadow() override;
    Ref<game::Label> createLabel() override;
    Ref<game::HpBar> createHpBar() override;
    Ref<game::SignContainer> createSignContainer() override;
    Ref<game::IconizedSprite> createIconizedSprite() override;
    Ref<DisplayObject> getLoadingSign() override;
    void returnLoadingSign(const Ref<DisplayObject>& sign) override;

    void onReachTarget() override;
    bool onMovingToBlock(game::Cell cell) override;
    void onMovingEnd() override;
    void onSendPathRequest(const std::vector<game::Cell>& cells) override;

private:
    void setUp();

    enum class Slot { none, clothing, robe, weapon };
    static Slot slotOf(const std::string& rid);
    void putOn(const std::string& rid);
    void updateEquipsAnimation();

    void updateMainUI(int flags);
    void popChange(int change, const char* word, const char* gainGlyphs, const char* lossGlyphs, int flags);
    void scatterLoot();
    void leaveRemains(bool wasDying);

    // What has to be known of a mount when one gets off, which may be after it has gone.
    struct Ridden {
        std::string id;
        bool inSky, temporary;
    };
    Ridden ridden() const;
    void getOff(const Ridden& mount);
    void setMountSprite(const std::string& id, bool transformed);
    QingGong* leap() const;

    bool iProcessingFlags = false, iFaint = false, iShowPopNumber = true;
    Pet* pet_ = nullptr;
    Mount* mount_ = nullptr;
    TianShen* tianShen_ = nullptr;
    MountSprite* mountSprite_ = nullptr;
    TianShenSprite* tianShenSprite_ = nullptr;
    std::optional<Ridden> getsOffAtLanding_;
};

}  // namespace mv
