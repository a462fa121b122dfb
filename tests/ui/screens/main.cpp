/*
 * Shows the main screen with its chat, target, signs and notices, then the windows for map, quests
 * and settings, and last talks with people, fishing and a corpse. The steps work on one shared
 * MainUI, so they undo what would show in a later picture: smileys are closed, signs reset and the
 * pull hidden. mainScreen runs before people.
 */
#include "coe/WindowManager.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/effect/DiaoYuPanel.h"
#include "mv/ports/MainPort.h"
#include "mv/thing/Pet.h"
#include "support/Screens.h"
#include "ui/main/ChatMax.h"
#include "ui/main/CorpseUI.h"
#include "ui/main/MainUI.h"
#include "ui/main/MapUI.h"
#include "ui/main/MessageBox.h"
#include "ui/main/NPCInfoUI.h"
#include "ui/main/PKModeUI.h"
#include "ui/main/SettingsUI.h"
#include "ui/main/TalkUI.h"
#include "ui/main/TaskUI.h"

using namespace stage;
using coe::Window;

namespace {

void mainScreen(test::Screens& player) {
    ui::MainUI& screen = ui::MainUI::inst();
    // Flips whichever mode is on, so the picture shows the other layout without relying on a fixed
    // starting mode.
    screen.isFullScreen() ? screen.exitFullScreen() : screen.enterFullScreen();
    player.showing("main-other");
    player.press("btnChat");
    player.showing("chat");
    player.press("btnSmily");
    player.showing("chat-smileys");
    // The second press closes the smileys again before the chat is hidden.
    player.press("btnSmily");
    screen.iChatMax->hide();
    // The user is added to the world first, because the status takes the critter that addUser
    // returns. Its hp is about 11 percent: 1520000 of 13400000.
    screen.showCritterStatus(mv::World::inst().addUser(makeRecord({{"id", "u2"},
                                                                   {"name", "剑影流年踏雪无痕不负春光"},
                                                                   {"ind", 5},
                                                                   {"sex", 1},
                                                                   {"pos_x", 60},
                                                                   {"pos_y", 90},
                                                                   {"lvl", 158},
                                                                   {"hp", 1520000},
                                                                   {"max_hp", 13400000},
                                                                   {"mp", 1520000},
                                                                   {"max_mp", 13400000}})));
    mv::Player::inst().pet()->data()->set("name", player.longName("竹宝"));
    // The name was written straight into the pet's record, so the flag asks for a refresh.
    mv::MainUpdates::updatePetFlag = mv::MainUpdates::UPDATE_ALL;
    player.showing("target");
    player.press("btnMore");
    player.showing("target-menu");
    player.closeAll();
    screen.signs().showFbTools();
    screen.signs().showPkModel(1);
    screen.signs().showGuaJiSign();
    screen.showCountdown(754, "离副本关闭还有");
    player.showing("dungeon");
    screen.reset();
    // Taken off the panel itself, so it is missing from the notice and nothing here puts it back
    // for the pictures that follow.
    screen.iPanel->need<DisplayObject>("mcGuaJi")->removeFromParent();
    ui::MessageBox::inst().add("你找到了[url=event:open 背包]更好的装备[/url]：锦云袍", "穿上", [](const Value&) {});
    player.showing("notice");
    player.closeAll();
    player.show("map", [] { ui::MapUI::inst().show(); });
    player.show("map-world", [&player] {
        ui::MapUI::inst().show();
        player.settle();
        player.press("tabworld");
    });
    player.show("quests", [] { ui::TaskUI::inst().show(Window::LEFT); });
    player.show("settings", [] { ui::SettingsUI::inst().show(Window::LEFT); });
    player.show("pk-mode", [] { ui::PKModeUI::inst().show(Window::LEFT); });
}

void people(test::Screens& player) {
    // Runs the server's operation directly with the first role, without walking to a villager. The
    // session is dereferenced, so u1 has to be connected.
    player.servers->operations["talk_village"](*player.servers->sessionOf("u1"), player.servers->roles[0], {});
    player.showing("talk");
    player.closeAll();
    // The name takes the first two characters of the id: "r1@1" gives "npc-r1".
    for (const char* person : {"r1@1", "r2@1", "r3@1"})
        player.show("npc-" + std::string(person, 2), [&] { ui::NPCInfoUI::inst().open(person); });
    mv::DiaoYuPanel::inst().load();
    // Loading has to finish before the prompt and the pull can be shown.
    player.settle();
    mv::DiaoYuPanel::inst().showPrompt(5);
    mv::DiaoYuPanel::inst().askToPull();
    player.showing("fishing");
    // The pull is hidden by its own call, as closeAll is not used here.
    mv::DiaoYuPanel::inst().hidePull();
    player.show("corpse", [] { ui::CorpseUI::inst().open("i9@4"); });
}

const test::Screens::Family registered("main", [](test::Screens& player) {
    mainScreen(player);
    people(player);
});

}  // namespace
