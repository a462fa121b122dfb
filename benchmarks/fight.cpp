// A crowd that fights with all its effects, beside the least that shows the same pictures.
#include <benchmark/benchmark.h>

#include <cmath>
#include <numbers>
#include <optional>

#include "Growth.h"
#include "benchmarks/threadTime.h"
#include "core/Defs.h"
#include "game/Timers.h"
#include "game/jta/DecodeTask.h"
#include "game/world/AnimationManager.h"
#include "game/world/Env.h"
#include "mv/AttrCode.h"
#include "mv/effect/GenericSkill.h"
#include "mv/thing/Critter.h"
#include "stage/display/Bitmap.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Frames.h"
#include "stage/loop/Loop.h"
#include "stage/loop/SystemTimer.h"
#include "support/Journey.h"

using namespace test;
using namespace stage;
using mv::Critter;

namespace {

// The first twenty attack the last twenty in crowdedFight, and those between stand by.
constexpr int creatures = 60, fighting = 20;

struct Fight {
    Journey journey;
    std::vector<Critter*> all;
    int ticks = 0;

    Fight() {
        game::Timers::walkSupport().setupSystemTimer(1000 / Frames::rate);  // one drawing a frame
        mv::GenericSkill::cfg_hideNPCEffects = false;
        journey.enter("s2");
        mv::GenericSkill::cfg_hideOtherPlayerEffects = false;
        const game::Cell here = journey.me().pathPosition();
        // Rows of ten, two cells apart both ways: creature 23 stands 8 cells right of the player
        // and 1 up. Four kinds of figure take turns.
        for (int i = 0; i < creatures; ++i)
            all.push_back(static_cast<Critter*>(journey.world().addNPC(
                makeRecord({{"rid", "r" + std::to_string(101 + i % 4) + "@f" + std::to_string(i)},
                            {"ind", 500 + i},
                            {"pos_x", here.x + 2 + i % 10 * 2},
                            {"pos_y", here.y - 5 + i / 10 * 2},
                            {"kill", 4},
                            {"hp", 1000},
                            {"max_hp", 1000}}))));
        // Loads and decodes the effects ahead, so that the measured frames don't pay for it.
        auto task = make<game::DecodeTask>();
        for (const char* effect : {"leaves", "sword", "feather", "fireball", "burst", "slash"})
            task->add(game::AnimationManager::inst().loadAnimation(std::string("effect/skill/") + effect));
        bool decoded = false;
        task->start({task.get(), "decoded", [&] { decoded = true; }});
        auto ready = [](const Critter* one) { return one->ready(); };
        // Holds the constructor until both the effects and the figures are there, polling for up
        // to 60000. The callback above writes to a local variable, so the wait belongs in this
        // scope.
        journey.until([&] { return decoded && std::all_of(all.begin(), all.end(), ready); }, 60000);
    }

