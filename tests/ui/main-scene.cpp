/*
 * Drives the main screen over a live scene of the practice world and checks what it shows and what
 * it asks the servers. Changes reach the screen in two ways: by direct calls such as
 * showCritterStatus, or by values written to a record together with a bit in the MainUpdates
 * flags, which a later frame picks up. That is why most checks come after some frames, and those
 * on requests after settling. The screen, the settings and the flags are shared by the whole
 * program, so tests compare counts with those taken at their start.
 */
#include <gtest/gtest.h>

#include "coe/ports/IconPort.h"
#include "core/CsKeys.h"
#include "core/Personality.h"
#include "game/world/DownloadManager.h"
#include "mv/AttrCode.h"
#include "mv/SkillCD.h"
#include "mv/ports/MainPort.h"
#include "mv/thing/Critter.h"
#include "mv/thing/Pet.h"
#include "stage/text/TextField.h"
#include "support/Journey.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/main/MainUI.h"
#include "ui/main/UserPopupMenu.h"
#include "ui/skill/SkillUI.h"

using namespace stage;
using core::CsKeys;
using mv::MainUpdates;
using ui::MainUI;

namespace {

// What the world tells the main screen, and where icons are.
struct Answers : mv::MainPort, coe::IconPort {
    void notifyCooling(const std::string& id, int percent) override {
        MainUI::inst().hotkeyBar().notifyCooling(id, percent);
    }
    std::string address(const std::string& id, bool) override {
        return game::DownloadManager::inst().getURL(mv::World::getIconResourcePath(id) + ".art");
    }
};

// The main screen over a scene of the practice world.
struct Scene : test::Journey {
    Scene() {
        mv::MainPort::set(&answers);
        coe::IconPort::set(&answers);
        game->addAt(&screen, 1);
        for (const auto& [key, value] :
             {std::pair("lvl", 12), std::pair("hp", 230), std::pair("max_hp", 500), std::pair("mp", 180),
              std::pair("max_mp", 200), std::pair("nu_qi", 85), std::pair("exp", 40), std::pair("upgrade_exp", 100)})
            player().data()->set(key, value);
        screen.reset();
        screen.updatePlayerInfo();
        frames(15);
    }
    ~Scene() {
        // The ports were given the address of a member of this fixture, which is about to die;
        // left set, they would point to a dead object.
        mv::MainPort::set(nullptr);
        coe::IconPort::set(nullptr);
    }
    template <class T = DisplayObject>
    T* part(std::string_view name) {
        // Names are paths from iPanel with a dot between the levels, as in "mcKj.h1.icon".
        return screen.iPanel->need<T>(name);
    }
    std::string text(std::string_view name) { return part<TextField>(name)->text(); }
    int frame(std::string_view name) { return part<Clip>(name)->currentFrame(); }

    Answers answers;
    MainUI& screen = MainUI::inst();
};

}  // namespace

TEST(MainScene, ShowsHowThePlayerIs) {
    Scene test;
    Record& player = *test.player().data();
    // The bar has frame 1 for full and 21 for empty, one for each twentieth lost: with 230 of 500,
    // 54% is gone, which is 10.8 twentieths, so frame 11. More than the maximum counts as full,
    // and so does 0 of 0, where there is nothing to divide by.
    struct {
        int hp, most, frame;
    } cases[] = {{230, 500, 11}, {0, 500, 21}, {500, 500, 1}, {600, 500, 1}, {0, 0, 1}};
    for (const auto& [hp, most, frame] : cases) {
        player.set("hp", hp);
        player.set("max_hp", most);
        // The record is written directly, so the test raises the bit itself. The screen clears it
        // once it has drawn, as the last check of this test expects.
        MainUpdates::updatePlayerFlag |= MainUpdates::UPDATE_HP;
        test.frames();
        EXPECT_EQ(test.frame("userPanel.hpBar"), frame) << hp;
        EXPECT_EQ(test.text("userPanel.txtHp"), std::to_string(hp) + "/" + std::to_string(most));
    }
    EXPECT_EQ(test.text("userPanel.txtName"), "小龙");
    EXPECT_EQ(MainUpdates::updatePlayerFlag, 0);
}

