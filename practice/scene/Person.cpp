/*
 * Drives a figure tick by tick: it wanders about its home cell or fights, and it can speak, ride,
 * fall and come back. frameScript picks strike or wander once the figure is idle and its pause has
 * run out. A blow goes from strike over onFire and onHit to the enemy's setAttrValue, which lowers
 * the health and may end in die. Disposing of a dying figure leaves a Remains behind, whose timer
 * calls addMonster. These steps lie ticks apart and share enemy_, so each looks the enemy up
 * afresh.
 */
#include "practice/scene/Person.h"

#include "core/Defs.h"
#include "game/Timers.h"
#include "game/mappath/UtilsDir.h"
#include "game/world/JtBitmap.h"
#include "game/world/WorldBase.h"
#include "game/world/addin/HpBar.h"
#include "game/world/addin/Label.h"
#include "game/world/addin/SignContainer.h"
#include "game/world/effect/SkillEffect.h"
#include "game/world/thing/CorpseBase.h"
#include "stage/display/Sprite.h"
#include "stage/loop/Clock.h"
#include "stage/text/TextField.h"

namespace practice {

namespace {

// Times are counted in ticks, 24 to the second. The other two are attribute codes: onHit sends
// them in pairs with a value, and setAttrValue acts on lostHealth.
constexpr int second = 24, hurt = 1, lostHealth = 2;

class Bar : public HpBar {
public:
    void update() override {
        constexpr double width = 44;
        // The owner has to be a Person, which holds because Person::createHpBar makes this bar. At
        // exactly 0.5 the bar is already yellow, 22 of its 44 pixels wide; at exactly 0.25 it is
        // red.
        double part = static_cast<Person*>(iOwner)->health();
        picture_->graphics()
            .clear()
            .fill(0x2A1A14, 0.8)
            .roundRect(-width / 2 - 1, -1, width + 2, 6, 3)
            .fill(part > 0.5    ? 0x5FC46A
                  : part > 0.25 ? 0xE5B040
                                : 0xD8483A)
            .roundRect(-width / 2, 0, width * part, 4, 2)
            .endFill();
    }

protected:
    void init() override {
        picture_ = make<Sprite>();
        add(picture_);
    }

private:
    Ref<Sprite> picture_;
};

Ref<Sprite> bubble(const std::string& words) {
    auto text = make<TextField>();
    text->setDefaultFormat({.size = 14, .color = 0x3A2A1E});
    text->setSelectable(false);
    text->setFitsText(true);
    text->setText(words);
    double width = text->width() + 16, height = text->height() + 6;
    // The origin is the middle of the lower edge, so the bubble grows upwards. A text of 100 by 20
    // gives a box of 116 by 26, from -58 to 58 and from -26 to 0, with the text at (-50, -23).
    text->setPosition(8 - width / 2, 3 - height);
    auto bubble = make<Sprite>();
    bubble->graphics()
        .line(1, 0x8C6A3C)
        .fill(0xFFF8E6, 0.95)
        .roundRect(-width / 2, -height, width, height, 8)
        .endFill();
    bubble->add(text);
    // endWords removes the bubble by this name.
    bubble->setName("words");
    return bubble;
}

// Where a monster was beaten, until it comes back.
class Remains : public CorpseBase {
public:
    // Copies what the revival needs, since the monster is being disposed of while this runs. The
    // timer fires once, after 192 ticks.
    void rest(const Person& monster, Cell home) {
        monster_ = monster.name();
        home_ = home;
        setClickable(false);
        setDirection(monster.direction());
        Timers::inst().add(8 * second, 1, {this, &Remains::revive});
    }

protected:
    void onDispose() override {
        // A corpse that is cleared away early must not be called by its timer afterwards.
        Timers::inst().remove({this, &Remains::revive});
        CorpseBase::onDispose();
    }

private:
    void revive() {
        // The world is fetched before dispose(), while the corpse still belongs to it.
        WorldBase& world = *this->world();
        dispose();
        Person::addMonster(world, monster_, iDefId, home_);
    }

