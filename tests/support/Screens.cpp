#include "support/Screens.h"

#include "coe/WindowManager.h"
#include "core/GameLine.h"
#include "mv/Player.h"
#include "mv/effect/DiaoYuPanel.h"
#include "practice/server/Bag.h"
#include "support/Seen.h"
#include "tooltip/TooltipManager.h"
#include "ui/ReliveDialog.h"
#include "ui/SelectItemDialog.h"
#include "ui/bag/GiveMoneyUI.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/build/BaoShiMakeUI.h"
#include "ui/build/EmbedUI.h"
#include "ui/build/EquipPromoteUI.h"
#include "ui/character/DaoHengUI.h"
#include "ui/character/MyInfoUI.h"
#include "ui/character/UserInfoUI.h"
#include "ui/guide/GuideUI.h"
#include "ui/items.h"
#include "ui/main/ChatHandler.h"
#include "ui/main/CorpseUI.h"
#include "ui/main/MainUI.h"
#include "ui/main/MapUI.h"
#include "ui/main/MessageBox.h"
#include "ui/main/NPCInfoUI.h"
#include "ui/main/PKModeUI.h"
#include "ui/main/SettingsUI.h"
#include "ui/main/TalkUI.h"
#include "ui/main/TaskUI.h"
#include "ui/shop/GuaShouUI.h"
#include "ui/shop/MyShopUI.h"
#include "ui/shop/NPCShopUI.h"
#include "ui/shop/UserShopUI.h"
#include "ui/skill/LearnSkillUI.h"
#include "ui/skill/PetSkillUI.h"
#include "ui/skill/SelectFamilyUI.h"
#include "ui/skill/SkillDetailUI.h"
#include "ui/skill/SkillUI.h"

