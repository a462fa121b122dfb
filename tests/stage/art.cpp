#include "stage/art/AssetLibrary.h"

#include <gtest/gtest.h>
#include <unistd.h>
#include <zlib.h>

#include <cstring>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "stage/art/ArtFile.h"
#include "stage/display/Bitmap.h"
#include "stage/display/Clip.h"
#include "stage/text/TextField.h"
#include "support/Folders.h"
#include "support/TestStage.h"
#include "support/describe.h"

using namespace stage;

namespace {

std::string readText(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

// Runs the build's own compiler on a layout; gives the library's bytes, or what the compiler said.
struct Compiled {
    Bytes bytes;
    std::string message;
};

Compiled compile(const std::string& layout) {
    std::filesystem::path folder = std::filesystem::temp_directory_path() / ("art-test-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "test.yaml") << layout;
    std::string command = test::built() + "/tools/art_compiler " + test::source() + "/art/skins/theme.yaml '" +
                          (folder / "test.yaml").string() + "' '" + (folder / "test.art").string() + "' 2>'" +
                          (folder / "message").string() + "'";
    int result = std::system(command.c_str());
    Compiled compiled;
    if (result == 0) {
        std::string bytes = readText(folder / "test.art");
        compiled.bytes.assign(bytes.begin(), bytes.end());
    }
    compiled.message = readText(folder / "message");
    std::filesystem::remove_all(folder);
    return compiled;
}

Ref<AssetLibrary> library(const std::string& layout) {
    Compiled compiled = compile(layout);
    EXPECT_EQ(compiled.message, "");
    return AssetLibrary::read(compiled.bytes);
}

template <class T = Clip>
Ref<T> create(const Ref<AssetLibrary>& library, const char* symbol) {
    return dynamic_cast<T*>(library->create(symbol).get());
}

const char* const dialog = R"(
对话框:
  kind: panel
  size: [400, 200]
  children:
    - {text: txtName, at: [20, 20, 200, 36], caption: 白鹤门}
    - {tab: tabOne, at: [20, 70, 100, 40], caption: 甲}
    - {button: btnOk, at: [200, 140, 120, 44], caption: 确定}
    - group: mcPlace
      at: [240, 20]
      children:
        - {holder: mcIcon, at: [10, 4, 80, 60]}
图.png: {kind: picture, skin: button#up, size: [125, 39], scaling: never}
)";

void fixSum(Bytes& bytes) {
    uint32_t sum = uint32_t(crc32(0, bytes.data() + 8, uInt(bytes.size() - 8)));
    std::memcpy(bytes.data() + 4, &sum, sizeof sum);
}

}  // namespace

TEST(Art, SymbolsHaveTheirChildrenOnEveryFrame) {
    Ref<AssetLibrary> art = library(dialog);
    Ref<Clip> panel = create(art, "对话框");
    EXPECT_EQ(panel->width(), 400);
    EXPECT_EQ(panel->height(), 200);
    EXPECT_EQ(panel->need<TextField>("txtName")->text(), "白鹤门");
    EXPECT_EQ(panel->need<Clip>("tabOne")->frameCount(), 3);
    EXPECT_EQ(panel->need<Clip>("mcPlace.mcIcon")->boundsIn(panel.get()), (Rect{250, 24, 80, 60}));
    try {
        panel->need<Clip>("btnNo");
        FAIL();
    } catch (const Error& error) {
        EXPECT_NE(std::string(error.what()).find("对话框"), std::string::npos) << error.what();
        EXPECT_NE(std::string(error.what()).find("btnNo"), std::string::npos) << error.what();
    }
    EXPECT_THROW(art->create("没有"), Error);
    EXPECT_FALSE(art->has("没有"));

    // A picture symbol is its image in full size, shared by all that show it.
    Ref<Image> image = art->image("图.png");
    EXPECT_EQ(image->width(), 125);
    EXPECT_EQ(image->height(), 39);
    EXPECT_EQ(art->image("图.png"), image);
    EXPECT_TRUE(create<Bitmap>(art, "图.png"));
    EXPECT_FALSE(art->image("对话框"));
}

TEST(Art, FramesSayWhatIsSeenAndHow) {
    Ref<AssetLibrary> art = library(R"(
牌:
  frames: 3
  children:
    - {text: txt, at: [0, 0, 99, 30], color: ['#111111', '#222222', '#333333']}
    - {holder: late, at: [0, 0, 9, 9], on: [2, 3]}
字: {frames: 2, size: [90, 30], caption: [甲, 乙]}
)");
    Ref<Clip> clip = create(art, "牌"), words = create(art, "字");
    EXPECT_FALSE(clip->need<Clip>("late")->visible());
    clip->gotoAndStop(3);
    EXPECT_TRUE(clip->need<Clip>("late")->visible());
    EXPECT_EQ(clip->need<TextField>("txt")->defaultFormat().color, 0x333333u);
    for (int frame : {1, 2}) {
        words->gotoAndStop(frame);
        EXPECT_EQ(words->at(0)->visible(), frame == 1);
        EXPECT_EQ(words->at(1)->visible(), frame == 2);
    }
}

TEST(Art, OtherScreenClassesAreDerived) {
    Ref<AssetLibrary> art = library(std::string(dialog) + R"(
屏幕:
  screen: true
  size: [1280, 720]
  children:
    - {holder: corner, at: [1180, 620, 100, 100], anchor: right bottom}
    - {holder: middle, at: [600, 320, 80, 80], anchor: center middle}
    - {holder: free, at: [40, 20, 100, 100]}
按钮: {kind: button, size: [100, 40]}
按钮_800x480: {kind: button, size: [77, 33]}
检查框: {kind: check, size: [30, 30], scaling: text}
)");
    struct {
        const char *symbol, *child;
        Rect box;
    } const cases[] = {
        {"对话框_1280x720", "btnOk", {200, 140, 120, 44}},
        {"对话框_800x480", "btnOk", {125, 88, 75, 27}},  // 0.625 times, to whole pixels
        {"对话框_480x320", "btnOk", {75, 53, 45, 16}},   // 0.375 times
        {"屏幕_960x640", "corner", {885, 565, 75, 75}},  // 0.75 times, still in the corner
        {"屏幕_960x640", "middle", {450, 290, 60, 60}},  // and in the middle
        {"屏幕_960x640", "free", {30, 15, 75, 75}},
        {"按钮_800x480", "", {0, 0, 77, 33}},  // made by hand
        {"按钮_960x640", "", {0, 0, 75, 30}},
        {"检查框_480x320", "", {0, 0, 18, 18}},  // as its text: 14 of 24
    };
    for (const auto& [symbol, child, box] : cases) {
        Ref<Clip> clip = create(art, symbol);
        ASSERT_TRUE(clip) << symbol;
        DisplayObject* object = *child ? clip->need<DisplayObject>(child) : clip.get();
        EXPECT_EQ(object->boundsIn(clip.get()), box) << symbol << ' ' << child;
    }
    EXPECT_FALSE(art->has("按钮_800x480_480x320"));
    EXPECT_EQ(art->image("图.png_480x320"), art->image("图.png"));
    // Text has the size that its class gives it.
    auto fontSize = [&](const char* symbol) {
        return *create(art, symbol)->need<TextField>("txtName")->defaultFormat().size;
    };
    EXPECT_EQ(fontSize("对话框"), 24);
    EXPECT_EQ(fontSize("对话框_960x540"), 20);
}

TEST(Art, ButtonsShowWhatThePointerDoes) {
    test::TestStage test;
    Ref<AssetLibrary> art = library(dialog);
    Ref<Clip> panel = create(art, "对话框");
    test.stage.add(panel);
    auto* button = panel->need<Clip>("btnOk");
    auto color = [&] { return test.picture()->pixel(215, 160); };
    uint32_t up = color();
    test.moveTo(250, 160);
    uint32_t over = color();
    EXPECT_NE(over, up);
    test.press(250, 160);
    uint32_t down = color();
    EXPECT_NE(down, over);
    EXPECT_EQ(button->currentFrame(), 1);
    test.moveTo(600, 600);
    test.release();
    EXPECT_EQ(color(), up);
    // Code may show the same looks as frames.
    button->gotoAndStop(3);
    EXPECT_EQ(color(), down);

    int taps = 0;
    button->listen(PointerEvent::CLICK, {button, "tap", [&](Event& event) {
                                             EXPECT_EQ(event.target(), button);
                                             ++taps;
                                         }});
    test.tap(button);
    EXPECT_EQ(taps, 1);
}

TEST(Art, ScaledPanelsKeepTheirCorners) {
    test::TestStage test;
    Ref<AssetLibrary> art = library("框: {kind: panel, size: [200, 150]}\n条: {kind: bar, size: [206, 24]}\n");
    Ref<Clip> small = create(art, "框"), large = create(art, "框");
    test.stage.add(small);
    test.stage.add(large);
    large->setX(300);
    large->setWidth(500);
    large->setHeight(400);
    EXPECT_EQ(large->width(), 500);
    Ref<Image> picture = test.picture();
    for (int x = 0; x < 40; x += 3)
        for (int y = 0; y < 40; y += 3) ASSERT_EQ(picture->pixel(x, y), picture->pixel(300 + x, y)) << x << ' ' << y;

    Ref<Clip> bar = create(art, "条");
    auto* fill = bar->need<Sprite>("bar");
    fill->setScaleX(.5);
    EXPECT_EQ(fill->width(), 100);
    fill->setScaleX(0);
    bar->setY(500);
    test.stage.add(bar);
    test.picture();
}

TEST(Art, CompilerSaysWhereALayoutIsWrong) {
    const std::pair<const char*, const char*> cases[] = {
        {"甲:\n  size: [1]\n", "test.yaml:2: here should be a list of 2 numbers"},
        {"甲:\n  children:\n    - {nothing: x}\n", "test.yaml:3: a child begins with its kind"},
        {"甲:\n  children:\n    - {button: x, colour: red}\n", "test.yaml:3: unknown key 'colour'"},
        {"甲: {kind: button}\n乙: {skin: nothing}\n", "test.yaml:2: there is no skin nothing"},
        {"甲: {}\n甲: {}\n", "test.yaml:2: the symbol 甲 is there already"},
        {"甲:\n  children:\n    - {use: , of: 乙}\n乙:\n  children:\n    - {use: , of: 甲}\n", "contains itself"},
        {"甲:\n  children:\n    - {use: , of: 丙}\n", "test.yaml:3: there is no symbol 丙"},
        {"甲:\n  children:\n    - {text: x, at: [0, 0, 9, 9], on: 2}\n", "test.yaml:3: the parent has frames 1 to 1"},
        {"甲: [\n", "test.yaml:2: "},
    };
    for (const auto& [layout, message] : cases) {
        Compiled compiled = compile(layout);
        EXPECT_TRUE(compiled.bytes.empty()) << layout;
        EXPECT_NE(compiled.message.find(message), std::string::npos) << compiled.message;
    }
    EXPECT_EQ(compile(dialog).bytes, compile(dialog).bytes);
}

TEST(Art, ReadsBytesWrittenByHand) {
    const uint8_t body[] = {
        0, 0, 0,    0,                                                      // no pictures
        1, 0, 0,    0,                                                      // one root:
        0, 8, 0,                                                            // a clip that is solid
        1, 0, 0,    0,    'a',                                              // its name
        0, 0, 0,    0,    0,   0,   0,    0,                                // x, y
        0, 0, 0x20, 0x41, 0,   0,   0xA0, 0x41,                             // 10 wide, 20 high
        0, 0, 0,    0,    0,   0,   0,    0,                                // its origin
        0, 0, 0x80, 0x3F,                                                   // alpha 1
        0, 0, 0,    0,                                                      // seen on all frames
        2, 0, 255,  255,  255, 255, 255,  255,  255, 255,                   // two frames without pictures
        0, 0, 0,    0,                                                      // no other looks
        0, 0,                                                               // no children
        1, 0, 0,    0,    3,   0,   0,    0,    'b', 'o', 'x', 0, 0, 0, 0,  // the symbol "box" is the first root
    };
    Bytes bytes = {'A', 'R', 'T', '1', 0, 0, 0, 0};
    bytes.insert(bytes.end(), std::begin(body), std::end(body));
    fixSum(bytes);
    Ref<Clip> clip = create(AssetLibrary::read(bytes), "box");
    EXPECT_EQ(clip->frameCount(), 2);
    EXPECT_EQ(clip->bounds(), (Rect{0, 0, 10, 20}));
}

TEST(Art, DamagedLibrariesAreOneError) {
    const Bytes good = compile(dialog).bytes;
    ASSERT_GT(good.size(), 1000u);
    for (size_t size = 0; size < good.size(); size += 1 + size / 50)
        EXPECT_THROW(AssetLibrary::read(Bytes(good.begin(), good.begin() + long(size))), Error);
    for (size_t at = 0; at < good.size(); at += 1 + at / 100) {
        Bytes bad = good;
        bad[at] ^= uint8_t(1 << at % 8);
        EXPECT_THROW(AssetLibrary::read(bad), Error) << at;
    }
    // With a sum that fits, every damage must end in an Error or in a library that works. The pictures
    // come first; what is behind them is the more interesting part.
    size_t errors = 0;
    for (size_t i = 0; i < 3000; ++i) {
        Bytes bad = good;
        size_t at = i < 300 ? 8 + i : good.size() - 1 - (i - 300) * 5 % (good.size() / 3);
        bad[at] = uint8_t(i * 37 + 128);
        fixSum(bad);
        try {
            Ref<AssetLibrary> library = AssetLibrary::read(bad);
            for (const char* symbol : {"对话框", "对话框_480x320"})
                if (library->has(symbol)) library->create(symbol);
        } catch (const Error&) {
            ++errors;
        }
    }
    EXPECT_GT(errors, 100u);
}

TEST(Art, EndlessSymbolsAreRefused) {
    auto chain = [](uint32_t length, int uses, bool loop) {
        ArtFile file;
        for (uint32_t i = 0; i <= length; ++i) {
            ArtFile::Node root;
            root.frames = {ArtFile::none};
            ArtFile::Node use;
            use.kind = ArtFile::Kind::use;
            use.root = i < length ? i + 1 : 0;
            if (i < length || loop) root.children.assign(size_t(uses), use);
            file.roots.push_back(root);
        }
        file.symbols["a"] = 0;
        return file.write();
    };
    EXPECT_NO_THROW(AssetLibrary::read(chain(5, 2, false))->create("a"));
    EXPECT_THROW(AssetLibrary::read(chain(0, 1, true)), Error);        // contains itself
    EXPECT_THROW(AssetLibrary::read(chain(3, 1, true)), Error);        // in a circle
    EXPECT_THROW(AssetLibrary::read(chain(10, 4, false)), Error);      // a million objects
    EXPECT_THROW(AssetLibrary::read(chain(100000, 1, false)), Error);  // too deep
}

TEST(Art, LibrariesThatTakeTooMuchToShowAreRefused) {
    // What is read of a JPEG of 4096 × 4096 before it is decoded. Its middle stretches.
    const auto canvas = [](int scans) {
        std::string written = "FFD8 FFC2000B 08 10001000 01 011100";
        for (int i = 0; i < scans; ++i) written += " FFDA";
        return ArtFile::Picture{4096, 4096, 1, 1, 2, 2, test::bytes(written + " FFD9")};
    };
    ArtFile::Node frame{.width = 2500, .height = 2000, .frames = {0}};  // 2000 objects' worth
    ArtFile::Node flashing = frame;
    flashing.frames.assign(5, 0);
    ArtFile::Node used{.kind = ArtFile::Kind::use, .width = 2500, .height = 2000, .root = 1};
    ArtFile::Node widened{.kind = ArtFile::Kind::use, .width = 2500, .root = 2};
    ArtFile::Node grown{.kind = ArtFile::Kind::use, .width = 1, .height = 1, .root = 3};
    ArtFile::Node crowd{.kind = ArtFile::Kind::use, .width = 2500, .root = 4};
    ArtFile::Node text{.kind = ArtFile::Kind::text, .text = std::string(20'000, 'x'), .fontSize = 1, .colors = {0}};
    ArtFile::Node letters = text;
    letters.text = "xxxxx";
    letters.fontSize = 500;

    struct {
        const char* what;
        ArtFile::Node child;
        size_t children, pictures;
        bool good;
        int scans = 1;
    } const cases[] = {
        {"frames", frame, 9, 1, true},
        {"too many frames", frame, 10, 1, false},
        {"looks", flashing, 1, 1, true},
        {"too many looks", flashing, 2, 1, false},
        {"uses with looks", used, 1, 1, true},
        {"too many uses with looks", used, 2, 1, false},
        {"uses of one side", widened, 1, 1, true},
        {"too many uses of one side", widened, 2, 1, false},
        {"uses of what may be tiny at first", grown, 2, 1, true},
        {"too many uses of what may be tiny at first", grown, 3, 1, false},
        {"uses of several things", crowd, 2, 1, true},
        {"too many uses of several things", crowd, 3, 1, false},
        {"text", text, 9, 1, true},
        {"too much text", text, 10, 1, false},
        {"large letters", letters, 39, 1, true},
        {"too many large letters", letters, 40, 1, false},
        {"pictures", {.frames = {0}}, 1, 2, true},
        {"too many pictures", {.frames = {0}}, 1, 3, false},
        {"too many scans", {.frames = {0}}, 1, 1, false, 3},
    };
    for (const auto& [what, child, children, pictures, good, scans] : cases) {
        ArtFile file;
        file.pictures.assign(pictures, canvas(scans));
        file.roots = {
            {.frames = {ArtFile::none}, .children = std::vector(children, child)},
            {.frames = {0, 0, 0, 0, 0}},
            {.width = 1, .height = 2000, .frames = {0, 0, 0, 0, 0}},
            {.width = 1, .height = 1, .frames = {ArtFile::none, 0}},
            {.frames = {ArtFile::none}, .children = std::vector(3, ArtFile::Node{.height = 2000, .frames = {0}})}};
        const Bytes bytes = file.write();
        if (good)
            EXPECT_NO_THROW(AssetLibrary::read(bytes)) << what;
        else
            EXPECT_THROW(AssetLibrary::read(bytes), Error) << what;
    }
}
