/*
 * Lists the player's treasures, sends him to the one whose row he taps, and lets him choose a cell
 * for a new one. refresh asks for the list, and onTreasures keeps it so that onRow can turn a row
 * into a move command. While a place is being picked, a smaller panel replaces the list, and the
 * world's cursor is the only record that picking is on. completePicking ends that state and sends
 * the cell, and a successful result fetches the list again.
 */
#include "ui/play/TanBaoUI.h"

#include "coe/SmartPositions.h"
#include "core/CsKeys.h"
#include "core/Defs.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/utils/Utils.h"
#include "game/utils/UtilsStr.h"
#include "mv/World.h"
#include "ui/panels.h"
#include "ui/rows.h"

namespace ui {

using coe::SmartPositions;
using core::CsKeys;
using core::GamePort;
using core::Texts;

namespace {

// SPADE is also the number under which onMade registers the cursor art with the world.
enum Cursor { USUAL, SPADE };

struct Widths {
    const char* screens;
    double where, startTime, link;
};
constexpr Widths widths[] = {{coe::SCREEN_1280x720, 250, 250, 50},
                             {coe::SCREEN_800x480, 150, 215, 50},
                             {coe::SCREEN_480x320, 150, 150, 75},
                             {"", 200, 260, 50}};

// The last entry stops the search and serves every resolution not named before it, so it has to
// stay last.
const Widths& columnWidths() {
    const Widths* one = widths;
    while (*one->screens && coe::CoeConfig::RES_SUFFIX != one->screens) ++one;
    return *one;
}

// To the marker, or to its cell when it has gone.
std::string wayTo(const Value& treasure) {
    // With "p" as "12,30", "i" as "5" and "e" as "8" this gives "move 12,30|5 8".
    return "move " + treasure["p"].str() + "|" + treasure["i"].str() + " " + treasure["e"].str();
}

}  // namespace

void TanBaoUI::onMade() {
    PanelScreen::onMade();
    mv::World::inst().addCustomCursor(SPADE, core::SwfLib::common().createObject("探宝指针"));
    hearAnswer(CsKeys::ACMD_TANBAO_LIST, CsKeys::QCMD_TANBAO_LIST, {this, &TanBaoUI::onTreasures});
    // The root sends these.
    for (int request : {CsKeys::QCMD_TANBAO_GAIN, CsKeys::QCMD_TANBAO_CANCEL})
        core::GameLine::inst().client().addARetListener(request, {this, "dug", [this](Event& event) {
                                                                      // The player is told the result in any case; the
                                                                      // list is fetched again only if onDone finds that it
                                                                      // succeeded.
                                                                      const Value& result =
                                                                          static_cast<core::XDataEvent&>(event).data;
                                                                      GamePort::inst().promptResult(result);
                                                                      onDone(result);
                                                                  }});
}

void TanBaoUI::build() {
    const coe::NarrowScreenArt narrow;
    PanelScreen::build();
    // Made along with the list but not shown yet; startPicking puts it in the place of panel_.
    picking_ = art().createObject<Container>("探宝面板2");
    const Widths& columns = columnWidths();
    // The order of these columns matters: onTreasures fills them by the indices 0, 1 and 2.
    table_ =
        placeTable(*panel_, "mcHolder",
                   {{"where", Texts::text("treasure_place"), columns.where, Align::left, false, {.color = 0x00FF00}},
                    {"startTime", Texts::text("treasure_since"), columns.startTime, Align::left},
                    {"", "", columns.link, Align::left, false, {.color = 0xFFFF00, .underline = true}}},
                   coe::GridView::GVS_NO_SELECTION | coe::GridView::GVS_NO_HOVER_EFFECT);
    table_->listen(coe::ItemEvent::CLICK, {this, &TanBaoUI::onRow});
    onTap(*panel_, "btnStart", {this, &TanBaoUI::startPicking});
    onTap(*picking_, "btnCancel", {this, &TanBaoUI::cancelPicking});
}

void TanBaoUI::refresh() { ask(CsKeys::QCMD_TANBAO_LIST, {}); }

// "tq" is what has been taken and "tq_max" the limit: 3 of 10 shows 3 taken and 7 remaining.
void TanBaoUI::onTreasures(const Value& answer) {
    constexpr double second = 1000;
    treasures_ = answer["bs"];
    const int taken = answer["tq"].integer();
    fill(*panel_, {{"txtMax", answer["max"].integer()},
                   {"txtSteelCnt", taken},
                   {"txtSteelRemain", answer["tq_max"].integer() - taken}});
    fillRows(*table_, treasures_, [](coe::GridItem& row, const Value& treasure) {
        row.setText(0, core::Defs::getString("scene", treasure["e"].str(), "name") + "(" + treasure["p"].str() + ")");
        // The server's time is in seconds, while the formatter is given milliseconds.
        row.setText(1, game::Utils::formatDate(treasure["t"].num() * second));
        row.setHtmlText(2, game::UtilsStr::linked(Texts::text("qian_wang"), wayTo(treasure)));
    });
}

void TanBaoUI::onRow(coe::ItemEvent& event) {
    // Rows are filled from treasures_ in the same order, so the row's index finds its record.
    const std::string way = wayTo(treasures_[event.index]);
    hide();
    GamePort::inst().handleCommand(way);
}

// ---- a place for a new one

void TanBaoUI::startPicking() {
    // The window becomes a strip at the bottom, 420 wide and 150 high. On a screen of 1280 by 720
    // it starts at 640 - 210 = 430 and 720 - 150 = 570.
    constexpr double toTheMiddle = 210, aboveTheEdge = 150;
    GamePort& game = GamePort::inst();
    setXY(game.screenWidth() / 2 - toTheMiddle, game.screenHeight() - aboveTheEdge);
    // There it leaves the ground free, also when it is opened anew.
    SmartPositions::add(this, SmartPositions::HZ_STRETCH, SmartPositions::VT_FIX_BOTTOM, 2 * toTheMiddle, aboveTheEdge,
                        false);
    // The member reference keeps the list's panel alive while it is off the pane, so that
    // cancelPicking can put it back.
    contentPane()->remove(panel_.get());
    contentPane()->add(picking_);
    // Clears the position that an earlier picking may have left.
    fill(*picking_, {{"txtPosition", ""}});
    mv::World::inst().setCursor(SPADE);
}

void TanBaoUI::cancelPicking() {
    // Without the spade no picking is on, and the panels are already in their usual places. This
    // makes an extra call harmless.
    if (mv::World::inst().cursor() != SPADE) return;
    mv::World::inst().setCursor(USUAL);
    setCenterPosition();
    contentPane()->remove(picking_.get());
    contentPane()->add(panel_);
}

// The cursor and the list are restored before the request goes out, so they come back even if the
// server refuses the cell.
void TanBaoUI::completePicking(game::Cell cell) {
    cancelPicking();
    ask(CsKeys::QCMD_TANBAO_ADD, {this, &TanBaoUI::onDone}, cell.x, cell.y);
}

// Only code 0 fetches the list again; after a failure the shown rows stay as they are.
void TanBaoUI::onDone(const Value& result) {
    if (result["code"].integer() == 0) refresh();
}

}  // namespace ui