    // Everybody's turn comes again when his last missile has long arrived.
    void tick() {
        constexpr int turn = 30;
        // Each fighter starts 3 ticks apart from the next, and 20 of them fill the 30 ticks twice:
        // two cast together on every third tick, 0 and 10 on tick 0, 9 and 19 on tick 3.
        for (int i = 0; i < fighting; ++i)
            if ((ticks + i * 3) % turn == 0) cast(i);
        ++ticks;
    }
    void cast(int who) {
        static const char* const skills[] = {"k10.2", "k10.3", "k20.1"};
        // Counted from the other end: 0 aims at 59, 19 at 40. As the number of creatures is even,
        // nobody aims at himself, also when playSkills lets all 60 cast.
        Critter *source = all[size_t(who)], *target = all[size_t(creatures - 1 - who)];
        // What the server would say of one who is hit: 37 points lost and 900 left. The loss is
        // never subtracted here, so the fight can go on for any number of turns.
        auto hit = [](const Critter& one) {
            return makeRecord({{"type", one.iType},
                               {"ind", one.iTypedIndex},
                               {"attrs", makeList({int(mv::ATTR_HP_CHANGE), -37, int(mv::ATTR_HP), 900})}});
        };
        mv::GenericSkill::play(source->env(), source, target->env(), target,
                               core::Defs::getDef("trick", skills[who % 3]), makeRecord({}),
                               makeList({hit(*target), hit(journey.me())}));
    }
};

Fight& fight() {
    // Built on first use and shared by both benchmarks, which therefore go on with the same
    // creatures.
    static Fight fight;
    return fight;
}

// The yardstick: everything that is seen, in its place and as faint as it is, as plain bitmaps.
void collect(const Container& from, Container& to, double faint = 1) {
    for (int i = 0; i < from.count(); ++i) {
        DisplayObject* child = from.at(i);
        // Leaves out a hidden container with everything in it.
        if (!child->visible()) continue;
        if (auto* container = dynamic_cast<Container*>(child)) {
            // Containers give no picture of their own, but their alpha goes down to the children:
            // a child of alpha 1 within two containers of 0.5 ends at 0.25.
            collect(*container, to, faint * child->alpha());
            continue;
        }
        Matrix place = child->matrixToStage();
        auto* bitmap = dynamic_cast<Bitmap*>(child);
        Ref<Image> image = bitmap ? bitmap->image() : Ref<Image>();
        // Whatever is not a bitmap, such as text, is drawn into a picture of its own, with the
        // size rounded up so that no edge is cut off.
        if (const Rect box = child->bounds(); !bitmap && !box.empty()) {
            image = make<Image>(int(std::ceil(box.width)), int(std::ceil(box.height)));
            // Moves the corner of the box to 0, 0 of the new picture; the next line puts that
            // shift back in front of the place on the stage.
            image->draw(*child, {.matrix = {.tx = -box.x, .ty = -box.y}});
            place = Matrix{.tx = box.x, .ty = box.y}.then(place);
        }
        // Bitmaps without an image and things with empty bounds show nothing.
        if (!image) continue;
        auto plain = make<Bitmap>(image);
        plain->setPosition(place.tx, place.ty);
        // Takes the matrix apart again: the scales are the lengths of its two axes, and a negative
        // determinant means mirrored, which goes to the x scale.
        plain->setScaleX(std::hypot(place.a, place.b) * (place.a * place.d - place.b * place.c < 0 ? -1 : 1));
        plain->setScaleY(std::hypot(place.c, place.d));
        // Read from the y axis because the mirroring was put on x and leaves this angle alone. A
        // matrix of a = -1, d = 1 gives scales -1 and 1 and no rotation.
        plain->setRotation(std::atan2(-place.c, place.d) * 180 / std::numbers::pi);
        plain->setAlpha(faint * child->alpha());
        plain->setBlend(child->blend());
        to.add(plain);
    }
}

template <class F>
double seconds(F work) {
    // threadTime() counts milliseconds, hence the division.
    const double start = threadTime();
    work();
    return (threadTime() - start) / 1000;
}

void crowdedFight(benchmark::State& state) {
    Journey& journey = fight().journey;
    auto bare = make<Container>();
    journey.stage.add(bare);
    double ours = 0, bareTime = 0, pictures = 0;
    bool bareFirst = false;
    for (auto _ : state) {
        Loop::inst().poll();  // what has been decoded
        // The game's side begins with the logic of a frame: the clock first, then new casts, due
        // timers and the beat. The drawing is added to it below, while the bare side has drawing
        // alone.
        double time = seconds([] {
            Clock::advance(1000.0 / Frames::rate);
            fight().tick();
            SystemTimer::fireDue();
            Frames::beat();
        });
        // Copies what the frame has just produced, untimed, so both sides draw the same moment.
        collect(*journey.game, *bare);
        pictures += bare->count();
        // Who draws a picture first has it made ready for the screen, so they take turns.
        for (bool plainly : {bareFirst, !bareFirst}) {
            // One of the two is hidden for each drawing, or the stage would draw the pictures
            // twice and charge both to one side.
            journey.game->setVisible(!plainly);
            bare->setVisible(plainly);
            (plainly ? bareTime : time) += seconds([&] { journey.stage.draw(); });
        }
        bareFirst = !bareFirst;
        // Empties the copy for the next frame and shows the game again, as the last drawing may
        // have left it hidden.
        bare->removeAll();
        journey.game->setVisible(true);
        state.SetIterationTime(time);
        ours += time;
    }
    const double frames = double(state.iterations());
    state.counters["pictures"] = pictures / frames;
    state.counters["bare_ms"] = bareTime / frames * 1000;
    state.counters["ratio"] = ours / bareTime;
    // The stage lives on with the shared fight, so the benchmark's own container must not stay on
    // it.
    bare->removeFromParent();
}
BENCHMARK(crowdedFight)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(300);

// What 4,000 further skills add to the memory in use.
void playSkills(benchmark::State& state) {
    // The first thousand casts fill what is kept for good, and the level is taken after them.
    constexpr int before = 1000, all = 5000;
    for (auto _ : state) {
        std::optional<Growth> growth;
        for (int i = 0; i < all; ++i) {
            fight().cast(i % creatures);
            // Two casts to a frame, so effects pile up and overlap as in a crowd.
            if (i % 2 == 0) fight().journey.frames();
            if (i == before) growth.emplace();
        }
        // Lets the last effects run out, so that what is still flying is not taken for growth.
        fight().journey.frames(100);
        growth->report(state);
    }
}
BENCHMARK(playSkills)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
