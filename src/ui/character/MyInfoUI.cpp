/*
 * Runs the window of the player's own character. It asks the server for the character, the titles
 * and the arena, shows the answers on the shared pages and sends what the buttons request.
 * onCharacter keeps the record in character_, which the realm buttons, the tribulations and the
 * choice of a title read later. Most actions end in onDone, which updates the window if the server
 * agreed, so that the new values come from the server and aren't reckoned here. Titles and arena
 * are asked for when their tab is chosen.
 */
#include "ui/character/MyInfoUI.h"

#include <algorithm>

#include "coe/Anywhere.h"
#include "coe/ComboBox.h"
#include "core/Defs.h"
#include "core/GameFunction.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/Timers.h"
#include "game/utils/Utils.h"
#include "mv/Player.h"
#include "tooltip/TooltipManager.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/character/ArenaPage.h"
#include "ui/character/CharacterPages.h"
#include "ui/character/CrossApoUI.h"
#include "ui/character/DaoHengUI.h"
#include "ui/chengjiu/achievements.h"
#include "ui/kuafupk/EnterPkUI.h"
#include "ui/kuafupk/ExchangePrizeUI.h"
#include "ui/kuafupk/JinFenExchangeUI.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;
using core::GamePort;
using core::Texts;
using game::Timers;
using mv::Player;
using tooltip::TooltipManager;

namespace {

constexpr int myself = 0;         // what the character's requests are for; 1 is a pet
constexpr int lastStage = 3;      // of a realm, which a tribulation ends
constexpr int ticksToRepeat = 4;  // of a held button
constexpr int titleRows = 6;
// Tabs are numbered in the order in which they were added: three by CharacterPages, then the arena
// by build.
constexpr int standingTab = 2, arenaTab = 3;

void addHelp(const Container& page, const char* button, const char* title, const char* text) {
    TooltipManager::inst().mountHelp(page.need<DisplayObject>(button),
                                     makeRecord({{"title", Texts::text(title)}, {"desc", Texts::text(text)}}));
}

}  // namespace

MyInfoUI::MyInfoUI() : Screen("myinfoui") {}
MyInfoUI::~MyInfoUI() = default;

void MyInfoUI::onMade() {
    Screen::onMade();
    setDefaultXY();
    hearAnswer(CsKeys::ACMD_VIEW_USER, CsKeys::QCMD_VIEW_USER, {this, &MyInfoUI::onCharacter}, true);
    hearAnswer(CsKeys::ACMD_CJ_INFO, CsKeys::QCMD_CJ_INFO, {this, &MyInfoUI::onAchievements});
    // The window in which scores are exchanged asks for them, too.
    hear(CsKeys::ACMD_VIEW_IS_ARENA, {this, "scores", [this](const Value& scores) { arena_->showScores(scores); }});
    // The board comes under either of two messages in answer to the same request, and both are
    // shown alike.
    for (int board : {CsKeys::ACMD_IS_ARENA_SORTBOARD_LIST, CsKeys::ACMD_IS_ARENA_SORTBOARD_INFO})
        hearAnswer(board, CsKeys::QCMD_VIEW_IS_ARENA_SORTBOARD,
                   {this, "board", [this](const Value& data) { arena_->showBoard(data); }}, true);
    listen(coe::DragDropEvent::DRAG_DROPPED, {this, &MyInfoUI::onDropped});
}

void MyInfoUI::build() {
    pages_ = make<CharacterPages>();
    contentPane()->add(pages_);
    pages_->tabs().listen(coe::ItemEvent::CLICK, {this, &MyInfoUI::onTabChosen});

    Container& worn = pages_->page(CharacterPages::EQUIPMENT);
    onTap(worn, "btnChangeEquip", {this, &MyInfoUI::onEquip});
    onTap(worn, "btnChengJiu",
          {this, "achievements", [](Event&) { GamePort::inst().doFunction(core::FN_ACHIEVEMENTS); }});
    addHelp(worn, "btnQuestion", "title_exp_tips", "txt_exp_tips");

    Container& strength = pages_->page(CharacterPages::STRENGTH);
    // Listens for the press and not for a tap, because holding the button has to repeat the
    // request.
    strength.need<DisplayObject>("btnUpgradeMaxMp")->listen(PointerEvent::PRESS, {this, &MyInfoUI::onManaPressed});
    onTap(strength, "btnXiuWei", {this, &MyInfoUI::onRealm});
    onTap(strength, "btnDuJie", {this, &MyInfoUI::openTribulations});
    onTap(strength, "btnDaoHeng", {this, "cultivation", [](Event&) { DaoHengUI::inst().open(DaoHengUI::PLAYER); }});

    Container& standing = pages_->page(CharacterPages::STANDING);
    const Ref<DisplayObject> title = standing.need<DisplayObject>("txtTitle");
    titles_ = make<coe::ComboBox>();
    titles_->setMaximumRowCount(titleRows);
    game::Utils::setObjectAreaWithHolder(titles_.get(), title.get(), false);
    // The list takes the place of the text field, so CharacterPages no longer finds "txtTitle" and
    // leaves the title to this window.
    standing.replace(title.get(), titles_);
    titles_->listen(coe::ItemEvent::CLICK, {this, &MyInfoUI::onTitleChosen});
    onTap(standing, "XianQiRao.btnXianQi", {this, &MyInfoUI::onAura});
    addHelp(standing, "btnExplain", "jue_se_txt1", "jue_se_txt2");

    const Ref<Container> arena = art().createObject<Container>("mobile角色Pk模块");
    // Choosing a tier or a page in the arena leads back to askArena, which reads the choice from
    // the page.
    arena_ = make<ArenaPage>(*arena, Delegate<void()>(this, &MyInfoUI::askArena));
    onTap(*arena, "btnEnter", {this, "enter", [this](Event&) {
                                   hide();
                                   EnterPkUI::inst().show();
                               }});
    onTap(*arena, "btnChange", {this, "score", [](Event&) { JinFenExchangeUI::inst().show(); }});
    onTap(*arena, "btnGetPrize", {this, "prize", [](Event&) { ExchangePrizeUI::inst().show(); }});
    pages_->addPage("tabPk", arena);
}

