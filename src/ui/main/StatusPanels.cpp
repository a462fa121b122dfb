/*
 * Keeps the panels of the player, the pet and the current target up to date. The show and update
 * methods set portrait and name at once and raise flags in MainUpdates; onTick() takes these flags
 * and redraws the bars and texts they name. Other code can raise the same flags when a value
 * changes. The target is held through target_, which is looked at now and then so that its panel
 * disappears once the creature is gone.
 */
#include "ui/main/StatusPanels.h"

#include <algorithm>

#include "core/GameLine.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/Timers.h"
#include "game/world/Env.h"
#include "mv/Player.h"
#include "mv/ThingType.h"
#include "mv/ports/MainPort.h"
#include "mv/thing/Mount.h"
#include "mv/thing/Pet.h"
#include "mv/thing/TianShen.h"
#include "stage/text/TextField.h"
#include "ui/main/HotkeyBar.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;
using core::GameLine;
using core::Texts;
using game::CritterBase;
using mv::MainUpdates;
using mv::Player;

namespace {

// Counted in calls of onTick().
constexpr int checkInterval = 48;

// Frame 1 is a full bar. Without a maximum there is nothing to be missing.
int barFrame(double value, double most, int frames) {
    // Written so that a maximum that is not a number also ends here.
    if (!(most > 0)) return 1;
    // Frames count what is missing. With 30 of 120 and 101 frames, 0.75 is missing, which gives
    // frame 76. The clamp keeps values above the maximum at frame 1 and those below 0 at the last
    // frame.
    return 1 + static_cast<int>(std::clamp((most - value) / most, 0.0, 1.0) * (frames - 1));
}

// What the scene tells of a creature is little: the server gives the rest when asked. The level that is then set keeps
// the question from being asked again before the answer.
void askForDetails(game::Thing& thing) {
    if (thing.data()->integer("lvl") != 0) return;
    thing.data()->set("lvl", 1);
    GameLine::inst().client().sendRequest(CsKeys::QCMD_VIEW_FIGHTER, thing.iType, thing.name());
}

// Whom the menu is about: the target itself, or the owner of a pet; null for none.
game::Thing* personOf(CritterBase* target) {
    // A null target passes through the cast as null and is caught by the next line.
    if (auto* pet = dynamic_cast<mv::Pet*>(target)) return pet->owner();
    return target && target->iType == mv::USER ? target : nullptr;
}

}  // namespace

// fly_ and more_ are looked up inside user_ and critter_, so the class has to declare those two
// panels first: members are initialized in the order of their declaration.
StatusPanels::StatusPanels(const Container& art, const Ref<HotkeyBar>& hotkeys)
    : hotkeys_(hotkeys),
      user_(panelOf(art, "userPanel")),
      pet_(panelOf(art, "petPanel")),
      critter_(panelOf(art, "critterPanel")),
      fly_(user_.art->need<Clip>("btnFly")),
      expBar_(art.need<Clip>("mcIcons.expBar")),
      more_(critter_.art->need<Sprite>("btnMore")) {}

StatusPanels::Panel StatusPanels::panelOf(const Container& art, const char* name) {
    Panel panel{art.need<Sprite>(name), make<coe::UILoader>()};
    auto* holder = panel.art->need<Sprite>("iconHolder");
    panel.portrait->setScaleContent(true);
    // The size is taken before the portrait is added, so it is that of the holder's own art.
    panel.portrait->setWidth(holder->width());
    panel.portrait->setHeight(holder->height());
    holder->add(panel.portrait);
    return panel;
}

void StatusPanels::onMade() {
    for (const Panel* panel : {&user_, &pet_}) {
        panel->art->setTakesPointer(false);
        panel->art->setCached(true);
    }
    pet_.art->setVisible(false);
    critter_.art->setVisible(false);
    hideFly();
    onTap(*user_.art, "btnFly", {this, &StatusPanels::onFlyTapped});
    makeMenu();
    game::Timers::inst().add(1, 0, {this, &StatusPanels::onTick});
}

