// Many short texts that change in every frame, beside the bare calls that they cannot do without, and
// long texts that grow.
#include <SDL.h>
#include <benchmark/benchmark.h>
#include <pango/pangocairo.h>

#include <chrono>
#include <ctime>

#include "stage/display/Stage.h"
#include "stage/draw/MemoryScreen.h"
#include "stage/text/TextField.h"

using namespace stage;

namespace {
// The labels fill the screen exactly: 8 columns of 160 make 1280, and 30 rows of 24 make 720.
constexpr int width = 1280, height = 720, labelCount = 1000, columns = 8, labelWidth = 160, labelHeight = 24;

// 20 characters, Chinese and Latin.
std::string label(int index, int frame) {
    // The remainders keep the numbers at four and two digits, so the length stays at 20 while the
    // text changes with each frame. Index 3 in frame 5 gives 1026 and 18.
    return "气血" + std::to_string(1000 + (index * 7 + frame) % 9000) + "/9999 等级Lv" +
           std::to_string(10 + (index + frame) % 90) + "仙人";
}
SDL_Rect placeOf(int index) {
    // There are 240 places for 1000 labels, so they lie up to five deep. Index 250 is in column 2
    // and row 31, which wraps to row 1: x 320, y 24.
    return {index % columns * labelWidth, index / columns % 30 * labelHeight, labelWidth, labelHeight};
}

template <class F>
double seconds(F work) {
    auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// The yardstick: lay out, draw the glyphs, upload, copy.
struct BareLabels {
    // The members are initialized in the order they stand in, and some need an earlier one: the
    // renderer draws into the surface, and the layout is made from the context.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGB888);
    SDL_Renderer* renderer = SDL_CreateSoftwareRenderer(surface);
    std::vector<SDL_Texture*> textures;
    PangoContext* context = pango_font_map_create_context(pango_cairo_font_map_get_default());
    PangoLayout* layout = pango_layout_new(context);
    cairo_surface_t* drawing = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, labelWidth, labelHeight);

    BareLabels() {
        PangoFontDescription* font = pango_font_description_from_string("Droid Sans Fallback, Open Sans");
        // An absolute size is in device units, not points, so the resolution does not change it.
        // 12 is also the size that the text fields get in ChangingLabels.
        pango_font_description_set_absolute_size(font, 12 * PANGO_SCALE);
        pango_layout_set_font_description(layout, font);
        // The layout has made its own copy of the description, so this one can go.
        pango_font_description_free(font);
        for (int i = 0; i < labelCount; ++i) {
            textures.push_back(SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC,
                                                 labelWidth, labelHeight));
            SDL_SetTextureBlendMode(textures.back(), SDL_BLENDMODE_BLEND);
        }
    }
    ~BareLabels() {
        cairo_surface_destroy(drawing);
        g_object_unref(layout);
        g_object_unref(context);
        // Destroying the renderer also frees its textures, which is why they are not freed one by
        // one. It goes before the surface that it draws into.
        SDL_DestroyRenderer(renderer);
        SDL_FreeSurface(surface);
    }
    void draw(int frame) {
        SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
        SDL_RenderClear(renderer);
        for (int i = 0; i < labelCount; ++i) {
            std::string text = label(i, frame);
            pango_layout_set_text(layout, text.data(), int(text.size()));
            cairo_t* cairo = cairo_create(drawing);
            // One drawing serves all labels, so it is cleared first; otherwise the previous label
            // would show through. The operator must then go back to OVER, or the text would erase
            // instead of paint.
            cairo_set_operator(cairo, CAIRO_OPERATOR_CLEAR);
            cairo_paint(cairo);
            cairo_set_operator(cairo, CAIRO_OPERATOR_OVER);
            cairo_set_source_rgb(cairo, 1, 1, 1);
            pango_cairo_show_layout(cairo, layout);
            cairo_destroy(cairo);
            // SDL copies the pixels into the texture, so the drawing is free for the next label.
            // The stride is passed on because a row may be longer than its visible pixels.
            SDL_UpdateTexture(textures[i], nullptr, cairo_image_surface_get_data(drawing),
                              cairo_image_surface_get_stride(drawing));
            SDL_Rect to = placeOf(i);
            SDL_RenderCopy(renderer, textures[i], nullptr, &to);
        }
        SDL_RenderPresent(renderer);
    }
};

