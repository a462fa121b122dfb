// The icons of items and skills, as large as in most windows.
#include <algorithm>
#include <filesystem>

#include "Page.h"
#include "stage/files/Files.h"
#include "support/Folders.h"

namespace gallery {

static void icons(Sprite& page, const std::string& folder, int left, int columns) {
    constexpr int side = 50, step = 54;
    std::vector<std::string> files;
    for (const auto& file : std::filesystem::directory_iterator(test::built() + "/res/icon/" + folder))
        files.push_back(file.path().string());
    // i9 before i10
    std::ranges::sort(files, {}, [](const std::string& path) { return std::pair(path.size(), path); });
    for (size_t i = 0; i < files.size(); ++i) {
        // Each file is an asset library of its own, whose picture has the symbol "icon".
        Ref<DisplayObject> icon = AssetLibrary::read(files::read(files[i]))->create("icon");
        icon->setWidth(side);
        icon->setHeight(side);
        // Fills row by row. With 8 columns from 12 on, icon 10 is in column 2 of row 1, at 120 and
        // 66.
        icon->setPosition(left + int(i) % columns * step, 12 + int(i) / columns * step);
        page.add(icon);
    }
}

static Ref<Sprite> build() {
    Ref<Sprite> page = make<Sprite>();
    page->graphics().fill(0x12242C).rect(0, 0, 1280, 720).endFill();
    // Eight columns of 54 end at 444, before the skills start at 470; their fourteen end at 1226,
    // within the 1280 of the page.
    icons(*page, "item", 12, 8);
    icons(*page, "skill", 470, 14);
    return page;
}

static Page page("world-icons", "", build);

}  // namespace gallery
