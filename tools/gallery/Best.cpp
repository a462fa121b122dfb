/*
 * Puts pictures from a tour through the game together on one sheet and writes it as a PNG. The
 * tour runs to its end first and its pictures are kept by name; only then are the listed ones
 * scaled and copied into a grid of 3 by 4 cells. If a name comes twice, the later picture stays.
 */
#include "Best.h"

#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>

#include "practice/play/Tour.h"
#include "stage/draw/Image.h"
#include "support/Folders.h"
#include "support/TestStage.h"

namespace gallery {

using namespace stage;

namespace {

constexpr int columns = 3, rows = 4, width = 640, height = 360, gap = 12;

// One of them is four times as large.
struct Place {
    const char* name;
    int column, row, size = 1;
};
// Each name must be one that the tour reports, or seen.at throws. The large picture fills columns
// 0 and 1 of rows 0 and 1, so the others have to keep out of those cells.
constexpr Place places[] = {
    {"fight", 0, 0, 2}, {"btnLogin", 2, 0},  {"btnStart", 2, 1}, {"village", 0, 2}, {"bridge", 1, 2},
    {"bamboo", 2, 2},   {"character", 0, 3}, {"backpack", 1, 3}, {"map", 2, 3},
};

}  // namespace

void saveBest() {
    std::map<std::string, Ref<Image>> seen;
    practice::tour([&seen](test::TestStage& stage, const std::string& name) { seen[name] = stage.picture(); });

    Ref<Image> sheet = make<Image>(columns * (width + gap) + gap, rows * (height + gap) + gap, 0xFF0F2022);
    for (const Place& place : places) {
        // A large picture also covers the gap between its cells: 2 * 640 + 12 = 1292 wide and 2 *
        // 360 + 12 = 732 high.
        const int between = (place.size - 1) * gap;
        const Ref<Image> picture =
            seen.at(place.name)->resized(place.size * width + between, place.size * height + between);
        sheet->copyFrom(*picture, picture->rect(),
                        {double(gap + place.column * (width + gap)), double(gap + place.row * (height + gap))});
    }
    const std::filesystem::path folder = std::filesystem::path(test::source()) / "build/screens";
    std::filesystem::create_directories(folder);
    const Bytes png = sheet->encodePng();
    std::ofstream(folder / "best.png", std::ios::binary)
        .write(reinterpret_cast<const char*>(png.data()), std::streamsize(png.size()));
    std::cout << (folder / "best.png").string() << '\n';
}

}  // namespace gallery
