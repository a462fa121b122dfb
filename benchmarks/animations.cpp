// Animations from file to frame, each step beside the least that it could cost.
#include <SDL.h>
#include <SDL_image.h>
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <chrono>
#include <cmath>
#include <map>
#include <thread>

#include "benchmarks/threadTime.h"
#include "game/Timers.h"
#include "game/jta/AniBitmap.h"
#include "game/jta/DecodeSupport.h"
#include "game/world/AnimationManager.h"
#include "jta/AnimationWriter.h"
#include "stage/display/Sprite.h"
#include "stage/display/Stage.h"
#include "stage/draw/MemoryScreen.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Frames.h"
#include "stage/loop/Loop.h"

using namespace game;

namespace {
constexpr int width = 1280, height = 720, size = 120;

// Measures elapsed time, not processor time, so whatever the work waits for counts too.
template <class F>
double seconds(F work) {
    auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// A figure of soft edges and some grain, as drawn ones have.
jta::Frame figure(int seed) {
    auto image = make<Image>(size, size);
    constexpr double middle = size / 2.0;
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            // 1.1 at the centre, falling by 1 over a distance of 60 pixels. Times 8 and clamped,
            // it is opaque up to 0.975 of that distance and fades out at 1.1. The factor on x, 1.2
            // to 1.6 by the seed, makes the figure narrower than it is tall.
            double near = 1.1 - std::hypot((x - middle) * (1.2 + seed % 5 * 0.1), y - middle) / middle;
            auto alpha = static_cast<uint32_t>(255 * std::clamp(near * 8, 0.0, 1.0));
            // Changes in blocks of 3 by 2 pixels and stays within 0 to 23, so red ends at 173 and
            // green at 113 and neither spills into the next channel.
            auto grain = static_cast<uint32_t>((x / 3 * 7 + y / 2 * 13 + seed * 5) % 24);
            if (alpha) image->setPixel(x, y, alpha << 24 | (150 + grain) << 16 | (90 + grain) << 8 | (seed * 9 & 127));
        }
    }
    return jta::frameOf(*image, {middle, size - 10});
}

// Three actions of six frames in five directions.
const jta::Files& monster() {
    // Drawn and encoded once, on first use, and shared by the benchmarks of this file.
    static const jta::Files files = [] {
        jta::Animation animation;
        for (int index : {0, 1, 2}) {
            jta::Action action{.index = index, .speed = 1};
            for (int direction = 1; direction <= 5; ++direction) {
                jta::Direction drawn{direction};
                // The seeds run from 6 to 95 without a repeat (action 1, direction 1 starts at
                // 36), and the blue channel differs for each of them, so the 90 pictures are all
                // different.
                for (int i = 0; i < 6; ++i) drawn.frames.push_back(figure(index * 30 + direction * 6 + i));
                action.directions.push_back(drawn);
            }
            animation.actions.push_back(action);
        }
        return jta::write(animation);
    }();
    return files;
}

// The default argument is evaluated anew on each call, so load() without one gives a separate
// definition. FreeingAnimations passes the manager's own instead.
Ref<AniDef> load(const Ref<AniDef>& animation = make<AniDef>("npc/r4")) {
    AnimationManager::inst().setAnimation(*animation, make<Blob>(monster().animation));
    animation->finishLoading();
    return animation;
}

// Empty slots count as ready, and so does an empty list, so this says something only after load().
bool ready(const AniDef& animation) {
    return std::all_of(animation.actionList.begin(), animation.actionList.end(),
                       [](const auto& action) { return !action || action->ready; });
}

// Skips empty slots and actions already marked as queued.
void queue(const AniDef& animation) {
    for (const auto& action : animation.actionList)
        if (action && !action->queued) DecodeSupport::putQueue(action);
}

// Twenty new figures at once, as when the player enters a scene, at the pace of the real clock.
void DecodingInPlay(benchmark::State& state) {
    // Both maxima are of single calls: the longest beat, and the longest poll that takes in
    // results. The total time of decoding is not what these counters show.
    double longestFrame = 0, longestResults = 0;
    for (auto _ : state) {
        std::vector<Ref<AniDef>> all;
        for (int i = 0; i < 20; ++i) queue(*all.emplace_back(load()));
        // Goes on until the last of the twenty is decoded, one beat, one sleep and one poll a
        // turn.
        while (!std::all_of(all.begin(), all.end(), [](const auto& animation) { return ready(*animation); })) {
            double start = threadTime();
            Frames::beat();
            double beaten = threadTime();
            longestFrame = std::max(longestFrame, beaten - start);
            std::this_thread::sleep_for(std::chrono::milliseconds(1000 / Frames::rate));
            // The variable is used again as the start of the poll, so the sleep falls into neither
            // maximum.
            beaten = threadTime();
            Loop::inst().poll();
            longestResults = std::max(longestResults, threadTime() - beaten);
        }
    }
    state.counters["longest_run_ms"] = longestFrame;
    state.counters["longest_results_ms"] = longestResults;
    // The limit that the decoder sets itself, to be read beside longest_run_ms.
    state.counters["budget_ms"] = DecodeSupport::longestRun;
}
// First: the others make the clock virtual.
BENCHMARK(DecodingInPlay)->Unit(benchmark::kMillisecond)->Iterations(1);

