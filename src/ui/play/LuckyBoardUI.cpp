/*
 * Lays out six by six prize cells and plays the turns on them. setData keeps the board and opens
 * or updates the window, and deal fills the cells from it. In a turn, play sends the request and
 * starts the walk before the result is known; onOutcome then gives the walk its target, and
 * onArrived ends it. used_ and total_ decide whether the button comes back after a turn.
 */
#include "ui/play/LuckyBoardUI.h"

#include "core/Defs.h"
#include "core/GameLine.h"
#include "core/ports/GamePort.h"
#include "stage/loop/Clock.h"
#include "tooltip/TooltipManager.h"
#include "ui/panels.h"

namespace ui {

using coe::CoeConfig;
using core::CsKeys;

namespace {

constexpr int side = 6, cellCount = side * side, leastSteps = 25;
constexpr int comesFromTheRight = 2;  // after a straight step

// Where the first cell stands on a screen, how far apart the cells are, and how much the cells and
// the frame are scaled.
struct Grid {
    const char* screen;
    double x, y, pitch, scale;
};
constexpr Grid grids[] = {
    {coe::SCREEN_960x540, 44, 70, 50, 1}, {coe::SCREEN_800x480, 40, 65, 47, 1}, {coe::SCREEN_480x320, 40, 41, 39, .7}};
constexpr Grid usual{"", 33, 69, 69, 1};

// A resolution without an entry of its own gets the usual measures.
const Grid& grid() {
    for (const Grid& one : grids)
        if (CoeConfig::RES_SUFFIX == one.screen) return one;
    return usual;
}

// With the usual grid, cell {2, 1} stands at 33 + 2 * 69 = 171 and 69 + 1 * 69 = 138. Cells and
// frame both use this, so they stay aligned.
Point placeOf(Cell cell) { return {grid().x + cell.x * grid().pitch, grid().y + cell.y * grid().pitch}; }

}  // namespace

void LuckyBoardUI::onMade() {
    Screen::onMade();
    walk_ = make<BoardWalk>(BoardWalk::Rules{side, side, leastSteps, comesFromTheRight},
                            Delegate<void()>{this, &LuckyBoardUI::showFrame},
                            Delegate<void()>{this, &LuckyBoardUI::onArrived});
    hear(CsKeys::ACMD_XYLP_TURN, {this, &LuckyBoardUI::onOutcome});
    // The servers deal anew by themselves.
    core::GameLine::inst().client().addARetListener(CsKeys::QCMD_XYLP_RESET, {this, &LuckyBoardUI::onReset});
}

void LuckyBoardUI::build() {
    panel_ = art().createObject<Container>("幸运轮盘");
    contentPane()->add(panel_);
    setSize(panel_->width(), panel_->height());
    setCenterPosition();
    addCells();
    closeWith(panel_->need<DisplayObject>("x_btn"), true);
    onTap(*panel_, "play_btn", {this, &LuckyBoardUI::play});
}

// Icons are stored row by row, and deal relies on that order: item i goes to icons_[i].
void LuckyBoardUI::addCells() {
    constexpr double border = 4;
    for (int i = 0; i < cellCount; ++i) {
        auto cell = art().createObject<Container>("格子");
        auto icon = make<coe::UILoader>();
        icon->setScaleContent(true);
        icon->setPosition(border, border);
        icon->setWidth(cell->width() - 2 * border);
        icon->setHeight(cell->height() - 2 * border);
        cell->add(icon);
        // Index 8 is column 8 % 6 = 2 in row 8 / 6 = 1.
        const Point place = placeOf({i % side, i / side});
        cell->setPosition(place.x, place.y);
        cell->setScaleX(grid().scale);
        cell->setScaleY(grid().scale);
        panel_->add(cell);
        icons_.push_back(icon);
    }
    // Added after the cells, so that it is drawn above them.
    frame_ = art().createObject("选中框框");
    frame_->setScaleX(grid().scale);
    frame_->setScaleY(grid().scale);
    panel_->add(frame_);
}

// Here "rst" is the number of turns on a new board; in an outcome it is the number still left.
void LuckyBoardUI::setData(const Value& board) {
    board_ = board;
    total_ = board["rst"].integer();
    used_ = 0;
    isShowing() ? update() : show();
}

// Items are gathered from "iid1" to "iid36" and close up over gaps: with only "iid1" and "iid3",
// they land in cells 0 and 1. The resize pads the list with empty names, so that the remaining
// cells are cleared.
void LuckyBoardUI::deal() {
    std::vector<std::string> items;
    for (int i = 1; i <= cellCount; ++i)
        if (const std::string item = board_["iid" + std::to_string(i)].str(); !item.empty()) items.push_back(item);
    items.resize(cellCount);
    for (int i = 0; i < cellCount; ++i) {
        coe::UILoader* icon = icons_[i].get();
        // An earlier deal may have left a tooltip here, which would otherwise stay on a cell that
        // is now empty.
        tooltip::TooltipManager::inst().unmount(icon);
        if (items[i].empty()) {
            icon->clear();
            continue;
        }
        icon->setIconSrc(items[i]);
        tooltip::TooltipManager::inst().mountItem(icon, core::Defs::getDef("item", items[i]));
    }
    panel_->need<DisplayObject>("txt_cz")->setVisible(false);
    walk_->placeAt({Chance::between(0, side - 1), Chance::between(0, side - 1)});
    setPlayable(true);
    showTurns();
}

void LuckyBoardUI::setPlayable(bool playable) {
    auto* button = panel_->need<Clip>("play_btn");
    button->setTakesPointer(playable);
    button->gotoAndStop(playable ? 1 : 2);
}

// The button is locked before the request goes out, so that a second tap cannot start another
// turn. If no answer is awaited afterwards, the button is given back and no walk starts.
void LuckyBoardUI::play() {
    setPlayable(false);
    askUncovered(CsKeys::QCMD_XYLP_TURN, {this, &LuckyBoardUI::onPlayed});
    if (!waits(CsKeys::QCMD_XYLP_TURN)) return setPlayable(true);
    // The lever goes down and up once.
    if (auto* start = panel_->need<Container>("play_btn")->find<Container>("start"))
        if (auto* lever = start->find<Clip>("laDong")) {
            // At its last frame the lever returns to the first and stops there, instead of playing
            // over and over.
            lever->onFrame(lever->frameCount(), [lever] { lever->gotoAndStop(1); });
            lever->gotoAndPlay(1);
        }
    walk_->start();
}

// A code of 0 changes nothing here: the walk goes on until onOutcome aims it. Any other code ends
// the walk, and the button stays locked only for the two codes below.
void LuckyBoardUI::onPlayed(const Value& result) {
    // With these the board has no more turns, until it is dealt anew.
    constexpr int over = 1, noneLeft = 2;
    const int code = result["code"].integer();
    if (code != 0) stopWalk(code != over && code != noneLeft);
}

// With 5 turns in all and 3 left, used_ becomes 2. A target that the walk does not accept ends the
// turn at once, and the button comes back if turns are left.
void LuckyBoardUI::onOutcome(const Value& outcome) {
    used_ = total_ - outcome["rst"].integer();
    showTurns();
    panel_->need<DisplayObject>("txt_cz")->setVisible(used_ == total_);
    if (!walk_->aim(outcome["ind"].integer())) stopWalk(used_ != total_);
}

void LuckyBoardUI::onArrived() { stopWalk(used_ != total_); }

void LuckyBoardUI::stopWalk(bool canPlay) {
    walk_->stop();
    setPlayable(canPlay);
}

void LuckyBoardUI::onReset(core::XDataEvent& event) {
    core::GamePort::inst().promptResult(event.data);
    // Before the window is built there are no icons or panel for deal to fill.
    if (event.data["code"].integer() == 0 && built()) deal();
}

// An outcome that is known is still walked to.
void LuckyBoardUI::onLineLost() {
    if (walk_->running() && !walk_->aimed()) stopWalk(true);
}

void LuckyBoardUI::showFrame() {
    // The walk is made in onMade, but the frame only in build.
    if (!frame_) return;
    const Point place = placeOf(walk_->cell());
    frame_->setPosition(place.x, place.y);
}

// Each number has two clips, whose frame 1 stands for digit 0: 37 sends the tens to frame 4 and
// the units to frame 8. Numbers are held within 0 to 99, as there are only two digits.
void LuckyBoardUI::showTurns() {
    static constexpr int most = 99;
    const auto show = [this](const char* tens, const char* units, int number) {
        number = std::clamp(number, 0, most);
        panel_->need<Clip>(tens)->gotoAndStop(number / 10 + 1);
        panel_->need<Clip>(units)->gotoAndStop(number % 10 + 1);
    };
    show("current1", "current2", used_);
    show("total1", "total2", total_);
}

}  // namespace ui
