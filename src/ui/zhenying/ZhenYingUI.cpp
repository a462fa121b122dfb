/*
 * Shows the player's camp as the server last told it. Each refresh asks for the camp, and the
 * answer comes to onNation, which renews iInfo and holders_, writes the offices, decides which
 * buttons are shown and passes the king's figures on to NationManageUI. Orders and recalls are
 * requests of their own; when one is granted, refreshGuanZhi fetches the camp again instead of
 * patching what is on show. The record of the war is asked for only while its page is selected,
 * and goes to war_.
 */
#include "ui/zhenying/ZhenYingUI.h"

#include "core/Texts.h"
#include "mv/Player.h"
#include "tooltip/TooltipManager.h"
#include "ui/character/UserInfoUI.h"
#include "ui/panels.h"
#include "ui/zhenying/KingWar.h"
#include "ui/zhenying/NationManageUI.h"

namespace ui {

using core::CsKeys;
using core::Texts;

namespace {

// The index of btnKing in the list given to makeTabs. refresh compares the selected tab with it,
// so the two must change together.
constexpr int war = 1;   // among the pages
constexpr int king = 1;  // among the posts of the player's record
constexpr int signUp = 1;

// In the order of the holders.
constexpr struct {
    const char *figure, *text;
} places[] = {{"king", "txtKing"},         {"queen", "txtQueen"},       {"prime", "txtPrime"},
              {"general1", "txtGeneral1"}, {"general2", "txtGeneral2"}, {"arms1", "txtArms1"},
              {"arms2", "txtArms2"},       {"arms3", "txtArms3"},       {"arms4", "txtArms4"}};

constexpr struct {
    const char *button, *title, *text;
} helps[] = {{"btnRegular", "zhen_ying_txt11", "zhen_ying_txt12"}, {"btn1", "zhen_ying_txt22", "zhen_ying_txt17"},
             {"btn2", "zhen_ying_txt22", "zhen_ying_txt18"},       {"btn3", "zhen_ying_txt22", "zhen_ying_txt19"},
             {"btn4", "zhen_ying_txt22", "zhen_ying_txt20"},       {"btn5", "zhen_ying_txt22", "zhen_ying_txt20"},
             {"btn6", "zhen_ying_txt22", "zhen_ying_txt21"},       {"btn7", "zhen_ying_txt22", "zhen_ying_txt21"},
             {"btn8", "zhen_ying_txt22", "zhen_ying_txt21"},       {"btn9", "zhen_ying_txt22", "zhen_ying_txt21"}};

}  // namespace

ZhenYingUI::ZhenYingUI() : PanelScreen("zhenying", "阵营主界面") {}
// Defined here, where KingWar.h is included: the header only declares KingWar by name, and
// destroying war_ may need the whole type.
ZhenYingUI::~ZhenYingUI() = default;

void ZhenYingUI::onMade() {
    PanelScreen::onMade();
    hearAnswer(CsKeys::ACMD_NATION_INFO, CsKeys::QCMD_NATION_INFO, {this, &ZhenYingUI::onNation}, true);
    hearAnswer(CsKeys::ACMD_VIEW_KING_WAR, CsKeys::QCMD_VIEW_KING_WAR,
               {this, "war", [this](const Value& record) { war_->show(record); }}, true);
}

void ZhenYingUI::build() {
    const coe::NarrowScreenArt narrow;
    PanelScreen::build();
    buildOfficers();
    auto* warPage = panel_->need<Container>("Select");
    pages_ = makeTabs(*panel_,
                      {{"btnOfficer", officers_},
                       {"btnKing", warPage},
                       "btnShiLi",
                       {"btnHurt", panel_->need<DisplayObject>("weixie")}},
                      {this, &ZhenYingUI::refresh});
    // Indices 3 and 2 are btnHurt and btnShiLi. Hiding them leaves the offices and the war to
    // choose from.
    for (int later : {3, 2}) pages_->setTabVisible(later, false);
    war_ = make<KingWar>(*warPage, Delegate<void(const std::string&, const std::string&)>{
                                       this, "enter", [this](const std::string& entrant, const std::string& opponent) {
                                           ask(CsKeys::QCMD_ENTER_KING_WAR, {}, entrant, opponent);
                                       }});
}

void ZhenYingUI::buildOfficers() {
    officers_ = panel_->need<Container>("guanzhi");
    const Ref<DisplayObject> hall = core::SwfLib::createObject("阵营底图", "zhenyingditu");
    hall->setPosition(2, 2);
    officers_->addAt(hall, 1);
    for (int i = 0; i < offices; ++i)
        onTap(*officers_, places[i].figure, {this, places[i].figure, [this, i](Event&) {
                                                 // An office nobody holds has an empty id, and a tap
                                                 // on it does nothing. holders_ is read at the tap,
                                                 // so the handler needs no renewal when an office
                                                 // changes hands.
                                                 if (!holders_[i].id.empty()) UserInfoUI::inst().open(holders_[i].id);
                                             }});
    // A help button that the art lacks is passed over, while the offices and the buttons below are
    // required.
    for (const auto& help : helps)
        if (auto* button = officers_->find(help.button))
            tooltip::TooltipManager::inst().mountHelp(
                button, makeRecord({{"title", Texts::text(help.title)}, {"desc", Texts::text(help.text)}}));
    onTap(*officers_, "btnRecallQueen", {this, &ZhenYingUI::onRecall});
    onTap(*officers_, "btnGetPrize", {this, "welfare", [this](Event&) { ask(CsKeys::QCMD_FETCH_FL, {}); }});
    onTap(*officers_, "btnApply", {this, "sign up", [this](Event&) { ask(CsKeys::QCMD_BM_ZDZ, {}); }});
    onTap(*officers_, "btnManage", {this, "manage", [](Event&) { NationManageUI::inst().show(); }});
    // Hidden until onNation has learnt which of them the player may use.
    for (const char* later : {"btnRecallQueen", "btnGetPrize", "btnApply", "btnManage"})
        officers_->need<DisplayObject>(later)->setVisible(false);
}

void ZhenYingUI::refresh() {
    askForNation(true);
    if (pages_->selectedIndex() == war) ask(CsKeys::QCMD_VIEW_KING_WAR, {});
}

// Before the window is built nothing is asked, since onNation writes through officers_, which is
// null until buildOfficers has run.
void ZhenYingUI::refreshGuanZhi() {
    if (isShowing())
        update();
    else if (built())
        askForNation(false);
}

void ZhenYingUI::order(int operation, const std::string& userId) {
    const auto done = [this](const Value& result) {
        // Only code 0 fetches the camp again; after a refusal nothing here has changed.
        if (result["code"].integer() == 0) refreshGuanZhi();
    };
    askUncovered(CsKeys::QCMD_KING_OPS, {this, "order", done}, operation, userId);
}

void ZhenYingUI::askForNation(bool covered) {
    // Read from the player's record at each request, so a change of camp is followed without
    // keeping a copy here.
    const std::string nation = mv::Player::inst().data()->str("nat");
    if (covered)
        ask(CsKeys::QCMD_NATION_INFO, {}, nation);
    else
        askUncovered(CsKeys::QCMD_NATION_INFO, {}, nation);
}

void ZhenYingUI::onNation(const Value& nation) {
    iInfo = nation;
    const auto entry = [&](const char* list, int i) {
        return Holder{nation[list][i]["id"].str(), nation[list][i]["na"].str()};
    };
    // Index i must mean the same office here as in places. King and queen are plain fields of the
    // record; index 2 comes from js, 3 and 4 from mjs, 5 to 8 from ws. For example, general2 is
    // index 4 and takes the second entry of mjs.
    holders_ = {Holder{nation["kid"].str(), nation["kna"].str()},
                {nation["qun"].str(), nation["qna"].str()},
                entry("js", 0),
                entry("mjs", 0),
                entry("mjs", 1),
                entry("ws", 0),
                entry("ws", 1),
                entry("ws", 2),
                entry("ws", 3)};
    // The camp with id 1 gets frame 2 of each office's clip, any other camp frame 1.
    const int side = nation["id"].integer() == 1 ? 2 : 1;
    for (int i = 0; i < offices; ++i) {
        officers_->need<Clip>(places[i].figure)->gotoAndStop(side);
        const std::string& name = holders_[i].name;
        fill(*officers_, {{places[i].text, name.empty() ? Texts::text("zhen_ying_txt27") : name}});
    }
    fill(*panel_, {{"txtNation", nation["na"]}});

    const Record& player = *mv::Player::inst().data();
    const int post = player.integer("nduty");
    const bool open = player.integer("zdz_statue") == signUp;
    const auto show = [&](const char* button, bool shown) {
        officers_->need<DisplayObject>(button)->setVisible(shown);
    };
    // These go by the player's own record: a post of 1 gets both management and the prize, any
    // other post but 0 only the prize, and 0 neither.
    show("btnManage", post == king);
    show("btnGetPrize", post != 0);
    show("btnApply", open);
    // This one goes by the holders just received, not by nduty: king and queen must both have
    // names, and the player's id must be the king's. So it stays hidden while there is no queen to
    // recall.
    show("btnRecallQueen",
         !holders_[0].name.empty() && !holders_[1].name.empty() && player.str("id") == holders_[0].id);
    fill(*officers_, {{"txt", open ? Texts::text("zhen_ying_txt7") : ""}});
    giveToKing();
}

void ZhenYingUI::giveToKing() const {
    // A new record each time, so that captives from an earlier answer do not linger: when capls is
    // not a list, the field is simply left out. It is handed over after every answer, whatever the
    // player's post.
    auto figures = make<Record>();
    for (const char* figure : {"szjc", "sszc", "capc", "mcapc", "fcc", "mfcc"})
        figures->set(figure, iInfo[figure].num());
    if (iInfo["capls"].list()) figures->set("capls", iInfo["capls"]);
    NationManageUI::inst().doSetData(figures);
}

void ZhenYingUI::onRecall() {
    const auto recalled = [this](const Value& result) {
        if (result["code"].integer() == 0) refreshGuanZhi();
    };
    // The queen is index 1 of the holders, and the id is the one from the latest answer.
    ask(CsKeys::QCMD_NATION_RECALL, {this, "recalled", recalled}, holders_[1].id);
}

}  // namespace ui
