#pragma once
#include <array>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/utils/Flags.h"
#include "game/world/effect/IEffectPartner.h"
#include "game/world/effect/ISkillPartner.h"
#include "game/world/thing/ActionType.h"
#include "game/world/thing/MovingTarget.h"
#include "game/world/thing/Thing.h"

namespace game {

class ElfSpriteBase;
class FastMoving;
class HpBar;
class IconizedSprite;
class JtBitmap;
class Label;
class MountSpriteBase;
class PlaySettings;
class Shadow;
class SignContainer;
class SkillEffect;
class WalkSupport;

// Every player, monster and pet of a scene. Its children, from below: items placed at the bottom, then
// iSprite, the body, which can rise above the ground and holds the items behind the body, iBodySprite,
// clothing and weapon, the health bar, the head signs, the items in front, and on top the label. The
// shadow lies in the layer's bottom layer.
//
// One class in files of their own: CritterBase.cpp has its life, the others are named below.
class CritterBase : public Thing, public ISkillPartner, public IEffectPartner {
public:
    // Off: clothes are drawn in place of the body, not over it.
    static inline bool cfg_hasClothingLayer = true;

    CritterBase();
    ~CritterBase() override;

    CritterBase* critter() override { return this; }
    Thing* masterThing() override { return this; }
    bool isPlayer() const;
    // The animation is there, and outline and body height are taken from it.
    bool ready() const { return iReady; }

    // Delayed, it stays long enough for its last hit to land.
    virtual void die(bool delayed = false);
    bool dying() const { return iDying > 0; }
    void setAttrValue(int code, int value) override;
    int idleTimeInSeconds() const { return iIdleTimer / 24; }

    // While anyone holds it, it stays where it is. Holders are objects or texts.
    void setDingShen(const Object* holder) { iDingShen.set(holder); }
    void setDingShen(std::string_view holder) { iDingShen.set(holder); }
    void unsetDingShen(const Object* holder) { iDingShen.unset(holder); }
    void unsetDingShen(std::string_view holder) { iDingShen.unset(holder); }
    bool isDingShen() const { return iDingShen.isTrue(); }

    void addStatusListener(StatusType code, const StatusListener& listener) override;
    void removeStatusListener(StatusType code, const DelegateId& listener) override;

    // CritterBaseDrawing.cpp: its look.
    int direction() const override { return Thing::direction(); }
    void setDirection(int direction) override;
    int bodyHeight() const override { return iBodyHeight; }
    // How far the body is lifted above the ground point.
    int distFromGround() const;
    void setDistFromGround(int height);
    void enableAvatar();
    void disableAvatar();
    // Paths of animations; empty for none.
    void setClothing(const std::string& path);
    void setWeapon(const std::string& path);
    void setLabelColor(const std::string& name, const std::string& title = {});
    const Ref<Label>& label() const { return iLabel; }
    const Ref<SignContainer>& headSigns() const { return iHeadSigns; }
    void showHpBar(bool show);
    void updateHpBar();
    void showLoadingSign(bool show);
    void adjustOutline();
    // The shadow of a mount in place of its own; null to end that.
    void setExternalShadow(const JtBitmap* animation);
    void addToEnv() override;
    void removeFromEnv() override;
    bool hoverTest() override;
    void rollOverHandler() override;
    void rollOutHandler() override;

    // CritterBaseActions.cpp: what it plays, frame by frame. Actions are those of AniDef, 10 the attack of
    // a rider.
    void draw();
    // Until it walks or the loop is ended with -1.
    void playActionLoop(int action);
    // It stands still meanwhile. With `notifyFireFrame`, ACTION_FIRE is told when the action fires. Leaving the view
    // ends the action.
    void playActionOnce(int action, bool notifyFireFrame = false);
    int standActionCode() const { return iStandActionCode; }
    void setStandActionCode(int action);
    int walkActionCode() const { return iWalkActionCode; }
    void setWalkActionCode(int action) { iWalkActionCode = action; }

