/*
 * Checks what is drawn around the figures of the world: the label with name and title, the row of
 * signs and the shadow. Results are read from pixels, bounds and positions rather than from the
 * values that were set. Label and shadow need a world with an owner standing in it; the row of
 * signs is laid out by itself.
 */
#include <gtest/gtest.h>

#include "game/world/JtBitmap.h"
#include "game/world/addin/Label.h"
#include "game/world/addin/Shadow.h"
#include "game/world/addin/SignContainer.h"
#include "game/world/thing/CritterBase.h"
#include "support/Figures.h"
#include "support/PlainWorld.h"
#include "support/Post.h"
#include "support/TestStage.h"

using namespace test;

namespace {

// The owner has to be in view, because a label draws a new text at once only then; otherwise the
// text waits for update().
struct ALabel : testing::Test {
    TestStage test{400, 300};
    Ref<PlainWorld> world = make<PlainWorld>();
    Ref<Label> label = make<Label>();

    void SetUp() override {
        world->create();
        world->resize(400, 300);
        world->enterScene("scene", "maps/a");
        world->setViewPos(400, 200);
        label->iOwner = world->addThing<Post>("post", "", 1, -1, {35, 35}, {});
        ASSERT_TRUE(label->iOwner->inView());
        label->setColor("#80FF4D");
        label->setTitleColor("#CCFFCC");
    }
    // In pixels of the bitmap, not relative to the owner.
    Rect drawn() const { return label->bitmapData()->visibleBounds(); }
    // Thin strokes have hardly a pixel of the pure colour.
    bool shows(uint32_t color) const {
        const Image& image = *label->bitmapData();
        for (int y = 0; y < image.height(); ++y)
            for (int x = 0; x < image.width(); ++x)
                if (isNear(image.pixel(x, y), 0xFF000000 | color)) return true;
        return false;
    }
    // Compares the four channels one by one, alpha included. A tolerance of 40 still keeps the
    // colours of name and title apart: their reds are 0x80 and 0xCC, 76 from each other.
    static bool isNear(uint32_t a, uint32_t b) {
        for (int shift = 0; shift < 32; shift += 8)
            if (std::abs(int(a >> shift & 255) - int(b >> shift & 255)) > 40) return false;
        return true;
    }
};

}  // namespace

TEST_F(ALabel, showsNameAndTitleInTheirColours) {
    // The bitmap is 200 wide and starts at -100, so a name around pixel 100 is centred on the
    // owner.
    EXPECT_EQ(label->x(), -100);
    EXPECT_TRUE(drawn().empty());
    label->setText("Wang");
    Rect name = drawn();
    EXPECT_FALSE(name.empty());
    EXPECT_NEAR(name.x + name.width / 2, 100, 2);
    int height = label->contentHeight();
    EXPECT_GE(height, name.bottom());
    EXPECT_TRUE(shows(0x80FF4D));
    // This dark colour comes with the text without having been set.
    EXPECT_TRUE(shows(0x3D1F10));
    EXPECT_FALSE(shows(0xCCFFCC));

    label->setNameAndTitle("Wang", "the Smith");
    EXPECT_TRUE(shows(0xCCFFCC));
    // The title stands on a line of its own below the name.
    EXPECT_GT(drawn().bottom(), name.bottom() + 8);
    EXPECT_GT(label->contentHeight(), height + 8);

    label->setColor("#ff0000");
    EXPECT_TRUE(shows(0xFF0000));
    EXPECT_FALSE(shows(0x80FF4D));
    label->setText("W[color=#0000ff]an[/color]g");
    EXPECT_TRUE(shows(0xFF0000) && shows(0x0000FF));

    label->setText("b");
    double letter = drawn().width;
    // Drawn as three characters, not taken for a tag: hence more than twice as wide as the letter.
    label->setText("<b>");
    EXPECT_GT(drawn().width, letter * 2);

    label->setText("");
    EXPECT_TRUE(drawn().empty());
    EXPECT_EQ(label->contentHeight(), 0);
}

TEST_F(ALabel, writesALongNameSmaller) {
    label->setText("Who has a name of more than two hundred pixels");
    // Free pixels on both sides prove that the name was shrunk and not cut off at the edge.
    EXPECT_GT(drawn().x, 0);
    EXPECT_LT(drawn().right(), 200);
}

