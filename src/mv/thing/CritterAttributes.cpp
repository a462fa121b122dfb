/*
 * Applies numeric and text attribute changes to a critter: it stores them in the data record, then
 * triggers what depends on them, such as bars, pop-up words, poses, effects and the name label.
 * setAttrValue consults two tables first and then a switch for side effects. Values are stored
 * before their handlers run, because handlers such as updateDisplayName and handleYinXing read
 * them back from data(). Changes for the main screen are only flagged in MainUpdates, not drawn
 * here.
 */
#include <algorithm>
#include <iterator>

#include "game/Timers.h"
#include "game/jta/AniDef.h"
#include "mv/AttrCode.h"
#include "mv/MyPVTest.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/effect/DaZuo.h"
#include "mv/effect/DiaoYu.h"
#include "mv/effect/PopTextEffect.h"
#include "mv/effect/UpgradeEffect.h"
#include "mv/effect/hd/FishBridge.h"
#include "mv/ports/MainPort.h"
#include "mv/ports/SnsPort.h"
#include "mv/thing/Critter.h"
#include "mv/thing/Pet.h"

namespace mv {

namespace {

// Attributes that are only kept, and what of the main screen shows them.
struct Kept {
    int code;
    const char* key;
    int flags = 0;
};
constexpr Kept kept[] = {{ATTR_MAX_HP, "max_hp", MainUpdates::UPDATE_HP},
                         {ATTR_EFF_HP, "eff_hp"},
                         {ATTR_HP, "hp", MainUpdates::UPDATE_HP},
                         {ATTR_MAX_MP, "max_mp", MainUpdates::UPDATE_MP},
                         {ATTR_MP, "mp", MainUpdates::UPDATE_MP},
                         {ATTR_LVL, "lvl", MainUpdates::UPDATE_LVL},
                         {ATTR_XQ, "xq", MainUpdates::UPDATE_XQ},
                         {ATTR_MAX_XQ, "max_xq", MainUpdates::UPDATE_XQ},
                         {ATTR_STEALTH, "sth"},
                         {ATTR_SEES_STEALTH, "vsth"},
                         {ATTR_EVAL, "zeval"},
                         {ATTR_NATION_DUTY, "nduty"},
                         {ATTR_SKILL_JLTX, "skill_jltx"},
                         {ATTR_SKILL_BNCF, "skill_bncf"},
                         {ATTR_SKILL_CTZW, "skill_ctzw"},
                         {ATTR_ZDZ_STATUE, "zdz_statue"},
                         {ATTR_NU_QI, "nu_qi", MainUpdates::UPDATE_NUQI}};

// What rises over the player for a while. The words are names of pictures.
struct Gain {
    int code;
    const char *word, *glyphs;
    bool important = true;
};
constexpr Gain gains[] = {{ATTR_GAIN_MAX_HP, "最大生命", "R"},   {ATTR_GAIN_MAX_SPIRIT, "最大精神", "G"},
                          {ATTR_GAIN_MAX_MP, "最大法力", "B"},   {ATTR_GAIN_XQ, "仙气", "V", false},
                          {ATTR_GAIN_MAX_XQ, "最大仙气", "V"},   {ATTR_GAIN_ATTACK, "攻击", "R"},
                          {ATTR_GAIN_DEFENCE, "防御", "G"},      {ATTR_GAIN_HIT, "命中", "V"},
                          {ATTR_GAIN_DODGE, "闪避", "B"},        {ATTR_GAIN_CRITICAL, "暴击率", "R"},
                          {ATTR_GAIN_MAX_FOOD, "最大食物", "Y"}, {ATTR_GAIN_MAX_POWER, "最大灵力", "B"}};

// Searches the table from its start and gives a pointer to the entry with this code, or null when
// there is none, so a caller can test and use the result in one condition.
template <class Table>
auto* entryOf(const Table& table, int code) {
    auto found =
        std::find_if(std::begin(table), std::end(table), [&](const auto& entry) { return entry.code == code; });
    return found == std::end(table) ? nullptr : found;
}

}  // namespace

// Bits are or-ed in, so several changes add up, such as UPDATE_HP followed by UPDATE_MP, and flags
// of 0 change nothing. A critter that is neither the player, nor his pet, nor marked
// showing_on_main leaves the flags alone.
void Critter::updateMainUI(int flags) {
    if (isPlayer())
        MainUpdates::updatePlayerFlag |= flags;
    else if (isPlayerPet())
        MainUpdates::updatePetFlag |= flags;
    else if (data()->flag("showing_on_main"))
        MainUpdates::updateCritterFlag |= flags;
}

// A code in kept is stored and goes on to the switch, a code in gains ends at its pop-up without
// being stored, and a code in neither goes straight to the switch. ATTR_HP with 80, for example,
// sets hp to 80, flags UPDATE_HP and then refreshes the bar.
void Critter::setAttrValue(int code, int value) {
    if (const Kept* attribute = entryOf(kept, code)) {
        data()->set(attribute->key, value);
        updateMainUI(attribute->flags);
    } else if (const Gain* gain = entryOf(gains, code)) {
        return PopTextEffect::showText(*this, gain->word, value, gain->glyphs, gain->important);
    }
    switch (code) {
        case ATTR_MAX_HP:
        case ATTR_HP:
            return updateHpBar();
        case ATTR_FISH_BRIDGE:
            // Any value but 1, and any scene but s98, leaves both the status and the bridge
            // untouched.
            if (value != 1 || world()->sceneId() != "s98") return;
            MyPVTest::fishBridgeStatus = MyPVTest::BRIDGE_BUILT;
            return FishBridge::show(!iProcessingFlags);
        case ATTR_LVL:
            // A new level starts with no experience, whatever the record held before.
            data()->set("exp", 0);
            return UpgradeEffect::play(*this);
        case ATTR_KILL:
            // Users keep the value under pk and others under kill. updateNameTag reads kill to
            // choose an NPC's label colour, so the value has to be in the record before that call.
            data()->set(iType == USER ? "pk" : "kill", value);
            updateNameTag();
            return updateMainUI(MainUpdates::UPDATE_STATUS);
        case ATTR_PET_STATUS:
            if (!pet()) return;
            // The status goes into the pet's own record, while the redraw is flagged for the
            // critter that owns it.
            pet()->data()->set("status", value);
            return updateMainUI(MainUpdates::UPDATE_STATUS);
        case ATTR_FAINT:
            return faint(value != 0);
        case ATTR_AIR:
            return shiftTo(value ? world()->skyEnv() : world()->mainEnv());
        case ATTR_HP_CHANGE:
            return popChange(value, "生命", "R", iType == NPC ? "Y" : "R", MainUpdates::UPDATE_HP);
        case ATTR_MP_CHANGE:
            return popChange(value, "法力", "B", "B", MainUpdates::UPDATE_MP);
        case ATTR_DA_ZUO:
            return value ? startDaZuo() : terminateDaZuo();
        case ATTR_ATTACK_INTERVAL:
            if (iPlayerLogic) iPlayerLogic->setAttackInterval(value);
            return;
        case ATTR_DEATH:
            return die();
        case ATTR_STEALTH:
            return handleYinXing();
        case ATTR_SEES_STEALTH:
            // handleYinXing looks at the player's vsth, so a change of it can alter how other
            // critters appear, not just this one. The walk over them is left out while
            // updatingThings is set.
            if (!World::inst().updatingThings)
                World::inst().forEachCritter([](Critter& critter) { critter.handleYinXing(); });
            return;
        case ATTR_DIAO_YU:
            return value ? startDiaoYu() : terminateDiaoYu();
        case ATTR_DODGED:
            return PopTextEffect::showText(*this, "闪避");
        case ATTR_EVAL:
            return updateDisplayName();
        case ATTR_NATION_DUTY:
            updateDisplayName();
            return addNationEffect(value);
        default:
            return;
    }
}

// With iShowPopNumber off, neither the pop-up, iHurted nor the flags are touched. A rise shows its
// word and amount, so a life change of 50 gives 生命 and 50 in the R glyphs. A loss shows the bare
// number in the loss glyphs: -120 life is drawn with Y on an NPC and with R on others.
void Critter::popChange(int change, const char* word, const char* gainGlyphs, const char* lossGlyphs, int flags) {
    if (!iShowPopNumber) return;
    if (change > 0) {
        PopTextEffect::showText(*this, word, change, gainGlyphs);
    } else {
        iHurted = true;
        PopTextEffect::showNumber(*this, change, lossGlyphs);
    }
    updateMainUI(flags);
}

void Critter::setStringAttrValue(int code, const std::string& text) {
    switch (code) {
        case TEXT_ATTR_TITLE:
            data()->set("title", text);
            return updateDisplayName();
        case TEXT_ATTR_NAME:
            data()->set("name", text);
            return updateDisplayName();
        case TEXT_ATTR_TEAM:
            data()->set("team_id", text);
            // updateTeamSign reads team_id from the record, so the new id must be stored first. An
            // empty id takes the sign away.
            updateTeamSign();
            SnsPort::inst().onTeamChanged(name());
            if (isPlayer() || teamMateWith(Player::inst().user())) SnsPort::inst().openTeam();
            return;
        default:
            return;
    }
}

void Critter::faint(bool on) {
    // A repeated value ends here, so the hold, the effect and the loop are set once per faint and
    // undone once.
    if (on == iFaint) return;
    iFaint = on;
    if (on) {
        cancelWalking();
        setDingShen("faint");
        playStatusEffect("faint");
        playActionLoop(game::AniDef::DIE);
    } else {
        unsetDingShen("faint");
        terminateStatusEffect("faint");
        playActionLoop(-1);
    }
}

void Critter::startDaZuo() {
    cancelWalking();
    DaZuo::play(*this);
}

void Critter::terminateDaZuo() { DaZuo::terminate(*this); }

void Critter::startDiaoYu() {
    cancelWalking();
    DiaoYu::play(*this);
}

void Critter::terminateDiaoYu() { DiaoYu::terminate(*this); }

void Critter::afterDiaoYu() {
    // While diao_yu_inst is set the figure stays as it is. Otherwise the critter and its pet, if
    // it has one, both take up the current hideOtherPlayers setting.
    if (data()->flag("diao_yu_inst")) return;
    const bool hidden = World::inst().hideOtherPlayers();
    setIconized(hidden);
    if (pet()) pet()->setIconized(hidden);
}

}  // namespace mv
