/*
 * Tests the things of a scene that are not creatures: corpses, exits, items and the effects of the
 * place. The pictures are written as small files into a temporary folder, from which the download
 * manager reads them, so a test waits with test.until() until they have come. Their sizes differ
 * on purpose, so that a width tells which frame is shown. Removed things are kept for another use,
 * and several tests check that the next life of an object shows nothing of the last.
 */
#include <gtest/gtest.h>

#include "game/world/DownloadManager.h"
#include "game/world/JtBitmap.h"
#include "game/world/JtSprite.h"
#include "game/world/addin/ItemIcon.h"
#include "game/world/addin/Label.h"
#include "game/world/effect/MapEffect.h"
#include "game/world/effect/SceneEffect.h"
#include "game/world/thing/CorpseBase.h"
#include "game/world/thing/SceneExitBase.h"
#include "game/world/thing/SceneItemBase.h"
#include "jta/AnimationWriter.h"
#include "stage/files/Files.h"
#include "support/PlainWorld.h"
#include "support/TemporaryFolder.h"
#include "support/TestStage.h"

using namespace test;

namespace {

struct Corpse : CorpseBase {
    int signsGiven = 0, signsBack = 0;

    Ref<DisplayObject> getLoadingSign() override {
        ++signsGiven;
        return make<Container>();
    }
    // Counts a sign only if it has already been taken off its parent, so a sign given back too
    // early shows up as a difference between the two counts.
    void returnLoadingSign(const Ref<DisplayObject>& sign) override { signsBack += !sign->parent(); }
    void onCreate() override {
        CorpseBase::onCreate();
        // The object may have had an earlier life, whose counts must not go on.
        signsGiven = signsBack = 0;
    }
    void setAnimationSource(const std::string& id) override {
        CorpseBase::setAnimationSource(id);
        // The bear alone wears clothes, so the wolf shows how a corpse without them waits for its
        // file.
        if (id != "bear") return;
        iClothingAnimation->setSource("coat");
        enableAvatar();
    }
    const JtBitmap& body() const { return *iAnimation; }
    const JtBitmap& clothes() const { return *iClothingAnimation; }
    const Label& label() const { return *iLabel; }
};

struct Icon : ItemIcon {
    std::string src;
    void setSrc(const std::string& icon) override { src = icon; }

protected:
    // Gives the icon 32 x 32 solid pixels, without which there would be nothing for the pointer to
    // hit.
    void onMade() override { add(make<Bitmap>(make<Image>(32, 32, 0xFFFFFFFF))); }
};

struct Item : SceneItemBase {
    Ref<ItemIcon> createItemIcon() override { return make<Icon>(); }
    const Icon& icon() const { return static_cast<Icon&>(*iIcon); }
};

Ref<List> numbers(const std::vector<double>& values) {
    auto list = make<List>();
    for (double value : values) list->add(value);
    return list;
}

struct SceneObjects : testing::Test {
    TemporaryFolder folder;
    TestStage test{400, 300};
    Ref<PlainWorld> world = make<PlainWorld>();

    // A view of 400 x 300 whose corner lies at (400, 200) of the map; the cell (30, 30) at (600, 300).
    void SetUp() override {
        auto location = make<ResLocation>();
        location->setBaseURL(files::addressOf(folder.path));
        // The manager is shared by all tests, so each of them points it to its own folder before
        // the world asks for a file.
        DownloadManager::inst().setResLocation(location);
        test.stage.add(world);
        world->create();
        world->resize(400, 300);
        world->enterScene("s", "maps/a");
        world->setViewPos(400, 200);
    }
    template <class T>
    T* add(const std::string& name, Cell cell = {30, 30}) {
        return world->addThing<T>(name, "", 1, -1, cell, {});
    }
    void write(const std::string& path, int action, const std::vector<jta::Frame>& frames, int direction = 3) {
        // One action in one direction; other directions have no frames of their own in the file.
        jta::Action made{.index = action, .directions = {{.index = direction, .frames = frames}}};
        files::write(folder / (path + ".jta"), jta::write({{made}}).animation);
    }
    // The ground point is the pixel of the picture that lies on the place of the thing, so {20,
    // 10} puts the left edge at -20 and the top at -10.
    static jta::Frame frame(int width, int height, Point ground, uint32_t color = 0xFFFFFFFF) {
        return jta::frameOf(*make<Image>(width, height, color), ground);
    }
    Thing* effect(const std::vector<std::pair<std::string_view, Value>>& entries, Cell cell = {30, 30}) {
        auto record = make<Record>();
        record->set("src", "smoke");
        record->set("pos_x", cell.x);
        record->set("pos_y", cell.y);
        // Comes after the defaults, so an entry of the same key replaces them.
        for (const auto& [key, value] : entries) record->set(key, value);
        return world->addSceneEffect(record);
    }
};

}  // namespace