void ReadingAFile(benchmark::State& state) {
    auto file = make<Blob>(monster().animation);
    double read = 0, copied = 0;
    for (auto _ : state) {
        // A new definition each turn, so that reading never meets one that is already filled.
        auto animation = make<AniDef>("a");
        double time = seconds([&] { animation->read(file); });
        state.SetIterationTime(time);
        read += time;
        // Copying the same bytes is the least that reading could cost. It is timed apart and does
        // not enter the reported time.
        copied += seconds([&] {
            Bytes copy = file->bytes;
            benchmark::DoNotOptimize(copy.data());
        });
    }
    state.counters["file_KB"] = double(file->bytes.size()) / 1024;
    // A share of the speed of copying: 0.5 means that reading took twice as long as a copy.
    state.counters["speed_of_copying"] = copied / read;
}
BENCHMARK(ReadingAFile)->UseManualTime()->Unit(benchmark::kMicrosecond);

void DecodingAnAction(benchmark::State& state) {
    auto animation = make<AniDef>("a");
    animation->read(make<Blob>(monster().animation));
    // Runs the given decoder over action 0, which is 30 frames, so both decoders get exactly the
    // same bytes. Directions are counted from 1.
    auto each = [&](auto decode) {
        return seconds([&] {
            for (int direction = 1; direction <= 5; ++direction)
                for (const auto& frame : animation->getAction(0)->dirList[direction].frameList) decode(frame->raw);
        });
    };
    double ours = 0, bare = 0;
    for (auto _ : state) {
        double time = each([](ByteView bytes) { Image::decode(bytes); });
        state.SetIterationTime(time);
        ours += time;
        bare += each([](ByteView bytes) {
            // The stream reads the bytes where they lie, and the last argument makes the loader
            // close it. The surface is freed at once, so freeing is part of the bare time.
            SDL_FreeSurface(IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1));
        });
    }
    // Above 1 means slower than SDL_image alone.
    state.counters["ratio"] = ours / bare;
}
BENCHMARK(DecodingAnAction)->UseManualTime()->Unit(benchmark::kMillisecond);

// The yardstick: the same pictures in the same places, by nothing but SDL.
struct BareLoop {
    // Declared before the renderer because members are initialised in this order and the renderer
    // draws into this surface.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGB888);
    SDL_Renderer* renderer = SDL_CreateSoftwareRenderer(surface);
    // Keyed by the address of the image, and nothing is taken out, so the images must live as long
    // as this struct is in use.
    std::map<const Image*, SDL_Texture*> textures;

    ~BareLoop() {
        // Destroying the renderer frees its textures too, so the map needs no loop of its own. The
        // surface has to go after the renderer that draws into it.
        SDL_DestroyRenderer(renderer);
        SDL_FreeSurface(surface);
    }
    struct Copy {
        SDL_Texture* texture;
        SDL_Rect to;
        bool mirrored;
    };
    Copy copyOf(const Bitmap& bitmap) {
        const Image& image = *bitmap.image();
        // A reference to the slot in the map, null for a new image; assigning through it below is
        // what stores the texture.
        SDL_Texture*& texture = textures[&image];
        if (!texture) {
            texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, image.width(),
                                        image.height());
            // SDL wants the length of a row in bytes; the stride is in pixels of four bytes.
            SDL_UpdateTexture(texture, nullptr, image.pixels(), image.stride() * 4);
            SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
        }
        // The place on the stage, cut to whole pixels below. A mirrored body has its box in the
        // right place already, so draw() merely flips the picture within it.
        Rect box = bitmap.boundsIn(&Stage::inst());
        return {texture, {int(box.x), int(box.y), int(box.width), int(box.height)}, bitmap.scaleX() < 0};
    }
    void draw(const std::vector<Copy>& copies) {
        SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
        SDL_RenderClear(renderer);
        for (const Copy& copy : copies) {
            if (copy.mirrored)
                SDL_RenderCopyEx(renderer, copy.texture, nullptr, &copy.to, 0, nullptr, SDL_FLIP_HORIZONTAL);
            else
                SDL_RenderCopy(renderer, copy.texture, nullptr, &copy.to);
        }
        SDL_RenderPresent(renderer);
    }
};

