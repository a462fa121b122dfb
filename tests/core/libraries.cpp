/*
 * Checks how asset libraries are handed in, waited for and turned into display objects. The
 * helpers build a small art file in memory, write it and read it back, so each library passes
 * through the real file format. SwfLib keeps libraries by name and its RES_SUFFIX in static state,
 * which the tests set before they create anything. Waiting is measured in frames of the test
 * stage, and window frames are supplied by a port that a test can fill in.
 */
#include <gtest/gtest.h>

#include "core/SwfLib.h"
#include "core/ports/WinFrameFactoryPort.h"
#include "stage/art/ArtFile.h"
#include "stage/display/Bitmap.h"
#include "stage/display/Clip.h"
#include "support/TestStage.h"

using namespace core;
using namespace stage;

namespace {

// A clip with a single frame that shows no picture of its own; what can be seen of it are its
// children.
ArtFile::Node clip(double x = 0, std::vector<ArtFile::Node> children = {}) {
    ArtFile::Node node;
    node.x = static_cast<float>(x);
    node.width = node.height = 10;
    node.frames = {ArtFile::none};
    node.children = std::move(children);
    return node;
}

ArtFile::Node text(const std::string& name, const std::string& content) {
    ArtFile::Node node;
    node.kind = ArtFile::Kind::text;
    node.name = name;
    node.text = content;
    node.width = node.height = 100;
    node.fontSize = 20;
    node.colors = {0};
    return node;
}

// Frame 0 refers to the first picture of the file, which library() puts there, so this node
// belongs in a library made by that function.
ArtFile::Node picture() {
    ArtFile::Node node;
    node.kind = ArtFile::Kind::picture;
    node.width = node.height = 2;
    node.frames = {0};
    return node;
}

Ref<AssetLibrary> library(std::vector<std::pair<std::string, ArtFile::Node>> symbols) {
    ArtFile file;
    file.pictures.push_back({.width = 2, .height = 2, .file = make<Image>(2, 2, 0xFF00FF00)->encodePng()});
    for (auto& [name, root] : symbols) {
        // The index has to be taken before the root is added, while the size still equals the
        // place the root will get.
        file.symbols[name] = static_cast<uint32_t>(file.roots.size());
        file.roots.push_back(std::move(root));
    }
    return AssetLibrary::read(file.write());
}

// Writes down each callback, so a test can tell how often, in which order and with which value it
// was called.
class MallScreen : public Object {
public:
    void onReady(const Value& value) { ready.push_back(value); }
    void onReadyAgain() { ready.push_back("again"); }
    std::vector<Value> ready;
};

}  // namespace

// A symbol whose name ends in the current suffix goes before the plain one, and the plain one
// serves when there is none.
TEST(AssetLibraries, GiveTheSymbolOfTheScreenClassFirst) {
    SwfLib::onLibLoaded("coe", library({{"窗", clip()}, {"窗_960x640", clip()}, {"图", picture()}}));
    SwfLib::RES_SUFFIX = "_960x640";
    Ref<SwfLib> lib = make<SwfLib>("coe");
    EXPECT_EQ(lib->createObject<Clip>("窗")->symbol(), "窗_960x640");
    EXPECT_EQ(lib->getClass("图"), "图");
    // An unknown symbol gives an empty name here, whereas creating it throws, as does asking a
    // library that was never handed in.
    EXPECT_EQ(lib->getClass("没有"), "");
    EXPECT_EQ(lib->createImage("图")->width(), 2);
    // Both ways lead to the same image object, so the pixels are not decoded into a second copy.
    EXPECT_EQ(lib->createObject<Bitmap>("图")->image(), lib->createImage("图"));
    SwfLib::RES_SUFFIX = "_800x480";
    EXPECT_EQ(lib->createObject<Clip>("窗")->symbol(), "窗");

    EXPECT_THROW(lib->createObject("没有"), Error);
    // The symbol exists but is a clip: a wrong type is an error and not a null.
    EXPECT_THROW(lib->createObject<Bitmap>("窗"), Error);
    EXPECT_THROW(lib->createImage("窗"), Error);
    EXPECT_THROW(SwfLib::createObject("窗", "mall"), Error);
    EXPECT_THROW(SwfLib::getClass("窗", "mall"), Error);
}

