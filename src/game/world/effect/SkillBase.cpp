/*
 * Carries one use of a skill from the attack to the last hit. start() stores the parties and lets
 * the source attack, then the fire stage leads to attackFly(), whose effects come back through
 * their delegates to attackHit(), and dispose() returns the skill to the pool. Two things hold
 * this together: the `ok` flag in each affected record keeps a hit from landing twice, and
 * playsEnded_ shows a method that a callback has ended the play under it. Running skills and
 * effects are also kept in one list, so that leaveScene() can end them together.
 */
#include "game/world/effect/SkillBase.h"

#include <algorithm>
#include <charconv>

#include "game/world/WorldBase.h"
#include "game/world/effect/SkillEffect.h"
#include "game/world/thing/CritterBase.h"
#include "stage/base/Numbers.h"

namespace game {

namespace {

// All that plays in the scene.
struct Playing {
    // These references keep a skill alive while it only waits for an effect or for its source.
    std::vector<Ref<SkillBase>> skills;
    std::vector<Ref<SkillEffect>> effects;
};
Playing& playing() {
    // Allocated and never deleted, so no destructor runs for it at program exit.
    static Playing& all = *new Playing;
    return all;
}

// Fills the gap with the last element, so the order of the list is not kept. An element that is
// not listed is ignored, which happens after leaveScene() has emptied the lists.
template <class T>
void forget(std::vector<Ref<T>>& list, T& one) {
    auto found = std::find(list.begin(), list.end(), &one);
    if (found == list.end()) return;
    std::swap(*found, list.back());
    list.pop_back();
}
void forgetEffect(SkillEffect& effect) { forget(playing().effects, effect); }

constexpr std::string_view hitsAll = "*";  // the name of what carries the hits of all

// Half way up the body, where missiles go.
int middleOf(const ISkillPartner& partner) { return whole(partner.envY() - partner.bodyHeight() / 2.0); }

}  // namespace

int SkillPartner_Point::envX() const { return whole(place_.x); }
int SkillPartner_Point::envY() const { return whole(place_.y); }

void SkillBase::leaveScene() {
    // The lists are moved out first because each dispose() removes itself from playing(), which
    // would disturb a loop over the live lists.
    const Playing all = std::exchange(playing(), {});
    for (const Ref<SkillBase>& skill : all.skills) skill->dispose();
    for (const Ref<SkillEffect>& effect : all.effects) effect->dispose();
}

void SkillBase::start(Env* sourceEnv, const Party& source, Env* targetEnv, const Party& target, const Value& skill,
                      const Value& attack, const Ref<List>& affected) {
    // A point is copied into a member of the skill, so the returned pointer stays good for the
    // whole play. A partner given by pointer is used as it is, hence the DISPOSED listeners below.
    auto partner = [](const Party& party, SkillPartner_Point& point) -> ISkillPartner* {
        if (auto* known = std::get_if<ISkillPartner*>(&party)) return *known;
        point = SkillPartner_Point(std::get<Point>(party));
        return &point;
    };
    // A callback below may dispose the skill, which drops its entry in the list of running skills.
    // This reference keeps the object alive until the method returns.
    Ref<SkillBase> alive(this);
    disposed_ = false;
    playing().skills.push_back(alive);
    sourceEnv_ = sourceEnv;
    targetEnv_ = targetEnv;
    world_ = sourceEnv->world();
    source_ = partner(source, sourcePoint_);
    source_->addStatusListener(StatusType::DISPOSED, {this, &SkillBase::onSourceGone});
    target_ = partner(target, targetPoint_);
    target_->addStatusListener(StatusType::DISPOSED, {this, &SkillBase::onTargetGone});
    skill_ = skill;
    skillId_ = skill["id"].str();
    attack_ = attack;
    affected_.clear();
    // Entries that are not records are left out, so a hit's index is its place in affected_ and
    // not in the given list.
    for (size_t i = 0; affected && i < affected->size(); ++i) {
        Record* hit = affected->get(i).record();
        if (!hit) continue;
        affected_.emplace_back(hit);
        // Remembers which creature was meant, for critterOf() to compare later. One that is not
        // found yet gets no `life` and is accepted when it turns up.
        if (CritterBase* critter = critterOf(*hit)) hit->set("life", critter->version());
    }
    enemy_.setCritter(nullptr);

    Thing* master = source_->masterThing();
    playerAttacks_ = master && master == world_->player();
    sourceInView_ = !master || master->inView();
    playerAttacked_ = false;

    // The attack and onFire() may end this play, and the pool may even have started another by
    // then. disposed_ would be false again in that case, but the counter has still changed.
    const int play = playsEnded_;
    waitsForFire_ = source_->attack(target_, skill_, attack_, enemy_);
    if (play != playsEnded_) return;
    onFire();
    if (play != playsEnded_) return;
    // An effect with a fire frame comes before the source's own ACTION_FIRE. Clearing
    // waitsForFire_ keeps onSourceGone() from going on as well, since the effect will do that.
    // With neither to wait for, the next stage starts at once.
    if (source_ && sourceInView_ && playFireEffects()) {
        waitsForFire_ = false;
    } else if (waitsForFire_ && source_) {
        source_->addStatusListener(StatusType::ACTION_FIRE, {this, &SkillBase::onSourceFired});
    } else if (play == playsEnded_) {
        attackFly();
    }
}

// The last one says when to go on, if it has a moment for it.
bool SkillBase::playFireEffects() {
    SkillEffect* last = nullptr;
    for (const SkillEffectDef::Entry& entry : getFireEffects()) {
        last = &show(entry.src);
        if (auto* holder = dynamic_cast<IEffectPartner*>(source_))
            last->playIn(holder, SkillEffect::DURATION_ONCE);
        else
            last->play(sourceEnv_, source_->envX(), source_->envY(), source_->bodyHeight(), source_->masterThing());
    }
    // Also false while the animation has not been read, so the skill does not wait for a moment it
    // cannot know.
    if (!last || !last->hasFireFrame()) return false;
    last->iOnHit = {this, &SkillBase::onEffectFired};
    return true;
}

// The list owns the effect while it plays. iOnEnd takes it out again, so it has to be set here for
// every effect that is listed.
SkillEffect& SkillBase::show(const std::string& id) {
    Ref<SkillEffect> effect = Pool::getInstance<SkillEffect>(id);
    effect->iOnEnd = &forgetEffect;
    playing().effects.push_back(effect);
    return *effect;
}

void SkillBase::onSourceFired() {
    // Removed first, so that a later fire of the same source cannot start the flight twice.
    source_->removeStatusListener(StatusType::ACTION_FIRE, {this, &SkillBase::onSourceFired});
    waitsForFire_ = false;
    attackFly();
}

// A source that goes before firing will never report it, so the skill goes on now. With source_
// null, attackFly() goes straight to the hits.
void SkillBase::onSourceGone() {
    source_ = nullptr;
    if (std::exchange(waitsForFire_, false)) attackFly();
}

void SkillBase::onTargetGone() { target_ = nullptr; }

void SkillBase::attackFly(SkillEffect* fired) {
    if (disposed_) return;
    const SkillEffectDef::Entries& entries = getFlyEffects();
    // Without a source there is no place to fly from, and without fly effects nothing to wait for.
    if (!source_ || entries.empty()) return hitAll();
    const Point offset = fired ? fired->firePoint() : source_->firePoint();
    const int play = playsEnded_;
    // The first effect able to carry the hits takes them, and later entries are only shown. If
    // none does, for instance because no affected creature was found, hitAll() below finishes the
    // skill.
    bool hitTaken = false;  // by one of the effects
    for (const SkillEffectDef::Entry& entry : entries) {
        switch (entry.type) {
            case SkillEffectDef::TYPE_MOVE_TO_ALL_TARGETS:
            case SkillEffectDef::TYPE_DIRECT_TO_ALL_TARGETS:
                flyToAll(entry, offset, hitTaken);
                break;
            case SkillEffectDef::TYPE_WAVE:
                spread(entry, hitTaken);
                break;
            default:
                flyToTarget(entry, offset, hitTaken);
        }
        // The hits may have come already and ended the play, which leaves source_ null for the
        // next entry.
        if (play != playsEnded_) return;
    }
    if (!hitTaken) hitAll();
}

// Each carries the hit of whom it flies to, unless another effect has taken them all.
void SkillBase::flyToAll(const SkillEffectDef::Entry& entry, Point offset, bool& hitTaken) {
    // Read once before the loop: the first arrow sets hitTaken, yet the arrows after it must carry
    // their own hits too.
    const bool carries = !hitTaken;
    for (size_t i = 0; i < affected_.size(); ++i) {
        CritterBase* critter = critterOf(*affected_[i]);
        // There is nobody to fly to, so the hit counts as done. Otherwise attackHit() would never
        // find all of them finished.
        if (!critter) {
            affected_[i]->set("ok", true);
            continue;
        }
        SkillEffect& effect = show(entry.src);
        effect.playArrow(sourceEnv_, source_->envX(), source_->envY(), offset, critter->env(), critter->envX(),
                         middleOf(*critter), entry.type == SkillEffectDef::TYPE_DIRECT_TO_ALL_TARGETS);
        // The name carries the index to onArrived(): the arrow for affected_[2] is called "2" and
        // leads to attackHit({2}).
        effect.setName(std::to_string(i));
        if (!carries) continue;
        effect.iOnHit = {this, &SkillBase::onArrived};
        hitTaken = true;
    }
}

void SkillBase::spread(const SkillEffectDef::Entry& entry, bool& hitTaken) {
    SkillEffect& effect = show(entry.src);
    effect.play(sourceEnv_, source_->envX(), source_->envY(), source_->bodyHeight(), source_->masterThing());
    // Only the wave that takes the hits is watched. It hits whom it covers frame by frame, and its
    // landing hits those who are left.
    if (std::exchange(hitTaken, true)) return;
    effect.iOnFrame = {this, &SkillBase::onWave};
    effect.iOnHit = {this, &SkillBase::onWaveEnd};
}

void SkillBase::flyToTarget(const SkillEffectDef::Entry& entry, Point offset, bool& hitTaken) {
    // With the target gone the hits come at once, unless another effect already carries them.
    if (!target_) {
        if (!hitTaken) hitAll();
        return;
    }
    SkillEffect& effect = show(entry.src);
    effect.playArrow(sourceEnv_, source_->envX(), source_->envY(), offset, targetEnv_, target_->envX(),
                     middleOf(*target_), entry.type == SkillEffectDef::TYPE_DIRECT_TO_TARGET);
    effect.setName(std::string(hitsAll));
    if (!std::exchange(hitTaken, true)) effect.iOnHit = {this, &SkillBase::onArrived};
}

// Undoes the naming of flyToAll() and flyToTarget(): "*" stands for all hits, a number for one.
void SkillBase::onArrived(SkillEffect& effect) {
    const std::string& name = effect.name();
    if (name == hitsAll) return hitAll();
    size_t hit = 0;
    std::from_chars(name.data(), name.data() + name.size(), hit);
    attackHit({hit});
}

// Whom the wave covers now is hit now, on the ground on which he stands or over which he flies.
void SkillBase::onWave(SkillEffect& effect) {
    // Collected first and hit together, because attackHit() may clear affected_ and calls onHit()
    // once for each batch.
    std::vector<size_t> reached;
    for (size_t i = 0; i < affected_.size(); ++i) {
        Record& hit = *affected_[i];
        if (hit.flag("ok")) continue;
        CritterBase* critter = critterOf(hit);
        if (!critter)
            hit.set("ok", true);
        else if (effect.hitTestEnv(critter->x(), critter->y()))
            reached.push_back(i);
    }
    const int play = playsEnded_;
    if (!reached.empty()) attackHit(reached);
    // The skill has ended while the wave still plays. Cutting the delegates keeps it from reaching
    // into a later use of the same object.
    if (play != playsEnded_) effect.iOnHit = effect.iOnFrame = nullptr;
}

void SkillBase::onWaveEnd(SkillEffect& effect) {
    // frameStep() calls iOnFrame right after the landing in the same step, which would bring the
    // wave back to a skill that has just ended.
    effect.iOnFrame = nullptr;
    hitAll();
}

void SkillBase::hitAll() {
    // Hits that have landed before are included, since attackHit() skips them by their `ok`.
    std::vector<size_t> hits(affected_.size());
    for (size_t i = 0; i < hits.size(); ++i) hits[i] = i;
    attackHit(hits);
}

// Applies the hits of one batch and ends the skill once none is open. With three affected, the
// arrows "0" and "2" leave record 1 without `ok` and the skill lives on; arrow "1" then ends it.
// With nobody affected it ends on the first call.
void SkillBase::attackHit(const std::vector<size_t>& hits) {
    if (disposed_) return;
    const int play = playsEnded_;
    bool any = false;
    for (size_t index : hits) {
        if (index >= affected_.size() || affected_[index]->flag("ok")) continue;
        // Held here because dispose() clears affected_, and attacked() may lead to it.
        const Ref<Record> hit = affected_[index];
        // Set before the creature is told, so a call that comes back here from attacked() cannot
        // hit it again.
        hit->set("ok", true);
        Ref<CritterBase> critter(critterOf(*hit));
        if (!critter) continue;
        any = true;
        try {
            critter->attacked(source_, enemy_.critter(), target_, skill_, attack_, hit->get("attrs"));
        } catch (const std::exception& error) {
            world_->onError("attacked", error.what());  // the others are hit all the same
        }
        if (play != playsEnded_) return;
        if (critter->hurted() && critter->isPlayer()) playerAttacked_ = true;
        showHits(*critter);
    }
    // Once for the whole batch, and only if a creature was really there.
    if (any) onHit();
    if (play != playsEnded_) return;
    for (const Ref<Record>& hit : affected_)
        if (!hit->flag("ok")) return;
    dispose();
}

void SkillBase::showHits(CritterBase& critter) {
    // Entries without TYPE_HIT_ALL_TARGETS are shown on the target alone. Once the target is gone,
    // target_ is null and matches nobody.
    const bool isTarget = target_ == static_cast<ISkillPartner*>(&critter);
    for (const SkillEffectDef::Entry& entry : getHitEffects())
        if (isTarget || entry.type == SkillEffectDef::TYPE_HIT_ALL_TARGETS)
            show(entry.src).play(critter.env(), critter.envX(), critter.envY(), critter.bodyHeight(), &critter);
}

// May be called repeatedly. The counter is raised before anything is released, so methods still
// running further up notice the end.
void SkillBase::dispose() {
    if (disposed_) return;
    Ref<SkillBase> alive(this);
    disposed_ = true;
    ++playsEnded_;
    forget(playing().skills, *this);
    // The listeners must go while the pointers are still set, or the partners would go on calling
    // a pooled object.
    if (source_) {
        source_->removeStatusListener(StatusType::DISPOSED, {this, &SkillBase::onSourceGone});
        source_->removeStatusListener(StatusType::ACTION_FIRE, {this, &SkillBase::onSourceFired});
    }
    if (target_) target_->removeStatusListener(StatusType::DISPOSED, {this, &SkillBase::onTargetGone});
    source_ = target_ = nullptr;
    affected_.clear();
    skill_ = attack_ = {};
    // Comes last, since the object may be handed out again from here on.
    Pool::returns(this);
}

// Looks the creature up anew each time, by `rid` or else by `type` and `ind`, so no pointer
// outlives it. If `life` was 7 at the start and the one found now has version 8, the result is
// null.
CritterBase* SkillBase::critterOf(const Record& hit) const {
    Thing* thing = hit.flag("rid") ? world_->findThing(hit.str("rid"))
                                   : world_->findThing(hit.integer("type"), hit.integer("ind"));
    CritterBase* critter = thing ? thing->critter() : nullptr;
    // Another may have taken the number of one who died meanwhile.
    return critter && hit.integer("life", critter->version()) == critter->version() ? critter : nullptr;
}

const SkillEffectDef::Entries& SkillBase::getFireEffects() { return SkillEffectDef::fireEffects(skillId_); }
const SkillEffectDef::Entries& SkillBase::getFlyEffects() { return SkillEffectDef::flyEffects(skillId_); }
const SkillEffectDef::Entries& SkillBase::getHitEffects() {
    const SkillEffectDef::Entries& own = SkillEffectDef::hitEffects(skillId_);
    // Only hit effects fall back to "*"; a skill without fire or fly effects shows none.
    return own.empty() ? SkillEffectDef::hitEffects("*") : own;
}

}  // namespace game