TEST_F(SceneObjects, aCorpseIsTheLastFrameOfItsDeath) {
    auto* corpse = add<Corpse>("wolf");
    test.frames(3);
    // There is no file for the wolf, so its sign stays up and no picture comes.
    EXPECT_EQ(corpse->signsGiven, 1);
    EXPECT_FALSE(corpse->body().image());

    // Another one, whose file is there; its clothes come later.
    write("bear", AniDef::DIE, {frame(10, 40, {5, 40}), frame(60, 20, {20, 10})});
    write("coat", AniDef::DIE, {frame(8, 8, {0, 0}), frame(9, 9, {0, 0})});
    corpse = add<Corpse>("bear");
    corpse->setDirection(3);
    // Just the last frames are 60 and 9 wide, so these widths prove that both animations stand at
    // the end of the death.
    auto shows = [](const auto& view, int width) { return view.image() && view.image()->width() == width; };
    ASSERT_TRUE(test.until([&] { return shows(corpse->body(), 60) && shows(corpse->clothes(), 9); }));
    EXPECT_EQ(corpse->signsGiven, corpse->signsBack);
    EXPECT_EQ(corpse->outline(), (Rect{-20, -10, 60, 20}));
    // The label is centred under the picture, not under the place: -20 + 60 / 2 = 10. Its y is the
    // lower edge, -10 + 20.
    EXPECT_EQ(corpse->label().x() + corpse->label().width() / 2, 10);
    EXPECT_EQ(corpse->label().y(), 10);

    // Direction 7 has no frames in the file and shows those of 3 mirrored: from -20 to 40 becomes
    // from -40 to 20, with its middle at -10.
    corpse->setDirection(7);
    EXPECT_EQ(corpse->outline(), (Rect{-40, -10, 60, 20}));
    EXPECT_EQ(corpse->label().x() + corpse->label().width() / 2, -10);

    // It lies from x = 160 to 220 of the screen.
    test.moveTo(170, 95);
    EXPECT_EQ(world->hoverThing(), corpse);
    // The glow is put on the first child and not on the corpse itself.
    EXPECT_FALSE(corpse->at(0)->filters().empty());
    test.moveTo(300, 250);
    EXPECT_EQ(world->hoverThing(), nullptr);
    corpse->setClickable(false);
    test.moveTo(171, 95);
    EXPECT_EQ(world->hoverThing(), nullptr);

    Ref<Corpse> kept = corpse;
    kept->dispose();
    EXPECT_EQ(world->findThing("bear"), nullptr);
    EXPECT_FALSE(kept->body().defined());
    EXPECT_FALSE(kept->clothes().parent());
    EXPECT_FALSE(kept->parent());
}

TEST_F(SceneObjects, anExitIsPartOfTheGround) {
    write("gate", AniDef::STAND, {frame(80, 40, {40, 20}, 0xFF00FF00)});
    auto* exit = add<SceneExitBase>("door");
    exit->iAnimation->create("gate");
    exit->iAnimation->setPlaying(true);
    // The gate is green and its middle lies on the cell, which is seen at (200, 100). The pointer
    // finds nothing there, as an exit is not hovered.
    ASSERT_TRUE(test.until([&] { return test.picture()->pixel(200, 100) == 0xFF00FF00; }));
    test.moveTo(200, 100);
    EXPECT_EQ(world->hoverThing(), nullptr);

    auto* onTop = add<Item>("coin");
    EXPECT_EQ(onTop->parent(), world->mainEnv());
    // The exit lies in a layer of its own within the ground, while the item stands in the ground
    // directly.
    EXPECT_EQ(exit->parent()->parent(), world->mainEnv());
    // Out of view it rests.
    world->setViewPos(0, 0);
    // The view now begins at x = 800 and the exit is at 600. It leaves the stage and stops
    // playing, but the world still knows it until it is removed.
    world->setViewPos(800, 280);
    exit->updateInViewState();
    EXPECT_FALSE(exit->parent());
    EXPECT_FALSE(exit->iAnimation->playing());
    world->removeThing(exit);
    EXPECT_EQ(world->findThing("door"), nullptr);
}

TEST_F(SceneObjects, anItemIsHoveredWhereItsIconIs) {
    auto* item = add<Item>("sword@1");
    EXPECT_EQ(item->icon().src, "sword");
    // The item stands at (200, 100), and its icon covers the spot 10 above; 50 below there is
    // nothing.
    test.moveTo(200, 90);
    EXPECT_EQ(world->hoverThing(), item);
    EXPECT_EQ(item->filters(), Thing::HOVER_FILTERS_NORMAL);
    test.moveTo(200, 150);
    EXPECT_EQ(world->hoverThing(), nullptr);
    EXPECT_TRUE(item->filters().empty());

    Ref<Item> kept = item;
    kept->dispose();
    EXPECT_EQ(world->findThing("sword@1"), nullptr);
    EXPECT_EQ(kept->icon().src, "");
    // The next item is the same object, so its icon must have been emptied before it takes the new
    // source.
    EXPECT_EQ(add<Item>("axe"), kept.get());
    EXPECT_EQ(kept->icon().src, "axe");
}