TEST(AssetLibraries, AreLookedForUntilTheyAreThere) {
    test::TestStage test;
    Ref<MallScreen> screen = make<MallScreen>();
    SwfLib& lib = SwfLib::common();
    lib.load({screen.get(), &MallScreen::onReady}, "mall");
    test.frames(5);
    SwfLib::onLibLoaded("common", library({}));
    // The library counts as ready at once, but the callback waits for the next look, which falls
    // on the sixth frame.
    EXPECT_TRUE(lib.ready());
    EXPECT_TRUE(screen->ready.empty());
    test.frames(1);
    EXPECT_EQ(screen->ready, std::vector<Value>{"mall"});
    // The looking stops after the callback, so many more frames bring no second one.
    test.frames(60);
    EXPECT_EQ(screen->ready.size(), 1u);

    // One that is there already calls back after a tick; only the latest call counts.
    lib.load({screen.get(), &MallScreen::onReady});
    lib.load({screen.get(), &MallScreen::onReadyAgain});
    EXPECT_EQ(screen->ready.size(), 1u);
    test.frames(1);
    EXPECT_EQ(screen->ready, (std::vector<Value>{"mall", "again"}));

    SwfLib::ui_common().load({screen.get(), &MallScreen::onReady});
    // Here the look on the sixth frame finds nothing. The next comes 24 frames later, so 23 frames
    // bring no callback and one more does.
    test.frames(6);
    SwfLib::onLibLoaded("ui_common", library({}));
    test.frames(23);
    EXPECT_EQ(screen->ready.size(), 2u);
    test.frames(1);
    EXPECT_EQ(screen->ready.size(), 3u);
}

// A child clip is taken for a window background when it holds a text named _IamTempBg_, whose
// content gives the size. The second symbol has the same size text under another name and must
// stay as drawn.
TEST(AssetLibraries, LeaveWindowFramesToTheToolkit) {
    SwfLib::onLibLoaded("mall", library({{"窗", clip(0, {clip(7, {text("_IamTempBg_", " 960x640 ")}), clip(3)})},
                                         {"无", clip(0, {clip(7, {text("other", "960x640")})})}}));
    Ref<Container> plain = SwfLib::createObject<Container>("窗", "mall");
    EXPECT_EQ(plain->count(), 2);
    EXPECT_TRUE(dynamic_cast<Clip*>(plain->at(0))) << "without a toolkit nothing is replaced";

    struct Frames : WinFrameFactoryPort {
        Ref<DisplayObject> create(const std::string& style, const std::string& suffix) override {
            if (broken) throw Error("no frame");
            asked = style + suffix;
            return make<Bitmap>();
        }
        std::string asked;
        bool broken = false;
    } frames;
    WinFrameFactoryPort::set(&frames);
    Ref<Container> framed = SwfLib::createObject<Container>("窗", "mall");
    // The blanks around the size are trimmed before it becomes the suffix.
    EXPECT_EQ(frames.asked, "full_960x640");
    EXPECT_EQ(framed->count(), 2);
    // The new frame takes over the place of the old clip among the children as well as its
    // position, so the order of drawing stays the same.
    ASSERT_TRUE(dynamic_cast<Bitmap*>(framed->at(0)));
    EXPECT_EQ(framed->at(0)->x(), 7);
    EXPECT_TRUE(dynamic_cast<Clip*>(SwfLib::createObject<Container>("无", "mall")->at(0)));

    frames.broken = true;
    // If the toolkit throws, the window is still created, with the drawn background left in it.
    EXPECT_TRUE(dynamic_cast<Clip*>(SwfLib::createObject<Container>("窗", "mall")->at(0)));
}
