// A busy frame, beside the bare loop that copies the same textures to the same places.
#include <SDL.h>
#include <benchmark/benchmark.h>

#include <chrono>
#include <cmath>

#include "stage/display/Bitmap.h"
#include "stage/display/Sprite.h"
#include "stage/display/Stage.h"
#include "stage/draw/MemoryScreen.h"

using namespace stage;

namespace {
// Six tiles of 512 in three columns and two rows make 1536 by 1024, enough to cover the whole 1280
// by 720 screen.
constexpr int width = 1280, height = 720, tileSize = 512, spriteSize = 120, spriteCount = 300, pictureCount = 64;

Ref<Image> tile(int index) {
    auto made = make<Image>(tileSize, tileSize);
    uint32_t* pixels = made->pixels();
    for (int y = 0; y < tileSize; ++y)
        for (int x = 0; x < tileSize; ++x)
            pixels[y * made->stride() + x] = 0xFF000000 | uint32_t((x * y + index * 40) & 0xFFFFFF);
    // This holds because the loop gives each pixel an alpha of 255.
    made->setOpaque(true);
    made->touched();
    return made;
}

// A soft ball: transparent at the corners, half transparent in between.
Ref<Image> ball(int index) {
    auto made = make<Image>(spriteSize, spriteSize);
    uint32_t* pixels = made->pixels();
    constexpr double middle = spriteSize / 2.0;
    for (int y = 0; y < spriteSize; ++y) {
        for (int x = 0; x < spriteSize; ++x) {
            // `near` is 1 in the middle, 0 at a distance of 60 and negative beyond: the corner (0,
            // 0) is 84.9 away and gives -0.41. The maximum below turns that into 0, since a
            // negative number must not be cast to an unsigned one.
            double near = 1 - std::hypot(x - middle, y - middle) / middle;
            auto alpha = static_cast<uint32_t>(std::max(0.0, 255 * near));
            // Red reaches 119 * 2 = 238 and blue 63 * 3 = 189, so neither spills into the next
            // channel.
            pixels[y * made->stride() + x] = alpha << 24 | uint32_t(x * 2) << 16 | uint32_t(index * 3);
        }
    }
    made->touched();
    return made;
}

// The scene that both sides show. BareLoop asks the same static functions for places, mirroring
// and pictures, which is what lets the two frames be compared pixel by pixel. fill() has to run
// before animate(), which changes the bitmaps that fill() collected.
struct Sight {
    std::vector<Ref<Image>> tiles, pictures;
    std::vector<Ref<Bitmap>> sprites;

    Sight() {
        for (int i = 0; i < 6; ++i) tiles.push_back(tile(i));
        for (int i = 0; i < pictureCount; ++i) pictures.push_back(ball(i));
    }
    static SDL_Point tileAt(int i) { return {i % 3 * tileSize, i / 3 * tileSize}; }
    // The remainder keeps the whole sprite on the screen: sprite 20 is at 1340 % 1160 = 180 and
    // 820 % 600 = 220.
    static SDL_Point spriteAt(int i) { return {i * 67 % (width - spriteSize), i * 41 % (height - spriteSize)}; }
    static bool mirrored(int i) { return i % 3 == 0; }
    // Each sprite moves on to another picture with every frame, so all 300 change: sprite 63 has
    // picture 0 in frame 1.
    static int pictureAt(int i, int frame) { return (i + frame) % pictureCount; }

    // Stage, world, layer, creature, body, bitmap.
    void fill(Container& stage) {
        auto world = make<Sprite>(), ground = make<Sprite>(), layer = make<Sprite>();
        stage.add(world);
        world->add(ground);
        world->add(layer);
        for (int i = 0; i < 6; ++i) {
            auto bitmap = make<Bitmap>(tiles[i]);
            bitmap->setPosition(tileAt(i).x, tileAt(i).y);
            ground->add(bitmap);
        }
        for (int i = 0; i < spriteCount; ++i) {
            auto creature = make<Sprite>(), body = make<Sprite>();
            auto bitmap = make<Bitmap>();
            creature->setPosition(spriteAt(i).x, spriteAt(i).y);
            if (mirrored(i)) {
                // Scaling by -1 turns the bitmap over at its left edge, to -120..0. Moving it by
                // its width brings it back to 0..120.
                bitmap->setScaleX(-1);
                bitmap->setX(spriteSize);
            }
            layer->add(creature);
            creature->add(body);
            body->add(bitmap);
            sprites.push_back(bitmap);
        }
    }
    void animate(int frame) {
        for (int i = 0; i < spriteCount; ++i) sprites[i]->setImage(pictures[pictureAt(i, frame)]);
    }
};

// The yardstick: nothing but SDL.
struct BareLoop {
    // The renderer draws into this surface, and members are set up in the order they are declared,
    // so this one stays first.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGB888);
    SDL_Renderer* renderer = SDL_CreateSoftwareRenderer(surface);
    std::vector<SDL_Texture*> tiles, pictures;