// The answer is drawn by onCharacter.
void MyInfoUI::refresh() { ask(CsKeys::QCMD_VIEW_USER, {}, Player::inst().id()); }

void MyInfoUI::onDone(const Value& result) {
    if (result["code"].integer() == 0) update();
}

// Runs on every click on a tab, so coming back to a tab fetches its data again.
void MyInfoUI::onTabChosen() {
    const int tab = pages_->tabs().selectedIndex();
    if (tab == standingTab) ask(CsKeys::QCMD_CJ_INFO, {});
    if (tab != arenaTab) return;
    askUncovered(CsKeys::QCMD_VIEW_IS_ARENA, {});
    askArena();
}

void MyInfoUI::askArena() {
    ask(CsKeys::QCMD_VIEW_IS_ARENA_SORTBOARD, {}, arena_->board(), arena_->first(), ArenaPage::pageSize);
}

// The same message also brings the records of other characters, which must not get into this
// window. The other messages have no such id to check.
bool MyInfoUI::isMyAnswer(int message, const Value& data) {
    return message != CsKeys::ACMD_VIEW_USER || data["id"].str() == Player::inst().id();
}

void MyInfoUI::onCharacter(const Value& character) {
    // Must be stored before showRealmButtons, which reads the record from here.
    character_ = character;
    pages_->show(character);
    const double exp = character["exp"].num(), next = character["uexp"].num();
    Container& worn = pages_->page(CharacterPages::EQUIPMENT);
    fill(worn, {{"txtExp", character["exp"].str("0") + "/" + character["uexp"].str("0")}});
    auto* bar = worn.need<Clip>("mcExp");
    bar->gotoAndStop(barState(exp, next, bar->frameCount()));
    // Follows the filling of the pages, since it measures the text that is now in "txtMp".
    placeManaButton();
    showRealmButtons();
}

// ---- equipment

void MyInfoUI::onEquip() { ask(CsKeys::QCMD_AUTO_EQUIP, {this, &MyInfoUI::onDone}, myself, ""); }

void MyInfoUI::onDropped(coe::DragDropEvent& event) {
    event.stop();
    // Only what is dragged out of the bag is used; a drop from anywhere else ends here without
    // effect.
    if (event.source != &MyItemsUI::inst()) return;
    askUncovered(CsKeys::QCMD_USE_ITEM, {}, myself, "", event.data["rid"].str());
}

// ---- the realm

void MyInfoUI::showRealmButtons() {
    const int realm = character_["jj_lvl"].integer(), passed = character_["dj_gj_lvl"].integer();
    const bool ready = character_["jj_ts"].truthy(), atItsEnd = character_["jj_jd"].integer() == lastStage;
    const Container& page = pages_->page(CharacterPages::STRENGTH);
    // Frame 2 means not ready, frame 3 ready at the last stage, where a tribulation follows, and
    // frame 1 ready for the next stage.
    page.need<Clip>("btnXiuWei")->gotoAndStop(!ready ? 2 : atItsEnd ? 3 : 1);
    // At the end of a realm the other button leads there.
    const bool known = !character_["jj_lvl"].isNothing() && !character_["dj_gj_lvl"].isNothing();
    // Hidden when the realm button opens the same window. Otherwise it shows if the realm is ahead
    // of the high tribulations passed, as with 5 against 4, or if both are equal and the character
    // is ready. For the equal case both numbers must have been sent, so that two missing ones
    // don't pass for a match.
    page.need<DisplayObject>("btnDuJie")
        ->setVisible(!(ready && atItsEnd) && (realm > passed || (ready && known && realm == passed)));
}