    // CritterBaseWalking.cpp: walking to a cell. The player's own creature and pet walk at once and report
    // it; all others walk what the server sends.
    void moveTo(Cell cell, bool showMarker = true);
    bool moving() const { return iMoving; }
    bool walking() const { return iWalking; }
    const std::vector<Cell>& toWalkPath() const;
    void addWalkSteps(const std::vector<Cell>& cells);
    size_t stepsLeft() const;  // of those
    void clearWalkSteps(bool commit = true);
    void clearPendingWalkPath();
    void cancelWalking(bool keepSteps = false);
    void setWalkSpeedRatio(double ratio);
    // The server has it elsewhere: it goes there, and on towards its goal unless forced.
    virtual void fixErrorPosition(Cell cell, bool force = false);
    void setEnv(Env* env) override;
    void setPathPosition(Cell cell, bool place = true) override;
    void setXY(double x, double y) override;
    Cell serverPosition() const override;
    int envX() const override { return Thing::envX(); }
    int envY() const override;

    // CritterBaseApproach.cpp: going to things, fast moves, changes of layer.
    void moveToObject(Thing* thing, ActionType action = ActionType::AUTO);
    void moveToMovingTarget();
    const MovingTarget& movingTarget() const { return iMovingTarget; }
    void setMovingTarget(const MovingTarget& target);
    ActionType actionType() const { return iActionType; }
    bool idle() const;
    int getDistanceToTarget(const Thing* thing, bool serverPositions = true) const;
    // Where a thing stands, or where the server has it, on the grid on which this creature walks.
    Cell placeOf(const Thing& thing, bool onServer = false) const;
    int skillRange() const { return iSkillRange; }
    void setSkillRange(int cells);
    FastMoving* fastMoving() const { return iFastMoving; }
    void startFastMoving(FastMoving* move);
    // `silent` is for a move that ends by itself and puts the creature in its place.
    void terminateFastMoving(bool silent = false);
    // Puts the goal of the walk aside, and resumes it.
    void saveWalkTarget();
    void continueWalkTarget();
    // Without a cell it stays over the same place of the ground.
    void shiftTo(Env* env, std::optional<Cell> cell = {});

    // CritterBaseFighting.cpp: its part in skills.
    Point firePoint() const override;
    bool attack(ISkillPartner* target, const Value& skill, const Value& attack, CritterRef& enemy) override;
    void attacked(ISkillPartner* source, CritterBase* attacker, ISkillPartner* target, const Value& skill,
                  const Value& attack, const Value& attributes) override;
    // Who attacked it; with `group` as a bystander of a skill that was aimed at somebody else.
    void setEnemy(CritterBase* attacker, bool group = false);
    void forgetEnemy();
    // When nobody did (or, not strictly, only so), the creature that it is on its way to attack.
    CritterBase* getEnemy(bool strict = false) const;
    virtual void enterFightingMode();
    void leaveFightingMode();
    bool warrior() const { return iWarrior; }
    void setWarrior(bool warrior) { iWarrior = warrior; }
    // Whether the last hit hurt it, and who dealt the deadly one.
    bool hurted() const { return iHurted; }
    const std::string& killer() const { return iKiller; }

    // CritterBaseEffects.cpp: what it carries.
    // A lasting effect that is known by its name; one of the same name ends first. By default the name is
    // the id of the effect, too. Null on a creature that is disposed.
    SkillEffect* playStatusEffect(const std::string& name, const std::string& effectId = {}, int duration = 0);
    void terminateStatusEffect(const std::string& name);
    void addEffect(const Ref<DisplayObject>& effect, EffectPlace place) override;
    template <class T>
    T* addMountSprite(const std::string& id, int ridingAction, bool hasWing, double speedRatio,
                      const Ref<Record>& data = {}) {
        Ref<T> sprite = Pool::getInstance<T>();
        mountOn(sprite, id, ridingAction, hasWing, speedRatio, data);
        return sprite.get();
    }
    void removeMountSprite(MountSpriteBase* sprite);

    // Body, clothing and weapon share one playback, so that they stay in step.
    Ref<PlaySettings> iPlaySettings;
    Ref<JtBitmap> iAnimation, iClothingAnimation, iWeaponAnimation;
    // Its pictures come before all that wait to be decoded.
    void decodeFirst();

protected:
    // Builds the figure once, with the add-ins of the most derived class.
    void onMade() override;
    void onCreate() override;
    void onDispose() override;
    void onEnterView() override;
    void onLeaveView() override;