namespace test {

using namespace stage;
using coe::Window;

Screens::Screens(int width, int height) : StartedGame(width, height) {
    servers->roles = {{.id = "u1", .name = "云中小溪客", .faction = 1, .sex = 2, .level = 58},
                      {.id = "u2", .name = "剑影流年", .faction = 3, .sex = 1, .level = 61}};
    servers->roles[0].state->set("money", 123456789);
}

void Screens::visit(const std::function<void(const std::string& name)>& shown) {
    shown_ = shown;
    for (auto part : {&Screens::entrance, &Screens::mainScreen, &Screens::people, &Screens::goods, &Screens::character,
                      &Screens::skills, &Screens::forge, &Screens::dialogs})
        (this->*part)();
}

void Screens::settle() {
    frames(12);
    int passed = 0;
    until([&passed] { return ++passed > 20; });
}

void Screens::showing(const std::string& name) {
    settle();
    shown_(name);
}

void Screens::closeAll() {
    tooltip::TooltipManager::inst().hide();
    for (int i = 0; i < 20; ++i) {
        Window* top = coe::WindowManager::inst().getTopWindow();
        if (!top) break;
        top->hide();
    }
    frames(12);
}

void Screens::show(const std::string& name, const std::function<void()>& open) {
    open();
    showing(name);
    closeAll();
}

void Screens::press(const std::string& name) {
    DisplayObject* control = seen(name);
    if (!control) throw Error("There is no " + name + " to press");
    tap(control);
}

void Screens::entrance() {
    if (!enter([this](const std::string& button) {
            shown_("entrance-" + button.substr(3));
            if (button != "btnStart") return;
            press("c2");
            showing("entrance-create");
            press("btnBack");
            frames(60);
        }))
        throw Error("Nobody gets in");
    settle();
}

void Screens::mainScreen() {
    ui::MainUI& screen = ui::MainUI::inst();
    showing("main");
    screen.isFullScreen() ? screen.exitFullScreen() : screen.enterFullScreen();
    showing("main-other");
    press("btnChat");
    showing("chat");
    press("btnSmily");
    showing("chat-smileys");
    press("btnSmily");
    screen.iChatMax->hide();
    screen.showCritterStatus(mv::World::inst().addUser(makeRecord({{"id", "u2"},
                                                                   {"name", "剑影流年"},
                                                                   {"ind", 5},
                                                                   {"sex", 1},
                                                                   {"pos_x", 60},
                                                                   {"pos_y", 90},
                                                                   {"hp", 2640},
                                                                   {"mhp", 3000},
                                                                   {"mp", 900},
                                                                   {"mmp", 900}})));
    showing("target");
    press("btnMore");
    showing("target-menu");
    closeAll();
    screen.signs().showFbTools();
    screen.signs().showPkModel(1);
    screen.signs().showGuaJiSign();
    screen.showCountdown(754, "离副本关闭还有");
    showing("dungeon");
    screen.reset();
    screen.iPanel->need<DisplayObject>("mcGuaJi")->removeFromParent();
    ui::MessageBox::inst().add("你找到了[url=event:open 背包]更好的装备[/url]：锦云袍", "穿上", [](const Value&) {});
    showing("notice");
    closeAll();
    show("map", [] { ui::MapUI::inst().show(); });
    show("map-world", [this] {
        ui::MapUI::inst().show();
        settle();
        press("tabworld");
    });
    show("quests", [] { ui::TaskUI::inst().show(Window::LEFT); });
    show("settings", [] { ui::SettingsUI::inst().show(Window::LEFT); });
    show("pk-mode", [] { ui::PKModeUI::inst().show(Window::LEFT); });
}

void Screens::people() {
    servers->operations["talk_village"](*servers->sessionOf("u1"), servers->roles[0], {});
    showing("talk");
    closeAll();
    for (const char* person : {"r1@1", "r2@1", "r3@1"})
        show("npc-" + std::string(person, 2), [&] { ui::NPCInfoUI::inst().open(person); });
    mv::DiaoYuPanel::inst().load();
    settle();
    mv::DiaoYuPanel::inst().showPrompt(5);
    mv::DiaoYuPanel::inst().askToPull();
    showing("fishing");
    mv::DiaoYuPanel::inst().hidePull();
    show("corpse", [] { ui::CorpseUI::inst().open("i9@4"); });
}

void Screens::goods() {
    show("bag", [] { ui::MyItemsUI::inst().show(Window::LEFT); });
    ui::MyItemsUI::inst().show(Window::LEFT);
    settle();
    for (const char* item : {"1", "6"}) {
        press(item);
        showing("tip-" + std::string(item));
        tooltip::TooltipManager::inst().hide();
    }
    closeAll();
    show("bag-sell", [] { ui::MyItemsUI::inst().showSellPanel("r6@1", "杂货商"); });
    show("bag-give", [] { ui::MyItemsUI::inst().showGivePanel("u2", "剑影流年"); });
    show("give-money", [] { ui::GiveMoneyUI::inst().open("u2", "剑影流年"); });
    show("npc-shop", [] { ui::NPCShopUI::inst().open("r6@1", makeList({"i31", "i32", "i33"})); });
    show("stalls", [this] {
        ui::UserShopUI::inst().open("u2", "剑影流年");
        settle();
        ui::MyShopUI::inst().show(Window::RIGHT);
    });
}

void Screens::character() {
    show("character", [] { ui::MyInfoUI::inst().show(Window::LEFT); });
    for (const char* tab : {"tabProp", "tabInfo", "tabPk"})
        show("character-" + std::string(tab + 3), [&] {
            ui::MyInfoUI::inst().show(Window::LEFT);
            settle();
            press(tab);
        });
    show("other-character", [] { ui::UserInfoUI::inst().open("u2"); });
    show("cultivation", [] { ui::DaoHengUI::inst().open(ui::DaoHengUI::Owner{}); });
}

void Screens::skills() {
    show("skills", [] { ui::SkillUI::inst().show(Window::LEFT); });
    show("skill-details", [] { ui::SkillDetailUI::inst().open(makeRecord({{"id", "k179"}}), {}, false); });
    show("skills-others", [this] {
        ui::SkillUI::inst().show(Window::LEFT);
        settle();
        press("tabAssistent");
    });
    show("master", [] { ui::LearnSkillUI::inst().open("r5@1", "青松道人"); });
    show("pet-skills", [] { ui::PetSkillUI::inst().open("p1@u1", "小白"); });
    show("sects", [] { ui::SelectFamilyUI::inst().show(); });
}

void Screens::forge() {
    Ref<Record> sword = makeRecord({{"rid", "i12@2"}, {"pz", 2}});
    ui::completeItem(sword, "u1");
    show("forge", [&] { ui::EquipPromoteUI::inst().open(sword); });
    show("forge-washing", [&] {
        ui::EquipPromoteUI::inst().open(sword);
        settle();
        press("xilian");
    });
    show("gem-holes", [&] { ui::EmbedUI::inst().open(sword, "u1"); });
    show("gems", [] { ui::BaoShiMakeUI::inst().open(0); });
}

void Screens::dialogs() {
    show("message", [this] { game->alert("你的背包已满，请先整理[url=open 背包]背包[/url]。"); });
    show("question", [this] { game->confirm("花费 20 元宝立刻完成修炼？", [] {}); });
    show("choose-item",
         [] { ui::SelectItemDialog::inst().open("选择要镶嵌的宝石", "baoshi", {}, [](const std::string&) {}); });
    show("revival", [] { ui::ReliveDialog::inst().open("青狼妖"); });
}

}  // namespace test
