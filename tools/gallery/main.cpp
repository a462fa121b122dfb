// Shows what the stage, the art and the toolkit can do, page by page: gallery [NAME]. The name is that of
// a page, of an asset library, of one symbol as LIBRARY/SYMBOL, or toolkit-960x640 and the like for the
// toolkit in that class of screens. screens-480x320 and the like are pictures of all screens of the game, and "best" is
// one picture of the game at its best. In a window the arrow keys and taps turn the pages; without a display
// they are written to build/screens/.
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iostream>

#include "Best.h"
#include "Page.h"
#include "Sheet.h"
#include "Toolkit.h"
#include "coe/Form.h"
#include "stage/display/Stage.h"
#include "stage/draw/MemoryScreen.h"
#include "stage/draw/WindowScreen.h"
#include "stage/input/KeyEvent.h"
#include "stage/input/PointerEvent.h"
#include "stage/loop/Frames.h"
#include "stage/loop/Loop.h"
#include "support/Folders.h"
#include "support/Looks.h"
#include "support/Screens.h"
#include "support/TestStage.h"

namespace gallery {
namespace {

// Its windows are where they were when one comes back to it.
Ref<Sprite> onlyToolkit() {
    // Made at the first call rather than at the start of the program: the class of the screen
    // follows from the size of the stage, so the stage must be open by then.
    static Ref<Sprite> toolkit = make<Toolkit>();
    return toolkit;
}

// A page that can be built but is not yet. The list can thus be long at little cost, and a page is
// made when it is shown. The name becomes the title of the window or part of a file name.
struct Shown {
    std::string name;
    std::function<Ref<Sprite>()> build;
};

// The title is added last and so lies above what the page has drawn.
Ref<Sprite> dressed(const Page& page) {
    Ref<Sprite> all = page.build();
    all->add(text(page.title, 40, 18, 30, 0xF3DDA0));
    return all;
}

// An empty name takes everything, another one must match exactly, and no match at all throws. The
// result is therefore never empty, which browse() relies on.
std::vector<Shown> choose(const std::string& wanted) {
    size_t slash = wanted.find('/');
    if (slash != std::string::npos) {
        std::string file = wanted.substr(0, slash), symbol = wanted.substr(slash + 1);
        // The slash becomes a hyphen because the name goes into a file name. Whether the library
        // and the symbol exist is not looked up here but when the page is built.
        return {{file + "-" + symbol, [=] { return showSymbol(file, symbol); }}};
    }
    std::vector<Shown> shown;
    for (Page* page : Page::all())
        if (wanted.empty() || page->name == wanted) shown.push_back({page->name, [page] { return dressed(*page); }});
    // Pages are static objects spread over several sources, and C++ leaves the order of their
    // construction open between these. Sorting gives a fixed order; it comes before the libraries
    // are appended, so those stay behind the pages.
    std::sort(shown.begin(), shown.end(), [](const Shown& a, const Shown& b) { return a.name < b.name; });
    // The first sheet has no number and the next one is 2: a library "gallery" of three sheets
    // gives art-gallery, art-gallery-2 and art-gallery-3.
    for (const std::string& name : libraries())
        if (wanted.empty() || name == wanted)
            for (int sheet = 0; sheet < countSheets(name); ++sheet)
                shown.push_back({"art-" + name + (sheet ? "-" + std::to_string(sheet + 1) : ""),
                                 [=] { return showSheet(name, sheet); }});
    if (wanted.empty() && WindowScreen::hasDisplay()) shown.push_back({"toolkit-1280x720", &onlyToolkit});
    if (shown.empty()) throw Error("There is no page and no asset library " + wanted);
    return shown;
}

void show(const Shown& page) {
    Stage& stage = Stage::inst();
    stage.removeAll();
    Ref<Sprite> all = page.build();
    // The page itself lets the pointer through, so a tap beside its controls has the stage as its
    // target. browse() turns the page on just those taps.
    all->setTakesPointer(false);
    stage.add(all);
    if (stage.screen()) stage.screen()->setTitle(page.name);
}

void save(const std::vector<Shown>& pages) {
    std::filesystem::path folder = std::filesystem::path(test::source()) / "build/screens";
    std::filesystem::create_directories(folder);
    for (const Shown& page : pages) {
        show(page);
        // No loop runs here, so the stage is drawn by hand before its picture is taken.
        Stage::inst().draw();
        Bytes png = Stage::inst().screen()->picture()->encodePng();
        std::filesystem::path path = folder / ("gallery-" + page.name + ".png");
        // The stream is a temporary and closes at the end of this statement, before the path is
        // printed.
        std::ofstream(path, std::ios::binary).write(reinterpret_cast<const char*>(png.data()), long(png.size()));
        std::cout << path.string() << '\n';
    }
}

// Needs at least one page, since turning divides by their number. The listeners refer to the local
// variables, which last as long as they are used because the loop runs inside this function.
int browse(const std::vector<Shown>& pages) {
    Stage& stage = Stage::inst();
    size_t at = 0;
    auto turn = [&](size_t by) {
        // In an editable field the arrow keys belong to the caret, so the page stays while one has
        // the focus.
        auto* typing = dynamic_cast<TextField*>(stage.focus());
        if (typing && typing->editable()) return;
        at = (at + by) % pages.size();
        show(pages[at]);
    };
    stage.listen(KeyEvent::DOWN, {&stage, "turn", [&](Event& event) {
                                      int code = static_cast<KeyEvent&>(event).code;
                                      if (code == key::right) turn(1);
                                      // One step back, written as a step forward because the index
                                      // is unsigned: with five pages, 0 + 4 gives the last one.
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

const std::string toolkit = "toolkit-", screens = "screens-";

// "toolkit-960x640" is 960 wide and 640 high.
Point sizeIn(const std::string& page) {
    const std::string size = page.substr(page.find('-') + 1);
    int width = 0, height = 0, end = 0;
    // %n stores how many characters were read and is not counted in the result. "960x640a" stops
    // at 7 of 8 and is refused; "12345x100" fails because %4d takes four digits and then meets a 5
    // instead of the x.
    const int read = std::sscanf(size.c_str(), "%4dx%4d%n", &width, &height, &end);
    if (read < 2 || end < int(size.size()) || width < 1 || height < 1) throw Error("There is no screen of " + size);
    return {double(width), double(height)};
}

void saveScreens(const std::string& page) {
    const Point size = sizeIn(page);
    test::Screens player(int(size.x), int(size.y));
    player.servers->land->lively = true;
    player.visit([&](const std::string& name) {
        // The condition never holds, so this is a plain wait of the full length.
        player.until([] { return false; }, 2500);  // icons and people come from files
        player.save(page + "-" + name);
        std::cout << "build/screens/" + page + "-" + name + ".png" << std::endl;
        // Flaws are printed under the picture they belong to; they do not change the result of the
        // program.
        for (const std::string& flaw : test::flawsInSight()) std::cout << "  " << flaw << std::endl;
    });
}

// Goes through the windows as a player would.
void saveToolkit(const std::string& page) {
    const Point size = sizeIn(page);
    // The stage has its size before the toolkit is made, as the toolkit picks its class of screen
    // from it.
    test::TestStage test(int(size.x), int(size.y));
    Ref<Toolkit> all = make<Toolkit>();
    test.stage.add(all);
    auto save = [&](const std::string& what) {
        test.advance(1000);
        test.save("gallery-" + page + "-" + what);
        std::cout << test::source() + "/build/screens/gallery-" << page << "-" << what << ".png\n";
    };
    save("start");
    // Windows are opened in pairs, so that one picture shows both; the same goes for the form and
    // the lists.
    all->open("文字");
    all->open("控件");
    test.until([] { return false; }, 500);  // icons come from files
    save("texts");
    all->open("表单");
    all->open("列表");
    save("form");
    test.tap(all->form()->getItemDisplayObject("btnMenu"));
    save("menu");
    test.tap(all->form()->getItemDisplayObject("btnMenu"));
    test.tap(all->form()->getItemDisplayObject("btnAsk"));
    save("question");
    // The question is on top at this point. It is hidden so that it does not cover the table.
    coe::WindowManager::inst().getTopWindow()->hide();
    all->open("表格");
    test.until([] { return false; }, 500);
    save("table");
}

// There is one game a process, and its class of screens is chosen once.
bool inOwnProcess(const std::function<void()>& work) {
    // Text still in the buffer would be copied into the child by fork() and printed twice.
    std::cout.flush();
    const pid_t child = fork();
    if (child == 0) {
        // Stays 1 until the work is done, so an exception counts as a failure. It is caught here,
        // since the child must not return into the code of its parent.
        int result = 1;
        try {
            work();
            result = 0;
        } catch (const std::exception& error) {
            std::cerr << error.what() << '\n';
        }
        // _exit() neither flushes streams nor destroys static objects, so the output is flushed by
        // hand.
        std::cout.flush();
        _exit(result);
    }
    int status = 1;
    // True only for a child that ran and ended with 0. A failed fork gives -1 and stops at the
    // first test; a child ended by a signal leaves a status other than 0.
    return child > 0 && waitpid(child, &status, 0) == child && status == 0;
}

bool saveToolkits() {
    bool good = true;
    // The call stands before "&& good", so a size that fails does not keep the later ones from
    // being tried.
    for (const std::string& size : Toolkit::sizes())
        good = inOwnProcess([&size] { saveToolkit(toolkit + size); }) && good;
    return good;
}

int run(const std::string& wanted) {
    const bool oneClass = wanted.starts_with(toolkit), display = WindowScreen::hasDisplay();
    if (wanted.starts_with(screens)) return saveScreens(wanted), 0;
    if (wanted == "best") return saveBest(), 0;
    if (!display && oneClass) return saveToolkit(wanted), 0;
    // These runs fork before this process has touched its own stage, so each child starts with a
    // fresh one. An empty name goes on to the best picture and then to the pages; "toolkit" ends
    // after this step.
    if (!display && (wanted.empty() || wanted == "toolkit") && !saveToolkits()) return 1;
    if (!display && wanted == "toolkit") return 0;
    if (!display && wanted.empty() && !inOwnProcess(&saveBest)) return 1;

    Stage& stage = Stage::inst();
    stage.setColor(0x2B4A45);
    if (!display) {
        stage.open(make<MemoryScreen>(1280, 720));
        save(choose(wanted));
        return 0;
    }
    const Point size = oneClass ? sizeIn(wanted) : Point{1280, 720};
    stage.open(make<WindowScreen>("Gallery", int(size.x), int(size.y)));
    // The list has one entry, so turning the page shows the same toolkit again with its windows as
    // they were.
    if (oneClass || wanted == "toolkit") return browse({{wanted, &onlyToolkit}});
    return browse(choose(wanted));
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
