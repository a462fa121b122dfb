/*
 * Drives a grid of item cells as a player would, with taps, drags and passing time, and checks
 * what it shows and reports. The Grid fixture puts a CellSprite on a simulated stage and writes
 * its click events into one string, so a test can compare both which cells answered and in what
 * order. The tests cover layout, glows, selection, dragging, scrolling and the hints of empty
 * cells.
 */
#include <gtest/gtest.h>

#include "coe/ItemEvent.h"
#include "coe/UILoader.h"
#include "core/Texts.h"
#include "game/world/JtSprite.h"
#include "support/Bag.h"
#include "support/Seen.h"

using namespace stage;
using coe::ItemEvent;
using tooltip::CellSprite;

namespace {

// A grid on the stage, and what it says.
struct Grid : test::Toolkit, test::Resources {
    // Options go straight to the CellSprite. Its events append to heard: a click on cell 3 adds "
    // 3", a double click " twice 3".
    explicit Grid(int options = 0) : Toolkit(960, 640, {"ui_common"}), cells(make<CellSprite>(options)) {
        core::Texts::init();
        game->addAt(cells, 0);
        for (Name type : {ItemEvent::CLICK, ItemEvent::DOUBLE_CLICK})
            cells->listen(type, {cells.get(), type, [this](Event& event) {
                                     heard += (event.type() == ItemEvent::CLICK ? " " : " twice ") +
                                              std::to_string(static_cast<ItemEvent&>(event).index);
                                 }});
    }
    // Asks for the position on the stage, since taps are given in stage coordinates, and aims 20
    // inside the cell. The second that passes afterwards keeps taps in a row from joining into a
    // double click.
    void tapCell(int index) {
        const Point at = cells->getCellPosition(index, true);
        tap(at.x + 20, at.y + 20);
        advance(1000);
    }
    // The animations that play over the cells.
    std::string glows() {
        std::string found;
        for (int i = 0; i < cells->count(); ++i) {
        }
        // Seen as a Container, count and at reach the display children; the grid's own count is
        // the number of cells.
        const Container& inside = *cells;
        for (int i = 0; i < inside.count(); ++i) {
            auto* glow = dynamic_cast<game::JtSprite*>(inside.at(i));
            // Animations that have stopped are passed over, so a cleared cell yields an empty
            // string even if its sprites are still children. Names come in child order, the lowest
            // first.
            if (glow && glow->playing()) found += glow->iBitmap->def()->id.substr(std::string("effect/item").size());
        }
        return found;
    }

    const Ref<CellSprite> cells;
    std::string heard;
};

}  // namespace

TEST(Cells, StandInRows) {
    Grid test;
    test.cells->create(2, 3);
    EXPECT_EQ(test.cells->count(), 6);
    EXPECT_EQ(test.cells->rowCount(), 2);
    EXPECT_EQ(test.cells->colCount(), 3);
    // Cell 5 is in column 2 of row 1. Cells stand 59.5 apart, so x is 2 * 59.5 = 119.
    EXPECT_EQ(test.cells->getCellPosition(5).x, 119);
    EXPECT_EQ(test.cells->getCellPosition(5).y, 59.5);
    // A cell includes its far edge at 58; the gap then lasts until 59.5.
    EXPECT_EQ(test.cells->getCellUnderPoint({58, 10}), 0);
    EXPECT_EQ(test.cells->getCellUnderPoint({59, 10}), -1) << "between two cells";

    auto uneven = make<CellSprite>();
    uneven->createOnPositions({{0, 0}, {58, 0}, {116, 0}, {0, 58}});
    EXPECT_EQ(uneven->colCount(), 1) << "that of the last row";
    // These cells are 58 apart without a gap, so the corner belongs to several of them and the
    // lowest index wins.
    EXPECT_EQ(uneven->getCellUnderPoint({58, 58}), 0) << "the lower one of those that touch";
}

