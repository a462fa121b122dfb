/*
 * Shows one clan's record in the social window and turns taps into requests. A refresh goes by the
 * player's clan id: without one the clan list opens, otherwise the panel is built once its art is
 * there and the record is asked for. The answer reaches onClan, which keeps it in clan_, fills the
 * fields and hands it to the detail window. Granted changes lead back to the same question. The
 * tenet field is either locked or editable, and that state decides whether a new record may
 * overwrite its text.
 */
#include "ui/bangpai/BangPaiPanel.h"

#include "coe/ScrollPane.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/utils/Utils.h"
#include "mv/Player.h"
#include "stage/display/Stage.h"
#include "ui/bangpai/BangPaiDetailUI.h"
#include "ui/bangpai/BangPaiListUI.h"
#include "ui/bangpai/JuanZengUI.h"
#include "ui/bangpai/YaoQingUI.h"
#include "ui/bangpai/clan.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;
using core::GamePort;
using core::Texts;
using mv::Player;

BangPaiPanel::BangPaiPanel() : art_(make<core::SwfLib>("bang_pai")) {}
BangPaiPanel::~BangPaiPanel() = default;

void BangPaiPanel::onMade() {
    Page::onMade();
    hearAnswer(CsKeys::ACMD_VIEW_CLAN, CsKeys::QCMD_VIEW_CLAN, {this, &BangPaiPanel::onClan}, true);
    // None of these answers is used to patch clan_. A granted one makes onChanged ask for the
    // whole record again, so a request that alters the clan belongs in this list.
    for (int request :
         {CsKeys::QCMD_ALLOW_JOIN_CLAN, CsKeys::QCMD_REJECT_JOIN_CLAN, CsKeys::QCMD_KICKOUT_CLAN_MEMBER,
          CsKeys::QCMD_APPOINT_CLAN_DUTY, CsKeys::QCMD_RECALL_CLAN_DUTY, CsKeys::QCMD_MODIFY_CLAN,
          CsKeys::QCMD_DONATE_CLAN_MONEY, CsKeys::QCMD_UPGRADE_CLAN_SKILL_MLVL, CsKeys::QCMD_LEARN_CLAN_SKILL,
          CsKeys::QCMD_ACTIVE_CLAN_SKILL, CsKeys::QCMD_TISHENG_CLAN_TITLE, CsKeys::QCMD_FETCH_CLAN_DAILY_FULI,
          CsKeys::QCMD_SET_CLAN_AUTO_JOIN, CsKeys::QCMD_INVITE_JOIN_CLAN, CsKeys::QCMD_IMPEACH_CLAN_CHAIR})
        follow(request, {this, &BangPaiPanel::onChanged});
    for (int request : {CsKeys::QCMD_JOIN_CLAN, CsKeys::QCMD_ACCEPT_INVITE_JOIN_CLAN})
        follow(request, {this, &BangPaiPanel::onJoined});
    follow(CsKeys::QCMD_QUIT_CLAN, {this, &BangPaiPanel::onLeft});
}

void BangPaiPanel::refresh() {
    const bool hasClan = !Player::inst().clanId().empty();
    if (pane_) pane_->setVisible(hasClan);
    if (!hasClan) {
        if (!BangPaiListUI::inst().isShowing()) BangPaiListUI::inst().show(coe::Window::RIGHT);
        return;
    }
    // A built panel only needs a new record. Until then the way leads through onArt, which builds
    // and calls this again to end up here.
    if (panel_) return view(Player::inst().clanId());
    if (art_->ready()) return onArt();
    window()->showModalWait();
    art_->load({this, &BangPaiPanel::onArt}, {}, {this, &BangPaiPanel::onNoArt});
}

void BangPaiPanel::onArt() {
    if (!panel_) build();
    if (coe::Window* social = window()) social->closeModalWait();
    refresh();
}

void BangPaiPanel::onNoArt() {
    if (coe::Window* social = window()) social->closeModalWait();
}