TEST(MainScene, ShowsATargetUntilItLeaves) {
    Scene test;
    const int asked = test.heard(CsKeys::QCMD_VIEW_FIGHTER);
    game::Thing* other = test.world().addUser(
        makeRecord({{"id", "u7"}, {"name", "云儿"}, {"ind", 5}, {"sex", 1}, {"pos_x", 60}, {"pos_y", 90}}));
    // Showing the same target twice must ask the servers about it just once.
    for (int i = 0; i < 2; ++i) test.screen.showCritterStatus(other);
    test.settle();
    EXPECT_EQ(test.heard(CsKeys::QCMD_VIEW_FIGHTER), asked + 1);
    EXPECT_EQ(test.text("critterPanel.txtName"), "云儿 1级");
    EXPECT_TRUE(other->data()->flag("showing_on_main"));
    test.tap(test.part("critterPanel.btnMore"));
    test.frames(2);
    test.save("target-menu");
    // Looks up the popup anew at each call; when there is none, or one of another kind, the name
    // is empty.
    const auto menuUser = [] {
        auto* menu = dynamic_cast<ui::UserPopupMenu*>(coe::WindowManager::inst().getPopupWindow());
        return menu ? menu->iUserName : "";
    };
    EXPECT_EQ(menuUser(), "云儿");
    // A new target arrives while the menu is open. The menu keeps the user it was opened for, and
    // only opening it again takes up the new one.
    test.screen.showCritterStatus(test.world().addUser(
        makeRecord({{"id", "u8"}, {"name", "阿牛"}, {"ind", 6}, {"sex", 1}, {"pos_x", 61}, {"pos_y", 90}})));
    EXPECT_EQ(menuUser(), "云儿") << "whom the player is about to choose something for";
    coe::WindowManager::inst().getPopupWindow()->hide();
    test.tap(test.part("critterPanel.btnMore"));
    EXPECT_EQ(menuUser(), "阿牛");
    // The first user becomes the target again, so that the mark "showing_on_main" can be seen to
    // leave him for the next one.
    test.screen.showCritterStatus(other);

    // Nobody can be asked for his friendship who is no player.
    game::Thing* npc = test.world().findThing("r1@1");
    ASSERT_TRUE(npc);
    test.screen.showCritterStatus(npc);
    EXPECT_FALSE(test.part("critterPanel.btnMore")->visible());
    EXPECT_FALSE(other->data()->flag("showing_on_main"));
    // The player himself is no target: the panel keeps the NPC, whose mark stays set.
    test.screen.showCritterStatus(&test.me());
    EXPECT_TRUE(npc->data()->flag("showing_on_main"));

    npc->dispose();
    // The panel outlasts its target for a while: it is still there after 10 frames and gone after
    // 58.
    test.frames(10);
    EXPECT_TRUE(test.part("critterPanel")->visible());
    test.frames(48);
    EXPECT_FALSE(test.part("critterPanel")->visible());
}

TEST(MainScene, ShowsNewsOfOnesPetOnlyThere) {
    Scene test;
    mv::Pet* pet = test.player().pet();
    ASSERT_TRUE(pet);
    pet->data()->set("showing_on_main", true);  // it was a target before it was his
    // Both flags are shared and may hold bits from building the scene, so they are cleared before
    // the one change that counts.
    MainUpdates::updatePetFlag = MainUpdates::updateCritterFlag = 0;
    pet->setAttrValue(mv::ATTR_HP, 5);
    EXPECT_EQ(MainUpdates::updatePetFlag, MainUpdates::UPDATE_HP);
    EXPECT_EQ(MainUpdates::updateCritterFlag, 0);
}

TEST(MainScene, UsesWhatIsOnTheHotkeys) {
    Scene test;
    ui::HotkeyBar& keys = test.screen.hotkeyBar();
    keys.setHotkeyByButtonIndex(0, "i31@5");
    keys.setHotkeyByButtonIndex(1, "i32");
    test.tap(test.part("mcKj.btnNext"));
    keys.setHotkeyByButtonIndex(3, "k40.1");
    // A page holds four keys and the settings count through all pages: button 3 on the second page
    // is 4 + 3 = 7.
    EXPECT_EQ(core::Personality::inst().get("hotkey.7"), "k40.1");

    // One potion at a time, whatever the page.
    const int used = test.heard(CsKeys::QCMD_USE_ITEM);
    // Two keys and then a tap follow each other within the same cooling time, and the servers may
    // hear of one use only.
    keys.fireHotkey(0);
    keys.fireHotkey(1);
    test.tap(test.part("mcKj.btnPrev"));
    test.tap(test.part("mcKj.h1"));
    test.frames(3);
    EXPECT_GT(test.frame("mcKj.h1.icon.冷却"), 1);
    test.settle();
    EXPECT_EQ(test.heard(CsKeys::QCMD_USE_ITEM), used + 1);
    test.save("main-screen");
    // The cooling clip returns to frame 1 when the time is over, and then the same key works
    // again.
    test.frames(50);
    EXPECT_EQ(test.frame("mcKj.h1.icon.冷却"), 1);
    test.tap(test.part("mcKj.h1"));
    test.settle();
    EXPECT_EQ(test.heard(CsKeys::QCMD_USE_ITEM), used + 2);
}