    std::string monster_;
    Cell home_;
};

}  // namespace

Ref<HpBar> Person::createHpBar() { return make<Bar>(); }

void Person::onCreate() {
    // Set before the base runs, so that whatever it calls finds a fresh state. The 100 holds for
    // all but monsters, whose health addMonster replaces.
    wanders_ = false;
    pause_ = 0;
    health_ = fullHealth_ = 100;
    enemy_.setCritter(nullptr);
    CritterBase::onCreate();
}

void Person::onDispose() {
    Timers::inst().remove({this, &Person::endWords});
    mount_ = nullptr;  // it goes with its rider
    CritterBase::onDispose();
    // Only a death leaves remains. A figure that is merely removed, or goes with its whole scene,
    // must not come back.
    if (!dying() || world()->cleaningUp()) return;
    world()->addThing<Remains>(name() + " (remains)", iDefId, type + 1, -1, pathPosition(), {})->rest(*this, home_);
}

void Person::call(const std::string& name, const std::string& color, const std::string& title) {
    setLabelColor(color, "#cfe6b8");
    label()->setNameAndTitle(name, title);
}

void Person::wear(const std::string& figure, int clothes, int weapon) {
    // Figure "12" with clothes 2 and weapon 2 loads "user/yf_2_12" and "user/wq_2_12".
    enableAvatar();
    setClothing("user/yf_" + std::to_string(clothes) + "_" + figure);
    setWeapon("user/wq_" + std::to_string(weapon) + "_" + figure);
}

void Person::say(const std::string& words) {
    if (words.empty()) return;
    headSigns()->add(bubble(words));
    Timers::inst().add(4 * second, 1, {this, &Person::endWords});
}

void Person::endWords() { headSigns()->remove("words"); }

void Person::speakSomething() {
    say(core::Defs::getNPCSpeakWord(iDefId, fighting()));
    // The next words are due in 480 to 1440 ticks. Being spoken to comes here too, through
    // onReachTarget, and so starts the interval anew.
    iSpeakInterval = Chance::between(20 * second, 60 * second);
}

void Person::frameScript() {
    CritterBase::frameScript();
    // Asked after the base has had its tick, as that may have changed either state.
    if (disposed() || dying()) return;
    // The pause runs on during a walk or an action. One that reaches 0 here lets the figure act in
    // this same tick.
    if (pause_ > 0) --pause_;
    if (pause_ > 0 || !idle() || walking()) return;
    if (fighting())
        strike();
    else if (wanders_)
        wander();
}

// Walking about.

void Person::wanderAround(Cell home) {
    home_ = home;
    wanders_ = true;
    wander();
}

void Person::wander() {
    constexpr int reach = 9;
    // Set before the goal is tested, so a blocked goal costs a pause instead of a new try each
    // tick. With home at (50, 50) the goal lies between 41 and 59 on both axes.
    pause_ = Chance::between(second, 6 * second);
    Cell goal{home_.x + Chance::between(-reach, reach), home_.y + Chance::between(-reach, reach)};
    const PathInfo& grid = *env()->pathInfo();
    if (!grid.isBlock(goal) && grid.isSameArea(pathPosition(), goal)) moveTo(goal);
}

// Fighting.

Person* Person::addMonster(WorldBase& world, const std::string& name, const std::string& id, Cell cell) {
    auto* monster = world.addThing<Person>(name, id, type, -1, cell, {});
    monster->call(core::Defs::getString("robot", id, "name"), "#ffb08a");
    // Level 3 gives 70. It comes after addThing, so that it replaces the 100 from onCreate.
    monster->health_ = monster->fullHealth_ = 40 + 10 * core::Defs::getInt("robot", id, "lvl");
    monster->setWarrior(true);
    monster->wanderAround(cell);
    return monster;
}

// It falls before it is gone.
void Person::die(bool delayed) {
    // Remembered before the base changes it, so that a second call does not start the fall again.
    const bool falls = !dying();
    CritterBase::die(delayed);
    const ActionData* fall = disposed() ? nullptr : iAnimation->getAction(AniDef::DIE);
    if (!fall || !falls) return;
    playActionOnce(AniDef::DIE);
    // Stretches the dying to the length of the fall: 6 frames at speed 4 make 24.
    iDying = fall->frameCount * fall->speed;
}

void Person::fight(Person& enemy) {
    // onHit calls this at each blow that a monster survives. Without the early return its pause
    // would be cleared every time and it would strike back without rest.
    if (enemy_.critter() == &enemy) return;
    enemy_.setCritter(&enemy);
    pause_ = 0;
}

void Person::stopFighting() { enemy_.setCritter(nullptr); }

// The engine has brought it near enough.
void Person::onReachTarget() {
    // Target and action are read first, because the base may clear them on arrival.
    CritterBase* reached = movingTarget().critter();
    ActionType action = actionType();
    CritterBase::onReachTarget();
    if (!reached) return;
    auto& other = static_cast<Person&>(*reached);
    if (action == ActionType::KILL) {
        fight(other);
    } else if (action == ActionType::VIEW) {
        other.setDirection(UtilsDir::getDirectionOfTwoCells(other.pathPosition(), pathPosition()));
        other.speakSomething();
    }
}

void Person::strike() {
    // Not null here, since frameScript calls this only while fighting().
    CritterBase* enemy = enemy_.critter();
    if (enemy->dying()) return stopFighting();
    // Out of range it walks up instead, and arrival leads through onReachTarget back to fight. The
    // pause is set below, so the approach costs none.
    if (!env()->pathInfo()->isSkillReachable(pathPosition(), enemy->pathPosition(), skillRange()))
        return moveToObject(enemy, ActionType::KILL);
    pause_ = Chance::between(second, 2 * second);
    CritterRef attacker;
    if (!attack(enemy, {}, {}, attacker)) return;
    // The blow lands when the animation fires, not when it starts.
    addStatusListener(StatusType::ACTION_FIRE, {this, &Person::onFire});
}

void Person::onFire() {
    // Taken off first, so that one strike gives one blow. The enemy may have gone since the strike
    // began.
    removeStatusListener(StatusType::ACTION_FIRE, {this, &Person::onFire});
    CritterBase* enemy = enemy_.critter();
    if (!enemy) return;
    // A player's sword has to fly to the middle of the enemy's body, and onHit waits for it to
    // arrive. Others hit at once.
    if (!isPlayer()) return onHit();
    auto sword = Pool::getInstance<SkillEffect>("skill/sword");
    sword->playArrow(env(), envX(), envY(), firePoint(), enemy->env(), enemy->envX(),
                     enemy->envY() - enemy->bodyHeight() / 2);
    sword->iOnHit = {this, &Person::onHit};
}

void Person::onHit() {
    auto* enemy = static_cast<Person*>(enemy_.critter());
    if (!enemy || enemy->dying()) return;
    Pool::getInstance<SkillEffect>("skill/slash")->playIn(enemy, SkillEffect::DURATION_ONCE);
    int damage = Chance::between(12, 24);
    // The list holds pairs of code and value. A struck player does not turn on the attacker by
    // himself; the others do.
    enemy->attacked(this, this, enemy, {}, {}, makeList({hurt, 1, lostHealth, damage}));
    if (!enemy->isPlayer() && !enemy->dying()) enemy->fight(*this);
}

void Person::setAttrValue(int code, int value) {
    CritterBase::setAttrValue(code, value);
    if (code != lostHealth || dying()) return;
    health_ -= value;
    // A player with 10 left who loses 20 is back at full health. This must come before the clamp
    // below, so that a health of 0 means death for the others alone.
    if (health_ <= 0 && isPlayer()) {  // nobody dies of practice
        health_ = fullHealth_;
        playStatusEffect("skill/heal", {}, SkillEffect::DURATION_ONCE);
    }
    health_ = std::max(0, health_);
    // Redrawn before die(), so the bar is empty during the fall.
    updateHpBar();
    if (health_ == 0) return die();
}

// Riding.

void Person::ride(const std::string& mount) {
    // The old mount goes first, also when the new name is empty and the rider ends on foot.
    if (mount_) removeMountSprite(mount_.get());
    mount_ = nullptr;
    if (mount.empty()) return;
    Ref<Record> def = core::Defs::getDef("mount", mount);
    // A mount with "loc" is one that flies, by the same test as in Scene::ride.
    bool flies = def->has("loc");
    mount_ =
        addMountSprite<mv::MountSprite>(mount, flies ? AniDef::SITTED : AniDef::RIDE_STAND, flies, def->num("spd"));
    if (inView()) draw();  // not a frame without it
}

}  // namespace practice
