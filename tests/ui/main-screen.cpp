#include <gtest/gtest.h>

#include "support/Toolkit.h"
#include "ui/main/MainUI.h"

using namespace stage;
using ui::MainUI;

namespace {

struct MainScreen : test::Toolkit {
    explicit MainScreen(int width = 1280, int height = 720) : Toolkit(width, height, {"main", "ui_common"}) {
        game->addAt(&screen, 0);
    }
    MainUI& screen = MainUI::inst();
};

}  // namespace

TEST(MainScreen, Shows) {
    MainScreen test;
    test.frames(15);
    test.save("main-fight");
    test.screen.exitFullScreen();
    test.frames(15);
    test.save("main-icons");
}
