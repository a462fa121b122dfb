/*
 * Runs the big chat panel: its tabs choose which history is read, and the row of controls decides
 * to whom the player writes. The two are kept apart as view_ and channel_, since the view of all
 * channels and that of the system cannot be written to. New lines come from ChatHandler through
 * addMsg and are shown if they fit the view; chooseView reads the whole history again. What is
 * typed goes through doSend to ChatHandler::say and stays in the input until the line comes back.
 * Links in the lines open menus, start private chats or go on to the game as commands.
 */
#include "ui/main/ChatMax.h"

#include <algorithm>

#include "coe/SmartPositions.h"
#include "coe/WindowManager.h"
#include "core/EventConfig.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/Logger.h"
#include "game/utils/Utils.h"
#include "mv/Player.h"
#include "stage/base/Utf.h"
#include "stage/display/Stage.h"
#include "stage/motion/Motion.h"
#include "stage/text/TextField.h"
#include "ui/main/SmileyUI.h"
#include "ui/panels.h"

namespace ui {

using coe::ItemEvent;
using core::CsKeys;
using core::GamePort;
using core::Texts;

namespace {

constexpr double slide = 0.3;  // seconds

struct Tab {
    const char* button;
    int channel;
};
// The order is that of the tab indexes: onTab looks up the channel by index, startPrivateChat
// finds the index by channel, and forget relies on "all" being first. HORN and SPEECH have no tab,
// so their lines are read under "all".
constexpr Tab tabs[] = {{"all", -1},
                        {"world", ChatHandler::WORLD},
                        {"bangpai", ChatHandler::CLAN},
                        {"team", ChatHandler::TEAM},
                        {"siliao", ChatHandler::PRIVATE},
                        {"zhengying", ChatHandler::NATION},
                        {"xitong", ChatHandler::SYSTEM}};

std::string channelName(int channel) { return Texts::g["channel_types"][channel].str(); }

}  // namespace

void ChatMax::onMade() {
    panel_->setVisible(false);
    std::vector<NamedTab> buttons;
    for (const Tab& tab : tabs) buttons.emplace_back(std::string("mcTypes.") + tab.button);
    tabs_ = makeTabs(*panel_, buttons, {this, &ChatMax::onTab});

    lines_ = make<ChatLines>();
    auto* holder = panel_->need<DisplayObject>("mcHolder");
    game::Utils::setObjectAreaWithHolder(lines_.get(), holder, false);
    panel_->replace(holder, lines_);
    lines_->listen(TextEvent::LINK, {this, &ChatMax::onLink});

    background_ = panel_->need<DisplayObject>("mcBg");
    keyboard_ = panel_->need<DisplayObject>("btnKeyboard");
    controls_ = panel_->need<Sprite>("mcControls");
    input_ = controls_->need<TextField>("input");
    target_ = controls_->need<TextField>("txtTarget");
    // The measures of the full panel are taken before toggleControls changes them. The input
    // starts where the target's name stands, as that is hidden until there is one.
    fullHeight_ = background_->height();
    inputX_ = target_->x();
    inputWidth_ = input_->width();
    target_->setVisible(false);
    target_->setFitsText(true);
    input_->listen(KeyEvent::DOWN, {this, &ChatMax::onKey});

    onTap(*panel_, "btnClose", {this, &ChatMax::hide});
    onTap(*panel_, "btnKeyboard", {this, &ChatMax::toggleControls});
    onTap(*controls_, "btnSend", {this, &ChatMax::submit});
    onTap(*controls_, "btnSmily", {this, &ChatMax::onSmileys});
    onTap(*controls_, "btnChannel",
          {this, "channel", [this](Event&) { channelMenu_->showOnButton(controls_->find("btnChannel")); }});
    makeMenus();
    // Taken out first, so that toggleControls finds the row missing, puts it in and shortens the
    // lines to make room. Nothing gets the focus yet, because shown_ is still false.
    controls_->removeFromParent();
    toggleControls();
    sendTo(channel_);
}

void ChatMax::makeMenus() {
    channelMenu_ = make<coe::PopupMenu>();
    // System lines and speech are not offered to write to. The channel travels as the item's text,
    // "3" for TEAM, and is read back as a number on the click.
    for (int channel = 0; channel < ChatHandler::CHANNELS; ++channel)
        if (channel != ChatHandler::SYSTEM && channel != ChatHandler::SPEECH)
            channelMenu_->addItem(
                channelName(channel), std::to_string(channel),
                {this, "channel", [this](ItemEvent& event) { sendTo(Value(*event.text).integer()); }});
    userMenu_ = make<UserPopupMenu>();
    userMenu_->addFunctions({"buy", "pm", "cp_name", "profile", "team", "team_invite", "give_item", "give_money",
                             "add_friend", "add_blacklist", "jin_yan", "qiu_jin"});
    userMenu_->listen(ItemEvent::CLICK, {this, &ChatMax::onUserMenu});
    requestMenu_ = make<coe::PopupMenu>();
    requestMenu_->addItem(Texts::text("cancel"));
}

// --- The panel comes and goes

void ChatMax::show() {
    // Set before anything else, because focusInput does nothing while it is false.
    shown_ = true;
    panel_->setVisible(true);
    // Its place depends on the size of the screen, which may have changed.
    const double from = panel_->x();
    // Puts the panel at its final place at once. That place is noted for the slide and in place_,
    // then the panel goes back to where it was and moves from there.
    coe::SmartPositions::apply(panel_.get());
    const double to = panel_->x();
    place_ = panel_->boundsIn(&Stage::inst());
    panel_->setX(from);
    Motion::start(panel_.get(), slide, {{Property::x, to}});
}

void ChatMax::hide() {
    // With a stage 960 wide and a panel of 400 this is 1370, well past the right edge.
    const double away = Stage::inst().stageWidth() + panel_->width() + 10;
    // A second call, even while the panel still slides out, stops the motion and puts it outside
    // at once.
    if (!std::exchange(shown_, false)) {
        Motion::stop(panel_.get(), Property::x);
        return panel_->setX(away);
    }
    if (Stage::inst().focus() == input_.get()) Stage::inst().setFocus(nullptr);
    Motion::start(panel_.get(), slide, {{Property::x, away}});
}

void ChatMax::forget() {
    if (shown_) hide();
    input_->setText("");
    // The view is then chosen explicitly as well, which reads the history again even if "all" was
    // chosen already. What the histories hold at that moment is what is seen.
    tabs_->setSelectedIndex(0);
    chooseView(all);
    sendTo(ChatHandler::WORLD);
    if (!controls_->parent()) toggleControls();
}

// --- What is read

void ChatMax::onTab() {
    const int channel = tabs[tabs_->selectedIndex()].channel;
    // The tab of the present view changes nothing, so a recipient who was set before stays.
    if (channel == view_) return;
    chooseView(channel);
    // Where one cannot write, the row goes back to the last of WORLD and HORN that was chosen.
    sendTo(channel == all || channel == ChatHandler::SYSTEM ? lastPublic_ : channel);
}

void ChatMax::chooseView(int channel) {
    view_ = channel;
    const ChatHandler& chat = ChatHandler::inst();
    lines_->show(view_ == all ? chat.iAllChatMsgs : chat.iChatMsgs[static_cast<size_t>(view_)]);
}

void ChatMax::addMsg(const Ref<Record>& message, const Ref<coe::HtmlText>& line) {
    // The server took what the player said: only now may it be forgotten.
    if (message->flag("self") && input_->text() == message->get("msg").view()) input_->setText("");
    // The same rule by which ChatHandler fills the histories: a silent line is missing under "all"
    // but is seen in its own channel. So choosing the view again shows the same lines.
    if (view_ == all ? message->flag("silent") : view_ != message->integer("type")) return;
    // The 51st shown line takes the first 3 away and leaves 48.
    lines_->add(line, {50, 3});
}

// The limit holds for all that is shown, not just for such messages: with 41 lines, 25 go and 16
// stay. The histories keep theirs, so choosing a view again brings the chat lines back, but not
// this message.
void ChatMax::addSimpleMsg(const std::string& markup) { lines_->add(markup, {16, 3}); }

// --- What is written

// The row takes the lower end of the panel for itself.
void ChatMax::toggleControls() {
    const bool showing = !controls_->parent();
    // With the row at 250 and a full height of 300 this is -50 when the row comes, so the lines
    // get shorter and the keyboard button moves up by 50. When it goes, +50 undoes both.
    const double change = (showing ? 1 : -1) * (controls_->y() - fullHeight_);
    if (showing)
        panel_->add(controls_);
    else
        controls_->removeFromParent();
    background_->setHeight(showing ? controls_->y() : fullHeight_);
    lines_->setHeight(lines_->height() + change);
    keyboard_->setY(keyboard_->y() + change);
    lines_->refresh();
    if (showing) focusInput();
}

// On phones the focus brings up a keyboard, which only someone who sees the panel can want.
void ChatMax::focusInput() {
    if (shown_) Stage::inst().setFocus(input_.get());
}

void ChatMax::sendTo(int channel) {
    if (channel == ChatHandler::WORLD || channel == ChatHandler::HORN) lastPublic_ = channel;
    channel_ = channel;
    fill(*controls_, {{"txtChannel", channelName(channel)}});
    // For a private chat iLastPmUser has to be set before this. Any other channel clears the
    // recipient, which would otherwise turn the next line into a private one.
    setTarget(channel == ChatHandler::PRIVATE ? ChatHandler::inst().iLastPmUser : "");
}

void ChatMax::setTarget(const std::string& name) {
    constexpr int mostShown = 6;  // characters
    // Kept in full for sending; just the first six characters are shown.
    targetName_ = name;
    target_->setVisible(!name.empty());
    if (!name.empty()) target_->setText(utf::slice(name, 0, mostShown) + ":");
    // Read after the text is set, as the field fits its width to it. A name 80 wide moves the
    // input 80 to the right and leaves it 220 of 300, so its right edge stays in place.
    const double taken = name.empty() ? 0 : target_->width();
    input_->setX(inputX_ + taken);
    input_->setWidth(inputWidth_ - taken);
    focusInput();
}

void ChatMax::startPrivateChat(const std::string& name) {
    // Comes first because it sets place_, by which the windows in the way are found while the
    // panel is still sliding in.
    show();
    // Else one would write beneath the window from which one came.
    coe::WindowManager::inst().closeAll([this](const coe::Window& window) {
        return !window.modal() && !window.boundsIn(&Stage::inst()).intersection(place_).empty();
    });
    const Tab* privately = std::ranges::find(tabs, int{ChatHandler::PRIVATE}, &Tab::channel);
    tabs_->setSelectedIndex(static_cast<int>(privately - tabs));
    chooseView(ChatHandler::PRIVATE);
    // sendTo takes the recipient from here, so the order of these two matters.
    ChatHandler::inst().iLastPmUser = name;
    sendTo(ChatHandler::PRIVATE);
    if (!controls_->parent()) toggleControls();
}

void ChatMax::submit() { doSend(input_->text(), channel_); }

void ChatMax::onKey(KeyEvent& event) {
    if (event.code == key::enter) submit();
}

void ChatMax::doSend(const std::string& text, int channel) {
    // Empty text is dropped without a word. The two log commands are handled here and never reach
    // the chat.
    if (text.empty()) return;
    if (text == "!openlog" || text == "!closelog") {
        game::Logger::setOpened(text == "!openlog");
        return input_->setText("");
    }
    // A recipient outweighs the channel that a caller of doSend asks for.
    if (!targetName_.empty()) channel = ChatHandler::PRIVATE;
    // The input is not emptied here: addMsg does that once the line is back, so refused text can
    // be changed and sent again.
    ChatHandler::inst().say(channel, targetName_, text);
}

void ChatMax::onSmileys() {
    SmileyUI::inst().input = input_;
    SmileyUI::inst().showOnButton(controls_->find("btnSmily"));
}

// --- Links and menus

void ChatMax::onLink(TextEvent& event) {
    // A name may hold blanks.
    const std::string& link = event.text;
    // For "menu 17 Bob Lee" the blanks are at 4 and 7, which gives the id "17" and the name "Bob
    // Lee". Without any blank the verb is the whole link, which then goes to handleCommand.
    const size_t first = link.find(' '), second = first == std::string::npos ? first : link.find(' ', first + 1);
    const std::string verb = link.substr(0, first);
    const Point at = coe::WindowManager::inst().pointer();
    if (verb == "menu" && second != std::string::npos) {
        // Asked at each tap, so the two extra items follow the player's present data.
        const bool official = mv::Player::inst().data()->integer("nduty") == 1;
        for (const char* key : {"jin_yan", "qiu_jin"}) userMenu_->setItemVisible(key, official);
        userMenu_->iUserId = link.substr(first + 1, second - first - 1);
        userMenu_->iUserName = link.substr(second + 1);
        userMenu_->showAt(at.x, at.y);
    } else if (verb == "menu_request" && second != std::string::npos) {
        requestMenu_->showAt(at.x, at.y);
    } else if (verb == "reply" && first != std::string::npos) {
        startPrivateChat(link.substr(first + 1));
    } else {
        GamePort::inst().handleCommand(link);
    }
}

void ChatMax::onUserMenu(ItemEvent& event) {
    // Replaces whatever was typed, for example with "/Bob ".
    if (*event.text == "cp_name") input_->setText("/" + userMenu_->iUserName + " ");
}

}  // namespace ui
