// The commands of links and menus, the numbered functions and the keys.
#include <gtest/gtest.h>

#include "coe/WindowManager.h"
#include "core/CsKeys.h"
#include "core/Personality.h"
#include "core/Texts.h"
#include "mv/Player.h"
#include "mv/thing/Critter.h"
#include "support/Heard.h"
#include "support/Seen.h"
#include "ui/ReliveDialog.h"
#include "ui/SelectItemDialog.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/character/MyInfoUI.h"
#include "ui/character/UserInfoUI.h"
#include "ui/main/MapUI.h"
#include "ui/main/SettingsUI.h"
#include "ui/skill/SelectFamilyUI.h"

using namespace stage;
using core::CsKeys;

// Runs each command and compares the requests as text: the number, a space, then the arguments,
// each string with its length in bytes before it. In "\10talk 3 多" the ten bytes are seven for
// "talk 3 " and three for the last character in UTF-8.
TEST(Commands, AskTheServer) {
    test::Play play;
    test::Heard heard(play,
                      {CsKeys::QCMD_TOUCH_NPC, CsKeys::QCMD_TOUCH, CsKeys::QCMD_TANBAO_GAIN, CsKeys::QCMD_KING_OPS,
                       CsKeys::QCMD_ADD_FRIEND, CsKeys::QCMD_REMOVE_FRIEND, CsKeys::QCMD_GO, CsKeys::QCMD_FLY});
    const std::string npc = std::to_string(CsKeys::QCMD_TOUCH_NPC) + " ";
    // An empty second text means that the command must send none of the watched requests.
    const std::pair<const char*, std::string> commands[] = {
        {"touch r5 talk", npc + "\\2r5\\4talk"},
        {"touch r5 talk 3 多", npc + "\\2r5\\4talk\\3arg\\10talk 3 多"},
        {"touch_op nowhere", std::to_string(CsKeys::QCMD_TOUCH) + " \\7nowhere"},
        {"tanbao_gain 7", std::to_string(CsKeys::QCMD_TANBAO_GAIN) + " \\17"},
        {"user add_blacklist u2 云儿", std::to_string(CsKeys::QCMD_ADD_FRIEND) + " \\1\\2u2"},
        {"user remove_duishou u2", std::to_string(CsKeys::QCMD_REMOVE_FRIEND) + " \\3\\2u2"},
        {"user qiu_jin u2", std::to_string(CsKeys::QCMD_KING_OPS) + " \\2\\2u2"},
        {"touch r33 talk", ""},  // opens the choice of sects
        {"dance", ""},
        {"", ""},
        {"move", ""},
    };
    for (const auto& [command, request] : commands) {
        heard.all.clear();
        play.game->handleCommand(command);
        // Also needed where nothing is expected, since a late request would otherwise go unheard.
        play.frames(3);
        play.settle();
        // The whole list is compared, so a request sent twice fails as well.
        EXPECT_EQ(heard.all, request.empty() ? std::vector<std::string>{} : std::vector<std::string>{request})
            << command;
    }
    // Left open by "touch r33 talk", which sends nothing and shows this window instead.
    EXPECT_TRUE(ui::SelectFamilyUI::inst().isShowing());
    // The result tells whether the menu knows the word.
    EXPECT_TRUE(play.game->handleUserMenu("clan x", "u2", ""));
    EXPECT_FALSE(play.game->handleUserMenu("unknown", "u2", ""));
}

TEST(Commands, MoveToThingsAndCells) {
    test::Play play;
    mv::Player& player = mv::Player::inst();
    // Four cells to the right in the same row; the command takes the cell as "[x,y]".
    const game::Cell here = player.user()->pathPosition(), goal = {here.x + 4, here.y};
    const std::string x = std::to_string(goal.x), y = std::to_string(goal.y);
    play.game->handleCommand("move [" + x + "," + y + "]");
    ASSERT_TRUE(play.until([&] { return player.user()->pathPosition() == goal; }));
    // The server must still have the player in the scene where he began, as a walk is not a change
    // of scene.
    EXPECT_EQ(play.servers->land->visitor("u1")->scene, "s1");
}

