/*
 * Exercises the tree of display objects: which events adding, moving and removing raise, how
 * children are ordered and found, how boxes are measured, what lies under a point, when the stage
 * has to draw again and how clips run. Family supplies a small tree whose Diary turns events into
 * marks, so that one string shows their order. Other tests build trees of their own, many from
 * box(), a filled rectangle with a name. Several work on the one Stage::inst() and count on
 * finding there only what they have added themselves.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "stage/display/Bitmap.h"
#include "stage/display/Clip.h"
#include "stage/display/Stage.h"
#include "stage/draw/Screen.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Frames.h"
#include "stage/loop/SystemTimer.h"

using namespace stage;

namespace {

Ref<Sprite> box(double x, double y, double width, double height, std::string name = "") {
    auto sprite = make<Sprite>();
    sprite->graphics().fill(0xFF0000).rect(0, 0, width, height);
    sprite->setPosition(x, y);
    sprite->setName(std::move(name));
    return sprite;
}

void expectNear(const Rect& got, const Rect& wanted) {
    EXPECT_NEAR(got.x, wanted.x, 1e-9);
    EXPECT_NEAR(got.y, wanted.y, 1e-9);
    EXPECT_NEAR(got.width, wanted.width, 1e-9);
    EXPECT_NEAR(got.height, wanted.height, 1e-9);
}

// Writes down what the objects hear of their lives.
struct Diary : Object {
    std::string text;
    // Writes "+a " when a is added, "-a " when it is removed, ">a " when it reaches the stage and
    // "<a " when it leaves. The mark is copied into the listener, since the loop's variable is
    // gone when the event comes.
    void watch(DisplayObject* object) {
        for (auto [type, mark] : {std::pair(Event::ADDED, '+'), std::pair(Event::REMOVED, '-'),
                                  std::pair(Event::ADDED_TO_STAGE, '>'), std::pair(Event::REMOVED_FROM_STAGE, '<')})
            object->listen(type, {this, "diary", [this, mark = mark](Event& event) {
                                      text += mark + event.targetAs<DisplayObject>()->name() + " ";
                                  }});
    }
    std::string read() { return std::exchange(text, ""); }
};

struct Family : testing::Test {
    // a holds b, b holds c and d.
    Ref<Diary> diary = make<Diary>();
    Ref<Sprite> a = box(0, 0, 1, 1, "a"), b = box(0, 0, 1, 1, "b"), c = box(0, 0, 1, 1, "c"), d = box(0, 0, 1, 1, "d");
    Stage& stage = Stage::inst();
    // Builds the tree before the diary watches it, so these first additions leave no marks.
    // Listeners that a test sets through on() come after the diary's, which is why a mark stands
    // before whatever its listener brings about.
    void SetUp() override {
        a->add(b);
        b->add(c);
        b->add(d);
        for (auto& each : {a, b, c, d}) diary->watch(each.get());
    }
    void on(const Ref<Sprite>& object, Name type, std::function<void()> act) {
        object->listen(type, {object.get(), "act", [act](Event&) { act(); }});
    }
};

}  // namespace

TEST_F(Family, HearsOfTheStageParentsFirst) {
    stage.add(a);
    // Only a has got a new parent, so it alone gets a +, while all four hear of the stage, parent
    // before child.
    EXPECT_EQ(diary->read(), "+a >a >b >c >d ");
    EXPECT_EQ(d->stage(), &stage);

    // Moves inside one parent, and adding what is already there, must raise nothing. The order of
    // c and d goes dc, cd, dc, cd and ends at dc, which puts d at 0.
    b->setIndex(c.get(), 1);
    b->add(d);
    b->addAt(d, 0);
    b->swap(c.get(), d.get());
    b->reorder({1, 0});
    stage.add(a);
    EXPECT_EQ(diary->read(), "");
    EXPECT_EQ(b->indexOf(d.get()), 0);

    stage.add(c);
    EXPECT_EQ(diary->read(), "-c <c +c >c ");
    EXPECT_EQ(c->parent(), &stage);
    a->removeFromParent();
    EXPECT_EQ(diary->read(), "-a <a <b <d ");
    EXPECT_EQ(d->stage(), nullptr);
    a->removeFromParent();
    EXPECT_EQ(a->remove(c.get()), nullptr);
    EXPECT_EQ(diary->read(), "");
}

TEST_F(Family, HearsOnceWhenListenersChangeIt) {
    auto late = box(0, 0, 1, 1, "late");
    diary->watch(late.get());
    // While a hears, b has not been told yet, so late, added to b, gets its > only in its turn,
    // after b and d. The listener of b takes c out before its turn, so c hears neither > nor <.
    on(a, Event::ADDED_TO_STAGE, [&] { b->add(late); });
    on(b, Event::ADDED_TO_STAGE, [&] { b->remove(c.get()); });
    stage.add(a);
    EXPECT_EQ(diary->read(), "+a >a +late >b -c >d >late ") << "a parent hears before what was added to it";

    // Takes b from a in the middle of a's leaving. b, d and late hear < through that move and then
    // > in their new place; the round that was interrupted must not tell them < a second time.
    on(a, Event::REMOVED_FROM_STAGE, [&] { stage.add(b); });
    a->removeFromParent();
    EXPECT_EQ(diary->read(), "-a <a -b <b <d <late +b >b >d >late ");
    EXPECT_EQ(b->parent(), &stage);
}

TEST_F(Family, IsToldWholeWhenAListenerFails) {
    on(b, Event::ADDED_TO_STAGE, [] { throw Error("broken"); });
    // The error comes out of add only after c and d have heard, too, and a stays on the stage.
    EXPECT_THROW(stage.add(a), Error);
    EXPECT_EQ(diary->read(), "+a >a >b >c >d ");
    EXPECT_EQ(a->parent(), &stage);
}

TEST_F(Family, LosesTheFocusWithTheStage) {
    stage.add(a);
    std::string heard;
    on(d, Event::FOCUS_IN, [&] { heard += "in "; });
    on(d, Event::FOCUS_OUT, [&] { heard += "out "; });
    stage.setFocus(d.get());
    stage.setFocus(d.get());
    // d goes off the stage with its parent, so removing b must take the focus from d. Setting it
    // twice before counts as one "in ".
    a->remove(b.get());
    EXPECT_EQ(heard, "in out ");
    EXPECT_EQ(stage.focus(), nullptr);
    stage.setFocus(d.get());
    EXPECT_EQ(stage.focus(), nullptr) << "what is off the stage gets no keys";
}

TEST_F(Family, KeepsItsOrder) {
    auto order = [&] {
        std::string names;
        for (int i = 0; i < b->count(); ++i) names += b->at(i)->name();
        return names;
    };
    for (auto name : {"e", "f", "g"}) b->add(box(0, 0, 1, 1, name));
    EXPECT_EQ(order(), "cdefg");
    // The index counts the children without the one that moves: c is taken from cdefg, and place 3
    // in defg lies before g. An index out of range is brought to the nearest end, as -5 and 99
    // show.
    b->setIndex(c.get(), 3);
    EXPECT_EQ(order(), "defcg");
    b->setIndex(c.get(), -5);
    EXPECT_EQ(order(), "cdefg");
    b->addAt(c, 99);
    EXPECT_EQ(order(), "defgc");
    b->replace(b->find("f"), d);
    EXPECT_EQ(order(), "edgc");
    b->replace(b->find("d"), box(0, 0, 1, 1, "n"));
    EXPECT_EQ(order(), "engc");
    b->reorder({3, 2, 1, 0});
    EXPECT_EQ(order(), "cgne");
    // A new order must name each child exactly once, and nothing can go into itself or into its
    // own child. All four attempts throw and leave the children as they were.
    EXPECT_THROW(b->reorder({0, 0, 1, 2}), Error);
    EXPECT_THROW(b->reorder({0}), Error);
    EXPECT_THROW(b->add(a), Error);
    EXPECT_THROW(b->add(b), Error);
    EXPECT_EQ(order(), "cgne");
    b->removeAll();
    EXPECT_EQ(b->count(), 0);
    EXPECT_EQ(c->parent(), nullptr);
}

TEST_F(Family, IsFoundByNameAndPath) {
    b->setName("列表");
    a->setSymbol("任务");
    EXPECT_EQ(a->find("列表.c"), c.get());
    // Each part of a path is looked for among direct children only, so c, a grandchild of a, is
    // not found without the name of its parent.
    EXPECT_EQ(a->find("c"), nullptr);
    EXPECT_EQ(a->find("列表.c.x"), nullptr);
    EXPECT_EQ(a->need<Sprite>("列表.d"), d.get());
    try {
        // d is there but is no Clip. The message must give both the name that was asked for and
        // the symbol, which is set on a, one level above b.
        b->need<Clip>("d");
        FAIL();
    } catch (const Error& error) {
        EXPECT_NE(std::string(error.what()).find("任务"), std::string::npos) << error.what();
        EXPECT_NE(std::string(error.what()).find("\"d\""), std::string::npos) << error.what();
    }
}

TEST(Sizes, AreMeasuredAndWritten) {
    auto parent = make<Sprite>();
    auto child = box(10, 20, 30, 40);
    parent->add(child);
    // Mirrored, the child runs from its x of 10 to the left: 30 times 2 is 60, so its box reaches
    // from -50 to 10.
    child->setScaleX(-2);
    expectNear(parent->bounds(), {-50, 20, 60, 40});
    child->setWidth(90);
    EXPECT_EQ(child->scaleX(), -3) << "stays mirrored";
    // A scale of 0 has no sign, so the sprite has to remember that it was mirrored: a width of 30
    // later gives -1, not 1.
    child->setWidth(0);
    EXPECT_EQ(child->height(), 40);
    EXPECT_TRUE(parent->bounds().empty());
    child->setWidth(30);
    EXPECT_EQ(child->scaleX(), -1) << "even after it was nothing";

    child->setRotation(90);
    EXPECT_EQ(child->width(), 40);
    // After a quarter turn the width comes from the sprite's own height of 40, so a width of 80
    // sets scaleY to 2.
    child->setWidth(80);
    EXPECT_EQ(child->scaleY(), 2);
    EXPECT_EQ(child->height(), 30);
    child->setRotation(30);
    child->setHeight(33);
    EXPECT_NEAR(child->height(), 33, 1e-9);

    auto nothing = make<Sprite>();
    nothing->setWidth(50);
    EXPECT_EQ(nothing->scaleX(), 1);
    child->setX(NAN);
    child->setWidth(INFINITY);
    EXPECT_EQ(child->x(), 10);
}

TEST(Sizes, AreExactUnderRotation) {
    // A square turned by 45 degrees twice, through two parents, is a square again.
    auto outer = make<Sprite>(), middle = make<Sprite>();
    auto inner = box(0, 0, 10, 10);
    outer->add(middle);
    middle->add(inner);
    inner->setRotation(45);
    double diagonal = 10 * std::sqrt(2);
    expectNear(middle->bounds(), {-diagonal / 2, 0, diagonal, diagonal});
    middle->setRotation(45);
    // The corners must be carried through both turns. Turning the middle's upright box, 14.14
    // wide, by another 45 degrees would give one of 20 by 20 instead.
    expectNear(outer->bounds(), {-10, 0, 10, 10});
    expectNear(inner->boundsIn(outer.get()), {-10, 0, 10, 10});
    outer->setScaleX(3);
    expectNear(outer->boundsIn(nullptr), {-30, 0, 30, 10});
    // More corners than one box has.
    middle->add(box(0, 0, 10, 10));
    expectNear(outer->bounds(), {-10, 0, 10 + diagonal / 2, diagonal});
}

TEST(Sizes, CountMasksButNotWhatOverridesThem) {
    struct Declared : Sprite {
        double width() const override { return 500; }
    };
    auto parent = make<Sprite>();
    auto child = make<Declared>();
    child->graphics().fill(0).rect(0, 0, 100, 100);
    parent->add(child);
    EXPECT_EQ(child->width(), 500);
    EXPECT_EQ(parent->width(), 100);
    // The mask covers x 50 to 150 and y -10 to 20. Of the drawn square of 100 that leaves a part
    // 50 wide and 20 high.
    child->setMask(Rect{50, -10, 100, 30});
    EXPECT_EQ(parent->bounds(), (Rect{50, 0, 50, 20}));
    child->setMask({});
    EXPECT_EQ(parent->width(), 100);
}

// Whatever is moved and read in between, what is remembered must agree with what is worked out anew.
TEST(Sizes, StayRightThroughAnyChanges) {
    std::vector<Ref<Sprite>> all{make<Sprite>()};
    uint32_t chance = 7;
    // Uses the upper 16 bits, because the low ones of such a generator repeat soon: multiplier and
    // addend are odd, so the last bit merely alternates.
    auto pick = [&](uint32_t below) { return (chance = chance * 1664525 + 1013904223) / 65536 % below; };
    for (int i = 1; i < 40; ++i) {
        all.push_back(box(pick(50), pick(50), 5 + pick(20), 5 + pick(20)));
        all[pick(i)]->add(all[i]);
    }
    // Rebuilds the tree from its drawings, places, scales and turns, so no box remembered in the
    // old one can reach the copy. Whatever the rounds below change has to be copied here, or the
    // two trees would differ for that reason alone.
    std::function<Ref<Sprite>(const Sprite&)> copy = [&](const Sprite& from) {
        auto to = make<Sprite>();
        const Rect own = const_cast<Sprite&>(from).graphics().bounds();
        if (!own.empty()) to->graphics().fill(0).rect(own.x, own.y, own.width, own.height);
        to->setPosition(from.x(), from.y());
        to->setScaleX(from.scaleX());
        to->setRotation(from.rotation());
        for (int i = 0; i < from.count(); ++i) to->add(copy(static_cast<Sprite&>(*from.at(i))));
        return to;
    };
    for (int round = 0; round < 300; ++round) {
        auto& one = all[1 + pick(39)];
        switch (pick(4)) {
            case 0:
                one->setX(pick(100));
                break;
            case 1:
                one->setRotation(pick(8) * 45);
                break;
            case 2:
                one->setScaleX(pick(5) * 0.5 - 1.25);
                break;
            default:
                auto& other = all[pick(40)];
                if (!other->isInside(one.get())) other->add(one);
        }
        auto& read = all[pick(40)];
        Rect known = read->boundsIn(all[0].get());
        std::vector<int> way;
        for (DisplayObject* up = read.get(); up->parent(); up = up->parent()) way.push_back(up->parent()->indexOf(up));
        auto fresh = copy(*all[0]);
        DisplayObject* same = fresh.get();
        // The way was collected from the bottom up, so it is walked from its end. For the root it
        // is empty, and the loop does not run.
        for (size_t i = way.size(); i-- > 0;) same = static_cast<Container*>(same)->at(way[i]);
        expectNear(known, same->boundsIn(fresh.get()));
    }
}

TEST(Hits, GoToTheTopmostThatTakesThem) {
    Stage& stage = Stage::inst();
    auto below = box(0, 0, 100, 100), panel = make<Sprite>(), button = box(0, 0, 20, 20), label = box(10, 10, 20, 20);
    stage.add(below);
    stage.add(panel);
    panel->setPosition(50, 50);
    panel->add(button);
    panel->add(label);
    auto picture = make<Shape>();
    picture->graphics().fill(0, 0).rect(30, 0, 10, 10);
    panel->add(picture);
    auto at = [&](double x, double y) { return stage.objectAt({x, y}); };

    // On the stage button covers 50 to 70 in both directions, label 60 to 80, and picture 80 to 90
    // across and 50 to 60 down.
    EXPECT_EQ(at(5, 5), below.get());
    EXPECT_EQ(at(55, 55), button.get());
    EXPECT_EQ(at(65, 65), label.get());
    EXPECT_EQ(at(85, 55), panel.get()) << "a shape, seen or not, is a part of its parent";
    EXPECT_EQ(at(75, 55), below.get());
    EXPECT_EQ(at(300, 5), nullptr);

    label->setTakesPointer(false);
    EXPECT_EQ(at(65, 65), button.get()) << "falls through to what lies beneath";
    EXPECT_EQ(at(75, 75), panel.get()) << "or to the parent";
    panel->setTakesPointer(false);
    EXPECT_EQ(at(75, 75), below.get());
    EXPECT_EQ(at(85, 55), below.get());
    EXPECT_EQ(at(55, 55), button.get()) << "children decide for themselves";
    panel->setInsideTakesPointer(false);
    EXPECT_EQ(at(55, 55), below.get());
    panel->setTakesPointer(true);
    EXPECT_EQ(at(55, 55), panel.get());
    EXPECT_EQ(stage.objectAt({55, 55}, panel.get()), below.get());

    panel->setMask(Rect{0, 0, 10, 10});
    EXPECT_EQ(at(65, 55), below.get());
    EXPECT_FALSE(panel->hits({65, 55}));
    panel->setVisible(false);
    EXPECT_EQ(at(55, 55), below.get());
}

TEST(Hits, FollowTheDrawnShape) {
    auto sprite = make<Sprite>();
    sprite->setPosition(100, 0);
    sprite->setScaleX(-1);  // x on the stage is 100 minus x here
    struct Case {
        const char* what;
        std::function<void(Graphics&)> draw;
        std::vector<Point> hit, missed;
    };
    // Shapes within one fill cut holes into each other, while a second fill is an area of its own.
    // The point 21, 21 hits because the rounded corner of the hole does not reach it. The curve
    // has its control point at y -50, yet its top lies at (50 - 100 + 50) / 4 = 0, so 50, -5
    // misses.
    for (const Case& each : std::vector<Case>{
             {"a hole",
              [](Graphics& g) { g.fill(0, 0).rect(0, 0, 90, 90).roundRect(20, 20, 40, 40, 20); },
              {{10, 10}, {21, 21}, {0, 0}},
              {{40, 40}, {22, 40}, {90, 10}}},
             {"two areas",
              [](Graphics& g) { g.fill(0).rect(0, 0, 90, 90).fill(1).rect(20, 20, 40, 40); },
              {{40, 40}},
              {}},
             {"an ellipse",
              [](Graphics& g) { g.fill(0).ellipse(50, 50, 40, 20); },
              {{50, 50}, {12, 50}},
              {{15, 35}, {50, 71}}},
             {"a line",
              [](Graphics& g) { g.line(4, 0).moveTo(10, 10).lineTo(60, 60); },
              {{40, 41}, {10, 10}},
              {{40, 50}, {10, 40}}},
             {"a path",
              [](Graphics& g) { g.fill(0).moveTo(10, 0).lineTo(60, 0).lineTo(10, 50); },
              {{20, 20}},
              {{50, 40}}},
             {"a curve",
              [](Graphics& g) { g.fill(0).moveTo(0, 50).curveTo(50, -50, 100, 50); },
              {{50, 10}, {50, 45}},
              {{50, -5}, {10, 10}}},
             {"nothing", [](Graphics& g) { g.rect(0, 0, 50, 50); }, {}, {{10, 10}}},
         }) {
        each.draw(sprite->graphics().clear());
        for (Point point : each.hit) EXPECT_TRUE(sprite->hits({100 - point.x, point.y})) << each.what << point.x;
        for (Point point : each.missed) EXPECT_FALSE(sprite->hits({100 - point.x, point.y})) << each.what << point.x;
    }
    sprite->graphics().clear().fill(0).moveTo(0, 50).curveTo(50, -50, 100, 50);
    EXPECT_EQ(sprite->graphics().bounds(), (Rect{0, 0, 100, 50}));
    // With false the box alone decides: the point is 5, 5 in the sprite, beside the curve but
    // inside its bounds. A scale of 0 then leaves no way back from the stage to the sprite, and
    // the answer must be no.
    EXPECT_TRUE(sprite->hits({95, 5}, false));
    sprite->setScaleY(0);
    EXPECT_FALSE(sprite->hits({50, 0}, false));
}

TEST(Bitmaps, HaveTheSizeOfTheirImageOrTheirGrid) {
    auto image = make<Image>(30, 20);
    auto one = make<Bitmap>(image), other = make<Bitmap>(image);
    auto parent = make<Sprite>();
    parent->add(one);
    parent->add(other);
    Stage::inst().add(parent);
    other->setX(50);
    EXPECT_EQ(parent->bounds(), (Rect{0, 0, 80, 20}));
    EXPECT_EQ(Stage::inst().objectAt({60, 5}), parent.get());
    EXPECT_EQ(Stage::inst().objectAt({40, 5}), nullptr);

    // With a grid, setting the width changes the size and leaves the scale at 1, so the parent now
    // reaches to 50 + 100.
    other->setGrid(Rect{10, 5, 10, 10});
    other->setWidth(100);
    EXPECT_EQ(other->scaleX(), 1);
    EXPECT_EQ(parent->bounds(), (Rect{0, 0, 150, 20}));
    other->setGrid({});
    EXPECT_EQ(other->width(), 30);
    image->release();
    EXPECT_TRUE(parent->bounds().empty());
    other->setImage(make<Image>(5, 5));
    EXPECT_EQ(parent->bounds(), (Rect{50, 0, 5, 5}));
}

TEST(TheStage, DrawsOnlyWhenSomethingVisibleChanged) {
    Clock::makeVirtual();
    struct Blank : Screen, Painter {
        int width() const override { return 800; }
        int height() const override { return 600; }
        Painter& begin(uint32_t) override { return *this; }
        void end() override {}
        Ref<Image> picture() override { return {}; }
        void image(const Image&, const Rect&, const Rect&, bool) override {}
        void rectangle(const Rect&, uint32_t, double) override {}
        void pushMask(const Rect&) override {}
        void popMask() override {}
        Rect visible() const override { return {0, 0, 800, 600}; }
    };
    Stage& stage = Stage::inst();
    auto outer = box(0, 0, 50, 50), middle = box(0, 0, 50, 50), inner = box(0, 0, 50, 50);
    auto image = make<Image>(5, 5);
    inner->add(make<Bitmap>(image));
    middle->add(inner);
    outer->add(middle);
    stage.add(outer);
    stage.open(make<Blank>());
    EXPECT_EQ(stage.stageWidth(), 800);
    EXPECT_TRUE(stage.draw());

    struct Step {
        const char* what;
        std::function<void()> act;
        bool draws;
    };
    // Leaves something to draw before a frame in which a listener throws. By the time draw() is
    // asked, the frame must have drawn it already, so there is nothing left to do.
    inner->setX(7);
    Frames::each().add({&stage, "broken", [] { throw Error("broken"); }});
    EXPECT_THROW(Frames::beat(), Error);
    Clock::advance(17);
    SystemTimer::fireDue();
    EXPECT_FALSE(stage.draw()) << "a frame draws by itself, whatever fails in it";
    for (const Step& step : std::vector<Step>{
             {"nothing", [] {}, false},
             {"the same place", [&] { inner->setPosition(7, 0); }, false},
             {"a move", [&] { inner->setX(1); }, true},
             {"pixels", [&] { image->touched(); }, true},
             {"hiding", [&] { middle->setVisible(false); }, true},
             {"a move of what is hidden", [&] { middle->setX(5); }, false},
             {"a move in what is hidden", [&] { inner->setX(2); }, false},
             {"drawing in what is hidden", [&] { inner->graphics().rect(0, 0, 9, 9); }, false},
             {"showing", [&] { middle->setVisible(true); }, true},
             {"removing", [&] { middle->remove(inner.get()); }, true},
             {"a move off the stage", [&] { inner->setX(3); }, false},
             {"adding", [&] { middle->add(inner); }, true},
             {"a change and its hiding", [&] { inner->setX(4), inner->setVisible(false); }, true},
             {"the background", [&] { stage.setColor(0x123456); }, true},
         }) {
        // Each step starts from what the one before it left. The second draw() must say no, since
        // the first has used up the change.
        step.act();
        EXPECT_EQ(stage.draw(), step.draws) << step.what;
        EXPECT_FALSE(stage.draw()) << step.what;
    }
}

TEST(Clips, PlayStopAndCallBack) {
    struct Shown : Clip {
        Shown() : Clip(3) {}
        std::string frames;
        void showFrame(int frame) override { frames += std::to_string(frame); }
    };
    auto clip = make<Shown>();
    Frames::beat();
    clip->play();
    for (int i = 0; i < 4; ++i) Frames::beat();
    // The clip starts at frame 1 and each beat shows the next one, so four beats give 2, 3, 1 and
    // 2.
    EXPECT_EQ(clip->frames, "2312");
    clip->gotoAndStop(99);
    Frames::beat();
    EXPECT_EQ(clip->currentFrame(), 3);
    EXPECT_TRUE(Frames::each().empty());
    clip->gotoAndStop(-1);
    EXPECT_EQ(clip->currentFrame(), 1);

    std::string called;
    // Moves the clip away from frame 2 while its listeners are being called, so the second one for
    // that frame must not run.
    clip->onFrame(2, [&] {
        called += "a";
        clip->gotoAndPlay(3);
    });
    clip->onFrame(2, [&] { called += "never"; });
    clip->onFrame(3, [&] {
        called += "b";
        clip->stop();
    });
    clip->frames.clear();
    clip->play();
    for (int i = 0; i < 4; ++i) Frames::beat();
    EXPECT_EQ(called, "ab");
    EXPECT_EQ(clip->frames, "23");
    EXPECT_FALSE(clip->playing());

    clip->play();
    Weak<Clip> watched(clip.get());
    clip = nullptr;
    EXPECT_FALSE(watched) << "playing keeps no clip alive";
    Frames::beat();
    EXPECT_TRUE(Frames::each().empty());
}

// With many children the tree remembers their boxes; every kind of change has to reach these.
TEST(Tree, FindsTheRightOneOfManyChildren) {
    Stage& stage = Stage::inst();
    auto parent = make<Sprite>();
    stage.add(parent);
    for (int i = 0; i < 40; ++i) parent->add(box(i * 10, 0, 10, 10, std::to_string(i)));
    // Box i covers 10 * i to 10 * i + 10, so x 125 falls into 12. Swapping, setIndex and reorder
    // change the order but no place, so the same names must still be found.
    auto at = [&](double x) {
        DisplayObject* object = stage.objectAt({x, 5});
        return object ? object->name() : "none";
    };
    EXPECT_EQ(at(125), "12");
    parent->swap(parent->at(3), parent->at(12));
    EXPECT_EQ(at(125), "12");
    parent->setIndex(parent->at(0), 39);
    EXPECT_EQ(at(5), "0");
    std::vector<int> backwards;
    for (int i = 40; i-- > 0;) backwards.push_back(i);
    parent->reorder(backwards);
    EXPECT_EQ(at(385), "38");
    // From here on the boxes themselves change: 7 leaves a gap at 70, 8 shrinks to 80 to 85, so 87
    // is free, and 20 goes without disturbing 21.
    parent->find("7")->setX(1000);
    EXPECT_EQ(at(1005), "7");
    EXPECT_EQ(at(75), "none");
    parent->find("8")->setWidth(5);
    EXPECT_EQ(at(87), "none");
    parent->remove(parent->find("20"));
    EXPECT_EQ(at(205), "none");
    EXPECT_EQ(at(215), "21");
}