void StatusPanels::makeMenu() {
    menu_ = make<UserPopupMenu>();
    menu_->addFunctions(
        {"profile", "buy", "team", "team_invite", "give_item", "give_money", "add_friend", "pm", "follow"});
    onTap(*critter_.art, "btnMore", {this, &StatusPanels::onMoreTapped});
}

// The open menu stays with this player, whoever becomes the target.
void StatusPanels::onMoreTapped() {
    // The target can have changed or gone since the button was shown, so the person is worked out
    // again at the tap.
    const game::Thing* person = personOf(target_.critter());
    if (!person) return;
    menu_->iUserId = person->name();
    menu_->iUserName = person->data()->str("name");
    menu_->showOnButton(more_.get());
}

// --- What they show

void StatusPanels::Panel::setBar(const char* bar, const char* text, const Record& of, const char* value,
                                 const char* most) const {
    // Missing values appear as 0, so a creature without details reads "0/0" and, having no
    // maximum, gets a full bar.
    art->need<TextField>(text)->setText(of.get(value).str("0") + "/" + of.get(most).str("0"));
    auto* clip = art->need<Clip>(bar);
    clip->gotoAndStop(barFrame(of.num(value), of.num(most), clip->frameCount()));
}

void StatusPanels::Panel::setName(const Record& of) const {
    std::string name = of.str("name");
    // A level of 0 means that it is not known, and then the name stands alone.
    if (int level = of.integer("lvl")) name += " " + Texts::text("level_n", level);
    art->need<TextField>("txtName")->setText(name);
}

void StatusPanels::updatePlayerInfo() {
    user_.portrait->setIconSrc(Player::inst().defId());
    fill(*user_.art, {{"txtName", Player::inst().name()}});
    // The bars and the level are not drawn here. With every flag raised, the next tick draws them
    // all.
    MainUpdates::updatePlayerFlag = MainUpdates::UPDATE_ALL;
}

// Without a pet the panel is hidden even if `shown` is true.
void StatusPanels::showPetPanel(bool shown) {
    mv::Pet* pet = shown ? Player::inst().pet() : nullptr;
    pet_.art->setVisible(pet);
    if (!pet) return;
    askForDetails(*pet);
    pet_.portrait->setIconSrc(pet->iDefId);
    pet_.setName(*pet->data());
    MainUpdates::updatePetFlag = MainUpdates::UPDATE_ALL;
}

// Makes a creature the target and shows its panel. Null, things that are no creature, and the
// player's own user and pet leave the panel as it is.
void StatusPanels::showCritterStatus(game::Thing* thing) {
    Player& player = Player::inst();
    if (auto* god = dynamic_cast<mv::TianShen*>(thing)) {
        // The player's own TianShen is no target. Any other stands for its owner, who may be null
        // and is then caught below.
        if (god == player.tianShen()) return;
        thing = god->owner();
    }
    CritterBase* critter = thing ? thing->critter() : nullptr;
    if (!critter || critter == player.user() || critter == player.pet()) return;

    // The mark moves along with the target, so the last one loses it before the new one gets it.
    // The last target may be gone already.
    if (CritterBase* last = target_.critter(); last != critter) {
        if (last) last->data()->set("showing_on_main", false);
        critter->data()->set("showing_on_main", true);
        target_.setCritter(critter);
    }
    askForDetails(*critter);
    critter_.setName(*critter->data());
    // The button is of use only where onMoreTapped() finds a person: for players and for pets with
    // an owner.
    more_->setVisible(personOf(critter));
    untilCheck_ = checkInterval;
    critter_.portrait->setIconSrc(critter->iDefId);
    critter_.art->setVisible(true);
    MainUpdates::updateCritterFlag = MainUpdates::UPDATE_ALL;
}

// --- Once a tick