void ChangingLabels(benchmark::State& state) {
    Stage& stage = Stage::inst();
    stage.removeAll();
    stage.open(make<MemoryScreen>(width, height));
    std::vector<Ref<TextField>> fields;
    for (int i = 0; i < labelCount; ++i) {
        fields.push_back(make<TextField>());
        fields[i]->setDefaultFormat({.size = 12, .color = 0xFFFFFF});
        fields[i]->setFitsText(true);
        fields[i]->setPosition(placeOf(i).x, placeOf(i).y);
        stage.add(fields[i]);
    }
    BareLabels bare;
    double ours = 0, bareTime = 0;
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        double time = seconds([&] {
            // Making the strings is timed here, as it is in BareLabels::draw, so it weighs on both
            // sides alike. Both also get the same frame number and so the same texts.
            for (int i = 0; i < labelCount; ++i) fields[i]->setText(label(i, frame));
            stage.draw();
        });
        state.SetIterationTime(time);
        ours += time;
        bareTime += seconds([&] { bare.draw(frame); });
    }
    // frame has counted the iterations, so this is the mean in milliseconds: 0.5 s over 50 frames
    // is 10. The ratio needs no such division, since both sums cover the same frames.
    state.counters["bare_ms"] = bareTime / frame * 1000;
    state.counters["ratio"] = ours / bareTime;
    stage.removeAll();
}
BENCHMARK(ChangingLabels)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(50);

// A chat that holds 500 lines: each new one at the end, with or without the oldest one going.
void GrowingChat(benchmark::State& state) {
    const bool full = state.range(0);
    Stage& stage = Stage::inst();
    stage.removeAll();
    stage.open(make<MemoryScreen>(width, height));
    auto chat = make<TextField>();
    chat->setWraps(true);
    chat->setWidth(400);
    chat->setFitsText(true);
    stage.add(chat);
    const std::string line = "【世界】孙悟空：俺老孙来也，大家一起去打妖怪 Level 38 以上的来！\n";
    // The 500 lines are added and drawn once before the loop, so that the first layout is not
    // measured.
    for (int i = 0; i < 500; ++i) chat->append(line);
    stage.draw();
    for (auto _ : state) {
        chat->append(line);
        if (full) chat->replace(0, chat->lineStart(1), "");
        // Keeps the lower edge at the bottom of the screen as the field grows: a height of 7000
        // puts it at -6280, and only the end is in view.
        chat->setY(height - chat->height());
        stage.draw();
    }
    state.counters["lines"] = chat->lineCount();
    stage.removeAll();
}
BENCHMARK(GrowingChat)->ArgName("full")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond)->Iterations(100);

// 100 KB of what people can send, laid out from the start.
void LongText(benchmark::State& state) {
    static constexpr std::pair<const char*, const char*> kinds[] = {
        {"one word", "a"}, {"broken entities", "&#"}, {"accents on one letter", "\u0301"}, {"Chinese", "西游记"},
        {"tabs", "\t"},    {"two directions", "aא"}};
    const auto& [name, part] = kinds[state.range(0)];
    // The leading letter gives the accents something to stand on. The limit is in bytes, not
    // characters: the Chinese part has 9 bytes, so 11,111 of them are added.
    std::string text = "a";
    while (text.size() < 100000) text += part;
    constexpr double longest = 0.5;
    // Processor time of the process, not time on the wall, so waiting for a busy machine does not
    // trip the limit. It covers making and releasing the field too.
    const std::clock_t start = std::clock();
    for (auto _ : state) {
        auto field = make<TextField>();
        field->setWraps(state.range(1));
        field->setWidth(400);
        field->setMarkup(text);
        // Asking for the height makes sure that the layout it depends on is done within the
        // measured time.
        benchmark::DoNotOptimize(field->textHeight());
    }
    // Mean seconds for one text: 1.8 s of work in 3 iterations is 0.6, which is above the limit of
    // 0.5 and fails the run.
    const double seconds = double(std::clock() - start) / CLOCKS_PER_SEC / double(state.iterations());
    if (seconds > longest) state.SkipWithError("a long text stops the game");
    state.SetLabel(name);
}
// Six kinds, each without and with wrapping, make 12 runs. The first argument is an index into
// kinds, so the two lists must be changed together.
BENCHMARK(LongText)
    ->ArgNames({"kind", "wraps"})
    ->ArgsProduct({{0, 1, 2, 3, 4, 5}, {0, 1}})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(3);
}  // namespace
