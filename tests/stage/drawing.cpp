/*
 * Paints display objects and compares single pixels with colours worked out by hand. Many pictures
 * are made twice, by the painter of a MemoryScreen and by Image::draw, and both must come out
 * alike. Other tests look at how the screen's painter handles textures, and at when cached
 * pictures and the stage are drawn again. The stage tests that depend on time use the virtual
 * Clock, which moves only where a test advances it.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "stage/display/Bitmap.h"
#include "stage/display/Sprite.h"
#include "stage/display/Stage.h"
#include "stage/draw/MemoryScreen.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Frames.h"
#include "stage/loop/SystemTimer.h"
#include "support/TestStage.h"

using namespace stage;

namespace {
// Opacity is in the highest byte, here and in images, while graphics().fill and Painter::rectangle
// take 0xRRGGBB with the opacity as a number of its own.
constexpr uint32_t red = 0xFFFF0000, green = 0xFF00FF00, white = 0xFFFFFFFF, black = 0xFF000000;

// What a screen and an image in memory show of an object; they must agree.
struct Views {
    Ref<Image> screen, memory;

    Views(DisplayObject& object, int width, int height, uint32_t ground) {
        auto display = make<MemoryScreen>(width, height);
        object.paint(display->begin(ground));
        display->end();
        screen = display->picture();
        memory = make<Image>(width, height, ground);
        auto holder = make<Sprite>();
        // An object without a parent goes into a holder for the second picture, so that its own
        // position, scale, blend mode and opacity count as they do on the screen. The holder lets
        // go of it at the end, so the caller can change the object and view it again.
        if (object.parent())
            memory->draw(object, {.matrix = object.matrix()});
        else {
            holder->add(&object);
            memory->draw(*holder);
            holder->remove(&object);
        }
    }
    // Compares red, green and blue one by one and leaves out the opacity. The tolerance of 2 steps
    // in 255 lets the two ways of painting round differently.
    void expect(int x, int y, uint32_t color, const std::string& what, int tolerance = 2) const {
        for (const auto& [name, image] : {std::pair("screen", screen), {"memory", memory}})
            for (int shift = 0; shift < 24; shift += 8)
                EXPECT_NEAR(image->pixel(x, y) >> shift & 255, color >> shift & 255, tolerance)
                    << what << " on the " << name << " at " << x << ", " << y << std::hex << ": " << image->pixel(x, y);
    }
};

Ref<Sprite> box(double x, double y, double width, double height, uint32_t color, double alpha = 1) {
    auto made = make<Sprite>();
    made->graphics().fill(color & 0xFFFFFF, alpha).rect(x, y, width, height);
    return made;
}

// Counts how often it is really drawn.
class Probe : public DisplayObject {
public:
    int paints = 0;
    // Reports a change though nothing looks different, so that a test can tell by the count alone
    // whether a picture was made again.
    void touch() { changed(false); }

protected:
    Rect ownBounds() const override { return {0, 0, 4, 4}; }
    void paintOwn(Painter& painter) override {
        ++paints;
        painter.rectangle(ownBounds(), 0xFF0000, 1);
    }
};
}  // namespace

TEST(Painting, BlendsByEveryMode) {
    // Grey 192, half transparent, over (128, 64, 32).
    const std::pair<Blend, uint32_t> cases[] = {{Blend::normal, 0xFFA08070},
                                                {Blend::add, 0xFFE0A080},
                                                {Blend::multiply, 0xFF70381C},
                                                {Blend::screen, 0xFFB08874}};
    // Worked out for red, 192 at half strength over 128: normal gives (192 + 128) / 2 = 160 and
    // add 128 + 96 = 224. Multiply gives the mean of 128 and 192 * 128 / 255 = 96, which is 112,
    // and screen the mean of 128 and 192 + 128 - 96 = 224, which is 176.
    for (const auto& [blend, expected] : cases) {
        std::string name = "mode " + std::to_string(int(blend));
        auto shape = box(0, 0, 4, 4, 0xC0C0C0, 0.5);
        shape->setBlend(blend);
        Views(*shape, 4, 4, 0xFF804020).expect(1, 1, expected, name + ", shape");

        // The result must not depend on where the half opacity lies: in the fill, in the image's
        // pixels or in the object's alpha.
        auto bitmap = make<Bitmap>(make<Image>(4, 4, 0x80C0C0C0));
        bitmap->setBlend(blend);
        Views(*bitmap, 4, 4, 0xFF804020).expect(1, 1, expected, name + ", image");

        auto faded = make<Bitmap>(make<Image>(4, 4, 0xFFC0C0C0));
        faded->setBlend(blend);
        faded->setAlpha(0.5);
        Views(*faded, 4, 4, 0xFF804020).expect(1, 1, expected, name + ", faded image");

        if (blend == Blend::normal) continue;
        // What lies on top of each other is blended with the ground as one.
        auto group = make<Sprite>();
        // The opaque grey hides the white completely, so the group must look like the grey alone.
        // Blended one after the other, the white would change the ground first.
        group->add(box(0, 0, 4, 4, 0xFFFFFF));
        group->add(box(0, 0, 4, 4, 0xC0C0C0));
        group->setBlend(blend);
        group->setAlpha(0.5);
        Views(*group, 4, 4, 0xFF804020).expect(1, 1, expected, name + ", group");
    }
}

TEST(Painting, TransformsColours) {
    struct Case {
        ColorTransform outer, inner;
        uint32_t expected;
    };
    const Case cases[] = {
        {{}, {.red = 0.5}, 0xFF643296},                                       // darker
        {{}, {.redOffset = 100, .greenOffset = -100}, 0xFFFF0096},            // what a texture can't do itself
        {{.red = 0.5, .blueOffset = 10}, {.red = 2, .blue = 0}, 0xFFC8320A},  // the inner one first
    };
    // In the last case red is 200 * 2 * 0.5 = 200 and blue 150 * 0 + 10 = 10. Cutting red off at
    // 255 between the two steps would give 127, and taking the outer one first would give a blue
    // of 0. In the second case 200 + 100 and 50 - 100 end at 255 and 0.
    for (const Case& each : cases) {
        auto bitmap = make<Bitmap>(make<Image>(2, 2, 0xFFC83296));
        auto parent = make<Sprite>();
        parent->add(bitmap);
        bitmap->setColorTransform(each.inner);
        parent->setColorTransform(each.outer);
        Views(*parent, 2, 2, black).expect(0, 0, each.expected, "case " + std::to_string(&each - cases));
    }
}

TEST(Painting, KeepsHalfTransparentEdgesClean) {
    // Red fading into nothing, stretched over white: red stays full everywhere.
    auto image = make<Image>(4, 4);
    image->fill({0, 0, 2, 4}, red);
    auto bitmap = make<Bitmap>(image, true);
    bitmap->setScaleX(5);
    bitmap->setScaleY(5);
    Views views(*bitmap, 20, 20, white);
    // Red is 255 both in the filled half and in the white behind the empty one, so a dip would
    // come from the colour of empty pixels leaking in while smoothing.
    for (int x = 0; x < 20; ++x) {
        EXPECT_GE(views.screen->pixel(x, 10) >> 16 & 255, 253u) << x;
        EXPECT_GE(views.memory->pixel(x, 10) >> 16 & 255, 253u) << x;
    }
    views.expect(2, 10, red, "inside");
    views.expect(18, 10, white, "outside");
}

TEST(Painting, LeavesNoGapsBetweenNeighbours) {
    auto world = make<Sprite>();
    auto tile = make<Image>(16, 16, red);
    for (int i = 0; i < 16; ++i) {
        auto bitmap = make<Bitmap>(tile);
        bitmap->setPosition(i % 4 * 16, i / 4 * 16);
        world->add(bitmap);
    }
    // With these scales and offsets tiles end between pixels. Two neighbours that each cover a
    // part of a pixel, blended over white, would leave a pale line. The outermost pixels are left
    // out, because the edge of the world itself may fall there.
    for (double scale : {0.37, 1.0, 1.61}) {
        world->setScaleX(scale);
        world->setScaleY(scale);
        world->setPosition(0.4, -0.3);
        int size = int(64 * scale);
        Views views(*world, size, size, white);
        for (const auto& image : {views.screen, views.memory})
            for (int i = 1; i < size - 1; ++i) {
                EXPECT_EQ(image->pixel(i, size / 2), red) << scale << " " << i;
                EXPECT_EQ(image->pixel(size / 2, i), red) << scale << " " << i;
            }
    }
}

TEST(Painting, MirrorsTurnsAndMasks) {
    // Red on the left, green on the right.
    auto image = make<Image>(20, 10, red);
    image->fill({10, 0, 10, 10}, green);
    auto bitmap = make<Bitmap>(image);
    auto parent = make<Sprite>();
    parent->add(bitmap);

    // A point x of the image now lands at 25 - x. The picture covers 5 to 25, and green, from 10
    // to 20 in the image, comes to lie at 5 to 15.
    bitmap->setScaleX(-1);
    bitmap->setX(25);
    Views mirrored(*parent, 40, 40, white);
    mirrored.expect(4, 5, white, "left of the mirrored");
    mirrored.expect(5, 5, green, "mirrored");
    mirrored.expect(24, 5, red, "mirrored");
    mirrored.expect(25, 5, white, "right of the mirrored");

    // The mask is in the bitmap's own coordinates and is mirrored with it: x from 5 to 15 lands at
    // 10 to 20, while y stays at 2 to 6.
    bitmap->setMask(Rect{5, 2, 10, 4});
    Views masked(*parent, 40, 40, white);
    masked.expect(9, 3, white, "beside the mask");
    masked.expect(10, 2, green, "in the mask");
    masked.expect(19, 5, red, "in the mask");
    masked.expect(20, 5, white, "beside the mask");
    masked.expect(15, 6, white, "below the mask");

    // A quarter turn clockwise: the mask's x from 5 to 15 becomes y, its y from 2 to 6 becomes x from -6 to -2.
    bitmap->setScaleX(1);
    bitmap->setRotation(90);
    // As x is still 25, the turned mask covers x from 19 to 23 and y from 5 to 15, and red changes
    // to green at y 10.
    Views turned(*parent, 40, 40, white);
    turned.expect(18, 4, white, "above the turned mask");
    turned.expect(19, 6, red, "turned");
    turned.expect(22, 13, green, "turned");
    turned.expect(24, 10, white, "right of the turned mask");

    // Masks of parents and children both count.
    bitmap->setRotation(0);
    bitmap->setX(0);
    parent->setMask(Rect{0, 0, 7, 40});
    // The bitmap's mask leaves x from 5 to 15 and the parent's 0 to 7, so just 5 to 7 remains.
    Views nested(*parent, 40, 40, white);
    nested.expect(6, 3, red, "in both masks");
    nested.expect(8, 3, white, "in one mask");
    nested.expect(3, 3, white, "in the other mask");
}

TEST(Painting, DrawsShapesWithHolesAndSharpLines) {
    auto shape = make<Sprite>();
    // The second rectangle of the same fill cuts a hole into the first. Black at 0.6 over white
    // leaves 255 * 0.4 = 102, which is 0x66. The last fill has no opacity and must neither tint
    // the picture nor close the hole.
    shape->graphics().fill(0, 0.6).rect(0, 0, 40, 40).rect(10, 10, 20, 20).fill(0x00FF00, 0).rect(0, 0, 40, 40);
    Views dimmed(*shape, 40, 40, white);
    dimmed.expect(9, 20, 0xFF666666, "dim");
    dimmed.expect(10, 20, white, "hole");
    dimmed.expect(30, 20, 0xFF666666, "dim");

    // Centred on x 5, a line of width 1 would reach from 4.5 to 5.5 and colour two pixels by half;
    // it has to fill pixel 5 alone.
    shape->graphics().clear().line(1, 0).rect(5, 5, 10, 10);
    Views lined(*shape, 40, 40, white);
    lined.expect(5, 10, black, "a line is a whole pixel");
    lined.expect(4, 10, white, "left of the line");
    lined.expect(6, 10, white, "right of the line");

    // Drawn anew at the scale at which it is shown: the line is 4 pixels wide, from 18 to 22.
    shape->setScaleX(4);
    shape->setScaleY(4);
    Views large(*shape, 80, 80, white);
    large.expect(17, 40, white, "beside the large line");
    large.expect(18, 40, black, "large line");
    large.expect(21, 40, black, "large line");
    large.expect(22, 40, white, "beside the large line");
}

TEST(Painting, ShowsOnlyAPartOfWhatIsVeryLarge) {
    auto shape = make<Sprite>();
    // The ellipse lies around the origin and is far too large to be painted whole. The part to
    // paint must be chosen anew after a move: with the shape at -5000, pixel 20 shows its point
    // 5020.
    shape->graphics().fill(0xFF0000).ellipse(0, 0, 1e6, 1e6).fill(0x00FF00).rect(-10, -10, 20, 20);
    shape->setPosition(20, 20);
    Views near(*shape, 40, 40, white);
    near.expect(20, 20, green, "middle");
    near.expect(5, 5, red, "ground");
    shape->setPosition(-5000, 20);
    Views far(*shape, 40, 40, white);
    far.expect(20, 20, red, "elsewhere");
}

TEST(Painting, PutsFiltersOnWholeTrees) {
    auto parent = make<Sprite>();
    auto child = box(0, 0, 4, 4, 0x00FF00);
    child->setPosition(10, 10);
    parent->add(child);
    // The child covers x from 10 to 14 and the shadow lies 3 pixels further right, so it shows
    // from 14 to 17 with a sharp edge. The colour matrix with brightness 0 leaves the green as it
    // is.
    Filters filters{DropShadow{3, 0, 0, 1, 1, 1, 1}, ColorMatrix().brightness(0)};
    parent->setFilters(filters);
    EXPECT_EQ(parent->filters(), filters);
    Views views(*parent, 30, 30, white);
    views.expect(13, 12, green, "the object");
    views.expect(16, 12, black, "its shadow");
    views.expect(17, 12, white, "beyond");
    parent->setFilters({});
    Views(*parent, 30, 30, white).expect(16, 12, white, "no shadow");
}

TEST(CachedPictures, AreDrawnAnewOnlyWhenSomethingInThemChanged) {
    auto holder = make<Sprite>(), panel = make<Sprite>();
    auto probe = make<Probe>();
    auto image = make<Image>(4, 4, green);
    auto bitmap = make<Bitmap>(image);
    bitmap->setX(10);
    holder->add(panel);
    panel->add(probe);
    panel->add(bitmap);
    panel->setCached(true);
    auto screen = make<MemoryScreen>(40, 20);
    auto draw = [&] {
        holder->paint(screen->begin(white));
        screen->end();
        return probe->paints;
    };
    EXPECT_EQ(draw(), 1);
    // Moving and fading must reuse the kept picture. The bitmap now stands at 20 + 10, and half
    // green over white leaves 127 in blue, while green stays at 255.
    panel->setPosition(20, 3);
    panel->setAlpha(0.5);
    EXPECT_EQ(draw(), 1);
    EXPECT_EQ(screen->picture()->pixel(30, 3) & 255, 127u);
    probe->touch();
    EXPECT_EQ(draw(), 2);
    // The change reaches the panel through the bitmap that shows the image, so the whole panel is
    // painted again, the unchanged probe included. Green falls to 127 too, which proves that the
    // black pixels arrived.
    image->fill({0, 0, 4, 4}, black);
    EXPECT_EQ(draw(), 3);
    EXPECT_EQ(screen->picture()->pixel(30, 3) & 255, 127u);
    EXPECT_EQ(screen->picture()->pixel(30, 3) >> 8 & 255, 127u);
    // Unlike a move, a new scale needs a new picture.
    panel->setScaleX(2);
    EXPECT_EQ(draw(), 4);
}

TEST(Screens, CutUpImagesThatAreTooLargeForATexture) {
    auto image = make<Image>(20, 20);
    // The factor is odd, so all 400 pixels differ in their lower 24 bits and a misplaced piece
    // shows up. Products that run over into the highest byte do no harm, as it is set to full
    // opacity.
    for (int i = 0; i < 400; ++i) image->setPixel(i % 20, i / 20, 0xFF000000 | uint32_t(i * 0x030507));
    const Matrix places[] = {
        {1, 0, 0, 1, 3, 4}, {-1, 0, 0, -1, 24, 25}, {2, 0, 0, 3, -5, -7}, {-1.5, 0, 0, 0.5, 33, 2}};
    for (const Matrix& place : places) {
        // Draws the same part of the image under a given limit for the side of a texture: at 100
        // the image fits in one piece, at 8 it has to be cut.
        auto shown = [&](int side) {
            auto screen = make<MemoryScreen>(40, 40);
            auto& painter = static_cast<ScreenPainter&>(screen->begin(white));
            painter.textureSide = side;
            painter.state.matrix = place;
            painter.image(*image, {1, 2, 18, 16}, {1, 2, 18, 16}, false);
            screen->end();
            return screen->picture();
        };
        auto whole = shown(100), cut = shown(8);
        int different = 0;
        for (int i = 0; i < 1600; ++i) different += whole->pixel(i % 40, i / 40) != cut->pixel(i % 40, i / 40);
        // Uneven scales may round a row of pixels otherwise, but leave no gap.
        bool even = place.a == std::round(place.a);
        EXPECT_LE(different, even ? 0 : 200) << place.a;
        for (int i = 0; i < 1600; ++i)
            EXPECT_EQ(whole->pixel(i % 40, i / 40) == white, cut->pixel(i % 40, i / 40) == white)
                << place.a << " " << i;
    }
}

TEST(Screens, GiveUpTexturesThatNobodySees) {
    auto screen = make<MemoryScreen>(20, 20);
    // The test counts on begin giving back the same painter for each frame, because show paints
    // through this reference.
    auto& painter = static_cast<ScreenPainter&>(screen->begin(white));
    // Room for three images of 10 by 10 pixels with 4 bytes each, 1200 bytes, so of the five shown
    // below two must lose their textures.
    painter.textureRoom = 3 * 10 * 10 * 4;
    std::vector<Ref<Image>> images;
    for (int i = 0; i < 5; ++i) images.push_back(make<Image>(10, 10, red));
    auto show = [&](const Image& image) {
        screen->begin(white);
        painter.image(image, image.rect(), image.rect(), false);
        screen->end();
        EXPECT_EQ(screen->picture()->pixel(0, 0), image.pixel(0, 0));
    };
    for (const auto& image : images) show(*image);
    EXPECT_EQ(painter.textureBytes(), 1200u);
    images[0]->fill({0, 0, 10, 10}, green);
    show(*images[0]);
    // Releasing the image gives back the 400 bytes of its texture at once.
    images[0]->release();
    EXPECT_EQ(painter.textureBytes(), 800u);

    // An image may outlive a screen and move to another.
    auto other = make<MemoryScreen>(20, 20);
    Painter& next = other->begin(white);
    next.image(*images[4], images[4]->rect(), images[4]->rect(), false);
    other->end();
    EXPECT_EQ(other->picture()->pixel(5, 5), red);
    // The screens go before the images they have shown, so clearing the images afterwards must
    // work with no screen left.
    screen = nullptr;
    other = nullptr;
    images.clear();
}

TEST(StageDrawing, HappensOnlyWhenSomethingVisibleChanged) {
    Clock::makeVirtual();
    Clock::advance(1000);
    Stage& stage = Stage::inst();
    // Nothing can be drawn before a screen is open.
    EXPECT_FALSE(stage.draw());
    stage.open(make<MemoryScreen>(20, 20));
    EXPECT_TRUE(stage.draw());
    EXPECT_FALSE(stage.draw());

    auto image = make<Image>(4, 4, red);
    auto shown = make<Bitmap>(image), second = make<Bitmap>(image), elsewhere = make<Bitmap>(make<Image>(4, 4, red));
    second->setX(10);
    stage.add(shown);
    stage.add(second);
    EXPECT_TRUE(stage.draw());
    // None of these changes can be seen: x is 0 already, and the other bitmap and its image are
    // not on the stage.
    shown->setX(0);
    elsewhere->setX(5);
    elsewhere->image()->fill({0, 0, 1, 1}, green);
    EXPECT_FALSE(stage.draw());
    // Two bitmaps show this image, so one change of its pixels must appear at 0 and at 10.
    image->fill({0, 0, 1, 1}, green);
    EXPECT_TRUE(stage.draw());
    EXPECT_EQ(stage.screen()->picture()->pixel(0, 0), green);
    EXPECT_EQ(stage.screen()->picture()->pixel(10, 0), green);

    shown->setVisible(false);
    EXPECT_TRUE(stage.draw());
    // Hiding needs one more drawing, but moving what is hidden needs none.
    shown->setX(7);
    EXPECT_FALSE(stage.draw());
    image->release();
    EXPECT_TRUE(stage.draw());
    EXPECT_EQ(stage.screen()->picture()->pixel(10, 0), black);
}

// Or no test of pixels would notice a change that forgot its stamp.
TEST(StageDrawing, IsRepeatedForATestsPictureOnlyAfterAFrameWithoutPixels) {
    struct Square : DisplayObject {
        Rect ownBounds() const override { return {0, 0, 4, 4}; }
        void paintOwn(Painter& painter) override { painter.rectangle(ownBounds(), color, 1); }
        uint32_t color = 0xFF0000;
    };
    test::TestStage test(20, 20);
    auto square = make<Square>();
    test.stage.add(square);
    EXPECT_EQ(test.picture()->pixel(0, 0), red);
    // Set without reporting a change, so the picture must stay red. Moving the square does report
    // one, and after a frame the new colour comes out with it.
    square->color = 0x00FF00;
    EXPECT_EQ(test.picture()->pixel(0, 0), red);
    square->setX(10);
    test.frames(1);
    EXPECT_EQ(test.picture()->pixel(10, 0), green);
}

TEST(StageDrawing, IsDoneAtMostSixtyTimesASecondWhenAskedFor) {
    Clock::makeVirtual();
    Clock::advance(1000);
    Stage& stage = Stage::inst();
    auto probe = make<Probe>();
    stage.open(make<MemoryScreen>(20, 20));
    stage.add(probe);
    stage.draw();
    probe->paints = 0;
    // One second in steps of 1 ms, with a change and two requests in each. The requests must merge
    // into drawings about 1000 / 60 = 16.7 ms apart, and the 24 beats, at i = 0, 42 and so on up
    // to 966, share that limit instead of adding to it.
    for (int i = 0; i < 1000; ++i) {
        probe->touch();
        stage.redrawSoon();
        stage.redrawSoon();
        if (i % 42 == 0) Frames::beat();  // they keep to the same pace
        Clock::advance(1);
        SystemTimer::fireDue();
    }
    EXPECT_GE(probe->paints, 55);
    EXPECT_LE(probe->paints, 60);
    // After a rest it is done at once, and once.
    Clock::advance(100);
    // Lets a drawing still pending from the loop above happen now, so that it is not counted
    // below.
    SystemTimer::fireDue();
    Clock::advance(100);
    probe->paints = 0;
    probe->touch();
    // The request itself paints nothing; the timer does, and without further waiting, as the last
    // drawing is long past. Afterwards no timer may be left.
    stage.redrawSoon();
    EXPECT_EQ(probe->paints, 0);
    SystemTimer::fireDue();
    EXPECT_EQ(probe->paints, 1);
    EXPECT_EQ(SystemTimer::nextDue(), std::numeric_limits<double>::infinity());
}
