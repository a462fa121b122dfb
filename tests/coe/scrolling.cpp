#include <gtest/gtest.h>

#include <cmath>

#include "coe/CoeConfig.h"
#include "coe/ScrollPane.h"
#include "support/TestStage.h"

using namespace coe;

namespace {

constexpr double seen = 300, content = 1000;

// A pane of 200 × 300 at (100, 100) with ten rows of 100 pixels each.
struct Scrolling : testing::Test {
    test::TestStage test;
    Ref<Sprite> rows = make<Sprite>();
    Ref<ScrollPane> pane;
    int taps = 0;

    void SetUp() override {
        CoeConfig::TOUCH_SCROLL_HOLD_AREA = 15;
        for (int i = 0; i < 10; ++i) {
            auto row = make<Sprite>();
            row->graphics().fill(i % 2 ? 0x205060 : 0x307080).rect(0, 0, 200, content / 10);
            row->setY(i * content / 10);
            row->listen(PointerEvent::CLICK, {row.get(), "tap", [this](Event&) { ++taps; }});
            rows->add(row);
        }
        pane = make<ScrollPane>(rows);
        pane->setPosition(100, 100);
        pane->setWidth(200);
        pane->setHeight(seen);
        pane->refresh();
        test.stage.add(pane);
        test.frames(2);
    }
    double holder() { return rows->parent()->y(); }
    // Where the content is seen.
    double shown() { return rows->toStage({}).y - 100; }
};

}  // namespace

TEST_F(Scrolling, Explore) {
    test.byTouch = true;
    test.press(200, 350);
    for (int i = 1; i <= 30; ++i) {
        test.advance(10);
        test.moveTo(200, 350 - i * 5);
        printf("%d finger %d shown %.1f holder %.1f\n", i, -i * 5, shown(), holder());
    }
    test.release();
    for (int i = 0; i < 40; ++i) {
        test.frames(1);
        printf("t%d shown %.1f perc %.2f v %.0f\n", i, shown(), pane->yPerc(), pane->vSpeed());
    }
    FAIL();
}
