/*
 * Runs a draw on a board of prizes, from the button to the message about what was won. draw() asks
 * the server, onDrawn starts the walk of the frame without an aim, and the next board gives the
 * aim through onOutcome. When the frame arrives, finish() shows the prize and end() frees the
 * buttons and tells the result that was held back. The grant has to come before its board, as a
 * board that finds no walk running is simply shown.
 */
#include "ui/zhiyin/SignBoard.h"

#include "coe/CoeConfig.h"
#include "core/CsKeys.h"
#include "core/Defs.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/utils/UtilsStr.h"
#include "ui/items.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;
using core::GamePort;
using tooltip::CellSprite;

namespace {
constexpr int rows = 3, columns = 6, leastSteps = 20;

// Cells count from 0 but the fields from 1: cell 0 is in "iid1" and cell 17, the last of three
// rows of six, in "iid18".
std::string itemOf(const Value& board, int cell) { return board["iid" + std::to_string(cell + 1)].str(); }

Ref<CellSprite> addCells(Container& panel, const char* corner, int rows, int columns) {
    const double gap = coe::CoeConfig::RES_SUFFIX == coe::SCREEN_960x540 ? 8 : 5;
    auto cells = make<CellSprite>(CellSprite::CSS_HAND_CURSOR);
    auto* place = panel.need<DisplayObject>(corner);
    // Where the art is made for a smaller screen the cells are smaller, too.
    const double room = place->width() / columns - gap - 1.5;
    // With a place 300 wide, 6 columns and a gap of 8, room is 50 - 8 - 1.5 = 40.5; a grid size of
    // 54 would be scaled by 0.75. The limit of 1 keeps cells from growing in a wide place.
    cells->setGridScale(std::min(1.0, room / cells->gridSize()));
    cells->create(rows, columns, gap, gap);
    place->setVisible(false);
    cells->setPosition(place->x(), place->y());
    panel.addAt(cells, panel.indexOf(place) + 1);
    return cells;
}
}  // namespace

void SignBoard::onMade() {
    cells_ = addCells(*panel_, "icon1", rows, columns);
    prize_ = addCells(*panel_, "icon", 1, 1);
    frame_ = core::SwfLib::createObject("选中框框", "mall");
    frame_->setWidth(cells_->gridSize());
    frame_->setHeight(cells_->gridSize());
    panel_->add(frame_);
    walk_ = make<BoardWalk>(BoardWalk::Rules{columns, rows, leastSteps}, Delegate<void()>{this, &SignBoard::showFrame},
                            Delegate<void()>{this, &SignBoard::finish});
    showFrame();
    onTap(*panel_, "btnEnterPrize", {this, "free", [this](Event&) { draw(free); }});
    onTap(*panel_, "btnMoneyPrize",
          {this, "paid",
           [this](Event&) { GamePort::inst().confirm(core::Texts::text("prize_txt1"), [this] { draw(paid); }); }});
    hear(CsKeys::ACMD_SIGN_PRIZE, {this, &SignBoard::onBoard});
}

void SignBoard::setButtons(bool enabled) {
    for (const char* name : {"btnEnterPrize", "btnMoneyPrize"}) {
        auto* button = panel_->need<Clip>(name);
        button->setTakesPointer(enabled);
    }
}

void SignBoard::draw(Draw kind) {
    // One draw at a time: neither while an answer is awaited nor while the frame walks, since
    // result_ and outcome_ hold a single draw.
    if (waits() || walk_->running()) return;
    setButtons(false);
    askUncovered(CsKeys::QCMD_SIGN_PRIZE, {this, &SignBoard::onDrawn}, int(kind));
    // Without a line nothing was asked.
    if (!waits()) setButtons(true);
}

void SignBoard::prompt(int request, const Value& result) {
    // A failure is told at once. A success is kept in result_ by onDrawn and told by end().
    if (result["code"].integer() != 0) Asking::prompt(request, result);
}

void SignBoard::onDrawn(const Value& result) {
    if (result["code"].integer() != 0) return setButtons(true);
    result_ = result;
    // The board that came with the last draw gave the aim but was not put into the cells. It is
    // shown now, before the next walk, and then forgotten so that the coming outcome can take its
    // place.
    if (outcome_.record()) showItems(outcome_);
    outcome_ = {};
    prize_->clearAll();
    fill(*panel_, {{"txtFree", ""}});
    walk_->start();
}

// The first board after a granted draw is its outcome.
void SignBoard::onBoard(const Value& board) {
    if (!walk_->running()) {
        outcome_ = {};
        return showItems(board);
    }
    // Once the walk has its aim, a further board must not change it. The latest one waits in
    // newer_ until end() shows it.
    if (walk_->aimed())
        newer_ = board;
    else
        onOutcome(board);
}

void SignBoard::onOutcome(const Value& outcome) {
    outcome_ = outcome;
    // If the walk does not accept the aim, finish() would not be reached, so the draw ends here
    // and the buttons come back.
    if (!walk_->aim(outcome["ind"].integer())) end();
}

void SignBoard::showItems(const Value& board) {
    for (int i = 0; i < cells_->count(); ++i) {
        const std::string item = itemOf(board, i);
        item.empty() ? cells_->clearCell(i) : showItem(*cells_, i, item);
    }
}

void SignBoard::showFrame() {
    // With six columns cell 7 lies one to the right of and one below cell 0, so a single
    // difference gives the step in both directions, gaps included.
    const Point first = cells_->getCellPosition(0), next = cells_->getCellPosition(columns + 1);
    const Cell cell = walk_->cell();
    frame_->setPosition(cells_->x() + cell.x * (next.x - first.x), cells_->y() + cell.y * (next.y - first.y));
}

void SignBoard::finish() {
    // "ind" counts from 0 like the cells: 4 stands for "iid5". Without an item there the prize
    // cell stays empty, but the draw still ends.
    const std::string item = itemOf(outcome_, outcome_["ind"].integer());
    if (!item.empty()) {
        showItem(*prize_, 0, item);
        fill(*panel_, {{"txtFree", core::Defs::getString("item", game::UtilsStr::getIdFromRid(item), "name")}});
    }
    end();
}

void SignBoard::end() {
    walk_->stop();
    setButtons(true);
    // The result is taken out before it is told, so a later end() cannot tell it again.
    if (const Value result = std::exchange(result_, {}); result.record()) GamePort::inst().promptResult(result);
    if (const Value board = std::exchange(newer_, {}); board.record()) {
        // The newer board replaces the outcome; if that were kept, the next draw would put the
        // older items back.
        outcome_ = {};
        showItems(board);
    }
    tell(CsKeys::QCMD_QUERY_ATTR, 1);
}

// An outcome that is known is shown all the same.
void SignBoard::onLineLost() {
    // The aim comes only with a board. A walk that has none is stopped and its result dropped,
    // while one that has it goes on to finish().
    if (walk_->running() && walk_->aimed()) return;
    walk_->stop();
    result_ = {};
    setButtons(true);
}

}  // namespace ui