void StatusPanels::onTick() {
    checkTarget();
    // Each flag is taken and cleared before the redraw, so a change raised during the redraw is
    // kept for the next tick.
    if (int changes = std::exchange(MainUpdates::updatePlayerFlag, 0)) refreshPlayer(changes);
    if (int changes = std::exchange(MainUpdates::updatePetFlag, 0)) refreshPet(changes);
    if (int changes = std::exchange(MainUpdates::updateCritterFlag, 0)) refreshTarget(changes);
    if (std::exchange(MainUpdates::updateMountFlag, 0) & MainUpdates::UPDATE_STATUS) refreshMount();
}

void StatusPanels::checkTarget() {
    // 0 means that no target is watched. Otherwise the count goes down, and the 48th tick after
    // showCritterStatus() looks at the target.
    if (untilCheck_ == 0 || --untilCheck_ > 0) return;
    if (target_.critter())
        untilCheck_ = checkInterval;
    else
        critter_.art->setVisible(false);
}

// `changes` holds one bit for each kind of change, so several parts can be redrawn in one tick.
void StatusPanels::refreshPlayer(int changes) {
    const Record& player = *Player::inst().data();
    if (changes & MainUpdates::UPDATE_LVL) {
        fill(*user_.art, {{"txtLevel", player.integer("lvl")}});
        expBar_->gotoAndStop(barState(player.num("exp"), player.num("upgrade_exp"), expBar_->frameCount()));
    }
    if (changes & MainUpdates::UPDATE_HP) user_.setBar("hpBar", "txtHp", player, "hp", "max_hp");
    if (changes & MainUpdates::UPDATE_MP) user_.setBar("mpBar", "txtMp", player, "mp", "max_mp");
    if (changes & MainUpdates::UPDATE_NUQI) hotkeys_->updateNuQi(player.integer("nu_qi"));
    if (changes & MainUpdates::UPDATE_STATUS) user_.art->need<Clip>("mcPK")->gotoAndStop(player.flag("pk") ? 2 : 1);
}

void StatusPanels::refreshPet(int changes) {
    const mv::Pet* pet = Player::inst().pet();
    // The pet may have left after its flag was raised.
    if (!pet) return;
    if (changes & MainUpdates::UPDATE_LVL) pet_.setName(*pet->data());
    if (changes & MainUpdates::UPDATE_HP) pet_.setBar("hpBar", "txtHp", *pet->data(), "hp", "max_hp");
    if (changes & MainUpdates::UPDATE_MP) pet_.setBar("mpBar", "txtMp", *pet->data(), "mp", "max_mp");
}

void StatusPanels::refreshTarget(int changes) {
    const CritterBase* critter = target_.critter();
    if (!critter) return;
    if (changes & MainUpdates::UPDATE_LVL) critter_.setName(*critter->data());
    if (changes & MainUpdates::UPDATE_HP) critter_.setBar("hpBar", "txtHp", *critter->data(), "hp", "max_hp");
    // The target's panel shows mp in the bar and text named Gn.
    if (changes & MainUpdates::UPDATE_MP) critter_.setBar("gnBar", "txtGn", *critter->data(), "mp", "max_mp");
}

// --- The way into the sky and back

void StatusPanels::refreshMount() {
    const mv::Mount* mount = Player::inst().mount();
    fly_->setVisible(mount);
    // Frame 2 stands for a mount in the sky. A mount without an environment counts as being on the
    // ground.
    if (mount) fly_->gotoAndStop(mount->env() && mount->env()->inSky() ? 2 : 1);
}

void StatusPanels::onFlyTapped() {
    const mv::Mount* mount = Player::inst().mount();
    const mv::Critter* user = Player::inst().user();
    if (!mount || !user || mount->data()->flag("tmp")) return;
    // Asks for the opposite of the present state: 0 from the sky, 1 from the ground. The button
    // itself changes in refreshMount(), not here.
    GameLine::inst().client().sendRequest(CsKeys::QCMD_UP_DOWN, user->env()->inSky() ? 0 : 1);
}

}  // namespace ui
