/*
 * Runs a creature's life from its setup to its disposal, and its part in fights. onCreate() clears
 * what an earlier life left, then processFlags() works through the record: name, equipment and
 * signs first, then states, then companions. At the end, onDispose() parts the companions before
 * the base is torn down, and leaves loot and a corpse after it. attack(), attacked() and
 * addEffect() settle a detail and hand on to CritterBase. Walking events go to the controller in
 * iPlayerLogic where there is one.
 */
#include "mv/thing/Critter.h"

#include "core/Defs.h"
#include "game/Timers.h"
#include "game/world/JtBitmap.h"
#include "game/world/effect/SkillEffect.h"
#include "game/world/thing/WalkSupport.h"
#include "mv/AttrCode.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/addin/HpBarImpl.h"
#include "mv/addin/IconizedSpriteImpl.h"
#include "mv/addin/LabelImpl.h"
#include "mv/addin/LoadingSign.h"
#include "mv/addin/ShadowImpl.h"
#include "mv/addin/SignContainerImpl.h"
#include "mv/addin/SpeakWin.h"
#include "mv/effect/BaoWuPin.h"
#include "mv/effect/GenericSkill.h"
#include "mv/effect/hd/Appear_r208.h"
#include "mv/ports/GuidePort.h"
#include "mv/thing/Corpse.h"
#include "mv/thing/Mount.h"
#include "mv/thing/MountSprite.h"
#include "mv/thing/Pet.h"
#include "mv/thing/TianShen.h"
#include "stage/base/Numbers.h"
#include "stage/loop/Clock.h"

