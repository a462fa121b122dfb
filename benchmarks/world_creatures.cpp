// A frame of a crowded scene, beside the least that shows the same pictures.
#include <benchmark/benchmark.h>

#include <chrono>
#include <cmath>

#include "game/Timers.h"
#include "game/world/JtBitmap.h"
#include "game/world/addin/HpBar.h"
#include "game/world/addin/Label.h"
#include "game/world/addin/Shadow.h"
#include "game/world/thing/CritterBase.h"
#include "stage/display/Stage.h"
#include "stage/draw/MemoryScreen.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Frames.h"
#include "stage/loop/Loop.h"
#include "support/Figures.h"
#include "support/PlainWorld.h"

using namespace test;

namespace {

constexpr int width = 1280, height = 720, creatures = 200, size = 120;

class Bar : public HpBar {
protected:
    void init() override {
        // One picture serves every bar. It is 40 wide, so -20 centres it on the origin.
        static const Ref<Image> picture = make<Image>(40, 4, 0xFFC02020);
        auto bar = make<Bitmap>(picture);
        bar->setX(-20);
        add(bar);
    }
};

// The using line opens iHpBar and iShadow to crowdedScene(), which pairs them with plain pictures.
class Villager : public CritterBase {
public:
    using CritterBase::iHpBar, CritterBase::iShadow;

protected:
    Ref<HpBar> createHpBar() override { return make<Bar>(); }
};

jta::Frame figure(int seed) {
    auto image = make<Image>(size, size);
    constexpr double middle = size / 2.0;
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            // An oval with a soft rim, narrower the higher seed % 5 is. With seed 0, a pixel 54 to
            // the side gives 1.1 - 64.8 / 60 = 0.02, times 8 is 0.16, an alpha of 40. At 48 the
            // product is above 1 and the pixel is opaque.
            double near = 1.1 - std::hypot((x - middle) * (1.2 + seed % 5 * 0.1), y - middle) / middle;
            auto alpha = static_cast<uint32_t>(255 * std::clamp(near * 8, 0.0, 1.0));
            if (alpha) image->setPixel(x, y, alpha << 24 | 0xA06000 | (seed * 9 & 127));
        }
    }
    return jta::frameOf(*image, {middle, size - 10});
}

void makeVillager() {
    std::vector<jta::Action> actions;
    for (int index : {AniDef::STAND, AniDef::WALK}) {
        jta::Action action{.index = index, .speed = 3};
        for (int direction = 1; direction <= 5; ++direction) {
            jta::Direction drawn{direction};
            // direction * 6 + i runs from 6 to 35, thirty values, so with index * 30 added no two
            // pictures share a seed.
            for (int i = 0; i < 6; ++i) drawn.frames.push_back(figure(index * 30 + direction * 6 + i));
            action.directions.push_back(drawn);
        }
        actions.push_back(action);
    }
    setFigure("villager", actions);
}

// One drawing a frame, of what the walkers have moved, too.
void tick() {
    // The clock moves first, so that timers and frame listeners find the new time. Drawing comes
    // last and shows what they changed.
    Clock::advance(1000.0 / Frames::rate);
    SystemTimer::fireDue();
    Frames::beat();
    Stage::inst().draw();
}

// The yardstick: the pictures of the creatures as plain bitmaps in a row, drawn by the same stage.
class Pictures {
public:
    Ref<Container> all = make<Container>();

    // The order of calls is the order of drawing. A shown Bitmap must come with a plain Bitmap,
    // since prepare() casts it to one.
    void add(const Ref<DisplayObject>& shown, const Ref<DisplayObject>& plain) {
        pairs_.emplace_back(shown, plain);
        all->add(plain);
    }
    struct Look {
        Bitmap* plain;
        Ref<Image> image;
    };
    // Places are taken over beforehand: only what the frame shows anew counts.
    std::vector<Look> prepare() {
        std::vector<Look> looks;
        for (auto& [shown, plain] : pairs_) {
            // The container lies on the stage itself and isn't moved, so stage coordinates serve
            // as positions in it.
            Point at = shown->toStage({});
            plain->setPosition(at.x, at.y);
            plain->setScaleX(shown->scaleX());
            if (auto* bitmap = dynamic_cast<Bitmap*>(shown.get()))
                looks.push_back({static_cast<Bitmap*>(plain.get()), bitmap->image()});
        }
        return looks;
    }

private:
    std::vector<std::pair<Ref<DisplayObject>, Ref<DisplayObject>>> pairs_;
};