void BangPaiPanel::build() {
    panel_ = art_->createObject<Container>("我的帮派");
    pane_ = make<coe::ScrollPane>(panel_);
    game::Utils::setObjectAreaWithHolder(pane_.get(), panel_->need<DisplayObject>("mcbg"));
    add(pane_);
    // The field starts locked, because onTenetWritten takes an editable field as the sign that the
    // player was writing.
    lockTenet();
    panel_->need<TextField>("zong_zhi_txt")->listen(Event::FOCUS_OUT, {this, &BangPaiPanel::onTenetWritten});
    onTap(*panel_, "reset_btn", {this, &BangPaiPanel::editTenet});
    onTap(*panel_, "yi_shi_ting_btn", {this, "hall", [this](Event&) {
                                           askUncovered(CsKeys::QCMD_ENTER_CLAN_SCENE, {this, &BangPaiPanel::onInHall});
                                       }});
    onTap(*panel_, "juan_zeng_btn", {this, "donate", [](Event&) { JuanZengUI::inst().show(); }});
    onTap(*panel_, "yao_qing_btn", {this, "invite", [](Event&) { YaoQingUI::inst().show(); }});
    onTap(*panel_, "other_btn", {this, &BangPaiPanel::showOthers});
    onTap(*panel_, "tan_he_btn", {this, &BangPaiPanel::impeach});
    onTap(*panel_, "out_and_add_btn", {this, &BangPaiPanel::joinOrLeave});
    showButtons();
}

void BangPaiPanel::view(const std::string& clan) { ask(CsKeys::QCMD_VIEW_CLAN, {}, clan); }

// ---- What the server says

void BangPaiPanel::onClan(const Value& clan) {
    if (!panel_) return;
    // A refused tenet belongs to the clan it was written for, so the record of another one drops
    // it. The comparison needs the old clan_ and has to stand before the assignment.
    if (clan["id"] != clan_["id"]) refusedTenet_.clear();
    clan_ = clan;
    fill(*panel_, clan, {{"name_txt", "na"}});
    fill(*panel_, clan, {{"power_txt", "pow"}}, "0");
    constexpr double unit = 10000;
    // A rank of 0 is replaced by a text, and money is counted in ten thousands: 25000 becomes 2.5.
    fill(*panel_, {{"pai_hang_txt", clan["pm"].integer() ? clan["pm"] : Value(Texts::text("lei_tai_txt5"))},
                   {"count_txt", outOf(clan["mc"], clan["mm"])},
                   {"money_txt", clan["mon"].num() / unit}});
    const auto* money = panel_->need<TextField>("money_txt");
    constexpr double gap = 4;
    // Depends on the width of the text just filled in: with x 50 and a text 30 wide, money_txt2
    // goes to 84.
    panel_->need<DisplayObject>("money_txt2")->setX(money->x() + money->textWidth() + gap);
    // Not while the chief writes a new one.
    if (!panel_->need<TextField>("zong_zhi_txt")->editable()) fill(*panel_, clan, {{"zong_zhi_txt", "ten"}});
    showButtons();

    // The clan window comes with its page; one that is open also follows when the page is not in view.
    BangPaiDetailUI& details = BangPaiDetailUI::inst();
    if (details.isShowing() || (visible() && window() && window()->isShowing())) details.getData(clan);
}

// Until a record has come it is about the player's own.
bool BangPaiPanel::isMine() const { return clan_.isNothing() || Player::inst().clanId() == clan_["id"].view(); }

// Runs before the first record too, since build calls it; isMine then holds and the buttons of a
// player's own clan show. The pane is refreshed last, after their visibility has changed.
void BangPaiPanel::showButtons() {
    const ClanPost post = getPost(clan_, Player::inst().id());
    const bool mine = isMine();
    for (const char* button : {"juan_zeng_btn", "yi_shi_ting_btn", "tan_he_btn"})
        panel_->need<DisplayObject>(button)->setVisible(mine);
    panel_->need<DisplayObject>("yao_qing_btn")->setVisible(mine && post != CLAN_MEMBER);
    panel_->need<DisplayObject>("reset_btn")->setVisible(post == CLAN_CHIEF);
    pane_->refresh();
}

void BangPaiPanel::onChanged(const Answered& answered) {
    if (answered.granted() && !clan_.isNothing()) view(clan_["id"].str());
}

