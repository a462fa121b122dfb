#pragma once
#include <optional>
#include <string>
#include <vector>

#include "game/utils/Cell.h"
#include "game/world/thing/ActionType.h"
#include "game/world/thing/CritterRef.h"
#include "mv/SkillSet.h"
#include "stage/base/Single.h"
#include "stage/base/Value.h"

namespace game {
class CritterBase;
class Env;
class Thing;
}  // namespace game

namespace mv {

using namespace stage;
using game::ActionType;

class AutoRouting;
class Bot;
class Critter;
class Mount;
class Pet;
class PetLogic;
class TianShen;
class TianShenLogic;

// The controller of the player's own creature, and the player's record, which every screen reads. It turns taps
// into walks, talks and fights, and holds the automation that does so by itself.
//
// Player.cpp has its life and the travels, PlayerTaps.cpp the taps and what follows when a walk ends,
// PlayerAttack.cpp the fights, PlayerJump.cpp the leaps.
class Player : public Object, public Single<Player> {
public:
    // The skill that leaps.
    static constexpr const char* JUMP = "k1.jump";
    // The role that was chosen in the role panel, as the entry server lists it.
    static inline Value roleData = makeRecord({});

    // The server's record of the player: never null, and it stays after the creature has gone.
    const Ref<Record>& data() const { return iData; }
    std::string id() const { return iData->str("id"); }
    std::string name() const { return iData->str("name"); }
    int level() const { return iData->integer("lvl"); }
    int faction() const { return iData->integer("faction"); }
    int sex() const { return iData->integer("sex"); }
    int64_t money() const { return iData->get("money").integer64(); }
    void setMoney(int64_t money) { iData->set("money", money); }
    std::string teamId() const { return iData->str("team_id"); }
    std::string clanId() const { return iData->str("cid"); }  // empty for none
    void setClanId(const std::string& id) { iData->set("cid", id); }

    // Null while there is none.
    Critter* user() const { return iUser; }
    std::string defId() const;
    Pet* pet() const;
    Mount* mount() const;
    TianShen* tianShen() const;
    bool idle() const;

    void attach(Critter* critter);
    void detach();
    void onLoggedOut();

    // As a tap would; `jump` leaps there when possible.
    void clickObject(game::Thing* thing, ActionType action = ActionType::AUTO);
    void clickPoint(game::Cell cell, bool jump = false, bool showMarker = true);
    // False when it can't be used now.
    bool useSkill(const std::string& skill);
    void attackTheNearest();
    bool canAttack(const game::CritterBase* critter) const;
    void setEnemy(game::CritterBase* critter);
    void sendAttack(const std::string& skill, game::CritterBase* target);
    void sendAttack(const std::string& skill, game::Cell target);
    void setAttackInterval(int milliseconds) { iAttackInterval = milliseconds; }
    void handleAttackResult(const Value& result);
    void cancelTargets();
    void sendJump(game::Cell to, const std::string& scene = {});

    // Travel: through an exit, or to a scene or map.
    void go(const std::string& target);
    bool fly(const std::string& target);  // false when nobody was asked
    void startAutoRouting(const std::string& scene, const std::string& thing = {},
                          const std::optional<game::Cell>& cell = {}, ActionType action = ActionType::LOOK);
    void cancelAutoRouting();
    bool isAutoRouting() const;
    // The definition id that the server named last.
    std::string iCurrentTaskMoveTarget;

    // Auto-play.
    void startGuaJi(int mode, const std::vector<std::string>& definitions);
    void stopGuaJi(const std::string& reason = {});
    void abortGuaJi();  // asks first
    bool isGuaJiRunning() const;

    const Ref<Bot> iBot;
    const Ref<PetLogic> iPetLogic;
    const Ref<TianShenLogic> iTianShenLogic;
    SkillSet iSkillSet;

    // Called by the player's creature.
    void cm_onDispose();
    void cm_onPetCallOut();
    void cm_onPetCallBack();
    void cm_onTianShenCallOut();
    void cm_onTianShenCallBack();
    void cm_onMovingEnd();
    // Whether the rest of the way is kept.
    bool cm_onMovingToBlock(game::Cell cell);
    void cm_onSendPathRequest(const std::vector<game::Cell>& cells);
    // Null for a cell.
    void cm_onReachTarget(game::Thing* target, ActionType action);

private:
    friend class Single<Player>;
    Player();
    ~Player() override;

    void changeScene(int command, const std::string& target);

    // PlayerTaps.cpp
    void walkOrLeap(game::Cell cell, bool jump, bool showMarker);
    void lookAt(game::Thing& thing);

    // PlayerAttack.cpp
    void attackTimer();
    bool approach(const game::CritterBase& target, const Ref<Record>& skill);
    void arm(const Ref<Record>& skill);
    void retry(const std::string& skill, const std::string& message);
    void giveUp();
    game::CritterBase* findEnemy() const;
    int rangeOfNextAttack() const;

    // PlayerJump.cpp
    // Onto a floating scene or down from one, if the cell belongs to such a place.
    bool leapAcross(game::Cell cell);
    // To the farthest or the nearest cell of the way ahead on which one can land.
    bool tryJump(bool nearest);

    // Null while detached, but the last creature stays held: disposed, it must not come back from the pool as
    // somebody else while others still ask for the player.
    Critter* iUser = nullptr;
    Ref<Critter> held_;
    Ref<Record> iData = make<Record>();

    const Ref<AutoRouting> iAutoRouting;
    Ref<Record> iAttackSkill, iJumpSkill;  // to be used as soon as possible
    game::CritterRef iAttackTarget, iMostRecentTarget;
    int iAttackInterval = 1000;  // milliseconds
    double iLastAttack = 0;
    int iAttackFailTimes = 0;
    bool iNoWay = false;                        // it stands where the way ends, and no leap leads on
    int iAttackPaused = 0, iSendingAttack = 0;  // ticks
    std::string iSentSkill;                     // whose answer is due while iSendingAttack counts
};

}  // namespace mv