    virtual void setAnimationSource(const std::string& id);
    virtual void onAnimationReady() {}
    virtual void speakSomething() {}
    virtual Ref<Shadow> createShadow();
    virtual Ref<Label> createLabel();
    virtual Ref<HpBar> createHpBar();
    virtual Ref<SignContainer> createSignContainer();
    virtual Ref<IconizedSprite> createIconizedSprite();
    virtual Ref<DisplayObject> getLoadingSign() { return {}; }
    virtual void returnLoadingSign(const Ref<DisplayObject>& /*sign*/) {}
    // Puts bar, label and signs over the head.
    virtual void onBodyHeightChanged();
    virtual void frameScript();

    // The target is near enough, or the way to it has ended.
    virtual void onReachTarget();
    // False stops committing steps, or drops the plan.
    virtual bool onMovingStep(Cell cell);
    virtual bool onMovingToBlock(Cell cell);
    virtual void onMovingEnd() {}
    virtual void onSendPathRequest(const std::vector<Cell>& /*cells*/) {}
    virtual void onAirChanged(bool inSky);

    template <class T>
    T* addElfSprite(const std::string& id, const Ref<Record>& data = {}) {
        Ref<T> sprite = Pool::getInstance<T>();
        accompanyBy(sprite, id, data);
        return sprite.get();
    }
    void removeElfSprite(ElfSpriteBase* sprite);

    // Times are in ticks, 24 a second.
    bool iReady = false;
    int iDying = 0;  // ticks left to live, 0 while alive
    int iIdleTimer = 0;
    Flags iDingShen;
    StatusDispatcher iStatusDispatcher;

    Ref<Container> iSprite, iBodySprite;
    Ref<Shadow> iShadow;
    Ref<Label> iLabel;
    Ref<SignContainer> iHeadSigns;
    Ref<HpBar> iHpBar;
    Ref<IconizedSprite> iIconizedSprite;
    Ref<DisplayObject> iLoadingSign;  // while it is shown
    bool iExternalShadow = false;
    std::array<int, 9> iBodyHeightByDir{};
    int iBodyHeight = 0;
    bool iBodyHeightChanged = false;
    int iHpBarVisibleDuration = 0, iHpBarVisibleCounter = 0;  // a duration of 0 shows it always

    int iStandActionCode = 0, iWalkActionCode = 0, iAttackActionCode = 0;
    int iLoopingActionCode = -1;    // -1: none is forced
    bool iNotifyFireFrame = false;  // somebody waits for ACTION_FIRE
    bool iWalkingLock = false;      // an action plays to its end before it walks on

    Ref<WalkSupport> iWalkSupport;
    bool iWalking = false;  // the walker walked on the last tick
    bool iMoving = false;   // a move that moveTo() began is under way
    MovingTarget iMovingTarget;
    ActionType iActionType = ActionType::AUTO;
    int iActionDistance = 0, iActionDistanceV = 0;  // in cells; the second for a target on another level
    FastMoving* iFastMoving = nullptr;
    std::optional<Cell> iSavedWalkTarget;
    Env* iSavedWalkTargetEnv = nullptr;

    int iFighting = 0, iFightingDuration = 0;
    int iSpeakInterval = 0;  // until speakSomething(), 0 for never
    int iSkillRange = 4;
    bool iWarrior = false, iHurted = false;
    std::string iKiller;
    CritterRef iEnemy;
    int iAttackingMeCounter = 0;  // until the enemy is forgotten
    bool iEnemyGroupAttacking = false;

private:
    void startFrameScript();
    void becomeReadyWhenLoaded();
    void updateLabel();
    void notifyFire();
    void walk();
    void showAction(int action);
    void endAction();
    int defaultAction() const { return iWalking ? iWalkActionCode : iStandActionCode; }
    void wear(JtBitmap& layer, const std::string& path);
    void useOwnShadow();
    void endMove();
    void testReach(bool walking);
    Cell targetCell() const;
    int heightTo(const Thing* thing) const;
    void mountOn(const Ref<MountSpriteBase>& sprite, const std::string& id, int ridingAction, bool hasWing,
                 double speedRatio, const Ref<Record>& data);
    void accompanyBy(const Ref<ElfSpriteBase>& sprite, const std::string& id, const Ref<Record>& data);

    void onTargetMoved();
    void onTargetGone(CritterBase& target);
    void onStatusEffectEnd(SkillEffect& effect);

    bool iTimerAdded = false;
    std::map<std::string, Ref<SkillEffect>> statusEffects_;  // also those that are not shown
};

}  // namespace game
