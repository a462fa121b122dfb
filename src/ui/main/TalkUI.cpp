/*
 * Plays a dialogue from the server as a queue of speeches, each with its speaker's name, text and
 * portrait. onTalk hands the message to setContent, which gives a notice to the message box or
 * fills the queue and shows the window. refresh draws the front of the queue; pass drops that
 * speech and draws the next, or ends in close, which starts a quest's closing effect or runs the
 * command of a link. A tapped link goes to close directly, whatever speeches remain.
 */
#include "ui/main/TalkUI.h"

#include <algorithm>
#include <cmath>

#include "coe/WindowManager.h"
#include "core/Defs.h"
#include "core/EventConfig.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/utils/UtilsStr.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/effect/cnc/Appear_r4.h"
#include "mv/effect/cnc/BaoWenJian.h"
#include "mv/effect/shz/HeiSeHuoYao.h"
#include "stage/display/Stage.h"
#include "stage/text/Link.h"
#include "ui/guide/GuideUI.h"
#include "ui/main/MessageBox.h"
#include "ui/main/NPCInfoUI.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;
using core::Defs;
using core::GamePort;
using core::Texts;
using game::UtilsStr;

namespace {

constexpr double margin = 10, portraitRoom = 170, leastHeight = 200;
constexpr const char* somebody = "rmm";  // the portrait of whom nobody knows

// These end with the god of the land coming out of the ground.
bool callsTheGod(const std::string& quest) { return quest == "t11" || quest == "t12"; }

// The first letter of the id picks the table: 'i' for items, 's' for scenes. Anything else is
// first sought in the world, whose thing gives its own name, and the robot definition serves when
// it is not there. An empty id or "-" yields no name, and refresh then leaves out the name line.
std::string nameOf(const std::string& speaker) {
    const std::string definition = UtilsStr::getIdFromRid(speaker);
    if (speaker.empty() || speaker == "-") return {};
    if (speaker[0] == 'i') return Defs::getString("item", definition, "name");
    if (speaker[0] == 's') return Defs::getString("scene", definition, "name");
    if (const game::Thing* thing = mv::World::inst().findThing(speaker)) return thing->data()->str("name");
    return Defs::getString("robot", definition, "name");
}

}  // namespace

void TalkUI::onMade() {
    Screen::onMade();
    core::GameLine::inst().client().addACmdListener(CsKeys::ACMD_TALK, {this, &TalkUI::onTalk});
}

void TalkUI::build() {
    background_ = art().createObject("任务对话底框");
    text_ = make<coe::RichTextField>();
    text_->setDefaultTextFormat({.font = coe::CoeConfig::DEFAULT_FONT,
                                 .size = game::Constants::LARGE_FONT_SIZE,
                                 .color = 0xFFFFFF,
                                 .bold = false,
                                 .align = Align::left,
                                 .leading = 5});
    text_->ALinkFormat.color = 0xFFFF00;
    text_->setMultiline(true);
    text_->setWordWrap(true);
    text_->setAutoSize(true);
    text_->setSelectable(false);
    text_->setPosition(margin, margin);
    text_->listen(TextEvent::LINK, {this, &TalkUI::onLink});
    portrait_ = make<coe::UILoader>();
    portrait_->setShowProgress(true);
    portrait_->setTakesPointer(false);
    // The picture may arrive long after refresh has laid out the rest, so it is placed again once
    // it is there.
    portrait_->listen(Event::COMPLETE, {this, &TalkUI::placePortrait});
    for (const Ref<DisplayObject>& part : std::initializer_list<Ref<DisplayObject>>{background_, text_, portrait_})
        contentPane()->add(part);
    contentPane()->listen(core::EventConfig::CLICK, {this, &TalkUI::onTapped});
    Stage::inst().listen(Event::RESIZE, {this, &TalkUI::update});
}

// --- What is said

void TalkUI::onTalk(Event& event) { setContent(static_cast<core::XDataEvent&>(event).data); }

void TalkUI::setContent(const Value& content) {
    // Of these kinds only the first speech is used, and the dialogue window and its queue stay as
    // they were.
    constexpr int notices[] = {0, 3};
    const List* speeches = content["ws"].list();
    if (!speeches || speeches->size() == 0) return;
    if (std::ranges::count(notices, content["tp"].integer()))
        return MessageBox::inst().add(speeches->get(0)["cmt"].str(), {}, {}, {}, "talk");

    owner_ = content["own"].str();
    quest_ = content["tid"].str();
    // Replaces the queue, so a dialogue that arrives during another drops what was left of the old
    // one.
    speeches_.assign(speeches->begin(), speeches->end());
    first_ = true;
    if (callsTheGod(quest_))
        speeches_.push_back(makeRecord({{"cmt", Texts::text("talk_call_god")}}));
    else if (UtilsStr::getIdFromRid(owner_) == "i446")
        mv::HeiSeHuoYao::show();
    // The quest was settled in this window, which still offers it.
    if (!quest_.empty() && NPCInfoUI::exists()) NPCInfoUI::inst().hide();
    update();
    show();
}

