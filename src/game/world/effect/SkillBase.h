#pragma once
#include <string>
#include <variant>
#include <vector>

#include "game/Pool.h"
#include "game/world/effect/ISkillPartner.h"
#include "game/world/effect/SkillEffectDef.h"

namespace game {

class Env;
class SkillEffect;
class WorldBase;

// A pixel of a layer as the source or target of a skill.
class SkillPartner_Point final : public ISkillPartner {
public:
    explicit SkillPartner_Point(Point place = {}) : place_(place) {}

    int direction() const override { return 1; }
    int bodyHeight() const override { return 0; }
    Point firePoint() const override { return {}; }
    int envX() const override;
    int envY() const override;
    Thing* masterThing() override { return nullptr; }
    bool attack(ISkillPartner*, const Value&, const Value&, CritterRef&) override { return false; }
    void attacked(ISkillPartner*, CritterBase*, ISkillPartner*, const Value&, const Value&, const Value&) override {}
    void addStatusListener(StatusType, const StatusListener&) override {}
    void removeStatusListener(StatusType, const DelegateId&) override {}

private:
    Point place_;
};

// One use of a skill as the server told it, from the attack to the last hit: the source attacks, then
// something flies or spreads, and everybody who is hit changes when it gets there. Whatever goes away
// meanwhile, every hit comes in the end; only leaveScene() drops them.
class SkillBase : public Object, public Pooled {
public:
    using Party = std::variant<ISkillPartner*, Point>;

    // Ends all that skills play, without their hits: for a scene that is left.
    static void leaveScene();

    void dispose();

protected:
    // `affected` lists whom it hits: records with the `rid`, or `type` and `ind`, of a creature and its `attrs`.
    void start(Env* sourceEnv, const Party& source, Env* targetEnv, const Party& target, const Value& skill,
               const Value& attack, const Ref<List>& affected);

    virtual void onFire() {}
    // After hits that came together.
    virtual void onHit() {}
    // What is shown. Without hits of its own a skill has those that are registered for "*".
    virtual const SkillEffectDef::Entries& getFireEffects();
    virtual const SkillEffectDef::Entries& getFlyEffects();
    virtual const SkillEffectDef::Entries& getHitEffects();

    // The two stages after the attack.
    void attackFly(SkillEffect* fired = nullptr);
    void attackHit(const std::vector<size_t>& hits);

    ISkillPartner *source_ = nullptr, *target_ = nullptr;  // null once they are gone
    WorldBase* world_ = nullptr;
    Value skill_, attack_;
    std::string skillId_;
    bool sourceInView_ = false;
    bool playerAttacks_ = false, playerAttacked_ = false;

private:
    SkillEffect& show(const std::string& effect);
    // True when one of them says when to go on.
    bool playFireEffects();
    void flyToAll(const SkillEffectDef::Entry& entry, Point offset, bool& hitTaken);
    void spread(const SkillEffectDef::Entry& entry, bool& hitTaken);
    void flyToTarget(const SkillEffectDef::Entry& entry, Point offset, bool& hitTaken);
    void showHits(CritterBase& critter);
    void hitAll();

    void onSourceFired();
    void onSourceGone();
    void onTargetGone();
    void onEffectFired(SkillEffect& effect) { attackFly(&effect); }
    void onArrived(SkillEffect& effect);
    void onWave(SkillEffect& effect);
    void onWaveEnd(SkillEffect& effect);

    CritterBase* critterOf(const Record& hit) const;

    SkillPartner_Point sourcePoint_, targetPoint_;
    Env *sourceEnv_ = nullptr, *targetEnv_ = nullptr;
    std::vector<Ref<Record>> affected_;  // `ok` once they have been hit, `life` is whom they meant at the start
    CritterRef enemy_;
    bool waitsForFire_ = false, disposed_ = true;
    int playsEnded_ = 0;
};

}  // namespace game