TEST(MainScene, TakesWhatIsDroppedOnAHotkey) {
    Scene test;
    // The drag carries both a skill's id and an item's rid, so the window it comes from decides
    // which is stored: the skill window gives the id, the bag the rid. Any other source, here the
    // map, must leave the setting as it was.
    auto drop = [&](DisplayObject& from) {
        coe::DragDropEvent::Drag drag{.source = &from, .data = makeRecord({{"id", "k10.1"}, {"rid", "i31@5"}})};
        test.part("mcKj.h2")->dispatch(
            make<coe::DragDropEvent>(coe::DragDropEvent::DRAG_DROPPED, std::move(drag), true));
        return core::Personality::inst().get("hotkey.2");
    };
    const std::string first = core::Personality::inst().get("hotkey.2");
    EXPECT_EQ(drop(*test.part("map")), first);
    EXPECT_EQ(drop(ui::SkillUI::inst()), "k10.1");
    EXPECT_EQ(drop(ui::MyItemsUI::inst()), "i31@5");
}

TEST(MainScene, ArmsABurstSkillWithTheRage) {
    Scene test;
    // The pairs sit on both sides of the limits: from 20 on the switch changes from frame 3 to 2,
    // and from 80 on the effect shows as well. A rage of 250 looks like 80.
    struct {
        int rage, frame;
        bool glows;
    } cases[] = {{19, 3, false}, {20, 2, false}, {79, 2, false}, {80, 2, true}, {250, 2, true}};
    for (const auto& [rage, frame, glows] : cases) {
        test.player().data()->set("nu_qi", rage);
        MainUpdates::updatePlayerFlag |= MainUpdates::UPDATE_NUQI;
        test.frames();
        EXPECT_EQ(test.frame("mcKj.btnSwitch"), frame) << rage;
        EXPECT_EQ(test.part("mcKj.mcNuQiCao.effect")->visible(), glows) << rage;
    }
}

TEST(MainScene, WalksWithTheJoystick) {
    Scene test;
    auto* knob = test.part("mcThumbStick.mcThumb");
    const Point home = knob->toStage({0, 0});
    test.press(home.x, home.y);
    // Five units from the middle are too few to walk.
    test.moveTo(home.x + 5, home.y);
    test.frames();
    EXPECT_EQ(test.world().keyboardMoveRequest(), 0);
    // The finger is about 85 away from the middle, but the knob stops at 53, 53, which is about 75
    // away on the same diagonal.
    test.moveTo(home.x + 60, home.y + 60);
    test.frames();
    EXPECT_EQ(test.world().keyboardMoveRequest(), 4);
    EXPECT_EQ(knob->x(), 53);
    EXPECT_EQ(knob->y(), 53);
    // 20.6 degrees from above are 21, and no longer upwards.
    test.moveTo(home.x + 30, home.y - 80);
    test.frames();
    EXPECT_EQ(test.world().keyboardMoveRequest(), 2);
    // Letting go must both end the walk and bring the knob home, or the player would walk on.
    test.release();
    EXPECT_EQ(test.world().keyboardMoveRequest(), 0);
    EXPECT_EQ(knob->x(), 0);
}

TEST(MainScene, TellsTimeAndEvents) {
    Scene test;
    // A double hour begins at an odd hour, so 子时 spans midnight and 23:30 and 00:05 share its
    // name, while 01:00 opens the next.
    std::pair<int, const char*> times[] = {
        {23 * 3600 + 1800, "子时(23:30)"}, {300, "子时(00:05)"}, {3600, "丑时(01:00)"}};
    for (auto [seconds, text] : times) {
        // Whole days in front must not change the time shown.
        test.screen.setTime(seconds + 3 * 86400);
        EXPECT_EQ(test.text("mcTime.txtTime"), text);
    }

    test.screen.showCountdown(2, "[b]妖王[/b]", false);
    auto* box = test.part("mcCountDown");
    EXPECT_EQ(test.text("mcCountDown.txtTitle"), "妖王");
    // The two seconds run out, but with false as the last argument the box stays, even when a
    // countdown of 0 follows. Without that argument it is taken away.
    test.frames(80);
    EXPECT_TRUE(box->parent());
    test.screen.showCountdown(0, "", false);
    EXPECT_TRUE(box->parent());
    // Leaving its parent could free the box, so a reference keeps it alive for the last check.
    Ref<DisplayObject> held = box;
    test.screen.showCountdown(0, "");
    EXPECT_FALSE(box->parent());
}
