/*
 * Times the making of one window of 200 captioned buttons, once from an art library and once by
 * hand from clips, bitmaps and text fields. library() builds an ArtFile, writes it to bytes and
 * reads these back, so create() works on what a stored file would give. Both ways start from
 * picture(), made before the timing.
 */
#include <benchmark/benchmark.h>

#include "stage/art/ArtFile.h"
#include "stage/art/AssetLibrary.h"
#include "stage/display/Bitmap.h"
#include "stage/display/Clip.h"
#include "stage/text/TextField.h"

namespace {

using namespace stage;

constexpr int controls = 200;

Ref<Image> picture() {
    Ref<Image> image = make<Image>(64, 44, 0xFF2E8B7A);
    return image;
}

// A window of 200 captioned buttons.
Ref<AssetLibrary> library() {
    ArtFile file;
    file.pictures.push_back({64, 44, 14, 12, 50, 34, picture()->encodePng()});
    ArtFile::Node window;
    window.frames = {ArtFile::none};
    for (int i = 0; i < controls; ++i) {
        ArtFile::Node button;
        button.name = "btn" + std::to_string(i);
        button.set(ArtFile::Flag::pressable);
        // Ten buttons in a row, 120 apart, rows 35 apart: button 23 stands at 360, 70. The version
        // by hand uses the same formula, and the two must stay alike.
        button.x = float(i % 10 * 120);
        button.y = float(i / 10 * 35);
        button.width = 110;
        button.height = 40;
        // Four frames for each state, all showing entry 0, the one picture pushed above.
        button.frames = button.over = button.down = {0, 0, 0, 0};
        ArtFile::Node caption;
        caption.kind = ArtFile::Kind::text;
        caption.width = 110;
        caption.height = 32;
        caption.fontSize = 24;
        caption.text = "确定";
        caption.colors = {0xFFFFFF};
        // The lists take copies, so a node has to be complete, with its children, before it is
        // pushed.
        button.children.push_back(caption);
        window.children.push_back(button);
    }
    file.roots.push_back(window);
    // The name stands for the index in roots, and create() asks for it by this name.
    file.symbols["window"] = 0;
    return AssetLibrary::read(file.write());
}

void createWindow(benchmark::State& state) {
    Ref<AssetLibrary> art = library();
    // The window is let go at the end of each turn, here as in the version by hand, so both times
    // include taking it apart.
    for (auto _ : state) benchmark::DoNotOptimize(art->create("window"));
}

// The same objects made one by one.
void createWindowByHand(benchmark::State& state) {
    Ref<Image> image = picture();
    for (auto _ : state) {
        Ref<Clip> window = make<Clip>(1);
        for (int i = 0; i < controls; ++i) {
            Ref<Clip> button = make<Clip>(4);
            button->setName("btn" + std::to_string(i));
            button->setPosition(i % 10 * 120, i / 10 * 35);
            button->add(make<Bitmap>(image));
            Ref<TextField> caption = make<TextField>();
            caption->setWidth(110);
            caption->setHeight(32);
            caption->setText("确定");
            button->add(caption);
            window->add(button);
        }
        benchmark::DoNotOptimize(window);
    }
}

BENCHMARK(createWindow)->Unit(benchmark::kMicrosecond);
BENCHMARK(createWindowByHand)->Unit(benchmark::kMicrosecond);

}  // namespace