// Does nothing while the page is out of sight. If the clan named in the request is now the
// player's, or none was named, refresh moves to his own; if he has only applied, onChanged renews
// the one on show. A hidden or missing pane means refresh as well.
void BangPaiPanel::onJoined(const Answered& answered) {
    if (!answered.granted() || !visible() || !window() || !window()->isShowing()) return;
    // While the clan still thinks about him, he goes on looking at it.
    const bool in = answered.arguments.empty() || answered.arguments[0].view() == Player::inst().clanId();
    in || !pane_ || !pane_->visible() ? refresh() : onChanged(answered);
}

void BangPaiPanel::prompt(int request, const Value& result) {
    if (request != CsKeys::QCMD_MODIFY_CLAN || result["code"].integer() != 0) Page::prompt(request, result);
}

void BangPaiPanel::onLeft(const Answered& answered) {
    if (answered.granted() && window()) window()->hide();
}

// Both windows together would hide it.
void BangPaiPanel::onInHall(const Value& result) {
    if (result["code"].integer() != 0) return;
    if (coe::Window* social = window()) social->hide();
    BangPaiDetailUI::inst().hide();
}

// ---- Taps

void BangPaiPanel::impeach() {
    GamePort::inst().confirm(Texts::text("bang_pai_tise2"),
                             [this, alive = Ref(this)] { ask(CsKeys::QCMD_IMPEACH_CLAN_CHAIR, {}); });
}

// One button serves both ways: another clan is asked to take him at once, his own is left after a
// question. The Ref in the closure keeps the page alive until he has answered.
void BangPaiPanel::joinOrLeave() {
    if (!isMine()) return ask(CsKeys::QCMD_JOIN_CLAN, {}, clan_["id"]);
    GamePort::inst().confirm(Texts::text("bang_pai_tise3"),
                             [this, alive = Ref(this)] { ask(CsKeys::QCMD_QUIT_CLAN, {}); });
}

void BangPaiPanel::showOthers() {
    window()->hide();
    BangPaiListUI::inst().show(coe::Window::RIGHT);
}

// ---- The tenet

void BangPaiPanel::editTenet() {
    constexpr uint32_t ink = 0x777777, paper = 0xFBF4E2, border = 0xC3974C;
    auto* tenet = panel_->need<TextField>("zong_zhi_txt");
    if (!refusedTenet_.empty()) tenet->setText(refusedTenet_);
    tenet->setEditable(true);
    tenet->setTakesPointer(true);
    tenet->setBackground(paper);
    tenet->setBorder(border);
    tenet->setFormat({.color = ink});
    tenet->setDefaultFormat({.color = ink});
    // The field needs the focus, because losing it is what sends the text. The empty selection at
    // the end puts the caret behind the last letter.
    stage()->setFocus(tenet);
    tenet->select(tenet->length(), tenet->length());
}

void BangPaiPanel::lockTenet() {
    constexpr uint32_t white = 0xFFFFFF;
    auto* tenet = panel_->need<TextField>("zong_zhi_txt");
    tenet->setEditable(false);
    tenet->setTakesPointer(false);
    tenet->setBackground({});
    tenet->setBorder({});
    tenet->setFormat({.color = white});
    tenet->setDefaultFormat({.color = white});
}

// A refused one gives way to the clan's own, and is there again for the next try.
void BangPaiPanel::onTenetWritten() {
    // Focus can also leave a locked field, and without this check its unchanged text would be sent
    // as a new tenet.
    if (!panel_->need<TextField>("zong_zhi_txt")->editable()) return;
    // Locked before the request, so that a record coming meanwhile may fill the field again. For
    // the same reason the text is read now and kept in the closure: the field may hold another
    // when the answer comes.
    lockTenet();
    const std::string written = textIn(*panel_, "zong_zhi_txt");
    ask(CsKeys::QCMD_MODIFY_CLAN,
        {this, "tenet",
         [this, written](const Value& result) {
             const bool refused = result["code"].integer() != 0;
             // Acceptance forgets the earlier refusal; the new tenet itself arrives with the
             // record that onChanged asks for.
             refusedTenet_ = refused ? written : "";
             if (refused) fill(*panel_, clan_, {{"zong_zhi_txt", "ten"}});
         }},
        written);
}

}  // namespace ui