namespace mv {

using core::Defs;
using game::ISkillPartner;

Ref<game::Shadow> Critter::createShadow() { return make<ShadowImpl>(); }
Ref<game::Label> Critter::createLabel() { return make<LabelImpl>(); }
Ref<game::HpBar> Critter::createHpBar() { return make<HpBarImpl>(); }
Ref<game::SignContainer> Critter::createSignContainer() { return make<SignContainerImpl>(); }
Ref<game::IconizedSprite> Critter::createIconizedSprite() { return make<IconizedSpriteImpl>(); }
Ref<DisplayObject> Critter::getLoadingSign() { return LoadingSign::getFor(*this); }
// The cast isn't checked, so only signs that came from getLoadingSign() may be returned here.
void Critter::returnLoadingSign(const Ref<DisplayObject>& sign) { static_cast<LoadingSign*>(sign.get())->dispose(); }

// The object is used for one creature after another, so the initializers in the class don't
// suffice and each field is reset by hand.
void Critter::onCreate() {
    iPlayerLogic = nullptr;
    pet_ = nullptr;
    mount_ = nullptr;
    tianShen_ = nullptr;
    mountSprite_ = nullptr;
    tianShenSprite_ = nullptr;
    getsOffAtLanding_.reset();
    CritterBase::onCreate();
    iFaint = iProcessingFlags = false;
    iShowPopNumber = true;
    iBodySprite->setAlpha(1);  // it may have been stealthed in its last life
    iShadow->setAlpha(1);
    iWalkSupport->supportCancelWalkingSteps = iType == USER;
}

void Critter::processFlags() {
    // Stays set for the whole of setUp(), which marks the values applied there as coming from the
    // record.
    iProcessingFlags = true;
    setUp();
    iProcessingFlags = false;
}

void Critter::setUp() {
    Record& record = *data();
    // Missing numbers become 0, so the entries exist for whatever reads them later.
    for (const char* key : {"lvl", "hp", "mp", "max_hp", "max_mp"})
        if (!record.has(key)) record.set(key, 0);
    if (iType == NPC && !record.flag("name")) record.set("name", Defs::getString("robot", iDefId, "name"));
    setWarrior(iType == NPC && record.flag("kill"));
    updateNameTag();
    updateEquips();
    updateTeamSign();
    updateTaskSign();
    if (record.flag("sxs")) handleSxs();
    if (Ref<List> states = record.list("stm"))
        for (size_t i = 0; i + 1 < states->size() && !disposed(); i += 2)
            setAttrValue(states->get(i).integer(), states->get(i + 1).integer());
    if (disposed()) return;

    // A companion that isn't found or is of another type comes out as null, which means no link.
    auto companion = [&](int type, const char* key) { return world()->findThing(type, record.integer(key)); };
    if (record.flag("mnt")) setMount(dynamic_cast<Mount*>(companion(MOUNT, "mnt")));
    if (record.flag("pet")) setPet(dynamic_cast<Pet*>(companion(PET, "pet")));
    if (record.flag("god")) setTianShen(dynamic_cast<TianShen*>(companion(GOD, "god")));
    if (env()->isSky()) onAirChanged(true);
    if (iType == NPC && iDefId == "r208" && world()->sceneId() == "s16") Appear_r208::show(*this);
}

void Critter::onDispose() {
    // Read before the teardown below, since leaveRemains() needs to know how things stood at the
    // start.
    const bool wasDying = dying() && inView();
    iSavedWalkTarget.reset();
    terminateFastMoving();  // or it would get off its mount at a landing that does not come
    // exchange() empties the field before getOff() runs, so the same landing can't be handled
    // twice.
    if (getsOffAtLanding_) getOff(*std::exchange(getsOffAtLanding_, std::nullopt));
    setMount(nullptr);
    setPet(nullptr);
    setTianShen(nullptr);
    CritterBase::onDispose();
    mountSprite_ = nullptr;  // it has gone with its rider
    if (data()->flag("has_guide")) GuidePort::inst().hideOn(this);
    game::Timers::inst().remove({this, &Critter::afterDiaoYu});
    // Remains are for a creature that goes by itself, not for a scene that is being cleared.
    if (!world()->cleaningUp()) leaveRemains(wasDying);
    if (iPlayerLogic) iPlayerLogic->cm_onDispose();
}

void Critter::leaveRemains(bool wasDying) {
    // The death effect is for the player's own kills in view. An unknown killer is ruled out
    // first, as an empty name would equal an id that is empty too.
    if (wasDying && !killer().empty() && killer() == Player::inst().id())
        game::Pool::getInstance<game::SkillEffect>("die")->play(env(), envX(), envY(), bodyHeight());
    scatterLoot();
    const Record* remains = data()->record("corpse");
    auto* corpse = remains ? dynamic_cast<Corpse*>(world()->findThing(remains->str("rid"))) : nullptr;
    if (!corpse) return;
    // The corpse is a thing of its own, found by its id; it takes over the place and direction of
    // the creature before it is shown.
    corpse->setPathPosition(pathPosition());
    corpse->setDirection(direction());
    corpse->setDisplay(true);
}

void Critter::die(bool delayed) {
    // When death is delayed or comes during a fast move, the loot stays in the record until
    // leaveRemains() scatters it.
    if (!delayed && !fastMoving()) scatterLoot();
    CritterBase::die(delayed);
}

void Critter::scatterLoot() {
    Ref<List> loot = data()->list("corpse_items");
    if (!loot) return;
    // Both die() and leaveRemains() come here, so the list leaves the record at once and the
    // second call finds nothing.
    data()->remove("corpse_items");
    // The loot starts from mid-body: with y at 500, the sprite at -20 and a body height of 80,
    // that is 440.
    BaoWuPin::play(whole(x()), whole(y() + iSprite->y() - bodyHeight() / 2.0), loot);
}

void Critter::setAnimationSource(const std::string& id) {
    // A source named in the record goes before the id that was asked for.
    std::string path = world()->getResourcePath(data()->flag("src") ? data()->str("src") : id);
    iAnimation->setSource(path, own());
    path.starts_with("u") ? enableAvatar() : disableAvatar();
}

void Critter::frameScript() {
    // Carries out a dismount that was put off during a leap, in the first frame after the landing.
    if (getsOffAtLanding_ && !fastMoving()) getOff(*std::exchange(getsOffAtLanding_, std::nullopt));
    CritterBase::frameScript();
}

bool Critter::teamMateWith(const Critter* other) const {
    std::string team = data()->str("team_id");
    // Two creatures without a team have equal ids, too, but are no team mates.
    return other && !team.empty() && team == other->data()->str("team_id");
}

// Fights.

bool Critter::attack(ISkillPartner* target, const Value& skill, const Value& attack, game::CritterRef& enemy) {
    constexpr int ridingAttack = 10;
    // Only a user whose mount has him in the riding stance gets the riding attack; any other mount
    // leaves the ordinary one.
    bool rides = iType == USER && mountSprite_ && mountSprite_->ridingAction() == game::AniDef::RIDE_STAND;
    iAttackActionCode = rides ? ridingAttack : game::AniDef::ATTACK;
    return CritterBase::attack(target, skill, attack, enemy);
}

// Numbers rise only where the player or his pet is concerned.
void Critter::attacked(ISkillPartner* source, CritterBase* attacker, ISkillPartner* target, const Value& skill,
                       const Value& attack, const Value& attributes) {
    auto concerns = [](const CritterBase* one) {
        auto* critter = dynamic_cast<const Critter*>(one);
        return critter && (critter->isPlayer() || critter->isPlayerPet());
    };
    // Set just for the call to the base, and put back to true right after it.
    iShowPopNumber = concerns(this) || concerns(attacker);
    CritterBase::attacked(source, attacker, target, skill, attack, attributes);
    iShowPopNumber = true;
}

// Of all others, the effects of skills and states would only cost time.
void Critter::addEffect(const Ref<DisplayObject>& effect, game::EffectPlace place) {
    if (GenericSkill::cfg_hideOtherPlayerEffects && !own() && dynamic_cast<game::SkillEffect*>(effect.get())) return;
    CritterBase::addEffect(effect, place);
}

void Critter::enterFightingMode() {
    constexpr int soon = 240;
    // On entering a fight, a long wait is cut so that it soon speaks: 1500 becomes something from
    // 1 to 240, while 100 stays.
    if (iFighting == 0 && iSpeakInterval > soon) iSpeakInterval = Chance::between(1, soon);
    CritterBase::enterFightingMode();
}

void Critter::speakSomething() {
    const bool fights = iFighting > 0;
    // Drawn before the words are looked up, so a creature with nothing to say waits for its next
    // try as well.
    iSpeakInterval = fights ? Chance::between(240, 359) : Chance::between(960, 1679);
    std::string words = Defs::getNPCSpeakWord(iDefId, fights);
    if (!words.empty()) speak(words, fights ? 3 : 6);
}

void Critter::speak(const std::string& text, int seconds) { SpeakWin::speak(*this, text, seconds); }

// Walking: the player's own creature asks its controller.

void Critter::onReachTarget() {
    if (!iPlayerLogic) return CritterBase::onReachTarget();
    // A copy, because the controller may set a new target during the call.
    const game::MovingTarget reached = iMovingTarget;
    iPlayerLogic->cm_onReachTarget(reached.thing(), iActionType);
}

// Without a controller the answer is false, so such a creature does nothing special at a block.
bool Critter::onMovingToBlock(game::Cell cell) { return iPlayerLogic && iPlayerLogic->cm_onMovingToBlock(cell); }

void Critter::onMovingEnd() {
    if (iPlayerLogic) iPlayerLogic->cm_onMovingEnd();
}

void Critter::onSendPathRequest(const std::vector<game::Cell>& cells) {
    if (iPlayerLogic) iPlayerLogic->cm_onSendPathRequest(cells);
}

}  // namespace mv