    explicit BareLoop(const Sight& sight) {
        for (const auto& image : sight.tiles) tiles.push_back(texture(*image, SDL_BLENDMODE_NONE));
        for (const auto& image : sight.pictures) pictures.push_back(texture(*image, SDL_BLENDMODE_BLEND));
    }
    // Destroying the renderer frees its textures too. The surface goes last, because the renderer
    // draws into it.
    ~BareLoop() {
        SDL_DestroyRenderer(renderer);
        SDL_FreeSurface(surface);
    }
    SDL_Texture* texture(const Image& image, SDL_BlendMode mode) {
        SDL_Texture* made = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC,
                                              image.width(), image.height());
        // SDL wants the length of a row in bytes, while stride() counts pixels of four bytes.
        SDL_UpdateTexture(made, nullptr, image.pixels(), image.stride() * 4);
        SDL_SetTextureBlendMode(made, mode);
        return made;
    }
    void draw(int frame) {
        SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
        SDL_RenderClear(renderer);
        for (int i = 0; i < 6; ++i) {
            SDL_Rect to{Sight::tileAt(i).x, Sight::tileAt(i).y, tileSize, tileSize};
            SDL_RenderCopy(renderer, tiles[i], nullptr, &to);
        }
        for (int i = 0; i < spriteCount; ++i) {
            SDL_Rect to{Sight::spriteAt(i).x, Sight::spriteAt(i).y, spriteSize, spriteSize};
            SDL_Texture* picture = pictures[Sight::pictureAt(i, frame)];
            if (Sight::mirrored(i))
                SDL_RenderCopyEx(renderer, picture, nullptr, &to, 0, nullptr, SDL_FLIP_HORIZONTAL);
            else
                SDL_RenderCopy(renderer, picture, nullptr, &to);
        }
        // SDL may queue its copies until here. Without this call their time could be missed and
        // the surface left incomplete.
        SDL_RenderPresent(renderer);
    }
};

template <class F>
double seconds(F work) {
    auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// The largest difference of a channel.
int difference(const Image& a, const Image& b) {
    // The size is taken from `a`, so `b` must be at least as large. The shifts 0, 8 and 16 reach
    // the three colours; alpha is not compared.
    int most = 0;
    for (int y = 0; y < a.height(); ++y)
        for (int x = 0; x < a.width(); ++x)
            for (int shift = 0; shift < 24; shift += 8)
                most = std::max(most, std::abs(int(a.pixel(x, y) >> shift & 255) - int(b.pixel(x, y) >> shift & 255)));
    return most;
}

// Both sides draw the same frame in each round, so a slow spell of the machine can meet both. Only
// the stage's time is reported as the time of the benchmark.
void BusyFrame(benchmark::State& state) {
    Stage& stage = Stage::inst();
    stage.removeAll();  // of the warm-up
    auto screen = make<MemoryScreen>(width, height);
    Sight sight;
    sight.fill(stage);
    stage.open(screen);
    BareLoop bare(sight);

    double ours = 0, bareTime = 0;
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        double time = seconds([&] {
            sight.animate(frame);
            stage.draw();
        });
        state.SetIterationTime(time);
        ours += time;
        bareTime += seconds([&] { bare.draw(frame); });
    }
    // Both sides still hold the last frame of the loop, so they can be compared now. A channel may
    // differ by 2, which leaves room for blending that rounds differently.
    auto expected = make<Image>(SDL_ConvertSurfaceFormat(bare.surface, SDL_PIXELFORMAT_ARGB8888, 0));
    if (difference(*screen->picture(), *expected) > 2) state.SkipWithError("the two frames do not look alike");
    state.counters["bare_ms"] = bareTime / frame * 1000;
    state.counters["ratio"] = ours / bareTime;

    // Nothing has changed since the last frame, so this shows what calls to draw() cost, and what
    // they answer, on a stage at rest.
    int drawn = 0;
    double still = seconds([&] {
        for (int i = 0; i < 1000; ++i) drawn += stage.draw();
    });
    state.counters["drawn_when_still"] = drawn;
    // A thousand calls took `still` seconds, so one took a thousandth of that: 0.002 s in all is 2
    // microseconds each.
    state.counters["still_us"] = still * 1000;
}
BENCHMARK(BusyFrame)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(200);
}  // namespace
