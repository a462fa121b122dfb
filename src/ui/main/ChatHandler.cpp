/*
 * Turns chat records into coloured markup lines, keeps them in the histories and hands them to
 * both panels. Everything that belongs to a channel goes through addChatMsg, and addSysMsg merely
 * builds a record for it; addSimpleMsg goes past the histories straight to the panels. What the
 * player says leaves through say, which remembers it in saying_ until the player's own line comes
 * back or onChatResult brings an answer. Private lines also update iLastPmUser, from which the
 * reply link and the next private chat take their name.
 */
#include "ui/main/ChatHandler.h"

#include "coe/CoeConfig.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "game/utils/UtilsStr.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/thing/Critter.h"
#include "stage/base/Utf.h"
#include "stage/loop/Clock.h"
#include "ui/main/MainUI.h"
#include "ui/main/SmileyFactory.h"

namespace ui {

using coe::CoeConfig;
using core::CsKeys;
using core::Texts;
using game::UtilsStr;

namespace {

// The 61st line pushes out the first 20 and leaves 41, so the front is cut once in about twenty
// lines and not at each new one.
constexpr size_t longestHistory = 60, droppedAtOnce = 20;
constexpr const char* colors[ChatHandler::CHANNELS] = {"#33FF00", "#FFFFCC", "#FFFFCC", "#33FFCC",
                                                       "#33FFCC", "#FFFF00", "#FFFFCC", "#00FF00"};
constexpr const char *masterColor = "#FF66FF", *nameColor = "#FFFF00";

void append(ChatHandler::History& history, const Ref<coe::HtmlText>& line) {
    history.push_back(line);
    if (history.size() > longestHistory) history.erase(history.begin(), history.begin() + droppedAtOnce);
}

// On one line, so that nobody says what looks like a line of somebody else.
std::string oneLine(std::string text) {
    for (char& c : text)
        if (c == '\r' || c == '\n') c = ' ';
    return text;
}

// Names of players with privileges begin with a character, the level and "#".
struct Name {
    // For "x12#Bob" the level is "12" and the name "Bob". Without a "#" the level stays empty and
    // the whole text is the name; with "#" in first place only that sign is dropped.
    std::string level, name;

