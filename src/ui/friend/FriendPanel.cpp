/*
 * Shows one of the server's lists of players at a time and offers what can be done with a player
 * tapped in it. The number in type_ drives it all: it goes out with refresh, picks the title and
 * the lit button of the chooser, and decides in onRow which menu entries show. Answers come to
 * onFriends, which fills the rows and drops the offline players while the check box is on.
 * Changing the list or the check box asks the server again and doesn't filter the rows already
 * there.
 */
#include "ui/friend/FriendPanel.h"

#include <string_view>

#include "core/CsKeys.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "partner/Partner.h"
#include "ui/friend/FriendsItem.h"
#include "ui/friend/SearchUsersUI.h"
#include "ui/panels.h"

namespace ui {

using coe::ItemEvent;
using core::CsKeys;
using partner::Partner;

namespace {

// The number of this list in requests, in the texts and among the digits of the offers;
// setFriendType takes 4 for it too.
constexpr int gameMasters = 5;

struct Choice {
    const char* button;
    int type;
};
constexpr Choice choices[] = {
    {"radioFriend", 0}, {"radioBlackList", 1}, {"radioChouren", 2}, {"radioRecent", 3}, {"radioGM", gameMasters}};

// What can be done with a player, and in which of the lists; with some only while he is online.
struct Offer {
    const char* key;
    // One digit for each list in which the entry shows.
    std::string_view lists = "01235";
    bool online = false;
};
// Each key goes into the menu once, in this order, and onRow hides what doesn't fit. In list 1 an
// offline player gets just profile and remove_blacklist: both have the digit 1, and neither needs
// him online.
constexpr Offer offers[] = {{"profile"},
                            {"team", "0123", true},
                            {"team_invite", "023", true},
                            {"buy", "01235", true},
                            {"give_item", "01235", true},
                            {"give_money", "01235", true},
                            {"add_friend", "235"},
                            {"remove_friend", "0"},
                            {"add_blacklist", "023"},
                            {"remove_blacklist", "1"},
                            {"remove_chouren", "2"},
                            {"remove_duishou", "3"},
                            {"remove_all", "23"},
                            {"pm", "01235", true},
                            {"tanbao_bless", "01235", true}};

bool hasMemberCenter() {
    for (const char* channel : {Partner::$91, Partner::$DUOKU, Partner::$ANZHI, Partner::$VOVODEZ})
        if (Partner::ID == channel) return true;
    return false;
}

}  // namespace

void FriendPanel::onMade() {
    Page::onMade();
    hearAnswer(CsKeys::ACMD_FRIENDS, CsKeys::QCMD_FRIENDS, {this, &FriendPanel::onFriends}, true);
    panel_ = core::SwfLib::createObject<Container>("mobile好友面板", "snsui");
    add(panel_);
    list_ = placeList<FriendsItem>(*panel_, "mcPlaceHolder");
    list_->listen(ItemEvent::CLICK, {this, &FriendPanel::onRow});

    chooser_ = panel_->need<DisplayObject>("mcCategory");
    chooser_->setVisible(false);
    // Frame 2 marks the chosen button. It is set by hand for list 0, with which type_ starts, as
    // setFriendType isn't called here.
    panel_->need<Clip>("mcCategory.radioFriend")->gotoAndStop(2);
    onTap(*panel_, "tfCategory", {this, "choose", [this](Event&) { chooser_->setVisible(!chooser_->visible()); }});
    for (const auto& [button, type] : choices)
        onTap(*panel_, std::string("mcCategory.") + button,
              {this, button, [this, type = type](Event&) { setFriendType(type); }});
    listen(PointerEvent::PRESS, {this, &FriendPanel::onPress});

    auto* online = panel_->need<Clip>("mcCheckOnline");
    onlineOnly_ = make<coe::MobileCheckBoxCtrl>(online);
    online->listen(Event::CHANGE, {this, "online", [this](Event&) { refresh(); }});
    onTap(*panel_, "btnSearch", {this, "search", [](Event&) { SearchUsersUI::inst().show(coe::Window::RIGHT); }});
    if (hasMemberCenter())
        onTap(*panel_, "btnMemberCenter", {this, "members", [](Event&) { Partner::memberCenter(); }});
    else
        panel_->need<DisplayObject>("btnMemberCenter")->removeFromParent();

    menu_ = make<UserPopupMenu>();
    for (const Offer& offer : offers) menu_->addFunction(offer.key);
    menu_->listen(ItemEvent::CLICK, {this, &FriendPanel::onMenu});
}

void FriendPanel::refresh() { ask(CsKeys::QCMD_FRIENDS, {}, type_); }

void FriendPanel::setFriendType(int type) {
    type_ = type == 4 ? gameMasters : type;
    for (const Choice& choice : choices)
        panel_->need<Clip>(std::string("mcCategory.") + choice.button)->gotoAndStop(choice.type == type_ ? 2 : 1);
    fill(*panel_, {{"tfCategory", core::Texts::g["friend_types"][type_]}});
    chooser_->setVisible(false);
    refresh();
}

// A press elsewhere closes the list of lists.
void FriendPanel::onPress(PointerEvent& event) {
    auto* pressed = event.targetAs<DisplayObject>();
    // A press on the title is left alone: its tap toggles the chooser, so closing it here would
    // make that tap open it again.
    if (!pressed->isInside(chooser_.get()) && !pressed->isInside(panel_->need<DisplayObject>("tfCategory")))
        chooser_->setVisible(false);
}

void FriendPanel::onFriends(const Value& answer) {
    auto shown = make<List>();
    // With no list under "es" the rows are filled from an empty one.
    if (const List* all = answer["es"].list())
        for (const Value& user : *all)
            if (!onlineOnly_->checked() || user["m"].truthy()) shown->add(user);
    fillRows(*list_, shown);
}

void FriendPanel::onRow(ItemEvent& event) {
    const Value& user = list_->getItem<ArtRow>(event.index)->data();
    // The digit is made from type_, so a list number must stay below 10: 3 gives '3', which
    // remove_duishou has and remove_friend has not.
    for (const Offer& offer : offers)
        menu_->setItemVisible(offer.key, offer.lists.find(static_cast<char>('0' + type_)) != std::string_view::npos &&
                                             (!offer.online || user["m"].truthy()));
    menu_->openFor(user["i"].str(), user["n"].str(), event.onStage);
}

void FriendPanel::onMenu(ItemEvent& event) {
    // The request names the list in view, with "*" in place of a single player.
    if (*event.text == "remove_all") askUncovered(CsKeys::QCMD_REMOVE_FRIEND, {}, type_, "*");
}

}  // namespace ui
