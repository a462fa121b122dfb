/*
 * Shows the player's VIP level with its privileges beside those of the next, or a table of
 * privileges by level. refresh() chooses the view and asks for its data: onVip fills the head and
 * the two lists of the player's own view, onPrivileges the list of the table. Both turn the
 * privileges of the message into rows with rowsOf, which takes their types from the definitions in
 * "vip_tqs". The tabs of the table lead to askLevel, which also serves refresh().
 */
#include "ui/zhiyin/VipPanel.h"

#include "core/Defs.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "partner/Partner.h"
#include "ui/panels.h"
#include "ui/rows.h"
#include "ui/zhiyin/ChangYongZhiYinUI.h"

namespace ui {

using core::CsKeys;
using core::Texts;

namespace {

// The number of tabs in the table, and the level from which onVip no longer speaks of a next one.
constexpr int highest = 10;

// A privilege: "经验加成:10%".
class VipRewardItem : public ArtRow {
public:
    void setText(const std::string& text) override { fill(*panel_, {{"txt_fj", text}}); }
    void setSelected(bool) override {}

private:
    const char* symbol() const override { return "vip好处item"; }
    const char* library() const override { return "vip"; }
    void show(const Value& privilege) override {
        enum Type { granted = 2, percentage = 3 };
        // The row carries only the id, the type and the number; the name comes from the
        // definition. If there is no definition, the row's text is left empty.
        const Value definition = core::Defs::globals()->get("vip_tqs")[privilege["id"].str()];
        const int type = privilege["type"].integer();
        // Type 2 is something one has or has not, so it reads "yes" in place of its number. Type 3
        // gets a percent sign: the number 10 becomes "10%". Other types show the bare number.
        const std::string value = type == granted ? Texts::text("yes") : privilege["num"].str();
        const std::string text = definition["name"].str() + ":" + value + (type == percentage ? "%" : "");
        fill(*panel_, {{"txt", definition.record() ? text : ""}});
    }
};

// The same row in other art, for the table of levels.
class VipRewardItem2 : public VipRewardItem {
    const char* symbol() const override { return "vip功能item"; }
};

// In the order of their numbers.
Value rowsOf(const Value& privileges) {
    // The ids are made from the numbers 1 to 32 and looked up one by one, so the order does not
    // depend on the message. Those that the message lacks are skipped; a privilege with a higher
    // number would need a higher count here.
    constexpr int count = 32;
    auto rows = make<List>();
    const Value definitions = core::Defs::globals()->get("vip_tqs");
    for (int i = 1; i <= count; ++i) {
        const std::string id = numbered("tq", i);
        if (const Value& value = privileges[id]; !value.isNothing())
            rows->add(makeRecord({{"id", id}, {"type", definitions[id]["type"]}, {"num", value}}));
    }
    return rows;
}

}  // namespace

void VipPanel::onMade() {
    Page::onMade();
    panel_ = core::SwfLib::createObject<Container>("mobileVIPNew", "vip");
    add(panel_);
    head_ = panel_->need<Container>("viphead");
    own_ = panel_->need<Container>("vip");
    table_ = panel_->need<Container>("vipgongneng");
    // The gauge stands on its first frame until onVip knows what has been paid.
    head_->need<Clip>("vipNumber")->gotoAndStop(1);
    current_ = placeList<VipRewardItem>(*own_, "mcbgcurrent");
    next_ = placeList<VipRewardItem>(*own_, "mcbg");
    all_ = placeList<VipRewardItem2>(*table_, "mcbg");
    std::vector<NamedTab> levels;
    // Tab i stands for level i + 1, and askLevel adds the 1 again: the first tab is level 1, the
    // last level 10.
    for (int i = 0; i < highest; ++i) levels.emplace_back(numbered("btn", i));
    levels_ = makeTabs(*table_, levels, {this, &VipPanel::askLevel});

    onTap(*head_, "btnChongZhi", {this, "recharge", [this](Event&) { partner::Partner::payment(window()); }});
    onTap(*panel_, "btnGetPrize", {this, "gift", [this](Event&) { ask(CsKeys::QCMD_FETCH_VIP_LIBAO, {}); }});
    hearAnswer(CsKeys::ACMD_VIP_TQS, CsKeys::QCMD_VIP_TQS, {this, &VipPanel::onVip}, true);
    hearAnswer(CsKeys::ACMD_QUERY_VIP_TQS, CsKeys::QCMD_QUERY_VIP_TQS, {this, &VipPanel::onPrivileges}, true);
}

void VipPanel::refresh() {
    const bool isTable = ChangYongZhiYinUI::inst().vipSelection() == 1;
    own_->setVisible(!isTable);
    table_->setVisible(isTable);
    // Going back to the table asks again for the level whose tab is still selected.
    isTable ? askLevel() : ask(CsKeys::QCMD_VIP_TQS, {});
}

void VipPanel::askLevel() {
    const int level = levels_->selectedIndex() + 1;
    // The title follows from the tab alone and so changes before the answer comes.
    fill(*table_, {{"txtVipTitle", Texts::text("vip_txt5", level)}});
    ask(CsKeys::QCMD_QUERY_VIP_TQS, {}, level);
}

void VipPanel::onVip(const Value& vip) {
    const int level = vip["vlvl"].integer();
    const double paid = vip["cz"].num(), needed = vip["ucz"].num();
    // At level 10 the texts about the next level are emptied. Below it, with 300 paid of 500 at
    // level 3, the head's text is given 200 and level 4.
    const bool rises = level < highest;
    auto* gauge = head_->need<Clip>("vipNumber");
    // The frame count is passed along so that the state chosen fits the frames that the art has.
    gauge->gotoAndStop(barState(paid, needed, gauge->frameCount()));
    fill(*head_, {{"txtNum", "LV." + std::to_string(level)},
                  {"txtDesc", rises ? Texts::text("vip_txt3", needed - paid, level + 1) : ""}});
    fill(*own_, {{"txt", level == 0 ? Texts::text("vip_txt1") : Texts::text("vip_txt2", level)},
                 {"txtVipTitle", rises ? Texts::text("vip_txt4", level + 1) : ""}});
    fillRows(*current_, rowsOf(vip["tqs"]));
    fillRows(*next_, rowsOf(vip["n_tqs"]));
}

void VipPanel::onPrivileges(const Value& message) { fillRows(*all_, rowsOf(message["tqs"])); }

}  // namespace ui