// "self" is the player, and a speech without a speaker belongs to owner_. Only ids that start with
// 'r' have a portrait of their own: an item's id gets the "rmm" picture but still the item's name.
TalkUI::Speaker TalkUI::speakerOf(const Value& speech) const {
    std::string speaker = speech["rol"].str();
    if (speaker == "self") return {mv::Player::inst().defId(), mv::Player::inst().name()};
    if (speaker.empty()) speaker = owner_;
    return {speaker.starts_with('r') ? UtilsStr::getIdFromRid(speaker) : somebody, nameOf(speaker)};
}

void TalkUI::refresh() {
    // pass empties the queue before the window closes, and a resize of the stage calls update at
    // any time. Without this test front() would be called on an empty deque, which is undefined.
    if (speeches_.empty()) return;
    const Value speech = speeches_.front();
    const Speaker speaker = speakerOf(speech);
    std::string markup;
    if (!speaker.name.empty())
        markup = "<font color=\"#FFFF00\" size=\"" + std::to_string(coe::CoeConfig::SMALL_FONT_SIZE) + "\">" +
                 UtilsStr::encodeHTML(speaker.name) + "</font><br/><br/>";
    markup += UtilsStr::markupOf(speech["cmt"].str());
    if (!speech["zy"].isNothing()) markup += "<br/><br/>" + UtilsStr::parseUBB(speech["zy"].str());

    const double width = GamePort::inst().screenWidth();
    // The width has to be set before the height is read, since the text wraps.
    text_->setWidth(width - portraitRoom);
    text_->setHtmlText(markup);
    // The text starts at y 10 and has a margin of 10 below. A text 150.4 high gives 170.4, rounded
    // up to 171 and then raised to 200; one 230.5 high gives 251.
    const double height = std::max(std::ceil(text_->y() + text_->height() + margin), leastHeight);
    background_->setWidth(width);
    background_->setHeight(height);
    setSize(width, height);
    setXY(0, GamePort::inst().screenHeight() - height);
    portrait_->setBigIconSrc(speaker.portrait);
    placePortrait();

    // The flag is cleared whatever the quest is, so the guide appears at the first drawing of a
    // dialogue at most, not again at a later speech or a resize.
    if (std::exchange(first_, false) && quest_ == "t1")
        GuideUI::inst().showOnSprite(this, Rect{0, 0, width, height}, {}, Texts::text("guide_talk"),
                                     GuideUI::DIR_DOWNWARD, false, true);
}

// Hides the portrait until it is loaded, so refresh can call this at once. On a strip 200 high, a
// picture 100 high goes to y 30, one of 150 is centred at 25, and one of 260 goes to -65: its head
// rises above the strip and its foot stays 5 above the lower edge.
void TalkUI::placePortrait() {
    portrait_->setVisible(portrait_->loaded());
    const double height = fitPortrait(*portrait_, portraitRoom - 2 * margin), room = background_->height();
    double y = room - height - 5;
    if (height < 120)
        y = 30;
    else if (height < room)
        y = std::trunc((room - height) / 2);
    portrait_->setPosition(text_->x() + text_->width() + margin, y);
}

// --- What the player does

void TalkUI::onPressKey(const std::string& key) {
    if (coe::Window* below = coe::WindowManager::inst().getWindowBefore(this)) below->onPressKey(key);
}

void TalkUI::onTapped(PointerEvent& event) {
    iLastClickOnMe = event.time;
    if (!speeches_.empty()) pass();
}

void TalkUI::onLink(TextEvent& event) {
    event.stop();
    iLastClickOnMe = Clock::running();
    close(event.text);
}

void TalkUI::pass() {
    // Taken out before pop_front, because "rns" and "zy" are still read after the element is gone.
    const Value passed = speeches_.front();
    speeches_.pop_front();
    mv::World& world = mv::World::inst();
    // "rns" lists, with commas, those who leave the scene after this speech. Names that are not
    // found, or that belong to no critter, are passed over.
    for (const std::string& name : UtilsStr::split(passed["rns"].str(), ','))
        if (game::Thing* thing = world.findThing(name); thing && thing->critter()) world.removeThing(thing);
    if (!speeches_.empty()) return refresh();

    std::string last;
    // The field still holds the speech just passed, as nothing has been drawn since. So the tap
    // that ends the dialogue follows its last link, but only if the speech came with "zy".
    if (!passed["zy"].isNothing()) last = text_->getLinkHref(text_->getLinkCount() - 1).value_or("");
    close(commandOf(last));
}

// The effects of t11, t12 and t53 go before the command, which is then not run.
void TalkUI::close(const std::string& command) {
    hide();
    if (callsTheGod(quest_))
        mv::Appear_r4::show();
    else if (quest_ == "t53")
        mv::BaoWenJian::show();
    else if (!command.empty())
        GamePort::inst().handleCommand(command);
}

}  // namespace ui