void MyInfoUI::onRealm() {
    if (!character_["jj_ts"].truthy()) return;
    // At the last stage, and in realm 0, the way on is a tribulation; in between, the server is
    // asked to raise the stage.
    if (character_["jj_jd"].integer() == lastStage || !character_["jj_lvl"].truthy()) return openTribulations();
    ask(CsKeys::QCMD_TISHENG_JINGJIE, {this, &MyInfoUI::onDone});
}

void MyInfoUI::openTribulations() {
    CrossApoUI::inst().setData(character_["jj_lvl"].integer(), character_["dj_gj_lvl"].integer(),
                               character_["jj_jd"].integer());
}

// ---- more mana: again and again while the button is held

void MyInfoUI::placeManaButton() {
    constexpr double gap = 8;
    const Container& page = pages_->page(CharacterPages::STRENGTH);
    const auto* mana = page.need<TextField>("txtMp");
    // Follows the end of the number, not of its field: a text 40 wide at x 100 puts the button at
    // 148.
    page.need<DisplayObject>("btnUpgradeMaxMp")->setX(mana->x() + mana->textWidth() + gap);
}

void MyInfoUI::onManaPressed() {
    // While an earlier request blocks the window a press starts nothing, neither the timer nor the
    // listeners.
    if (modalWaiting()) return;
    ticksHeld_ = 0;
    // The pointer may leave the button before it is let go, so the end is listened for everywhere;
    // a press taken over by something else ends it as well.
    for (Name end : {PointerEvent::RELEASE, PointerEvent::PRESS_TAKEN})
        coe::listenAnywhere(end, {this, &MyInfoUI::onManaReleased});
    Timers::inst().add(1, 0, {this, &MyInfoUI::onManaHeld});
    // The first request goes out at once, so a short tap raises the mana once.
    raiseMana();
}

void MyInfoUI::onManaHeld() {
    // The count is compared before it grows: the first four ticks only wait, and requests start
    // with the fifth. From then on each tick tries again, but skips while an answer is awaited, so
    // requests don't pile up.
    if (ticksHeld_++ >= ticksToRepeat && !modalWaiting()) raiseMana();
}

// Undoes all that onManaPressed set up, with the same delegates; otherwise the timer would go on
// asking after the release.
void MyInfoUI::onManaReleased() {
    for (Name end : {PointerEvent::RELEASE, PointerEvent::PRESS_TAKEN})
        coe::unlistenAnywhere(end, {this, &MyInfoUI::onManaReleased});
    Timers::inst().remove({this, &MyInfoUI::onManaHeld});
}

void MyInfoUI::raiseMana() { ask(CsKeys::QCMD_XQ_UP_MP, {this, &MyInfoUI::onDone}, myself, ""); }

// ---- titles and the aura

void MyInfoUI::onAura() {
    // Nothing is sent until the player agrees; the id is read from the record held at that moment.
    GamePort::inst().confirm(Texts::text("xian_qi_explain"), [this] {
        askUncovered(CsKeys::QCMD_XQ_UP_XQHR, {this, &MyInfoUI::onDone}, myself, character_["id"].str());
    });
}

void MyInfoUI::onAchievements(const Value& list) {
    std::vector<Value> titles;
    // titled_ runs parallel to the items of the list: the title at index 2 belongs to the
    // achievement at index 2. Both are rebuilt together for that reason.
    titled_.clear();
    for (const OwnedTitle& one : titlesIn(list["cjs"])) {
        titles.emplace_back(one.title);
        titled_.push_back(one.achievement);
    }
    titles_->setItems(std::move(titles));
    // Needs the new items in place, as it searches them for the character's title.
    selectTitle();
}

// The one that the character has.
void MyInfoUI::selectTitle() {
    const std::vector<Value>& titles = titles_->items();
    const auto own = std::ranges::find(titles, character_["ttl"]);
    // A title that isn't in the list, or none at all, leaves nothing selected.
    titles_->setSelectedIndex(own == titles.end() ? -1 : static_cast<int>(own - titles.begin()));
}

void MyInfoUI::onTitleChosen() {
    // An index of -1 turns into a huge number, so the one comparison below rejects both no choice
    // and one past the end.
    const size_t chosen = static_cast<size_t>(titles_->selectedIndex());
    if (chosen >= titled_.size()) return;
    ask(CsKeys::QCMD_CJ_USE_TITLE,
        {this, "title",
         [this](const Value& result) {
             // The list already shows the choice; if the server refuses, it goes back to the title
             // that the character still has.
             if (result["code"].integer() != 0) selectTitle();
             onDone(result);
         }},
        titled_[chosen]);
}

}  // namespace ui