TEST(Cells, GlowByQualityAndStars) {
    struct Case {
        const char *id, *glows;
        int quality, stars;
        int options = 0;
    };
    // The h part follows the quality and the e part the stars: 4, 5, 14 and 15 stars give e1, e2,
    // e3 and e4. Either can be absent, as with quality 10, which gives only e3. The definition's
    // eff1 and eff2 take precedence over the item's own values, and k1 does not glow at all.
    for (Case c : {Case{"i1@1", "", 0, 0},
                   {"i1@1", "/h1/e1", 2, 4},
                   {"i1@1", "", 3, 0},
                   {"i1@1", "/h9/e4", 8, 15},
                   {"i1@1", "/e3", 10, 14},
                   {"i1@1", "/h3/e2", 4, 5},
                   {"i99", "/h4/e2", 2, 1},  // whose definition says so
                   {"k1", "", 8, 15},
                   {"i1@1", "", 8, 15, CellSprite::CSS_DISABLE_EFFECT}}) {
        SCOPED_TRACE(std::string(c.id) + " " + std::to_string(c.quality));
        Grid test(c.options);
        // Has to be in the definitions before the cell is filled with i99, as the glow is chosen
        // from there.
        core::Defs::all->record("item")->set("i99", makeRecord({{"eff1", 4}, {"eff2", 2}}));
        test.cells->create(1, 1);
        test.cells->setCell(0, c.id, "", makeRecord({{"pz", c.quality}, {"xj", c.stars}}));
        std::string glows = test.glows();
        // The stars lie beneath the quality.
        std::string expected = c.glows;
        // Six characters mean that both parts are present, so they are swapped into drawing order:
        // /h1/e1 becomes /e1/h1.
        if (expected.size() == 6) expected = expected.substr(3) + expected.substr(0, 3);
        EXPECT_EQ(glows, expected);
        test.cells->clearCell(0);
        EXPECT_EQ(test.glows(), "");
    }
}

TEST(Cells, TapsSelectWhatIsThere) {
    Grid test;
    test.cells->create(1, 4);
    test.cells->setCell(1, "i31", "27");
    test.cells->setCell(2, "i32", "");
    test.cells->setCell(3, "i33", "");
    test.cells->setEnabled(2, false);
    test.cells->setLock(3, true);
    for (int i = 0; i < 4; ++i) test.tapCell(i);
    // The empty cell 0 and the disabled cell 2 stay silent; a lock does not keep cell 3 from being
    // tapped.
    EXPECT_EQ(test.heard, " 1 3");
    EXPECT_EQ(test.cells->selectedIndex(), 3);
    EXPECT_TRUE(test.cells->isLock(3));
    EXPECT_EQ(test.cells->getDesc(1), "27");
    test.cells->setEnabled(2, true);
    const Point at = test.cells->getCellPosition(2, true);
    // No time passes between these two taps, so the second is reported as a double click instead
    // of another click.
    test.tap(at.x + 5, at.y + 5);
    test.tap(at.x + 5, at.y + 5);
    EXPECT_EQ(test.heard, " 1 3 2 twice 2");

    // Not the number of filled cells, which is three, but one past the last of them. Clearing cell
    // 2 in the middle leaves it alone; clearing cell 3 lowers it by one, although cell 2 is empty
    // by then.
    EXPECT_EQ(test.cells->itemCount(), 4);
    test.cells->clearCell(2);
    EXPECT_EQ(test.cells->itemCount(), 4);
    // Clearing the selected cell drops the selection.
    EXPECT_EQ(test.cells->selectedIndex(), -1);
    test.cells->clearCell(3);
    EXPECT_EQ(test.cells->itemCount(), 3);
    test.cells->setSelectedIndex(0);
    EXPECT_EQ(test.cells->selectedIndex(), -1) << "it is empty";
    // An index on either side of the range is ignored when writing and yields the empty answer
    // when reading.
    for (int index : {-1, 4}) {
        test.cells->setCell(index, "i31");
        test.cells->setLock(index, true);
        EXPECT_EQ(test.cells->getDesc(index), "");
        EXPECT_FALSE(test.cells->isLock(index));
    }

    Grid all(CellSprite::CSS_EVENTS_EVEN_EMPTY);
    all.cells->create(1, 2);
    all.cells->setCell(0, "i31");
    all.tapCell(0);
    all.tapCell(1);
    // With this option the empty cell 1 reports its tap too, but it still does not become the
    // selection.
    EXPECT_EQ(all.heard, " 0 1");
    EXPECT_EQ(all.cells->selectedIndex(), -1);
}

