/*
 * Asks for the record of the player's nation and turns the answer into texts, buttons, portraits
 * and menus. The answer lands in onNation, which stores it in nation_; the seats, the taps and the
 * menus read it from there. A tap on a seat opens a menu about its holder, and the entry picked
 * there goes on to one of the dialogs. What is offered depends on the player's own post, worked
 * out anew from the record for each answer and each tap on a seat.
 */
#include "ui/nation/NationPanel.h"

#include "coe/UILoader.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "mv/Player.h"
#include "ui/nation/ChaXunUI.h"
#include "ui/nation/FaFangUI.h"
#include "ui/nation/NationDialogs.h"
#include "ui/nation/RenZhiUI.h"
#include "ui/nation/SoldierView.h"
#include "ui/panels.h"
#include "ui/users.h"

namespace ui::nation {

using core::CsKeys;
using core::Texts;

namespace {

// Each of these is both the key of the entry's text and the id by which onSeatMenu recognises it.
constexpr const char *impeach = "nation_tang_hai", *dismiss = "nation_ba_mian", *appoint = "nation_ren_ming",
                     *army = "nation_jun_dui";
// Endings of the text keys as well as ids: "nation_title" + "3" names the first entry.
constexpr const char *appointAnybody = "3", *allot = "2", *rename = "4";

// "king", "minister0", "general7": what the art calls the parts of a seat.
std::string nameOf(int seat) {
    // Seat 0 is the king's. With two minister seats, 1 and 2 become "minister0" and "minister1",
    // and 3 to 10 become "general0" to "general7".
    if (seat == 0) return "king";
    if (seat <= ministerSeats) return numbered("minister", seat - 1);
    return numbered("general", seat - 1 - ministerSeats);
}

}  // namespace

// Builds on the first call, so that the handler for the answer is in place before the question
// goes out. Nothing is painted here; that waits for onNation.
void NationPanel::refresh() {
    if (!panel_) build();
    ask(CsKeys::QCMD_NATION_INFO, {}, mv::Player::inst().data()->str("nat"));
}

// exists() is asked before inst(), and the window before its state, so a call does nothing while
// there is no page or it stands in no window.
void NationPanel::onChanged() {
    if (!exists()) return;
    const coe::Window* window = inst().window();
    if (window && window->isShowing()) inst().refresh();
}

void NationPanel::build() {
    panel_ = core::SwfLib::createObject<Container>("mobile国家面板", "nation");
    // The background serves as a measure: it is hidden, and its size becomes that of the scroll
    // pane.
    auto* ground = panel_->need<DisplayObject>("mcBg");
    ground->setVisible(false);
    pane_ = make<coe::ScrollPane>(panel_);
    pane_->setWidth(ground->width());
    pane_->setHeight(ground->height());
    add(pane_);
    buildMenus();
    buildButtons();
    // The seat number is captured by value, as the loop is long over when a tap comes.
    for (int seat = 0; seat < seatCount; ++seat)
        onTap(*panel_, "gridView.s1_" + nameOf(seat), {this, nameOf(seat).c_str(), [this, seat](Event& event) {
                                                           // onSeat needs the place of the tap on the stage to
                                                           // open the menu there, hence the cast.
                                                           onSeat(static_cast<PointerEvent&>(event), seat);
                                                       }});
    hearAnswer(CsKeys::ACMD_NATION_INFO, CsKeys::QCMD_NATION_INFO, {this, &NationPanel::onNation}, true);
}

void NationPanel::buildMenus() {
    seatMenu_ = make<UserPopupMenu>();
    seatMenu_->addFunctions({"team", "buy", "give_item", "give_money", "add_friend", "add_blacklist", "pm"});
    // All four entries are added once; onSeat decides at each tap which of them show. The one for
    // the army is left visible throughout.
    for (const char* entry : {impeach, dismiss, appoint, army}) seatMenu_->addItem(Texts::text(entry), entry);
    seatMenu_->listen(coe::ItemEvent::CLICK, {this, &NationPanel::onSeatMenu});
    manageMenu_ = make<UserPopupMenu>();
    for (const char* entry : {appointAnybody, allot, rename})
        manageMenu_->addItem(Texts::text("nation_title" + std::string(entry)), entry);
    manageMenu_->listen(coe::ItemEvent::CLICK, {this, &NationPanel::onManageMenu});
}

void NationPanel::buildButtons() {
    onTap(*panel_, "juanZeng_btn", {this, "donate", [](Event&) { JuanZengUI::inst().show(); }});
    // The record is read at the time of the tap, not when the button is wired, so the dialog gets
    // the post from the latest answer.
    onTap(*panel_, "guiTian_btn", {this, "resign", [this](Event&) { ChiGuanUI::inst().getData(myPost(nation_)); }});
    onTap(*panel_, "chaXun_btn", {this, "log", [](Event&) { ChaXunUI::inst().show(); }});
    onTap(*panel_, "liXian_btn", {this, "fetch", [this](Event&) { TishiUI::inst().setData(nation_); }});
    onTap(*panel_, "chongXuan_btn", {this, "choose", [](Event&) { ChongXuanUI::inst().show(); }});
    onTap(*panel_, "guanLi_btn",
          {this, "manage", [this](Event&) { manageMenu_->showOnButton(panel_->need<DisplayObject>("guanLi_btn")); }});
    // The post is copied into the callback by an init capture, because a structured binding can't
    // be captured by its plain name in C++17.
    for (const auto& [group, post] :
         {std::pair("king", Post::king), {"minister", Post::minister}, {"general", Post::general}})
        onTap(*panel_, group + std::string(".renZhi_btn"),
              {this, group, [post = post](Event&) { RenZhiUI::inst().open(post); }});
}

void NationPanel::onNation(const Value& nation) {
    // Has to come first: showSeat reads nation_, not the argument.
    nation_ = nation;
    const Post own = myPost(nation);
    fill(*panel_, {{"name_txt", nation["na"]},
                   {"guKu_txt", nation["mny"].str("0")},
                   {"guanZhi_txt", own == Post::king ? Texts::text("nation_king_txt") : textOf(own)}});
    showButtons(own);
    for (int seat = 0; seat < seatCount; ++seat) showSeat(seat);
    // Other windows that are open follow the new record; those that don't exist or are hidden are
    // left alone.
    if (ChaXunUI::exists() && ChaXunUI::inst().isShowing()) ChaXunUI::inst().reflush();
    if (SoldierView::exists() && SoldierView::inst().isShowing()) SoldierView::inst().reflush(nation);
    pane_->refresh();
}

void NationPanel::showButtons(Post own) {
    // Relies on the order of Post, from commoner up to king. A general counts as an officer and
    // gets the manage button, yet none of the three appointing buttons, since the lowest of these
    // asks for a minister.
    const bool officer = own >= Post::general;
    for (const auto& [button, shown] : {std::pair("guiTian_btn", own != Post::commoner),
                                        {"guanLi_btn", officer},
                                        {"king.renZhi_btn", own == Post::king},
                                        {"minister.renZhi_btn", own == Post::king},
                                        {"general.renZhi_btn", own >= Post::minister}})
        panel_->need<DisplayObject>(button)->setVisible(shown);
    // The entry for appointing stays for generals and ministers too; allotting and renaming are
    // the king's.
    for (const char* entry : {allot, rename}) manageMenu_->setItemVisible(entry, own == Post::king);
    // Everybody appoints those below him; a king also his heir.
    if (officer) RenZhiUI::inst().setHighest(own == Post::king ? own : Post(static_cast<int>(own) - 1));
}

void NationPanel::showSeat(int number) {
    const Seat seat = seatOf(nation_, number);
    const std::string name = "gridView.txt_" + nameOf(number);
    auto* portrait = panel_->need<Container>(name + ".pic");
    // A vacant seat gets an empty line instead of empty brackets.
    const std::string line =
        seat.name.empty() ? "" : seat.name + "(" + seat.level.str() + Texts::text("nation_ji") + ")";
    fill(*panel_, {{name + ".txt_n", line}});
    // Seats are painted again with every answer; without this the portraits would pile up.
    portrait->removeAll();
    // The king's seat counts as taken by his faction, the others by the holder's id.
    const bool taken = number == 0 ? seat.faction.truthy() : !seat.id.empty();
    if (taken) {
        auto picture = make<coe::UILoader>();
        picture->setIconSrc(portraitOf(seat.faction, seat.sex, true));
        portrait->add(picture);
    }
    // The control of a vacant seat is hidden, so it can't be tapped and no menu opens about
    // nobody.
    panel_->need<DisplayObject>("gridView.s1_" + nameOf(number))->setVisible(taken);
}

void NationPanel::onSeat(PointerEvent& event, int number) {
    chosenSeat_ = number;
    chosen_ = seatOf(nation_, number);
    const Post own = myPost(nation_);
    // The king may dismiss and appoint at any seat but his own. A minister may dismiss generals,
    // not the other minister, and doesn't get the entry for appointing here.
    const bool kingsOfficer = own == Post::king && number > 0;
    seatMenu_->setItemVisible(impeach, number == 0);
    seatMenu_->setItemVisible(dismiss, kingsOfficer || (own == Post::minister && chosen_.post == Post::general));
    seatMenu_->setItemVisible(appoint, kingsOfficer);
    seatMenu_->openFor(chosen_.id, chosen_.name, event.onStage);
}

void NationPanel::onSeatMenu(coe::ItemEvent& event) {
    const std::string& entry = *event.text;
    if (entry == dismiss) BaMianUI::inst().setData(chosen_.post, chosen_.name, chosen_.id);
    // The votes come from the latest record, while the person in the other entries is the one
    // remembered at the tap.
    if (entry == impeach) TanHeUI::inst().setData(nation_["imc"].integer());
    if (entry == appoint) RenZhiUI::inst().openFor(chosen_.name);
    // The seat number is passed on instead of the holder, because the view looks the seat up again
    // in each new record.
    if (entry == army) SoldierView::inst().setData(nation_, chosenSeat_);
}

void NationPanel::onManageMenu(coe::ItemEvent& event) {
    const std::string& entry = *event.text;
    if (entry == allot) FaFangUI::inst().show();
    // Without an argument the dialog starts at the post of soldier, with the name free to type.
    if (entry == appointAnybody) RenZhiUI::inst().open();
    if (entry == rename) XiuGaiUI::inst().show();
}

}  // namespace ui::nation