TEST_F(SceneObjects, effectsOfThePlaceLieBeneathAllOrInTheirOwnDepth) {
    auto* exit = add<SceneExitBase>("door");
    // Without a depth an effect goes beneath even the layer of the exits; with one it is sorted
    // among the other things.
    Thing* flat = effect({});
    Thing* high = effect({{"depth", -19}});
    Env& layer = *world->mainEnv();
    EXPECT_EQ(layer.indexOf(flat), 0);
    EXPECT_EQ(layer.at(1), exit->parent());
    EXPECT_EQ(layer.indexOf(high), 2);

    // Its place counts, not its picture.
    Thing* outside = effect({{"range", numbers({200, 100})}}, {42, 12});
    EXPECT_FALSE(outside->inView());

    Ref<Thing> brief = effect({{"duration", 1000}});
    // The name is copied while the effect still lives, as it is needed to look for it afterwards.
    std::string id = brief->name();
    // The duration of 1000 is used up by the 24th frame and not before.
    test.frames(23);
    EXPECT_EQ(world->findThing(id), brief.get());
    test.frames(1);
    EXPECT_EQ(world->findThing(id), nullptr);
    EXPECT_TRUE(brief->disposed());
}

TEST_F(SceneObjects, anEffectWandersInItsRange) {
    write("effect/scene/smoke", AniDef::STAND, {frame(10, 10, {5, 5}), frame(10, 10, {5, 5})});
    struct Case {
        // What is expected for a speed and an interval: a step of so many pixels each so many
        // ticks, and the bounds of a rest at a goal, in ticks. Speed 0 stands for an effect that
        // stays where it is.
        double speed;
        int interval, pixels, ticks, shortestPause, longestPause;
    };
    for (const Case& each : {Case{0.5, 4, 2, 2, 49, 96}, Case{3, 0, 4, 1, 1, 1}, Case{0, 0, 0, 0, 0, 0}}) {
        Thing* thing = effect({{"range", numbers({200, 100})}, {"speed", each.speed}, {"interval", each.interval}});
        // The wandering moves the inner container, so the place of the thing itself does not
        // change.
        auto* inner = static_cast<Container*>(static_cast<Container*>(thing->at(0))->at(0));
        auto* shown = static_cast<JtBitmap*>(inner->at(0));
        ASSERT_TRUE(test.until([&] { return shown->image() != nullptr; }));
        Point last{inner->x(), inner->y()};
        // The stretch of ticks without a move, and what it was.
        int rest = 0, moves = 0, pauses = 0;
        for (int tick = 0; tick < 3000; ++tick) {
            test.frames(1);
            Point now{inner->x(), inner->y()};
            EXPECT_TRUE(Rect({0, 0, 200, 100}).contains(now));
            // Counts the tick of the move too, so an effect that moves in each tick has a rest of
            // 1.
            ++rest;
            if (now == last) continue;
            // The longer of the two axes makes the step. The last one before a goal may be
            // shorter, so full steps are counted and the others merely bounded.
            double moved = std::max(std::abs(now.x - last.x), std::abs(now.y - last.y));
            if (rest == each.ticks && moved == each.pixels) ++moves;
            if (rest > each.shortestPause) ++pauses;
            EXPECT_LE(moved, each.pixels);
            // The next goal may happen to be where it rests already, which is a second pause.
            EXPECT_LE(rest, 2 * each.longestPause + 5 * each.ticks);
            last = now;
            rest = 0;
        }
        EXPECT_EQ(moves > 100, each.speed > 0);
        EXPECT_EQ(pauses > 5, each.speed > 0);
        EXPECT_EQ(shown->settings()->action == AniDef::STAND || each.speed > 0, true);
        world->removeThing(thing);
    }
}

TEST_F(SceneObjects, anEffectLooksAsItsRecordSays) {
    write("effect/show/smoke", AniDef::STAND, {frame(20, 10, {10, 5}, 0xFF808080)});
    Thing* thing = effect({{"src_path", "effect/show/"},
                           {"alpha", 0.5},
                           {"blend_mode", "add"},
                           {"scale", 2},
                           {"rotation", 90},
                           {"color", numbers({100, 0, 0, 0})}});
    auto* look = static_cast<Container*>(thing->at(0));
    auto* inner = static_cast<Container*>(look->at(0));
    ASSERT_TRUE(test.until([&] { return !inner->bounds().empty(); }));
    EXPECT_EQ(look->alpha(), 0.5);
    EXPECT_EQ(inner->blend(), Blend::add);
    // The frame of 20 x 10 is doubled to 40 x 20 and then turned by 90 degrees, which makes it 40
    // high.
    EXPECT_EQ(inner->boundsIn(look).height, 40);
    EXPECT_EQ(inner->filters().size(), 1u);

    // The next life starts plain.
    world->removeThing(thing);
    // The same object must come back, for look and inner still point into it and the checks below
    // read them.
    ASSERT_EQ(effect({}), thing);
    EXPECT_EQ(look->alpha(), 1);
    EXPECT_EQ(inner->blend(), Blend::normal);
    EXPECT_TRUE(inner->filters().empty());
    EXPECT_EQ(inner->scaleX(), 1);
}
