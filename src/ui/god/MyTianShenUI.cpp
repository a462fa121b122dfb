/*
 * Shows one god with his attributes and skills and sends the player's orders for him to the
 * server. refresh asks for the god in selected_, onGod shows the answer and then asks for his
 * skills, and onSkills fills the slots. isMyAnswer tells answers about him from those about
 * another. While selected_ is empty, the buttons made by onTapped do nothing. Once he is missing
 * from the list of gods, or dismissed, forget hides the window and empties it.
 */
#include "ui/god/MyTianShenUI.h"

#include <algorithm>

#include "core/CsKeys.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "mv/Player.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/god/TianShenChongXing.h"
#include "ui/god/TianShenDetailUI.h"
#include "ui/god/TianShenGuiWei.h"
#include "ui/god/TianShenTeach.h"
#include "ui/god/gods.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;
using core::GamePort;
using core::Texts;

namespace {
// What raises a level; the first is used up first.
constexpr const char *boundPill = "i1048", *pill = "i982";
}  // namespace

void MyTianShenUI::onMade() {
    Screen::onMade();
    setDefaultXY(1);
    hearAnswer(CsKeys::ACMD_VIEW_GOD, CsKeys::QCMD_VIEW_GOD, {this, &MyTianShenUI::onGod}, true);
    hear(CsKeys::ACMD_MY_GODS, {this, &MyTianShenUI::onGods});
    hearAnswer(CsKeys::ACMD_MY_SKILLS, CsKeys::QCMD_MY_SKILLS, {this, &MyTianShenUI::onSkills}, true);
    hearAnswer(CsKeys::ACMD_QUERY_ITEM_COUNT, CsKeys::QCMD_QUERY_ITEM_COUNT, {this, &MyTianShenUI::onItemsCounted});
    listen(coe::DragDropEvent::DRAG_DROPPED, {this, &MyTianShenUI::onDropped});
}

void MyTianShenUI::build() {
    info_ = art().createObject<Container>("mobile天神细节信息");
    attributes_ = art().createObject<Container>("mobile天神细节属性");
    skillsPage_ = art().createObject<Container>("mobile天神细节技能");
    Ref<Container> strip = art().createObject<Container>("mobile天神细节tabs");
    for (const Ref<Container>& part : {info_, attributes_, skillsPage_, strip}) contentPane()->add(part);
    tabs_ = makeTabs(*strip,
                     {{"tabInfo", info_.get()}, {"tabProps", attributes_.get()}, {"tabSkills", skillsPage_.get()}}, {});
    picture_ = placeIcon(*info_, "img");
    skills_ = make<GodSkills>(*skillsPage_);

    onTapped("chu_zhan_btn", &MyTianShenUI::fight);
    onTapped("fu_ti_btn", &MyTianShenUI::possess);
    onTapped("delete_btn", &MyTianShenUI::dismiss);
    onTapped("up_lvl_btn", &MyTianShenUI::raiseLevel);
    onTapped("chong_xing_btn", &MyTianShenUI::raiseStars);
    onTapped("chuan_shou_btn", &MyTianShenUI::spar);
    onTap(*info_, "gui_wei_btn", {this, "home", [](Event&) { TianShenGuiWei::inst().show(); }});
    // setSelectGod can't show a god before the parts exist, so one chosen earlier is shown now.
    if (god_.record()) showGod();
}

void MyTianShenUI::onTapped(const char* button, void (MyTianShenUI::*act)()) {
    // The button is looked for on the page of information first and otherwise taken from the
    // skills, so it must be on one of the two.
    const Container& page = info_->find<DisplayObject>(button) ? *info_ : *skillsPage_;
    onTap(page, button, {this, button, [this, act](Event&) {
                             if (!selected_.empty()) (this->*act)();
                         }});
}

void MyTianShenUI::setSelectGod(const Value& god) {
    selected_ = god["rid"].str();
    god_ = god;
    // Nobody is to press a button of the one before.
    if (built()) showGod();
    reopen();
}

// The order matters: selected_ goes first, so that showGod finds it different from skilled_ and
// empties the skill slots. With skilled_ cleared before, both would be empty strings and the old
// skills would stay.
void MyTianShenUI::forget() {
    selected_.clear();
    hide();
    god_ = {};
    if (built()) showGod();
    skilled_.clear();
}

void MyTianShenUI::refresh() { ask(CsKeys::QCMD_VIEW_GOD, {}, selected_, ""); }

bool MyTianShenUI::isMyAnswer(int message, const Value& data) {
    if (message == CsKeys::ACMD_VIEW_GOD) return selected_.empty() || data["rid"].str() == selected_;
    if (message == CsKeys::ACMD_MY_GODS) return true;
    if (message == CsKeys::ACMD_MY_SKILLS)
        return data["tp"].integer() == ofGod && !selected_.empty() && data["tgr"].str(selected_) == selected_;
    const List* counts = data.list();
    // Ids and amounts take turns, as in i1048, 2, i982, 5, so places 0 and 2 are compared. An id
    // that is neither pill means that the count was asked for by somebody else.
    for (size_t i = 0; counts && i < counts->size(); i += 2)
        if (counts->get(i).view() != boundPill && counts->get(i).view() != pill) return false;
    return counts;
}

// Whoever has no pill sees the question fail in the tip of one.
void MyTianShenUI::prompt(int request, const Value& result) {
    if (request != CsKeys::QCMD_QUERY_ITEM_COUNT && request != CsKeys::QCMD_VIEW_ITEM) Screen::prompt(request, result);
}

