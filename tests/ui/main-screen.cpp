#include <gtest/gtest.h>

#include <fstream>

#include "core/Texts.h"
#include "mv/Player.h"
#include "mv/ports/MainPort.h"
#include "stage/display/Bitmap.h"
#include "support/Toolkit.h"
#include "ui/main/MainUI.h"

using namespace stage;
using ui::MainUI;

namespace {

struct MainScreen : test::Toolkit {
    explicit MainScreen(int width = 1280, int height = 720) : Toolkit(width, height, {"main", "ui_common"}) {
        core::Texts::init();
        game->addAt(&screen, 0);
        frames(2);
    }
    template <class T = DisplayObject>
    T* part(std::string_view name) {
        return screen.iPanel->need<T>(name);
    }
    MainUI& screen = MainUI::inst();
};

// The controls that a player sees.
void collect(const Container& in, std::vector<Sprite*>& controls) {
    for (int i = 0; i < in.count(); ++i) {
        auto* sprite = dynamic_cast<Sprite*>(in.at(i));
        if (!sprite || !sprite->visible()) continue;
        if (sprite->handCursor())
            controls.push_back(sprite);
        else
            collect(*sprite, controls);
    }
}

struct ScreenClass {
    int width, height, finger;
};
struct MainScreenClasses : testing::TestWithParam<ScreenClass> {};

}  // namespace

// 6 mm on a phone of the class; on wider and narrower ones of it the controls keep their distance, too.
INSTANTIATE_TEST_SUITE_P(All, MainScreenClasses,
                         testing::Values(ScreenClass{1280, 720, 74}, ScreenClass{1080, 720, 74},
                                         ScreenClass{1920, 1080, 74}, ScreenClass{960, 640, 78},
                                         ScreenClass{1136, 640, 78}, ScreenClass{960, 540, 61},
                                         ScreenClass{800, 480, 55}, ScreenClass{480, 320, 39}),
                         [](const auto& info) {
                             return std::to_string(info.param.width) + "x" + std::to_string(info.param.height);
                         });

TEST_P(MainScreenClasses, HaveRoomForAllControls) {
    const auto [width, height, finger] = GetParam();
    MainScreen test(width, height);
    std::ifstream file(test::source() + "/docs/picture.jpg", std::ios::binary);
    Bytes bytes{std::istreambuf_iterator<char>(file), {}};
    test.game->addAt(make<Bitmap>(Image::decode(bytes)), 0);
    for (const char* key : {"hp", "mp", "max_hp", "max_mp"}) mv::Player::inst().data()->set(key, 230);
    mv::Player::inst().data()->set("max_hp", 500);
    mv::Player::inst().data()->set("lvl", 50);
    mv::Player::inst().data()->set("name", "小龙");
    test.screen.setTime(84600);
    test.screen.updatePlayerInfo();

    for (const char* sometimes : {"petPanel", "critterPanel", "userPanel.btnFly"})
        test.part(sometimes)->setVisible(true);
    test.screen.signs().showFbTools();
    test.screen.signs().showPkModel(0);
    test.screen.signs().showGuaJiSign();
    test.screen.showCountdown(60, "副本剩余");
    for (bool fullScreen : {true, false}) {
        if (!fullScreen) test.screen.exitFullScreen();
        test.frames(15);
        test.save("main-" + std::string(fullScreen ? "fight-" : "icons-") + std::to_string(width) + "x" +
                  std::to_string(height));
        std::vector<Sprite*> controls;
        collect(*test.screen.iPanel, controls);
        Rect all{0, 0, double(width), double(height)};
        std::erase_if(controls, [&](Sprite* one) { return one->boundsIn(&test.stage).intersection(all).empty(); });
        EXPECT_GT(controls.size(), 15u);
        for (Sprite* one : controls) {
            const Rect place = one->boundsIn(&test.stage);
            EXPECT_TRUE(place.width >= finger && place.height >= finger)
                << one->name() << " " << place.width << " " << place.height;
            EXPECT_EQ(place.intersection(all).width, place.width) << one->name();
            for (Sprite* other : controls) {
                if (one >= other) continue;
                const Rect shared = place.intersection(other->boundsIn(&test.stage));
                EXPECT_TRUE(shared.empty()) << one->name() << " and " << other->name();
            }
        }
    }
}