// One frame of virtual time. The clock moves first so that the beat sees the new time, and the
// poll then takes in finished work. Clock::makeVirtual() has to be called before.
void tick() {
    Clock::advance(1000.0 / Frames::rate);
    Frames::beat();
    Loop::inst().poll(1);
}

void TwoHundredCreatures(benchmark::State& state) {
    Clock::makeVirtual();
    Ref<AniDef> animation = load();
    // Decoding ends before the first measured turn, so the loop below times showing alone.
    queue(*animation);
    while (!ready(*animation)) tick();

    Stage& stage = Stage::inst();
    auto screen = make<MemoryScreen>(width, height);
    // The stage is shared by the whole program, so what others left on it goes first, and
    // removeAll() at the end does the same for those who come later.
    stage.removeAll();
    stage.open(screen);
    auto layer = make<Sprite>();
    stage.add(layer);
    std::vector<Ref<AniBitmap>> bodies;
    for (int i = 0; i < 200; ++i) {
        auto creature = make<Sprite>();
        auto body = bodies.emplace_back(make<AniBitmap>());
        // Scatters the creatures with x from 60 to 1219 and y from 120 to 719. Creature 20 stands
        // at 240, 340: 1340 % 1160 + 60 and 820 % 600 + 120.
        creature->setPosition(size / 2 + i * 67 % (width - size), size + i * 41 % (height - size));
        body->setDef(animation);
        // The file has directions 1 to 5 while the bodies face 1 to 8. Actions and first frames
        // are spread likewise, so that neighbours show different pictures.
        body->settings()->direction = i % 8 + 1;
        body->settings()->action = i % 3;
        body->settings()->curFrame = i % 6;
        layer->add(creature);
        creature->add(body);
    }

    BareLoop bare;
    double ours = 0, bareTime = 0;
    for (auto _ : state) {
        // Our side pays for choosing the pictures, stepping the animations and drawing the stage.
        double time = seconds([&] {
            for (const auto& body : bodies) {
                body->draw();
                body->nextFrame();
            }
            stage.draw();
        });
        state.SetIterationTime(time);
        ours += time;
        std::vector<BareLoop::Copy> copies;
        // Taken from the bodies after our drawing and outside both timings, so the creation of a
        // texture on first sight is charged to nobody.
        for (const auto& body : bodies) copies.push_back(bare.copyOf(*body));
        bareTime += seconds([&] { bare.draw(copies); });
    }
    state.counters["ratio"] = ours / bareTime;
    stage.removeAll();
}
BENCHMARK(TwoHundredCreatures)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(200);

// What a sweep leaves of the memory that an animation took.
void FreeingAnimations(benchmark::State& state) {
    Clock::makeVirtual();
    AnimationManager::inst().setGcInterval(60);
    tick();
    double taken = 0, left = 0;
    for (auto _ : state) {
        // Blocks in use in the heap plus those that malloc maps separately. Large blocks, as
        // pictures may need, go the second way and would be missed in the first figure alone.
        size_t before = mallinfo2().uordblks + mallinfo2().hblkhd;
        // Subtracts as doubles because the memory in use may fall below the start, where unsigned
        // numbers would wrap.
        auto used = [&] { return double(mallinfo2().uordblks + mallinfo2().hblkhd) - double(before); };
        {
            // Lives in this block alone, so that the bitmap no longer holds the definition when
            // the sweep comes.
            auto bitmap = make<AniBitmap>();
            bitmap->setDef(load(AnimationManager::inst().getAnimation("npc/r4")));
            queue(*bitmap->def());
            while (!ready(*bitmap->def())) tick();
            taken += used();
        }
        // 61 virtual seconds, a little more than the interval of 60 set above, so that a sweep
        // falls due within them.
        for (int i = 0; i < 61 * Frames::rate; ++i) {
            Clock::advance(1000.0 / Frames::rate);
            Frames::beat();
        }
        left += used();
    }
    state.counters["taken_MB"] = taken / double(state.iterations()) / (1 << 20);
    // 0 when everything taken was given back, 1 when nothing was.
    state.counters["left_share"] = left / taken;
}
BENCHMARK(FreeingAnimations)->Unit(benchmark::kMillisecond)->Iterations(5);
}  // namespace