// Uses the steady clock, since the game's own Clock is virtual here and moves only by what tick()
// adds.
template <class F>
double seconds(F work) {
    auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// Each round shows the same moment twice: by a whole tick of the world, which is the reported
// time, and then by plain bitmaps, which goes into bare_ms. A ratio of 3 means the world took
// three times as long. The virtual clock and the fixed seed keep the walks alike from run to run.
void crowdedScene(benchmark::State& state) {
    Clock::makeVirtual();
    Chance::seed(1);
    Timers::walkSupport().setupSystemTimer(1000 / Frames::rate);
    makeVillager();

    Stage& stage = Stage::inst();
    stage.removeAll();
    stage.open(make<MemoryScreen>(width, height));
    auto world = make<PlainWorld>();
    stage.add(world);
    world->create();
    world->resize(width, height);
    world->cfg_hpBarVisibleDuration = 0;
    world->enterScene("scene", "maps/a");
    world->setViewPos(0, 0);

    auto anyCell = [] { return Cell{Chance::between(15, 44), Chance::between(15, 44)}; };
    std::vector<Villager*> all;
    for (int i = 0; i < creatures; ++i) {
        std::string name = "villager " + std::to_string(i);
        all.push_back(world->addThing<Villager>(name, "villager", 1, -1, anyCell(), {}));
        all.back()->label()->setNameAndTitle(name, "of the town");
    }
    auto allReady = [&] { return std::all_of(all.begin(), all.end(), [](auto* each) { return each->ready(); }); };
    // Ticks and polls go on together until each villager is ready, so that loading falls outside
    // the measured rounds.
    while (!allReady()) {
        tick();
        Loop::inst().poll(1);
    }

    Pictures bare;
    // Shadows go in by a loop of their own, so that they lie beneath all the figures and not over
    // a neighbour.
    for (Villager* each : all) bare.add(each->iShadow, Shadow::ellipse());
    for (Villager* each : all) {
        bare.add(each->iAnimation, make<Bitmap>());
        bare.add(each->iHpBar->at(0), make<Bitmap>());
        bare.add(each->label()->at(0), make<Bitmap>());
    }
    stage.add(bare.all);

    double ours = 0, bareTime = 0;
    int walking = 0;
    for (auto _ : state) {
        // draw() takes the whole stage, so one of the two is hidden while the other is timed.
        bare.all->setVisible(false);
        world->setVisible(true);
        // These 50 of the 200 are sent on whenever they stand idle; the others get no goal here.
        for (int i = 0; i < creatures; i += 4)
            if (all[i]->idle()) all[i]->moveTo(anyCell(), false);
        double time = seconds(tick);
        state.SetIterationTime(time);
        ours += time;
        for (Villager* each : all) walking += each->walking();

        // Taken after the tick, so that the bitmaps get the places and images of this very frame.
        std::vector<Pictures::Look> looks = bare.prepare();
        world->setVisible(false);
        bare.all->setVisible(true);
        bareTime += seconds([&] {
            for (const auto& [plain, image] : looks) plain->setImage(image);
            stage.draw();
        });
    }
    double frames = double(state.iterations());
    state.counters["walking"] = walking / frames;
    state.counters["bare_ms"] = bareTime / frames * 1000;
    state.counters["ratio"] = ours / bareTime;
    world->reset();
    stage.removeAll();
}
BENCHMARK(crowdedScene)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(300);

}  // namespace
