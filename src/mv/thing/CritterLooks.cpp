/*
 * Turns a critter's data record into what is seen of it: the name label with its colours, the
 * signs over the head, the transparency of stealth, and the clothes, weapon and halo. The update
 * methods read the record afresh, so a caller stores a change first and then calls the matching
 * one. Equipment goes through slotOf and putOn into record keys, from which updateEquipsAnimation
 * builds the picture paths.
 */
#include <iterator>

#include "core/Defs.h"
#include "core/Texts.h"
#include "game/utils/Utils.h"
#include "game/world/addin/Label.h"
#include "game/world/addin/Shadow.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/addin/Colors.h"
#include "mv/addin/SignContainerImpl.h"
#include "mv/thing/Critter.h"

namespace mv {

using core::Defs;
using core::Texts;

namespace {

// Robes of the nations' offices, which show in place of all other clothes.
constexpr const char* LONG_PAO_AND_FENG_PAO[] = {"i1007", "i1034", "i1008"};

constexpr const char* SXS_COLORS[] = {"#00FF99", "#FF6600", "#FF9999", "#00FF00", "#00FFFF",
                                      "#CCFF33", "#996633", "#FFFFFF", "#00CCCC", "#6699FF"};

std::string colored(const std::string& text, const char* color) {
    return "[color=" + std::string(color) + "]" + text + "[/color]";
}

// Gives the place of the robe in the list, or -1 for any other item. The place matters to
// updateEquipsAnimation, which treats 0, i1007, differently from the rest.
int indexOfRobe(const std::string& rid) {
    auto robe =
        std::find(std::begin(LONG_PAO_AND_FENG_PAO), std::end(LONG_PAO_AND_FENG_PAO), game::Utils::getIdFromRid(rid));
    return robe == std::end(LONG_PAO_AND_FENG_PAO) ? -1 : int(robe - std::begin(LONG_PAO_AND_FENG_PAO));
}

Ref<Record> itemOf(const std::string& rid) { return Defs::getDef("item", game::Utils::getIdFromRid(rid)); }

}  // namespace

// Names.

void Critter::updateNameTag() {
    // The kill flag only counts for an NPC and the self flag only for the others, as the nested
    // choice below shows.
    const bool mine = data()->flag("self"), foe = data()->flag("kill");
    setLabelColor(iType == NPC ? foe ? Colors::LABEL_KILLABLE : Colors::LABEL_NPC
                  : mine       ? Colors::LABEL_PLAYER
                               : Colors::LABEL_USER,
                  Colors::LABEL_TITLE);
    updateNameShown();
    updateDisplayName();
}

void Critter::updateNameShown() {
    const World& world = World::inst();
    const bool friendly = iType == NPC ? !data()->flag("kill") : data()->flag("self");
    // Friendly names always show. With hideOtherPlayersName on, the rest, hostile NPCs included,
    // show only while in focus.
    label()->setVisible(friendly || !world.hideOtherPlayersName() || world.inFocus(this));
    iBodyHeightChanged = true;
}

void Critter::updateDisplayName() {
    constexpr int evil = 50;
    const Record& record = *data();
    std::string name = record.str("name");
    // The colour is put on before the nation is added, so from 50 upwards the name turns red but
    // the nation in front of it does not.
    if (record.integer("zeval") >= evil) name = colored(name, "#CC2222");
    if (iType == USER) {
        const int duty = record.integer("nduty");
        const bool mo = record.integer("nat") == 1;
        // A nat of 1 takes the mo texts and any other value the xian texts. With a duty of 2, for
        // example, the prefix is nation_mo2 or nation_xian2 followed by nation_zhi_wei2; with a
        // duty of 0 it is the plain nation text.
        std::string nation = duty ? Texts::text(mo ? "nation_mo2" : "nation_xian2") +
                                        Texts::text("nation_zhi_wei" + std::to_string(duty))
                                  : Texts::text(mo ? "nation_mo" : "nation_xian");
        name = nation + name;
    }
    label()->setNameAndTitle(name, record.str("title"));
    iBodyHeightChanged = true;
}

// Traits that monsters share, as a title.
void Critter::handleSxs() {
    // Each bit stands for one trait, numbered as in npc_txs and SXS_COLORS. A value of 5 has bits
    // 0 and 2 set, so the title is text 0 in #00FF99, a star, and text 2 in #FF9999. Bits from 10
    // upwards are ignored, and 0 gives an empty title.
    const int traits = data()->integer("sxs");
    std::string title;
    for (size_t i = 0; i < std::size(SXS_COLORS); ++i) {
        if (!(traits >> i & 1)) continue;
        if (!title.empty()) title += "*";
        title += colored(Texts::g["npc_txs"][i].str(), SXS_COLORS[i]);
    }
    data()->set("title", title);
    updateDisplayName();
}

void Critter::updateTeamSign() {
    auto& signs = static_cast<SignContainerImpl&>(*headSigns());
    std::string team = data()->str("team_id");
    if (team.empty())
        signs.remove("team");
    else
        signs.addTeam(team);
}

void Critter::updateTaskSign() {
    auto& signs = static_cast<SignContainerImpl&>(*headSigns());
    if (int task = data()->integer("task"))
        signs.addTask(task);
    else
        signs.remove("task");
}

// Who is stealthed can only just be seen, unless the player has an eye for it.
void Critter::handleYinXing() {
    constexpr double hardlySeen = 0.3;
    // The player's own vsth decides this, so the result must be worked out again when either flag
    // changes.
    const bool hidden = data()->flag("sth") && !Player::inst().data()->flag("vsth");
    iBodySprite->setAlpha(hidden ? hardlySeen : 1);
    iShadow->setAlpha(hidden ? hardlySeen : 1);
}

// Clothes and weapons.

Critter::Slot Critter::slotOf(const std::string& rid) {
    const std::string type = itemOf(rid)->str("type");
    // The type is tested before the list of robes, so an item of type fangju.yifu counts as
    // clothing whatever its id.
    if (type == "fangju.yifu") return Slot::clothing;
    if (indexOfRobe(rid) >= 0) return Slot::robe;
    return game::Utils::getItemMainType(type) == "bingqi" ? Slot::weapon : Slot::none;
}

// Changes the record only. The callers refresh the pictures afterwards, which lets updateEquips
// put on a whole list and redraw once.
void Critter::putOn(const std::string& rid) {
    switch (slotOf(rid)) {
        case Slot::clothing:
            return data()->set("clothing", rid);
        case Slot::robe:
            return data()->set("clothing2", rid);
        case Slot::weapon:
            data()->set("weapon", rid);
            return data()->set("weaponType", game::Utils::getItemSubType(itemOf(rid)->str("type")));
        case Slot::none:
            return;
    }
}

void Critter::takeOnEquip(const std::string& rid) {
    putOn(rid);
    updateEquipsAnimation();
}

// The next piece may be on already.
void Critter::takeOffEquip(const std::string& rid) {
    // A slot is emptied only if it still holds this very rid, so taking off the old piece late
    // does not strip the new one.
    for (const char* slot : {"clothing", "clothing2", "weapon"})
        if (data()->str(slot) == rid) data()->remove(slot);
    updateEquipsAnimation();
}

void Critter::updateEquips() {
    const List* equips = data()->list("equips");
    // Without a list the present equipment stays. An empty list, by contrast, clears the four keys
    // below. If two items share a slot, the later one wins.
    if (!equips) return;
    for (const char* key : {"clothing", "clothing2", "weapon", "weaponType"}) data()->remove(key);
    for (const Value& item : *equips) putOn(item["rid"].str());
    updateEquipsAnimation();
}

void Critter::updateEquipsAnimation() {
    const Record& record = *data();
    // Faction and sex end each path. For faction 1, sex 0 and clothing of level 3 the picture is
    // user/yf_3_10; a robe replaces the level by 8 for i1007 or by 9 for the others. An item
    // without jta_lvl counts as level 1.
    const std::string figure = "_" + record.str("faction") + record.str("sex");
    auto levelOf = [](const std::string& rid) { return std::to_string(itemOf(rid)->integer("jta_lvl", 1)); };

    std::string clothing = record.str("clothing"), robe = record.str("clothing2"), weapon = record.str("weapon");
    if (!robe.empty()) {
        const bool dragon = indexOfRobe(robe) == 0;
        // A robe brings the halo of its own office only.
        if (record.integer("nduty") == (dragon ? 2 : 1)) addNationEffect(dragon ? 2 : 1);
        setClothing("user/yf_" + std::string(dragon ? "8" : "9") + figure);
    } else {
        addNationEffect(0);
        setClothing(clothing.empty() ? "" : "user/yf_" + levelOf(clothing) + figure);
    }
    setWeapon(weapon.empty() ? "" : "user/wq_" + levelOf(weapon) + figure);
}

// Both halos are ended first, so there are never two at once. Any duty other than 1 or 2, such as
// the 0 passed when no robe is worn, leaves none.
void Critter::addNationEffect(int duty) {
    for (const char* halo : {"guang_huan1", "guang_huan2"}) terminateStatusEffect(halo);
    if (duty == 1 || duty == 2) playStatusEffect("guang_huan" + std::to_string(duty));
}

}  // namespace mv
