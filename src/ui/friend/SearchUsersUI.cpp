/*
 * Looks up players by a typed name and opens a menu for the one tapped in the results. Enter or
 * the search button sends the name, and the answer reaches onFound, which keeps the records and
 * fills the table. The hint in an unused input is ordinary text there, so the checks go through
 * name, which takes the hint for nothing typed.
 */
#include "ui/friend/SearchUsersUI.h"

#include "core/CsKeys.h"
#include "core/Texts.h"
#include "game/utils/UtilsStr.h"
#include "stage/display/Stage.h"
#include "ui/panels.h"
#include "ui/rows.h"
#include "ui/users.h"

namespace ui {

using core::CsKeys;
using core::Texts;

void SearchUsersUI::onMade() {
    Screen::onMade();
    setDefaultXY(1);
    // An answer doesn't say whom it was asked for. After one that came late the right one must still be heard.
    hearAnswer(CsKeys::ACMD_FIND_USERS, CsKeys::QCMD_FIND_USER, {this, &SearchUsersUI::onFound}, true);
}

void SearchUsersUI::build() {
    panel_ = art().createObject<Container>("mobile好友查询面板");
    contentPane()->add(panel_);
    table_ = placeTable(*panel_, "viewMask",
                        {{.name = "img", .width = 0.14, .picture = true},
                         {.name = "name", .width = 0.6, .align = Align::left},
                         {"lvl"}},
                        coe::GridView::GVS_NO_HEADER | coe::GridView::GVS_NO_HOVER_EFFECT);
    table_->listen(coe::ItemEvent::CLICK, {this, &SearchUsersUI::onRow});
    input_ = panel_->need<TextField>("search_txt");
    input_->listen(Event::FOCUS_IN, {this, &SearchUsersUI::onFocusIn});
    input_->listen(Event::FOCUS_OUT, {this, &SearchUsersUI::onFocusOut});
    input_->listen(KeyEvent::DOWN, {this, &SearchUsersUI::onKey});
    onTap(*panel_, "search_btn", {this, &SearchUsersUI::search});
    menu_ = make<UserPopupMenu>();
    menu_->addFunctions({"profile", "team", "buy", "give_item", "give_money", "add_friend", "add_blacklist", "pm"});
}

void SearchUsersUI::refresh() {
    // The text must go first, as onFocusOut puts the hint only into an input that counts as empty.
    // The empty answer then clears found_ and the rows together.
    input_->setText("");
    onFocusOut();
    onFound({});
}

std::string SearchUsersUI::name() const {
    // Blanks alone are trimmed away, so leaving the input with just them in it brings the hint
    // back.
    const std::string typed = game::UtilsStr::trim(input_->text());
    return typed == Texts::text("friends_search2") ? "" : typed;
}

void SearchUsersUI::onFocusIn() {
    if (name().empty()) input_->setText("");
}

void SearchUsersUI::onFocusOut() {
    if (name().empty()) input_->setText(Texts::text("friends_search2"));
}

void SearchUsersUI::onKey(KeyEvent& event) {
    if (event.code == key::enter) search();
}

void SearchUsersUI::search() {
    // Nothing is asked for an empty name; the focus goes to the input instead.
    if (name().empty()) return Stage::inst().setFocus(input_.get());
    ask(CsKeys::QCMD_FIND_USER, {}, name());
}

void SearchUsersUI::onFound(const Value& answer) {
    // Kept because onRow finds the player by the row's index in it.
    found_ = answer["es"];
    fillRows(*table_, found_, [](coe::GridItem& row, const Value& user) {
        fillUser(row, portraitOf(user["f"], user["g"], true), nameOf(user["n"], {}));
        fill(row, {{"lvl", user["l"]}});
    });
}

void SearchUsersUI::onRow(coe::ItemEvent& event) {
    const Value& user = found_[event.index];
    menu_->openFor(user["i"].str(), user["n"].str(), event.onStage);
}

}  // namespace ui
