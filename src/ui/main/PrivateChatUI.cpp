/*
 * Shows a talk with one partner and sends what is typed there. The lines of each talk lie in a map
 * shared by all windows of this class, so open() first sets the partner and refresh() then fills
 * the window from that partner's entry. Incoming messages go through addMsg(), which drops those
 * that don't belong to the partner; the rest are turned into markup and reach both the window and
 * the map in add(). onHide() clears the partner id, and from then on addMsg() takes nothing.
 */
#include "ui/main/PrivateChatUI.h"

#include <algorithm>
#include <map>

#include "coe/Label.h"
#include "core/CsKeys.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/utils/UtilsStr.h"
#include "stage/display/Stage.h"
#include "stage/loop/Clock.h"
#include "ui/main/ChatHandler.h"
#include "ui/main/SmileyFactory.h"
#include "ui/panels.h"

namespace ui {

using coe::CoeConfig;
using core::CsKeys;
using core::Texts;
using game::UtilsStr;

namespace {

// When a talk grows past the first number, the second number of its oldest lines goes at once, so
// not every new line costs a removal.
constexpr size_t longestTalk = 40, droppedAtOnce = 10;
constexpr const char *nameColor = "#FFFF00", *partnerColor = "#33FF00", *ownColor = "#FFFFCC";

// By the partner's id.
std::map<std::string, std::deque<Ref<coe::HtmlText>>>& talks() {
    // Created at the first call and never destroyed, so the kept lines don't depend on the order
    // in which statics are torn down at exit.
    static auto& all = *new std::map<std::string, std::deque<Ref<coe::HtmlText>>>();
    return all;
}

coe::RichTextFormat formatOf(uint32_t color, bool link) {
    return {{.font = CoeConfig::DEFAULT_FONT,
             .size = CoeConfig::SMALL_FONT_SIZE,
             .color = color,
             .bold = false,
             .underline = link,
             .leading = 3}};
}

}  // namespace

void PrivateChatUI::build() {
    panel_ = art().createObject<Container>("私聊面板");
    contentPane()->add(panel_);
    input_ = panel_->need<TextField>("txtInput");
    input_->listen(KeyEvent::DOWN, {this, &PrivateChatUI::onKey});
    onTap(*panel_, "btnSend", {this, &PrivateChatUI::send});

    lines_ = make<ChatLines>();
    lines_->setWidth(294);
    lines_->setHeight(257);
    if (panel_->find("mcHolder")) place(*panel_, "mcHolder", lines_);
    if (!lines_->parent()) panel_->add(lines_);
    lines_->textField()->setDefaultTextFormat(formatOf(0xFFFFFF, false));
    lines_->textField()->ALinkFormat = formatOf(0xFFFF00, true);
    lines_->textField()->AHoverFormat = formatOf(0xFF0000, true);
    lines_->listen(TextEvent::LINK, {this, &PrivateChatUI::onLink});

    const std::string& screens = CoeConfig::RES_SUFFIX;
    title_ = make<coe::Label>(screens == coe::SCREEN_1280x720  ? 24
                              : screens == coe::SCREEN_800x480 ? 18
                                                               : 22,
                              0xFFFFFF, Align::center, false);
    // The title gets the ribbon's middle part. With a ribbon 300 wide and 40 high each end takes
    // 44, which leaves 212 for the words.
    const auto* ribbon = panel_->need<DisplayObject>("mcTitle");
    const double ends = 1.1 * ribbon->height();  // each, without room for words
    title_->setX(ribbon->x() + ends);
    title_->setWidth(ribbon->width() - 2 * ends);
    title_->setY(ribbon->y() + (ribbon->height() - title_->height()) / 2);
    // Measured before the title is added, so the title can't enlarge the window.
    const Rect content = panel_->bounds();
    panel_->add(title_);
    // Repeats the left margin of the content on the far side and adds the border twice. With
    // content from 10 to 310 and a border of 5 the width becomes 310 + 20 = 330. The height uses
    // the same sum.
    const double edges = content.x + 2 * CoeConfig::WINDOW_BORDER_WIDTH;
    setSize(content.right() + edges, content.bottom() + edges);
}

void PrivateChatUI::open(const std::string& id, const std::string& name, bool npc) {
    partnerId_ = id;
    partnerName_ = name;
    npc_ = npc;
    reopen();
    // Not all on one spot, and on small screens not beside them.
    auto& game = core::GamePort::inst();
    // The inner max keeps the upper bound from falling below 0, which std::clamp requires. On a
    // screen 480 wide a window of 300 has 180 as its bound, so each drawn value ends up at x =
    // 180.
    setXY(std::clamp<double>(Chance::between(400, 450), 0, std::max(0.0, game.screenWidth() - getWidth())),
          std::clamp<double>(Chance::between(120, 170), 0, std::max(0.0, game.screenHeight() - getHeight())));
}

void PrivateChatUI::refresh() {
    lines_->show(talks()[partnerId_]);
    title_->setText(Texts::text("si_liao_yu") + partnerName_ + Texts::text("si_liao_tan"));
    input_->setText("");
    Stage::inst().setFocus(input_.get());
}

// The lines stay in the map for the next opening. The window may be hidden before it was built,
// and then there is no text field to empty.
void PrivateChatUI::onHide() {
    partnerId_.clear();
    if (built()) lines_->setText("");
}

void PrivateChatUI::onKey(KeyEvent& event) {
    if (event.code == key::enter) send();
}

void PrivateChatUI::onLink(TextEvent& event) { core::GamePort::inst().handleCommand(event.text); }

// The two kinds of partner differ in who shows the player's own line. For a player it is handed to
// ChatHandler and nothing is shown or cleared here. For an NPC the line is put together here and
// given to addMsg() directly.
void PrivateChatUI::send() {
    const std::string text = input_->text();
    if (text.empty()) return;
    constexpr int privately = 0;
    if (!npc_) return ChatHandler::inst().say(privately, partnerId_, text);
    askUncovered(CsKeys::QCMD_TALK_TO_NPC, {}, partnerId_, text);
    addMsg(makeRecord({{"type", privately}, {"to_id", partnerId_}, {"msg", text}}));
}

void PrivateChatUI::addMsg(const Value& message) {
    if (partnerId_.empty() || !built()) return;
    const bool tags = message["is_gm"].truthy() || message["ubb_enabled"].truthy();
    // Escaping has to come before any markup is added; done later, it would turn the added tags
    // into visible text.
    std::string text = UtilsStr::encodeHTML(message["msg"].str());
    if (message["from_id"].view() == partnerId_) {
        if (tags) text = UtilsStr::parseUBB(text);
        text = SmileyFactory::parseSmiley(text);
        const std::string name = message["from_name"].str();
        // The name is escaped separately because it goes into the same markup. A message without a
        // sender's name gets the one given to open().
        const std::string head = UtilsStr::colored(UtilsStr::encodeHTML(name.empty() ? partnerName_ : name), nameColor);
        add(npc_ ? UtilsStr::colored(text, partnerColor) : head + UtilsStr::colored(": " + text, partnerColor));
    } else if (message["to_id"].view() == partnerId_) {
        // The input is emptied here and not in send(), so the typed text stays until the line is
        // shown in the talk.
        input_->setText("");
        text = SmileyFactory::parseSmiley(text);
        if (tags) text = UtilsStr::parseUBB(text);
        add(UtilsStr::colored(Texts::text("you"), nameColor) + UtilsStr::colored(": " + text, ownColor));
    }
}

// Empties the store alone. Lines already shown in an open window stay there until it is filled
// again.
void PrivateChatUI::forgetTalks() { talks().clear(); }

void PrivateChatUI::add(const std::string& markup) {
    auto line = make<coe::HtmlText>(markup + "<br/>");
    lines_->add(line, {longestTalk, droppedAtOnce}, true);
    // The kept talk follows the same limits as the window: the 41st line drops the first ten and
    // leaves 31.
    auto& talk = talks()[partnerId_];
    talk.push_back(line);
    if (talk.size() > longestTalk) talk.erase(talk.begin(), talk.begin() + droppedAtOnce);
}

}  // namespace ui
