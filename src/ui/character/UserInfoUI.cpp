/*
 * Shows another player's character on the same kind of pages as the player's own window, with one
 * tab and several controls taken off. Opening stores the id, refresh asks the server for that
 * player, and onCharacter hands the answer to the pages.
 */
#include "ui/character/UserInfoUI.h"

#include "core/CsKeys.h"
#include "ui/character/CharacterPages.h"

namespace ui {

using core::CsKeys;

namespace {

void take(const Container& page, std::initializer_list<const char*> names) {
    for (const char* name : names) page.need<DisplayObject>(name)->removeFromParent();
}

}  // namespace

UserInfoUI::UserInfoUI() : Screen("myinfoui", true, STYLE_RIGHT) {}
UserInfoUI::~UserInfoUI() = default;

void UserInfoUI::onMade() {
    Screen::onMade();
    hearAnswer(CsKeys::ACMD_VIEW_USER, CsKeys::QCMD_VIEW_USER, {this, &UserInfoUI::onCharacter});
}

void UserInfoUI::build() {
    pages_ = make<CharacterPages>();
    contentPane()->add(pages_);
    pages_->removeTab("tabPk");
    take(pages_->page(CharacterPages::EQUIPMENT),
         {"txtex", "mcExp", "txtExp", "btnQuestion", "btnChangeEquip", "btnChengJiu"});
    Container& strength = pages_->page(CharacterPages::STRENGTH);
    take(strength, {"btnUpgradeMaxMp", "btnDaoHeng", "btnXiuWei", "btnDuJie"});
    take(pages_->page(CharacterPages::STANDING), {"btnExplain", "XianQiRao.btnXianQi"});
}

void UserInfoUI::open(const std::string& userId) {
    // Stored before reopen, because refresh and isMyAnswer both go by it.
    userId_ = userId;
    reopen(RIGHT);
}

void UserInfoUI::refresh() { ask(CsKeys::QCMD_VIEW_USER, {}, userId_); }

// Tells an answer about this player from a late one about a player opened before.
bool UserInfoUI::isMyAnswer(int, const Value& character) { return character["id"].view() == userId_; }

void UserInfoUI::onCharacter(const Value& character) { pages_->show(character); }

}  // namespace ui