TEST_F(ALabel, waitsUntilItsOwnerIsSeen) {
    label->setText("Wang");
    Rect before = drawn();
    // Takes the owner out of view, so the next text is kept but not drawn.
    label->iOwner->setPathPosition({59, 0});
    label->setText("Wang Xiaoming");
    EXPECT_EQ(drawn(), before);
    EXPECT_TRUE(label->update());
    EXPECT_GT(drawn().width, before.width);
    // Nothing is waiting any more, so there is nothing to draw.
    EXPECT_FALSE(label->update());
}

TEST_F(ALabel, withoutColoursTakesThatOfItsFormat) {
    auto plain = make<Label>();
    plain->iOwner = label->iOwner;
    plain->setText("Wang");
    // The helpers look at the fixture's label, so the new one takes its place.
    label = plain;
    EXPECT_TRUE(shows(0x80FF4D));
}

TEST(ARowOfSigns, HasOneOfEachNameSideBySide) {
    auto row = make<SignContainer>();
    auto add = [&](const std::string& name, double left, double width) {
        auto sign = make<Sprite>();
        sign->setName(name);
        sign->graphics().fill(0).rect(left, 0, width, 10);
        row->add(sign);
        return sign;
    };
    auto team = add("team", -10, 20);
    EXPECT_EQ(row->x(), 0);
    EXPECT_EQ(team->x(), 0);
    auto task = add("task", 0, 30);
    // Each sign takes its width and a gap of 3: 23 + 33 = 56, and the row starts half of that to
    // the left. The team's drawing begins at -10, so x = 10 puts its left edge at 0; the task
    // follows at 20 + 3.
    EXPECT_EQ(row->x(), -28);
    EXPECT_EQ(team->x(), 10);
    EXPECT_EQ(task->x(), 23);

    // A second sign of the same name replaces the first and goes to the end: the task moves to 0,
    // the team to 30 + 3.
    auto otherTeam = add("team", 0, 20);
    EXPECT_EQ(row->count(), 2);
    EXPECT_EQ(task->x(), 0);
    EXPECT_EQ(otherTeam->x(), 33);
    EXPECT_FALSE(row->remove("guide"));
    EXPECT_EQ(row->x(), -28);
    EXPECT_EQ(row->remove("task"), task);
    // A single sign is not centred by its width; row and sign both go back to 0.
    EXPECT_EQ(row->x(), 0);
    EXPECT_EQ(otherTeam->x(), 0);
}

TEST(AShadow, FollowsTheAnimationItIsGiven) {
    TestStage test{400, 300};
    auto world = make<PlainWorld>();
    test.stage.add(world);
    world->create();
    world->resize(400, 300);
    world->enterScene("scene", "maps/a");
    world->setViewPos(400, 200);

    // Each action gets a width of its own, so the shadow's width tells which action it was taken
    // from.
    auto action = [](int index, int width) {
        return jta::Action{.index = index, .directions = {{5, {block(-width / 2, 0, width, 10)}}}};
    };
    // Both figures have action 15, 50 wide, but only the horse gets 16, 70 wide. The 20 of
    // standing and walking must never show up in the shadow.
    std::vector<jta::Action> still{action(AniDef::STAND, 20), action(AniDef::WALK, 20), action(15, 50)}, moving = still;
    moving.push_back(action(16, 70));
    setFigure("horse", moving);
    setFigure("ox", still);
    auto* rider = world->addThing<CritterBase>("rider", "nobody", 1, -1, {35, 35}, {});
    auto shadow = make<Shadow>();
    shadow->iOwner = rider;
    shadow->create();
    EXPECT_EQ(shadow->bounds(), (Rect{-20, -10, 40, 20}));

    auto mount = make<JtBitmap>();
    // With an animation the shadow uses action 15 for standing and 16 for walking. The ox has no
    // 16, so its shadow stays at 50 when it walks.
    for (auto [source, walking] : {std::pair("horse", 70), std::pair("ox", 50)}) {
        mount->setSource(source);
        shadow->setUseAnimation(mount.get());
        auto widthIn = [&](int action, double width) {
            // Only the action changes here; the shadow has to notice it by itself within the next
            // frames.
            mount->settings()->action = action;
            return test.until([&] { return shadow->bounds().width == width; }, 1000);
        };
        EXPECT_TRUE(widthIn(AniDef::STAND, 50));
        EXPECT_TRUE(widthIn(AniDef::WALK, walking));
    }
    // Without an animation the shadow returns to its plain size of 40 by 20.
    shadow->setUseAnimation(nullptr);
    test.frames(2);
    EXPECT_EQ(shadow->bounds(), (Rect{-20, -10, 40, 20}));
}