    explicit Name(const std::string& given) : name(oneLine(given)) {
        const std::string full = name;
        const size_t mark = full.find('#');
        if (mark == std::string::npos) return;
        size_t first = 0;
        // Steps over one whole character, which may take several bytes in UTF-8.
        utf::next(full, first);
        if (first < mark) level = full.substr(first, mark - first);
        name = full.substr(mark + 1);
    }
};

// The name as a link to the player's menu, after the badge of the privileges.
std::string nameLink(const std::string& id, const std::string& fullName) {
    const Name name(fullName);
    const char* badgeSize =
        CoeConfig::RES_SUFFIX == coe::SCREEN_480x320 ? "width='30' height='20'" : "width='40' height='27'";
    std::string markup;
    if (!name.level.empty())
        markup = "<img src='vip:" + UtilsStr::encodeAttribute(name.level) + "' " + badgeSize + "/>";
    // ChatMax::onLink takes this text apart at its first two blanks, so the id must hold none,
    // while the name comes last and may.
    markup += UtilsStr::linked(UtilsStr::encodeHTML(name.name), "menu " + id + " " + name.name);
    return UtilsStr::colored(markup, nameColor);
}

}  // namespace

void ChatHandler::onMade() {
    TF_CHATMSG = {{.font = CoeConfig::DEFAULT_FONT,
                   .size = CoeConfig::SMALL_FONT_SIZE,
                   .color = 0xFFFFCC,
                   .bold = true,
                   .leading = 5}};
    // The copies are made in stages: links take over the chat format without its leading, and the
    // hover format takes over the underline before the two get their own colours.
    TF_LINK = TF_CHATMSG;
    TF_LINK.leading = {};
    TF_LINK.underline = true;
    TF_HOVER = TF_LINK;
    TF_LINK.color = 0xFFFF00;
    TF_HOVER.color = 0xFF0000;
    core::GameLine::inst().client().addARetListener(CsKeys::QCMD_CHAT_MSG, {this, &ChatHandler::onChatResult});
}

void ChatHandler::addChatMsg(const Ref<Record>& message, bool onlyLarge) {
    // A record without a type gives -1 and so ends in the Error as well, before anything is stored
    // or shown.
    const int channel = message->integer("type", -1);
    if (channel < 0 || channel >= CHANNELS) throw Error("a chat line of no channel: " + message->str("type"));
    const std::string from = message->str("from_id");
    const bool master = message->get("from_name").view().starts_with("[GM]");
    message->set("self", !from.empty() && from == mv::Player::inst().id());
    message->set("is_gm", master);
    // The player's own line is the answer to say, so the same words may now be sent again at once.
    if (message->flag("self")) saying_.clear();

    // Looked up for speech alone, so in the other channels speaker is null and nobody gets a
    // bubble.
    auto* speaker = channel == SPEECH ? dynamic_cast<mv::Critter*>(mv::World::inst().findThing(from)) : nullptr;
    // Never those of other players: all who hear them would fetch their pictures and could tap their links.
    const bool fromGame = from.empty() || (speaker && speaker->iType != mv::USER);
    // A system line counts as the game's own only with an empty from_id. Speech does so too if its
    // speaker is found in the world and is no player; from a speaker who is not found, it needs
    // the master's name or ubb_enabled.
    const bool tags = master || message->flag("ubb_enabled") || ((channel == SYSTEM || channel == SPEECH) && fromGame);
    // Goes back into the record, so that ChatMax::addMsg compares the input with the text as it is
    // after this.
    if (!tags) message->set("msg", oneLine(message->str("msg")));
    const std::string text = message->str("msg");
    // Encoding comes first: it makes signs typed by a player plain text, and would spoil the
    // markup that the next two steps put in.
    std::string body = UtilsStr::encodeHTML(text);
    if (tags) body = UtilsStr::parseUBB(body);
    body = SmileyFactory::parseSmiley(body);

    std::string markup;
    if (channel != SPEECH) markup = "〖" + Texts::g["channel_types"][channel].str() + "〗";
    // Must run before the reply link is built, since senderPart sets the iLastPmUser that the link
    // names.
    markup += senderPart(*message) + body;
    if (channel == PRIVATE && !message->flag("self"))
        markup += " [" + UtilsStr::linked(Texts::text("chat_reply"), "reply " + iLastPmUser) + "]";
    auto line = make<coe::HtmlText>(UtilsStr::colored(markup, master ? masterColor : colors[channel]) + "<br/>");

    if (speaker) speaker->speak(speaker->iType == mv::USER ? body : text);  // only what players say has markup there

    append(iChatMsgs[static_cast<size_t>(channel)], line);
    if (!message->flag("silent")) append(iAllChatMsgs, line);
    MainUI::inst().iChatMax->addMsg(message, line);
    if (!onlyLarge) MainUI::inst().iChatMicro->addMsg(message, line);
}

// Who says it to whom. Private lines decide whom the next reply goes to.
std::string ChatHandler::senderPart(const Record& message) {
    const std::string from = message.str("from_name"), to = message.str("to_name");
    const bool isPrivate = message.integer("type") == PRIVATE, mine = message.flag("self");
    // Stored without the badge, as the bare name is what a reply is sent to.
    if (isPrivate) iLastPmUser = Name(mine ? to : from).name;
    if (isPrivate && mine)
        return Texts::text("ni_dui") + nameLink(message.str("to_id"), to) + Texts::text("shuo") + "：";
    // A line without a sender, such as those of addSysMsg, stands without a name before it.
    if (from.empty() && !isPrivate) return {};
    return nameLink(message.str("from_id"), from) + Texts::text(isPrivate ? "dui_ni_shuo" : "shuo") + "：";
}

void ChatHandler::addSysMsg(const std::string& text, bool silent, bool onlyLarge) {
    // The empty from_id keeps the line from being taken for the player's own. Adding 0 turns the
    // enumerator into a plain integer for the record.
    addChatMsg(makeRecord({{"type", SYSTEM + 0},
                           {"ubb_enabled", true},
                           {"from_id", ""},
                           {"from_name", ""},
                           {"silent", silent},
                           {"msg", text}}),
               onlyLarge);
}

void ChatHandler::addSimpleMsg(const std::string& text) {
    const std::string markup = UtilsStr::markupOf(text);
    MainUI::inst().iChatMax->addSimpleMsg(markup);
    MainUI::inst().iChatMicro->addSimpleMsg(markup);
}

void ChatHandler::say(int channel, const std::string& to, const std::string& text) {
    // The line still stands there while its answer is due, and an impatient tap must not say it twice.
    constexpr double patience = 5000;
    const double now = Clock::running();
    // Channel and recipient are part of the comparison, so the same words to somebody else go out
    // at once. A repeat that is held back does not renew saidAt_, so the wait runs from the line
    // that was really sent.
    const std::string line = std::to_string(channel) + " " + to + " " + text;
    if (line == saying_ && now - saidAt_ < patience) return;
    saying_ = line;
    saidAt_ = now;
    core::GameLine::inst().client().sendRequest(CsKeys::QCMD_CHAT_MSG, channel, to, text);
}

void ChatHandler::startPrivateTalking(const std::string&, const std::string& name) {
    MainUI::inst().iChatMax->startPrivateChat(name);
}

void ChatHandler::onChatResult(core::XDataEvent& event) {
    // Any answer ends the wait, a refusal too, so that the player can try again without delay.
    // Code 0 shows nothing here.
    saying_.clear();
    if (event.data["code"].integer() != 0) addSimpleMsg("[COLOR=#FF6600]" + event.data["msg"].str() + "[/COLOR]");
}

}  // namespace ui
