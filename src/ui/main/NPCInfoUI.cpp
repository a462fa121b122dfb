/*
 * Shows what an NPC says and offers, built from the record the server sends. open() only sends the
 * request; the answer comes through onNpc() or onOperations() to showNpc(), which keeps the record
 * in `npc_` for the rest to read. refresh() fills text, links and buttons from it, and layOut()
 * then fits the sheet around them, once more when the portrait has loaded. Taps on links and
 * buttons send requests or open other panels for the `rid` in that record.
 */
#include "ui/main/NPCInfoUI.h"

#include <algorithm>
#include <cmath>

#include "core/Defs.h"
#include "core/EventConfig.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/utils/UtilsStr.h"
#include "mv/World.h"
#include "stage/loop/Clock.h"
#include "ui/bag/GiveMoneyUI.h"
#include "ui/bag/GoodsPanel.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/guide/GuideUI.h"
#include "ui/main/TaskUI.h"
#include "ui/main/operations.h"
#include "ui/panels.h"
#include "ui/shop/NPCShopUI.h"
#include "ui/skill/LearnSkillUI.h"

namespace ui {

using coe::CoeConfig;
using core::CsKeys;
using core::Defs;
using core::EventConfig;
using core::GamePort;
using core::Texts;
using game::UtilsStr;

namespace {

// `text` is counted from the panel's corner, not the screen's. `belowForm` is spare sheet under
// the form, given only as far as the screen has room.
struct Layout {
    const char* screen;
    Point panel, text;
    double textWidth, belowForm;
};
constexpr Layout layouts[] = {{coe::SCREEN_1280x720, {95, 70}, {160, 8}, 620, 50},
                              {coe::SCREEN_800x480, {95, 70}, {160, 8}, 390, 50},
                              {coe::SCREEN_480x320, {10, 10}, {150, 40}, 240, 20}};

constexpr double textMargin = 10;  // below it

// A screen that is not in the table gets `usual`. The search compares the characters of the
// suffix, as one side is a std::string.
const Layout& layout() {
    static constexpr Layout usual{"", {95, 70}, {160, 8}, 365, 50};
    auto found = std::ranges::find(layouts, CoeConfig::RES_SUFFIX, &Layout::screen);
    return found == std::end(layouts) ? usual : *found;
}

core::SocketClient& client() { return core::GameLine::inst().client(); }

// The NPC's own `dsc` comes before the text of its definition, and only the former goes through
// markupOf(). Each further section that is not empty gets a line. A text ends with two breaks,
// which set the links below apart; with nothing to say the result stays empty, so the links start
// at the top.
std::string describe(const Record& npc, const std::string& definition) {
    const std::string own = npc.str("dsc");
    std::string text = own.empty() ? Defs::getString("robot", definition, "dsc") : UtilsStr::markupOf(own);
    if (!text.empty()) text += "<br/>";
    for (const char* section : {"xqn", "xm", "zt", "wg"})
        if (const std::string more = npc.str(section); !more.empty()) text += UtilsStr::markupOf(more) + "<br/>";
    return text.empty() ? text : text + "<br/>";
}

}  // namespace

void NPCInfoUI::onMade() {
    Screen::onMade();
    // The window belongs to a person of the scene, so it closes when another scene has loaded.
    mv::World::inst().listen(game::WorldEvent::LOAD_SCENE_COMPLETE, {this, &NPCInfoUI::closeEventHandler});
    client().addACmdListener(CsKeys::ACMD_VIEW_NPC, {this, &NPCInfoUI::onNpc});
    client().addACmdListener(CsKeys::ACMD_SHOW_OPS, {this, &NPCInfoUI::onOperations});
    for (int request : {CsKeys::QCMD_TOUCH_NPC, CsKeys::QCMD_DARE_NPC, CsKeys::QCMD_VIEW_NPC})
        client().addARetListener(request, {this, &NPCInfoUI::onResult});
}

void NPCInfoUI::build() {
    panel_ = art().createObject<Sprite>("NPC信息面板");
    panel_->setPosition(layout().panel.x, layout().panel.y);
    contentPane()->add(panel_);
    sheet_ = panel_->need<DisplayObject>("mcBg");
    iconFrame_ = panel_->need<DisplayObject>("mcIconFrame");
    closeWith(panel_->need<DisplayObject>("btnClose"), true);

    text_ = make<coe::RichTextField>();
    text_->setDefaultTextFormat({.font = CoeConfig::DEFAULT_FONT,
                                 .size = game::Constants::SMALL_FONT_SIZE,
                                 .color = 0xCCFF99,
                                 .bold = true,
                                 .align = Align::left,
                                 .leading = 5});
    text_->ALinkFormat.color = 0xFFFF00;
    text_->ALinkFormat.underline = true;
    text_->AHoverFormat.color = 0xFF0000;
    text_->setMultiline(true);
    text_->setWordWrap(true);
    // The field grows with its text, so its height tells refresh() how much there is to scroll;
    // `words_` shows only a part of it.
    text_->setAutoSize(true);
    text_->setSelectable(false);
    text_->setWidth(layout().textWidth);
    text_->listen(TextEvent::LINK, {this, &NPCInfoUI::onLink});
    words_ = make<coe::ScrollPane>(text_);
    words_->setPosition(layout().text.x, layout().text.y);
    words_->setWidth(layout().textWidth);
    panel_->add(words_);

    portrait_ = make<coe::UILoader>();
    portrait_->setShowProgress(true);
    // The size of the picture is known only now, and frame, sheet and position depend on it.
    portrait_->listen(Event::COMPLETE, {this, &NPCInfoUI::layOut});
    panel_->add(portrait_);
    addForm();
    setInitXY(120, 80);
}

// Three lines: trade, challenge and gifts, talk. The callbacks read rid() and name() when tapped,
// so buttons made once serve whichever NPC `npc_` holds by then.
void NPCInfoUI::addForm() {
    form_ = make<coe::Form>();
    form_->setLineBackground("");
    form_->setLinePaddingV(0);
    form_->setX(words_->x() - 20);
    auto add = [this](const char* button, Delegate<void(Event&)> callback) {
        auto* shown = form_->addButton(button, Texts::text(std::string("npc_") + button));
        shown->setWidth(coe::AutoFitButton::widthFor(4));
        shown->listen(EventConfig::CLICK, callback);
    };
    add("btnBuy", {this, "btnBuy", [this](Event&) { NPCShopUI::inst().open(rid(), npc_->get("sis")); }});
    add("btnSell", {this, "btnSell", [this](Event&) { MyItemsUI::inst().showSellPanel(rid(), name()); }});
    add("btnLearn", {this, "btnLearn", [this](Event&) { LearnSkillUI::inst().open(rid(), name()); }});
    form_->newLine();
    add("btnChallenge", {this, "btnChallenge", [this](Event&) {
                             hide();
                             client().sendRequest(CsKeys::QCMD_DARE_NPC, rid());
                         }});
    add("btnGiveMoney",
        {this, "btnGiveMoney", [this](Event&) { GiveMoneyUI::inst().open(rid(), name(), GiveMoneyUI::TO_NPC); }});
    add("btnGiveItem", {this, "btnGiveItem",
                        [this](Event&) { MyItemsUI::inst().showGivePanel(rid(), name(), GiveItemPanel::TO_NPC); }});
    form_->newLine();
    form_->addInput("txtMsg", layout().textWidth - 100)->setMaxLength(longestText);
    add("btnTalk", {this, "btnTalk", [this](Event&) { onTalkTapped(); }});
    panel_->add(form_);
}

// --- What the server says

void NPCInfoUI::open(const std::string& rid) {
    // Two taps that lead to him at once are one: a second answer would lay its window over what he says.
    constexpr double together = 1000;
    const double now = Clock::running();
    // A refused tap does not move `askedAt_`: of taps at 0, 600 and 1100 the first and the third
    // are sent. Another NPC is asked for at once.
    if (rid == asked_ && now - askedAt_ < together) return;
    asked_ = rid;
    askedAt_ = now;
    client().sendRequest(CsKeys::QCMD_VIEW_NPC, rid);
}

// Who has closed his window may ask for him again at once.
void NPCInfoUI::onHide() {
    // If another NPC has been asked for in the meantime, that request keeps its mark.
    if (asked_ == rid()) asked_.clear();
}

void NPCInfoUI::onNpc(Event& event) { showNpc(static_cast<core::XDataEvent&>(event).data.record()); }

void NPCInfoUI::onOperations(Event& event) {
    const Ref<Record> npc = static_cast<core::XDataEvent&>(event).data.record();
    // Here the NPC's `rid` comes under `own`. It is copied to where rid() looks for it, as the
    // buttons, links and requests all go by that.
    if (npc) npc->set("rid", npc->get("own"));
    showNpc(npc);
}

void NPCInfoUI::showNpc(const Ref<Record>& npc) {
    // An answer without a record leaves the window as it was.
    if (!npc) return;
    // Has to come first, since definition() and rid() below read `npc_`. A record without a name
    // gets the one of its definition.
    npc_ = npc;
    if (npc->get("name").isNothing()) npc->set("name", Defs::getString("robot", definition(), "name"));
    request_->setRid(rid());
    update();
    show();
}

void NPCInfoUI::onResult(Event& event) {
    closeModalWait();
    GamePort::inst().promptResult(static_cast<core::XDataEvent&>(event).data);
}

std::string NPCInfoUI::definition() const { return UtilsStr::getIdFromRid(rid()); }

void NPCInfoUI::refresh() {
    std::string markup = describe(*npc_, definition());
    // The numbers run on through both groups: with the two crafts the operations start at 3,
    // without them at 1.
    int number = 1;
    if (npc_->flag("crw") || npc_->flag("cra"))
        for (const char* craft : {"repair", "build"}) markup += numberedLink(number++, craft, Texts::text(craft));
    markup += operationLinks(npc_->get("ops"), number);
    // Comes before the room is worked out, because hidden lines change the height of the form.
    placeButtons();
    // What the form leaves for the text. With 460 at most, the text at y 8 and a form 120 high, it
    // is 460 - 8 - 10 - 120 = 322: a text 500 high is cut to 322 and scrolls, one 200 high is
    // shown whole.
    const double room = mostHeight() - words_->y() - textMargin - form_->formHeight();
    showLinks(*text_, std::move(markup), room);
    words_->setHeight(std::min(text_->height(), room));
    words_->refresh();
    words_->setIsTouchScroll(text_->height() > room);  // else a finger that moves a little taps no link
    words_->scrollTop();
    portrait_->setBigIconSrc(definition());
    // Not left to the portrait's COMPLETE, so that the window is in order while the picture is
    // still loading.
    layOut();
}

// --- Its looks

// Those that are there stand next to each other.
void NPCInfoUI::placeButtons() {
    const std::pair<const char*, bool> trade[] = {
        {"btnBuy", !npc_->get("sis").isNothing()}, {"btnSell", npc_->flag("hsh")}, {"btnLearn", npc_->flag("is_mst")}};
    form_->setEnabled("btnChallenge", npc_->flag("dar"));
    form_->setEnabled("btnGiveItem", npc_->flag("gvi"));
    form_->setEnabled("btnGiveMoney", npc_->flag("gvm"));
    // The line of trade buttons goes only when none of the three is there.
    form_->setLineVisible("btnBuy", std::ranges::any_of(trade, &std::pair<const char*, bool>::second));
    form_->setLineVisible("txtMsg", npc_->flag("tlk"));
    form_->updateLayout();
    // Read after updateLayout(), and valid even if btnBuy itself is hidden. If it starts at 0,
    // with buttons 80 wide and a space of 10, an NPC that only buys and teaches has btnSell at 0
    // and btnLearn at 90.
    double x = form_->getItemDisplayObject("btnBuy")->x();
    for (const auto& [button, there] : trade) {
        form_->setVisible(button, there);
        if (!there) continue;
        DisplayObject* shown = form_->getItemDisplayObject(button);
        shown->setX(x);
        x += shown->width() + form_->itemSpace();
    }
}

// Of the sheet, above which the close button stands out.
double NPCInfoUI::mostHeight() const { return GamePort::inst().screenHeight() + panel_->bounds().y; }

// Places portrait, form and sheet, in this order, as each depends on the one before. It can run
// repeatedly for the same NPC, because it works from the present sizes and adds nothing to earlier
// results.
void NPCInfoUI::layOut() {
    constexpr double smallSide = 75, tall = 180, least = 190;
    const double height = fitPortrait(*portrait_, words_->x() - 10);
    // A picture still loading, or one of just 75 by 75, sits in the icon frame. On the smallest
    // screen the frame is hidden, but its position is used all the same.
    const bool framed = !portrait_->loaded() || (portrait_->width() == smallSide && height == smallSide);
    double minimum = least;
    iconFrame_->setVisible(framed && CoeConfig::RES_SUFFIX != coe::SCREEN_480x320);
    if (framed) {
        portrait_->setPosition(iconFrame_->x() + 4, iconFrame_->y() + 4);
    } else if (height < tall) {
        // Centred in a height of 180, but at most 20 down: a picture 160 high stands at y 10, one
        // 120 high at 20 instead of 30.
        portrait_->setPosition(5, std::min(20.0, std::trunc((tall - height) / 2)));
    } else {
        portrait_->setPosition(5, 5);
        minimum = height + 10;
    }
    form_->setY(words_->y() + words_->height() + textMargin);
    // The sheet is roomy, as far as the screen is.
    const double end = form_->y() + form_->formHeight() - sheet_->y();
    // The larger of portrait and form, plus `belowForm`, cut to the screen, yet never above the
    // form's lower edge. With the portrait needing 215, the form ending at 300 and 50 below, 350
    // is wanted; if 330 is the most, it becomes 330. A form ending at 340 would still get its 340.
    sheet_->setHeight(
        std::max(end, std::min(std::max(portrait_->y() + minimum, end) + layout().belowForm, mostHeight())));
    setSizeForContent(panel_->x() + sheet_->width(), panel_->y() + sheet_->height());
    keepOnScreen();
    // The hints point at places that the loaded picture may still shift.
    if (portrait_->loaded()) showHints();
}

// On small screens, or with much to say, the panel would reach over the edge. The next one stands in the usual place.
void NPCInfoUI::keepOnScreen() {
    const Rect place = panel_->boundsIn(this);
    // `place` is in the window's own coordinates, so x() is added. A right edge at 920 on a screen
    // 900 wide moves the window 20 to the left; one that fits is not moved, apart from the
    // rounding down.
    const double right = x() + place.right() - GamePort::inst().screenWidth();
    const double bottom = y() + place.bottom() - GamePort::inst().screenHeight();
    setPosition(std::floor(x() - std::max(0.0, right)), std::floor(y() - std::max(0.0, bottom)));
}

// What newcomers are led to.
void NPCInfoUI::showHints() {
    if (mv::World::inst().sceneId() != "s1") return;
    const std::string npc = definition();
    // The flag goes by the NPC's definition and is asked for only when there is something to point
    // at, a visible button or a link that was found.
    auto point = [&](const GuideTarget& target, const char* text) {
        if (GuideUI::inst().runOnceFlag(npc))
            GuideUI::inst().showOnSprite(this, target, {}, Texts::text(text), GuideUI::DIR_DOWNWARD, true, true);
    };
    if (npc == "r3" && form_->isVisible("btnLearn")) point(form_->getItemDisplayObject("btnLearn"), "guide_learn");
    if (npc != "r5" && npc != "r625") return;
    constexpr double edge = 7;  // the frame stands around the words
    if (const std::optional<Rect> link = text_->getLinkRectByOrder(0, this))
        point(link->grown(edge), npc == "r5" ? "guide_instance" : "guide_fly");
}

// --- What the player does

void NPCInfoUI::onLink(TextEvent& event) {
    event.stop();
    // "op 3" gives the verb "op" and the argument "3". Without a blank the whole text is the verb
    // and the argument is empty.
    const size_t blank = event.text.find(' ');
    const std::string verb = event.text.substr(0, blank);
    const std::string argument = blank == std::string::npos ? "" : event.text.substr(blank + 1);
    if (verb == "op") return runOperation(argument);
    // Both are done in the tips of the items there.
    if (verb == "repair" || verb == "build") return MyItemsUI::inst().show();
    if (verb == "task") {
        // The argument picks the quest from the `ts` of the record on show; if none is found,
        // nothing opens.
        if (const Ref<Record> quest = linkedRecord(npc_->get("ts"), argument)) TaskUI::inst().open(quest->str("id"));
        return;
    }
    if (verb == "move") hide();
    // Verbs not dealt with above go on with their argument, as the whole text. Only "move" closes
    // the window first.
    GamePort::inst().handleCommand(event.text);
}

void NPCInfoUI::runOperation(const std::string& index) {
    const Ref<Record> operation = linkedRecord(npc_->get("ops"), index);
    if (!operation) return;
    if (definition() == "r625") hide();
    // The request already carries the `rid`, which showNpc() has set; only the operation is added
    // here.
    request_->setData(operation);
    request_->send();
}

void NPCInfoUI::onTalkTapped() {
    const std::string text = form_->getText("txtMsg");
    if (text.empty()) return;
    client().sendRequest(CsKeys::QCMD_TALK_TO_NPC, rid(), text);
    // Emptied after sending, so a second tap sends nothing until something new is typed.
    form_->setText("txtMsg", "");
}

}  // namespace ui