TEST(Cells, FilledOnesCanBeDraggedAway) {
    Grid test;
    test.cells->create(1, 3);
    test.cells->setCell(1, "i31@1", "", makeRecord({{"rid", "i31@1"}}));
    std::string thrown;
    auto source = make<Sprite>();
    // The drop is reported to the drag source, not to the grid, and carries the record the cell
    // was filled with.
    source->listen(coe::DragDropEvent::DRAG_THREW, {source.get(), "thrown", [&](Event& event) {
                                                        auto& drag = static_cast<coe::DragDropEvent&>(event);
                                                        EXPECT_EQ(drag.dragTarget->parent(), test.cells.get());
                                                        thrown += drag.data["rid"].str();
                                                    }});
    auto drag = [&](int index) {
        const Point at = test.cells->getCellPosition(index, true);
        test.press(at.x + 20, at.y + 20);
        // The finger rests for half a second before it moves, so that this counts as picking up
        // the item.
        test.advance(500);
        test.moveTo(500, 400);
        test.release();
    };
    drag(1);
    EXPECT_EQ(thrown, "") << "there is nobody to take it from";
    test.cells->setDragSource(source.get());
    drag(0);
    EXPECT_EQ(thrown, "");
    drag(1);
    EXPECT_EQ(thrown, "i31@1");
    // The index outlasts the release, so a receiver can still ask which cell the item came from.
    EXPECT_EQ(test.cells->draggingIndex(), 1);
}

TEST(Cells, OnlyRowsInUseCanBeScrolledTo) {
    Grid test(CellSprite::CSS_SCROLLABLE);
    test.cells->create(20, 5);
    test.cells->setDisplayRows(4);
    auto shown = [&](int index) { return test.cells->getImageSprite(index)->stage() != nullptr; };
    // Four rows of five cells are on the stage at first, indices 0 to 19.
    EXPECT_TRUE(shown(19));
    EXPECT_FALSE(shown(20));
    test.cells->setCell(31, "i31", "5");
    test.cells->setLock(31, true);
    // Filling a cell further down does not extend the rows by itself; refreshScrollPane does. Cell
    // 31 is in row 6, so seven rows are then in use, up to index 34.
    EXPECT_FALSE(shown(31));
    test.cells->refreshScrollPane();
    EXPECT_TRUE(shown(34));
    EXPECT_FALSE(shown(35));
    test.cells->clearCell(31);
    test.cells->refreshScrollPane();
    // The lock belongs to the cell, not to its item, and outlasts both clearing and refreshing.
    EXPECT_TRUE(test.cells->isLock(31));
}

TEST(Cells, EmptyOnesSayWhatTheyAreFor) {
    Grid test;
    test.cells->create(1, 2);
    test.cells->setEmptyText(0, "兵器");
    test.cells->setEmptyTips(0, "可以放一件兵器");
    EXPECT_EQ(test::textsIn(test.cells.get()), "兵器");
    auto& windows = coe::WindowManager::inst();
    test.tapCell(0);
    EXPECT_EQ(test::textsIn(windows.at(0)), "可以放一件兵器");
    // A filled cell hides its empty text and shows its own tip. The hint for the empty state is
    // kept and returns after clearCell.
    test.cells->setCell(0, "x1", "", "一段文字");
    EXPECT_EQ(test::textsIn(test.cells.get()), "");
    test.tapCell(0);
    EXPECT_EQ(test::textsIn(windows.at(0)), "一段文字");
    test.cells->clearCell(0);
    test.tapCell(0);
    EXPECT_EQ(test::textsIn(windows.at(0)), "可以放一件兵器");
    test.cells->setEmptyTips(0, "");
    test.tapCell(0);
    // The tap closes the tip that was open, and without a hint no new one takes its place.
    EXPECT_EQ(windows.count(), 0);
}
