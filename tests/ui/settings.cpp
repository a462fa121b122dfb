/*
 * Checks that the settings and PK windows fit the screen sizes, that changes are sent on saving,
 * and that the PK mode follows the server's answer. The Settings fixture replaces the server's
 * handler, so a setting that arrives lands in sent as "key=value" for wasSent to look up. Taps go
 * to clips of the window's form, and a clip's frame tells whether it is chosen. The frame numbers
 * run opposite ways in the two windows.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "core/CsKeys.h"
#include "core/Personality.h"
#include "mv/Player.h"
#include "support/Play.h"
#include "support/Seen.h"
#include "ui/main/MainUI.h"
#include "ui/main/PKModeUI.h"
#include "ui/main/SettingsUI.h"

using namespace stage;
using core::CsKeys;
using core::Personality;
using ui::PKModeUI;
using ui::SettingsUI;

namespace {

struct Settings : test::Play {
    explicit Settings(int width = 1280, int height = 720) : Play(width, height) {
        servers->replace(CsKeys::QCMD_PERSONALITY, [this](practice::Session&, practice::Role&, core::Packet& request) {
            // The key is read in a statement of its own, because two reads in one expression could
            // run in either order.
            const std::string key = request.readString();
            sent.push_back(key + "=" + request.readString());
        });
        frames(25);
    }
    Clip* part(ui::Screen& window, const char* name) {
        return static_cast<Container*>(window.contentPane()->at(0))->need<Clip>(name);
    }
    void tapOn(const char* name) { tap(part(SettingsUI::inst(), name)); }
    // Exactly once: a setting sent twice fails like one that was not sent.
    bool wasSent(const std::string& setting) { return std::ranges::count(sent, setting) == 1; }
    std::vector<std::string> sent;
};

struct SettingsClasses : testing::TestWithParam<std::pair<int, int>> {};

}  // namespace

INSTANTIATE_TEST_SUITE_P(All, SettingsClasses,
                         testing::Values(std::pair(1280, 720), std::pair(1080, 720), std::pair(960, 640),
                                         std::pair(960, 540), std::pair(800, 480), std::pair(480, 320)),
                         [](const auto& info) {
                             return std::to_string(info.param.first) + "x" + std::to_string(info.param.second);
                         });

TEST_P(SettingsClasses, ShowAllOfTheirWindows) {
    const auto [width, height] = GetParam();
    Settings test(width, height);
    const Rect all{0, 0, double(width), double(height)};
    for (ui::Screen* window : std::initializer_list<ui::Screen*>{&SettingsUI::inst(), &PKModeUI::inst()}) {
        window->toggleStatus(coe::Window::LEFT);
        test.frames(15);
        const bool pk = window == &PKModeUI::inst();
        test.save((pk ? "pk-" : "settings-") + std::to_string(width) + "x" + std::to_string(height));
        const Rect place = window->contentPane()->boundsIn(&test.stage);
        // A window inside the screen is left unchanged by the intersection; one that sticks out
        // comes back smaller and differs.
        EXPECT_EQ(place.intersection(all), place) << pk;
    }
}

TEST(Settings, AreSentWhenSaved) {
    Settings test;
    SettingsUI& window = SettingsUI::inst();
    window.show();
    test.frames(2);
    EXPECT_EQ(Personality::inst().getInt("hideOtherPlayers"), 0);
    test.settle();
    // Drops what was sent while opening, so the checks below see what the taps cause.
    test.sent.clear();

    test.tapOn("checkSound");
    // Sound changes at the tap, before saving, unlike the team box below, which is lost on
    // closing.
    EXPECT_FALSE(Personality::inst().soundOn());
    test.tapOn("checkAutoTeam");
    test.tapOn("btnClose");
    window.show();
    test.frames(2);
    EXPECT_EQ(test.part(window, "checkAutoTeam")->currentFrame(), 1);  // it was not saved
    test.tapOn("checkStick");
    test.tapOn("radioShow3");
    test.tapOn("radioChatAll");
    test.tapOn("checkHideBangPai");
    test.tapOn("btnSave");
    test.settle();
    EXPECT_FALSE(window.isShowing());
    // forbid_team_user has no tap of its own above, yet saving sends it too.
    for (const char* setting :
         {"max_show_user=30", "pm_allow=1", "show_stick=0", "forbid_clan_user=1", "forbid_team_user=0"})
        EXPECT_TRUE(test.wasSent(setting)) << setting;
    for (const std::string& setting : test.sent) EXPECT_FALSE(setting.starts_with("team_auto_allow")) << setting;
    EXPECT_FALSE(ui::MainUI::inst().iPanel->need<DisplayObject>("mcThumbStick")->visible());

    window.show();
    test.frames(2);
    // Frame 2 is the chosen state here, so radioShow3 has to be on and radioShow0 off.
    EXPECT_EQ(test.part(window, "radioShow3")->currentFrame(), 2);
    EXPECT_EQ(test.part(window, "radioShow0")->currentFrame(), 1);
}

TEST(Settings, PkModeIsWhatTheServerSays) {
    Settings test;
    mv::Player::inst().data()->set("id", "u1");
    // An unsigned byte cannot be -1, so this value would mean that no request arrived.
    int sent = -1;
    test.servers->replace(CsKeys::QCMD_SET_PK, [&](practice::Session& session, practice::Role&, core::Packet& request) {
        sent = request.readUnsignedByte();
        // Refuses the change, while the answer to VIEW_USER below says 2, so the window should end
        // with neither the tapped mode nor the first one.
        session.result(CsKeys::QCMD_SET_PK, 1, "现在不能切换");
    });
    test.servers->replace(
        CsKeys::QCMD_VIEW_USER, [](practice::Session& session, practice::Role&, core::Packet& request) {
            session.sendJson(CsKeys::ACMD_VIEW_USER, makeRecord({{"id", request.readString()}, {"pk", 2}}));
        });
    PKModeUI& window = PKModeUI::inst();
    test.tap(ui::MainUI::inst().iPanel->need<DisplayObject>("userPanel.mcPK"));
    test.frames(2);
    // In this window frame 1 is the chosen item. Modes count from 0 and items from 1, so item5
    // sends 4 and the server's 2 shows as item3.
    EXPECT_EQ(test.part(window, "item1")->currentFrame(), 1);
    test.tap(test.part(window, "item5"));
    EXPECT_EQ(test.part(window, "item1")->currentFrame(), 2);
    test.tap(test.part(window, "openPk"));
    test.settle();
    EXPECT_EQ(sent, 4);
    EXPECT_EQ(test.said, std::vector<std::string>{"现在不能切换"});
    EXPECT_FALSE(window.isShowing());
    window.show();
    EXPECT_EQ(test.part(window, "item3")->currentFrame(), 1);
}
