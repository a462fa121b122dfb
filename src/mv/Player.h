#pragma once
#include <optional>
#include <string>
#include <vector>

#include "game/utils/Cell.h"
#include "game/world/thing/ActionType.h"
#include "stage/base/Single.h"
#include "stage/base/Value.h"

namespace game {
class CritterBase;
class Thing;
}  // namespace game

namespace mv {

using namespace stage;
using game::ActionType;

class Critter;
class Mount;
class Pet;
class TianShen;

// The controller of the player's own creature, and the player's record, which every screen reads. It turns taps
// into walks, talks and fights, and holds the automation that does so by itself.
class Player : public Object, public Single<Player> {
public:
    // The role that was chosen in the role panel, as the entry server lists it.
    static inline Value roleData = makeRecord({});

    // The server's record of the player: never null, and it stays after the creature has gone.
    const Ref<Record>& data() const { return data_; }
    std::string id() const { return data_->str("id"); }
    std::string name() const { return data_->str("name"); }
    int level() const { return data_->integer("lvl"); }
    int faction() const { return data_->integer("faction"); }
    int sex() const { return data_->integer("sex"); }
    int64_t money() const { return data_->get("money").integer64(); }
    void setMoney(int64_t money) { data_->set("money", money); }
    std::string teamId() const { return data_->str("team_id"); }
    std::string clanId() const { return data_->str("cid"); }

    // Null while there is none.
    Critter* user() const;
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
    void sendAttack(const std::string& skill, game::CritterBase* target, int extra = 0);
    void sendAttack(const std::string& skill, game::Cell target, int extra = 0);
    void setAttackInterval(int milliseconds);
    void handleAttackResult(const Value& result);
    void cancelTargets();
    void sendJump(game::Cell to, const std::string& scene = {});

    // Travel: through an exit, or to a scene or map.
    void go(const std::string& target);
    void fly(const std::string& target);
    void startAutoRouting(const std::string& scene, const std::string& thing = {},
                          const std::optional<game::Cell>& cell = {}, ActionType action = ActionType::LOOK);
    void cancelAutoRouting();
    // The definition id that the server named last.
    std::string iCurrentTaskMoveTarget;

    // Auto-play.
    void startGuaJi(int mode, const std::vector<std::string>& definitions);
    void stopGuaJi(const std::string& reason = {});
    void abortGuaJi();  // asks first
    bool isGuaJiRunning() const;

private:
    friend class Single<Player>;
    Player() = default;

    Ref<Record> data_ = make<Record>();
};

}  // namespace mv