// Windows open by name, by function number and by a user's id. Then the places of two windows are
// checked, which needs an empty screen first.
TEST(Commands, OpenWindows) {
    test::Play play;
    coe::WindowManager& windows = coe::WindowManager::inst();
    play.game->handleCommand("open 设置");
    EXPECT_EQ(windows.getTopWindow(), &ui::SettingsUI::inst());
    play.game->doFunction(14);
    EXPECT_EQ(windows.getTopWindow(), &ui::MapUI::inst());
    play.game->handleCommand("user profile u2");
    EXPECT_TRUE(ui::UserInfoUI::inst().isShowing());
    windows.closeAllExceptModals();

    // The backpack goes beside another window.
    play.game->doFunction(1);
    // Lets the first window finish opening before the second has to find its place beside it.
    play.frames(20);
    play.game->doFunction(2);
    EXPECT_EQ(windows.leftWindow(), &ui::MyInfoUI::inst());
    EXPECT_EQ(windows.rightWindow(), &ui::MyItemsUI::inst());
    // Nothing is expected of these numbers but that none of the calls throws.
    for (int none : {0, 4, 20, 99, -1}) play.game->doFunction(none);
}

// Goes through the reasons for a key to do nothing, one at a time, and undoes each before the
// next, so that a failure points to a single cause.
TEST(Keys, OpenWindowsUnlessAFieldHasTheFocus) {
    test::Play play;
    coe::WindowManager& windows = coe::WindowManager::inst();
    auto shown = [&] { return windows.getTopWindow() != nullptr; };
    play.key('C');
    EXPECT_TRUE(ui::MyInfoUI::inst().isShowing());
    play.key(key::escape);
    // The window needs some frames to close after the key.
    play.frames(20);
    EXPECT_FALSE(shown());

    ui::SelectItemDialog::inst().open("", "pet", {}, {});
    play.key(key::escape);
    EXPECT_FALSE(shown());

    // Key z is given function 14, the map, and key 1 function 1, the character window.
    core::Personality::inst().updateSome(makeRecord({{"shortcut.z", "14:x"}, {"shortcut.1", "1"}}));
    play.key('Z', {.shift = true});
    EXPECT_TRUE(ui::MapUI::inst().isShowing());
    // The same letter without shift closes the map again. The 1 after it must then open nothing,
    // although it has a function of its own above.
    play.key('Z');
    play.key('1');
    EXPECT_FALSE(shown()) << "digits are the hotkeys'";

    // An editable field with the focus must receive the letter itself, so the shortcut stays
    // silent.
    auto field = make<TextField>();
    field->setEditable(true);
    play.put(field);
    play.stage.setFocus(field.get());
    play.key('C');
    EXPECT_FALSE(shown());
    // Without this the field would still hold the key back, and the wide screen would not be what
    // is tested.
    play.stage.setFocus(nullptr);
    play.game->setWideScreen(true);
    play.key('C');
    play.game->setWideScreen(false);
    EXPECT_FALSE(shown());
    // The wide screen is off again, so only the wait can hold back this key.
    play.game->showModalWait();
    play.key('C');
    EXPECT_FALSE(shown());
}

TEST(Keys, BackClosesOneWindowAndThenAsks) {
    test::Play play;
    auto field = make<TextField>();
    field->setEditable(true);
    play.put(field);
    // The window has to close whether nothing, a text field or the game itself has the focus.
    for (DisplayObject* focus : std::initializer_list<DisplayObject*>{nullptr, field.get(), play.game.get()}) {
        play.game->doFunction(1);
        play.stage.setFocus(focus);
        play.key(key::back);
        EXPECT_FALSE(ui::MyInfoUI::inst().isShowing());
    }

    // Looks for the question about leaving the game among the texts of all open windows.
    auto asks = [] { return test::textsIn(&coe::WindowManager::inst()).find("确定退出游戏？") != std::string::npos; };
    // Three windows were closed by the key without the question coming up, so one press does one
    // thing only.
    EXPECT_FALSE(asks());
    ui::ReliveDialog::inst().open("青狼妖");
    // This dialog does not give way to the key, so the press goes on to the question.
    play.key(key::back);
    EXPECT_TRUE(ui::ReliveDialog::inst().isShowing()) << "else the dead stay dead";
    EXPECT_TRUE(asks());
}

// The question must be answerable although the wait covers the screen, and its answer must not end
// the wait.
TEST(Keys, BackAsksOverTheVeilOfAWait) {
    test::Play play;
    // Found before the veil comes down, to be tapped again at the end.
    DisplayObject* below = test::controlIn(play.stage, "btnChat");
    play.game->showModalWait(core::WaitKind::CONNECTING);
    play.key(key::back);
    play.tap(test::buttonIn(&coe::WindowManager::inst(), core::Texts::text("no")));
    // The question is gone after "no".
    EXPECT_FALSE(coe::WindowManager::inst().isModal());
    // The button still cannot be reached, which shows that the wait outlived the question.
    EXPECT_THROW(play.tap(below), Error);
}