void MyTianShenUI::onGod(const Value& god) {
    god_ = god;
    showGod();
    // For a god whom the server named, with none chosen, no skills are asked.
    if (!selected_.empty() && isShowing()) askUncovered(CsKeys::QCMD_MY_SKILLS, {}, ofGod, selected_);
}

void MyTianShenUI::onGods(const Value& gods) {
    const auto isSelected = [&](const Value& god) { return god["rid"].view() == selected_; };
    if (!selected_.empty() && std::ranges::none_of(allGods(gods), isSelected)) forget();
}

void MyTianShenUI::showGod() {
    const int status = god_["status"].integer();
    // The button of the present status offers to end it: while he fights, chu_zhan_txt begins with
    // the word for cancel and fu_ti_txt keeps its usual text.
    const auto label = [&](int shown, const char* start, const char* end) {
        return status == shown ? Texts::text("cancel") + Texts::text(end) : Texts::text(start);
    };
    picture_->setBigIconSrc(godKind(god_));
    showStars(*info_, "xingji", god_["star"]);
    showName(*info_, god_, nameMarkup(god_));
    fill(*info_, {{"lvl", god_["lvl"]},
                  {"zhan_dou_li", god_["pow"]},
                  {"chu_zhan_btn.chu_zhan_txt", label(FIGHTING, "tian_shen_chu_zhan", "tian_shen_chu_zhan0")},
                  {"fu_ti_btn.fu_ti_txt", label(POSSESSING, "tian_shen_fu_ti", "tian_shen_status1")}});
    for (const char* field : {"lvl", "mhp", "mmp", "at", "re", "sb", "bj_n", "mz"})
        fill(*attributes_, {{field, god_[field]}});
    for (const std::string growth : {"at_cz", "re_cz", "tp_cz", "mj_cz"})
        fill(*attributes_, {{growth + ".txt", god_[growth]}});
    // Without "uexp" both fields that depend on it stay blank, so they don't show made-up zeros.
    const bool known = !god_["uexp"].isNothing();
    fill(*attributes_, {{"zhan_dou_li", god_["pow"]},
                        {"jia_cheng", known ? god_["jc_per"].str("0") + "%" : ""},
                        {"jing_yan_txt", known ? outOf(god_["exp"], god_["uexp"]) : ""}});
    // The skills of the god before go away until his own arrive; when they are already his, they
    // stay during an update.
    if (skilled_ != selected_) skills_->show({});
}

void MyTianShenUI::onSkills(const Value& list) {
    skilled_ = selected_;
    skills_->show(list["sks"]);
}

// ---- at the player's side, or gone

void MyTianShenUI::fight() { changeStatus(FIGHTING); }
void MyTianShenUI::possess() { changeStatus(POSSESSING); }

void MyTianShenUI::changeStatus(int status) {
    const Heard done{this, &MyTianShenUI::onStatusChanged};
    // Pressing the button of the present status cancels it. Otherwise the last value says what is
    // wanted: 1 to fight, 0 to possess.
    if (god_["status"].integer() == status)
        ask(CsKeys::QCMD_CANCEL_FUTI, done, selected_);
    else
        ask(CsKeys::QCMD_FUTI, done, selected_, status == FIGHTING ? 1 : 0);
}

void MyTianShenUI::onStatusChanged(const Value& result) {
    if (result["code"].integer() == 0) update();
}

void MyTianShenUI::dismiss() {
    // selected_ is copied, since another god may be chosen before the player confirms or the
    // answer comes.
    GamePort::inst().confirm(Texts::text("dismiss_confirm", godName(god_)), [this, god = selected_] {
        ask(CsKeys::QCMD_CHUCK, {this, "dismissed", [this, god](const Value& result) { onDismissed(god, result); }},
            ofGod, god);
    });
}

void MyTianShenUI::onDismissed(const std::string& god, const Value& result) {
    if (result["code"].integer() != 0) return;
    // By now the window may be about another god, who must stay.
    if (god == selected_) forget();
    TianShenDetailUI::inst().update();
}

// ---- items

void MyTianShenUI::raiseLevel() {
    GamePort::inst().confirm(Texts::text("tian_shen_use_tu_fei"), [this, god = selected_] {
        // The count comes back without saying for which god it was asked, so onItemsCounted takes
        // him from here.
        learning_ = god;
        const auto counted = [this](const Value& result) {
            if (result["code"].integer() == 1) askUncovered(CsKeys::QCMD_VIEW_ITEM, {}, mv::Player::inst().id(), pill);
        };
        ask(CsKeys::QCMD_QUERY_ITEM_COUNT, {this, "counted", counted}, boundPill, pill);
    });
}

void MyTianShenUI::onItemsCounted(const Value& counts) {
    // counts[1] is the amount after the first id, and boundPill was asked for first. With 2 of it
    // boundPill is used; with 0 the choice falls to pill.
    const char* item = counts[1].truthy() ? boundPill : pill;
    ask(CsKeys::QCMD_USE_ITEM, {}, ofGod, learning_, item);
}

void MyTianShenUI::onDropped(coe::DragDropEvent& event) {
    // Stopped before the check, so a drop that is refused below goes no further either.
    event.stop();
    if (event.source == &MyItemsUI::inst() && !selected_.empty())
        askUncovered(CsKeys::QCMD_USE_ITEM, {}, ofGod, selected_, event.data["rid"].str());
}

// ---- the windows beyond

void MyTianShenUI::raiseStars() { TianShenChongXing::inst().setData(god_); }
void MyTianShenUI::spar() { TianShenTeach::inst().setData(god_, ""); }

}  // namespace ui
