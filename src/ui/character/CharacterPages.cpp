/*
 * Builds the pages of a character and fills them from the server's record. onMade takes the tab
 * row and the pages out of the art library, puts three pages into scroll panes and ties each to
 * its tab. After that show can be called with every new record: it fills the three pages in turn
 * and then refreshes their panes. Pages that a window adds with addPage lie beside these and are
 * filled by that window.
 */
#include "ui/character/CharacterPages.h"

#include <algorithm>

#include "coe/ScrollPane.h"
#include "core/Defs.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "game/utils/Utils.h"
#include "game/utils/UtilsStr.h"
#include "stage/text/Markup.h"
#include "stage/text/TextField.h"
#include "ui/character/Attire.h"
#include "ui/character/TaoZhuangWin.h"
#include "ui/panels.h"

namespace ui {

using core::Defs;
using core::SwfLib;
using core::Texts;
using game::Utils;
using game::UtilsStr;

namespace {

constexpr const char* library = "myinfoui";
constexpr int highestRealm = 60, auraFrom = 70;  // the latter is a level

std::string whole(const Value& number) { return std::to_string(number.integer64()); }
// No bonus leaves the text alone; "80" with a bonus of 3 becomes "80(+3)".
std::string withBonus(const std::string& text, int64_t bonus) {
    return bonus ? text + "(+" + std::to_string(bonus) + ")" : text;
}
std::string orNone(const Value& value) { return value.truthy() ? value.str() : Texts::text("none"); }

// Realm 0 has no name. The others get the name of their stage as well, except the highest, which
// has no stages. The stage counts from 0 and the texts from 1, so jj_jd 2 takes "du_jie_jd3"; the
// clamp keeps the key within 1 to 4 whatever the server sends.
std::string realmOf(const Value& character) {
    const int realm = character["jj_lvl"].integer();
    if (!realm) return Texts::text("none");
    std::string name = Defs::globals()->get("jingjie")[realm]["name"].str();
    if (realm != highestRealm)
        name += Texts::text("du_jie_jd" + std::to_string(1 + std::clamp(character["jj_jd"].integer(), 0, 3)));
    return name;
}

// Whoever bears a name may colour it, but sets no links before those who look at him.
void showName(TextField& field, const Value& markup) {
    field.setText("");
    for (const MarkupPart& part : readMarkup(markup.view())) {
        // The length before the append is where this part starts, so that its colour doesn't run
        // over the parts before it. Only the colour is taken from the format, which is how links
        // are dropped.
        const int start = field.length();
        field.append(part.text);
        field.setFormat({.color = part.format.color}, start);
    }
}

}  // namespace

CharacterPages::CharacterPages() = default;
CharacterPages::~CharacterPages() = default;

void CharacterPages::onMade() {
    Sprite::onMade();
    tabRow_ = SwfLib::createObject<Container>("mobile角色面板main", library);
    add(tabRow_);
    place_ = tabRow_->need<DisplayObject>("mcPage");
    // The placeholder leaves the screen but is kept in place_, because addPage still reads its
    // position later.
    place_->removeFromParent();
    tabs_ = make<coe::TabController>();
    constexpr std::pair<const char*, const char*> symbols[] = {
        {"tabEquip", "mobile角色1"}, {"tabProp", "mobile角色2"}, {"tabInfo", "mobile角色3"}};
    // The index is at once the Page value, the row in symbols and the number of the tab, so all of
    // these must keep the same order.
    for (int i = EQUIPMENT; i <= STANDING; ++i) {
        pages_[i] = SwfLib::createObject<Container>(symbols[i].second, library);
        panes_[i] = make<coe::ScrollPane>(pages_[i]);
        Utils::setObjectAreaWithHolder(panes_[i].get(), place_.get(), false);
        add(panes_[i]);
        tabs_->add(tabRow_->need<Clip>(symbols[i].first), panes_[i].get());
    }

    attire_ = make<Attire>(*pages_[EQUIPMENT], "mcRoleImage");
    pages_[STRENGTH]->need<TextField>("txtExplain")->setFitsText(true);
}

// Needs the tab row and the place that onMade creates. The page gets no scroll pane and isn't in
// pages_, so show neither fills nor refreshes it.
void CharacterPages::addPage(const std::string& tab, const Ref<Container>& page) {
    page->setPosition(place_->x(), place_->y());
    add(page);
    tabs_->add(tabRow_->need<Clip>(tab), page.get());
}

// Takes away just the button in the tab row; the tab controller isn't told and keeps its entry for
// the page.
void CharacterPages::removeTab(const std::string& tab) { tabRow_->need<DisplayObject>(tab)->removeFromParent(); }

void CharacterPages::show(const Value& character) {
    showEquipment(character);
    showStrength(character);
    showStanding(character);
    // Comes last, when the new texts and pictures are in the pages that the panes hold.
    for (const Ref<coe::ScrollPane>& pane : panes_) pane->refresh();
}

void CharacterPages::showEquipment(const Value& character) {
    Container& page = *pages_[EQUIPMENT];
    fillAttributes(page, character);
    fill(page, {{"txt_zdl", character["pow"]}});

    attire_->show(character);

    auto* stars = page.need<Clip>("mcStarTaoZhuang");
    // Frame 2 marks at least one complete set, frame 1 none.
    stars->gotoAndStop(StarTaoZhuangWin::anyComplete(character) ? 2 : 1);
    StarTaoZhuangWin::mount(stars, character);
    PinZhiTaoZhuangWin::mount(page.need<DisplayObject>("mcTaoZhuang"), character);
}

void CharacterPages::showStrength(const Value& character) {
    Container& page = *pages_[STRENGTH];
    showName(*page.need<TextField>("txtName"), character["name"]);
    // The extra levels count only for a character whose "lunhui" is set; otherwise the 0 keeps
    // withBonus from adding anything to the level.
    const int64_t reborn = character["lunhui"].truthy() ? character["lv_p"].integer64() : 0;
    fill(page, {{"txtLvl", withBonus(character["lvl"].str(), reborn)},
                {"txtHp", whole(character["mhp"])},
                {"txtMp", whole(character["mmp"])},
                {"txtXianQi", whole(character["xq"]) + "/" + whole(character["mxq"])},
                {"txtAttack", whole(character["at"])},
                {"txtRecovery", whole(character["re"])},
                {"txtDaoXing", whole(character["dh"]) + Texts::text("jia_zi")},
                {"txtAttackSpeed", character["atsd"].str() + Texts::text("ci_mei_miao")},
                {"txtShanBi", whole(character["sb"])},
                {"txtMingZhong", whole(character["mz"])},
                {"txtXiuWei", realmOf(character)}});
    if (character["jj_desc"].truthy())
        page.need<TextField>("txtExplain")->setMarkup(UtilsStr::markupOf(character["jj_desc"].str()));
}

void CharacterPages::showStanding(const Value& character) {
    // Turns a number of the record into a name: the number is the index into the given list of
    // texts.
    const auto named = [&](const char* list, const char* key) {
        return Texts::g[list][character[key].integer()].str();
    };
    const Value& master = character["mst"];
    const Value& honour = character["pk_zsxz"];
    Container& page = *pages_[STANDING];
    // The master arrives as the id of a robot definition and is shown by the name found there.
    // Without a master the empty value goes through unchanged, so that no definition is looked up
    // and orNone writes its word for none.
    fill(page, {{"txtFaction", named("faction_names", "fct")},
                {"txtFamily", named("family_names", "fmy")},
                {"txtTiLi", whole(character["tl"])},
                {"txtMoney", Utils::formatPrice(whole(character["mny"]))},
                {"txtMaster", orNone(master.truthy() ? Defs::getDef("robot", master.str())->get("name") : master)},
                {"txtMasterZc", whole(character["smc"])},
                {"txtPanShi", whole(character["psc"])},
                {"txtKillCount", whole(character["knc"])},
                {"txtKillUserCount", whole(character["kuc"])},
                {"txtDeadCount", whole(character["ddc"])},
                {"txtWuXing", named("wuxing_names", "wh")},
                {"txtRongYu", character["ry"].truthy() ? character["ry"].str() : "0"},
                {"txtHonour", honour.truthy() ? Texts::text("level_n", honour) : Texts::text("none")}});
    // The fields are named after the keys of the record: "at_m" goes to "txt_at_m".
    for (const std::string key : {"mz_m", "sb_m", "at_m", "re_m", "sd_m"})
        fill(page, {{"txt_" + key, whole(character[key])}});
    // The field may be gone, as the player's own window puts a list of titles in its place; need
    // would be wrong here.
    if (page.find<DisplayObject>("txtTitle")) fill(page, {{"txtTitle", orNone(character["ttl"])}});

    auto* aura = page.need<Container>("XianQiRao");
    aura->setVisible(character["lvl"].integer() >= auraFrom);
    // A missing or zero maximum counts as 0 percent instead of dividing by it. The rest is held
    // within 0 to 100 and cut, not rounded: 2 of 3 gives 66.
    const double most = character["xq_uexp"].num();
    const int percent = most > 0 ? static_cast<int>(std::clamp(100 * character["xq_exp"].num() / most, 0., 100.)) : 0;
    fill(*aura, {{"txtXianQiNum", named("xian_qi_dengji", "xq_lvl") + "(" + std::to_string(percent) + "%)"}});
}

}  // namespace ui
