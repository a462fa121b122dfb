// Shows what the stage and the art can do, page by page: gallery [NAME]. The name is that of a page,
// of an asset library, or of one symbol as LIBRARY/SYMBOL. In a window the arrow keys and taps turn
// the pages; without a display they are written to build/screens/.
#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iostream>

#include "Page.h"
#include "Sheet.h"
#include "stage/display/Stage.h"
#include "stage/draw/MemoryScreen.h"
#include "stage/draw/WindowScreen.h"
#include "stage/input/KeyEvent.h"
#include "stage/input/PointerEvent.h"
#include "stage/loop/Frames.h"
#include "stage/loop/Loop.h"

namespace gallery {
namespace {

struct Shown {
    std::string name;
    std::function<Ref<Sprite>()> build;
};

Ref<Sprite> dressed(const Page& page) {
    Ref<Sprite> all = page.build();
    all->add(text(page.title, 40, 18, 30, 0xF3DDA0));
    return all;
}

std::vector<Shown> choose(const std::string& wanted) {
    size_t slash = wanted.find('/');
    if (slash != std::string::npos) {
        std::string file = wanted.substr(0, slash), symbol = wanted.substr(slash + 1);
        return {{file + "-" + symbol, [=] { return showSymbol(file, symbol); }}};
    }
    std::vector<Shown> shown;
    for (Page* page : Page::all())
        if (wanted.empty() || page->name == wanted) shown.push_back({page->name, [page] { return dressed(*page); }});
    std::sort(shown.begin(), shown.end(), [](const Shown& a, const Shown& b) { return a.name < b.name; });
    for (const std::string& name : libraries())
        if (wanted.empty() || name == wanted)
            for (int sheet = 0; sheet < countSheets(name); ++sheet)
                shown.push_back({"art-" + name + (sheet ? "-" + std::to_string(sheet + 1) : ""),
                                 [=] { return showSheet(name, sheet); }});
    if (shown.empty()) throw Error("There is no page and no asset library " + wanted);
    return shown;
}

void show(const Shown& page) {
    Stage& stage = Stage::inst();
    stage.removeAll();
    Ref<Sprite> all = page.build();
    all->setTakesPointer(false);
    stage.add(all);
    if (stage.screen()) stage.screen()->setTitle(page.name);
}

void save(const std::vector<Shown>& pages) {
    std::filesystem::path folder = std::filesystem::path(SOURCE_DIR) / "build/screens";
    std::filesystem::create_directories(folder);
    for (const Shown& page : pages) {
        show(page);
        Stage::inst().draw();
        Bytes png = Stage::inst().screen()->picture()->encodePng();
        std::filesystem::path path = folder / ("gallery-" + page.name + ".png");
        std::ofstream(path, std::ios::binary).write(reinterpret_cast<const char*>(png.data()), long(png.size()));
        std::cout << path.string() << '\n';
    }
}

int browse(const std::vector<Shown>& pages) {
    Stage& stage = Stage::inst();
    size_t at = 0;
    auto turn = [&](size_t by) {
        at = (at + by) % pages.size();
        show(pages[at]);
    };
    stage.listen(KeyEvent::DOWN, {&stage, "turn", [&](Event& event) {
                                      int code = static_cast<KeyEvent&>(event).code;
                                      if (code == key::right) turn(1);
                                      if (code == key::left) turn(pages.size() - 1);
                                      if (code == key::escape) Loop::inst().quit();
                                  }});
    // Only taps beside everything that can be tried out.
    stage.listen(PointerEvent::CLICK, {&stage, "turn", [&](Event& event) {
                                           if (event.target() == &stage) turn(1);
                                       }});
    turn(0);
    Frames::start();
    return Loop::inst().run();
}

int run(const std::string& wanted) {
    std::vector<Shown> pages = choose(wanted);
    Stage& stage = Stage::inst();
    stage.setColor(0x2B4A45);
    if (getenv("DISPLAY") || getenv("WAYLAND_DISPLAY")) {
        stage.open(make<WindowScreen>("Gallery", 1280, 720));
        return browse(pages);
    }
    stage.open(make<MemoryScreen>(1280, 720));
    save(pages);
    return 0;
}

}  // namespace
}  // namespace gallery

int main(int count, char** arguments) {
    try {
        return gallery::run(count > 1 ? arguments[1] : "");
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
