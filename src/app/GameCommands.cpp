/*
 * Turns short texts and numbers into moves, requests and windows. handleCommand splits a command
 * at its blanks and branches on the first word; "user" leads on to handleUserMenu, "open" to
 * openWindow, and "move" and "touch" to methods of their own. handleUserMenu and doFunction each
 * look their action up in a table. An unknown verb, window name, key or number does nothing, and
 * only handleUserMenu tells its caller so.
 */
#include <map>
#include <optional>

#include "app/Game.h"
#include "coe/WindowManager.h"
#include "core/Defs.h"
#include "core/GameFunction.h"
#include "core/GameLine.h"
#include "game/utils/UtilsStr.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/thing/SceneOp.h"
#include "ui/bag/GiveMoneyUI.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/character/MyInfoUI.h"
#include "ui/character/UserInfoUI.h"
#include "ui/chengjiu/ChengJiuUI.h"
#include "ui/friend/SnsUI.h"
#include "ui/god/MyTianShenUI.h"
#include "ui/god/TianShenDetailUI.h"
#include "ui/main/ChatHandler.h"
#include "ui/main/MapUI.h"
#include "ui/main/NPCInfoUI.h"
#include "ui/main/SettingsUI.h"
#include "ui/main/TaskDetailsUI.h"
#include "ui/main/TaskUI.h"
#include "ui/mall/MallUI.h"
#include "ui/pet/MountPetUI.h"
#include "ui/play/BotSetupUI.h"
#include "ui/play/TanBaoUI.h"
#include "ui/shop/UserShopUI.h"
#include "ui/skill/SelectFamilyUI.h"
#include "ui/skill/SkillUI.h"
#include "ui/sortboard/SortBoardUI.h"
#include "ui/team/TeamDetailUI.h"
#include "ui/zhenying/orders.h"
#include "ui/zhiyin/ChangYongZhiYinUI.h"

// The small languages in which links, menus, icon bars and keys say what is to happen.
namespace app {

using coe::Window;
using core::CsKeys;
using mv::Player;

namespace {

template <class... A>
void request(int command, const A&... arguments) {
    core::GameLine::inst().client().sendRequest(command, arguments...);
}

// "3,4" or "[3,4]".
game::Cell cellIn(std::string text) {
    // Only the opening bracket is checked, and the last character goes with it: "[3,4]" is cut to
    // "3,4".
    if (text.starts_with('[')) text = text.substr(1, text.size() - 2);
    const std::vector<std::string> numbers = game::UtilsStr::split(text, ',');
    // A lone number is taken as the first coordinate, with 0 as the second: "7" gives 7 and 0.
    return {Value(numbers[0]).integer(), numbers.size() > 1 ? Value(numbers[1]).integer() : 0};
}

}  // namespace

void Game::handleCommand(const std::string& command) {
    std::vector<std::string> words = game::UtilsStr::split(command, ' ');
    // A copy, as the resize below may move the words in memory.
    const std::string verb = words[0];
    constexpr size_t mostNamed = 4;  // further words are read as one text
    // Missing words become empty ones, so the branches can read words[1] to words[3] without
    // asking for the size. Longer commands keep all their words.
    if (words.size() < mostNamed) words.resize(mostNamed);

    if (verb == "user") {
        const std::string me = Player::inst().id();
        // A missing id and a missing name are each replaced by the player's own id. "user profile"
        // thus arrives as the key "profile" with himself as the user, and opens his own page.
        handleUserMenu(words[1], words[2].empty() ? me : words[2], words[3].empty() ? me : words[3]);
    } else if (verb == "go") {
        Player::inst().go(words[1]);
    } else if (verb == "move") {
        move(words);
    } else if (verb == "touch") {
        touch(command, words);
    } else if (verb == "touch_op") {
        auto* operation = dynamic_cast<mv::SceneOp*>(mv::World::inst().findThing(words[1]));
        // The cast gives null both for a thing that isn't found and for one that is no SceneOp;
        // then the request goes out with the id as it was written.
        operation ? operation->fire() : request(CsKeys::QCMD_TOUCH, words[1]);
    } else if (verb == "task") {
        ui::TaskUI::inst().open(words[1]);
    } else if (verb == "fly") {
        Player::inst().fly(words[1]);
    } else if (verb == "tanbao_gain" || verb == "tanbao_cancel") {
        // Called for its effect alone: the window exists before the request goes out, and so
        // before its answer can come.
        ui::TanBaoUI::inst();
        request(verb == "tanbao_gain" ? CsKeys::QCMD_TANBAO_GAIN : CsKeys::QCMD_TANBAO_CANCEL, words[1]);
    } else if (verb == "open") {
        openWindow(words[1], words[2]);
    }
}

// move TARGETS [SCENE] [nf]: to a thing, a cell or both ("r5|30,40"), over a flight when the scene is on another
// map, unless "nf" forbids that.
void Game::move(const std::vector<std::string>& words) {
    if (words[1].empty()) return;
    mv::World& world = mv::World::inst();
    const std::string scene = words[2].empty() ? world.sceneId() : words[2];
    std::string thing;
    std::optional<game::Cell> cell;
    // A comma marks a cell, and anything else names a thing: "r5|30,40" gives the thing "r5" and
    // the cell 30 and 40. Of several targets of one kind the last one counts.
    for (const std::string& target : game::UtilsStr::split(words[1], '|')) {
        if (target.find(',') != std::string::npos)
            cell = cellIn(target);
        else
            thing = target;
    }
    // Scenes on the same map need no flight, and without a scene word the present scene is
    // compared with itself. "nf" is read only as the fourth word, so a scene has to stand before
    // it.
    if (words[3] != "nf" && world.sceneDef()->str("map") != core::Defs::getString("scene", scene, "map"))
        Player::inst().fly(scene);
    // Asked for after a flight too, since fly is given only the scene and not the target in it.
    Player::inst().startAutoRouting(scene, thing, cell);
}

// touch NPC OPERATION [ARGUMENTS]
void Game::touch(const std::string& command, const std::vector<std::string>& words) {
    const std::string &npc = words[1], &operation = words[2];
    if (!words[3].empty()) {
        // The arguments are cut from the command itself, so that they stay one text however many
        // words they have. In "touch n12 buy 3 5" the operation begins at 5 + 1 + 3 + 1 = 10, and
        // "buy 3 5" is sent, with the operation at its head. This counts on single blanks between
        // the first words.
        const size_t operationAt = words[0].size() + 1 + npc.size() + 1;
        request(CsKeys::QCMD_TOUCH_NPC, npc, operation, "arg", command.substr(operationAt));
    } else if (npc == "r33" || operation == "sel_fmy") {
        // Reached only without arguments. Either condition is enough, and no request is sent from
        // here.
        ui::NPCInfoUI::inst().hide();
        ui::SelectFamilyUI::inst().show();
    } else {
        request(CsKeys::QCMD_TOUCH_NPC, npc, operation);
    }
}

// The names are compared exactly and all differ, so one call opens one window at most. skill
// matters only for "技能", where an empty one opens the window without a choice.
void Game::openWindow(const std::string& name, const std::string& skill) {
    if (name == "背包") ui::MyItemsUI::inst().show();
    if (name == "人物") ui::MyInfoUI::inst().show();
    if (name == "坐骑") ui::MountPetUI::inst().showMounts();
    if (name == "宠物") ui::MountPetUI::inst().showPets();
    if (name == "天神") ui::MyTianShenUI::inst().show();
    if (name == "技能") skill.empty() ? ui::SkillUI::inst().show() : ui::SkillUI::inst().openToSkill(skill);
    if (name == "指引") ui::ChangYongZhiYinUI::inst().show();
    if (name == "设置") ui::SettingsUI::inst().show();
}

bool Game::handleUserMenu(const std::string& key, const std::string& userId, const std::string& userName) {
    using Action = void (*)(const std::string& id, const std::string& name);
    // Lists of the social window.
    static constexpr int friends = 0, blacklist = 1, enemies = 2, rivals = 3;
    // Built once, at the first call. The lambdas capture nothing, which lets them become plain
    // Action pointers. One pair of requests serves all four lists of the social window, told apart
    // by the list number sent first. "clan" is a known key that does nothing.
    static const std::map<std::string, Action> actions = {
        {"profile",
         [](auto& id, auto&) {
             // The player's own id leads to his own page, any other to the page for users.
             id == Player::inst().id() ? ui::MyInfoUI::inst().show() : ui::UserInfoUI::inst().open(id);
         }},
        {"team", [](auto& id, auto&) { ui::TeamDetailUI::inst().open(id); }},
        {"team_invite", [](auto& id, auto&) { ui::TeamDetailUI::inst().sendJoinTeam(id); }},
        {"clan", [](auto&, auto&) {}},
        {"buy", [](auto& id, auto& name) { ui::UserShopUI::inst().open(id, name); }},
        {"give_money", [](auto& id, auto& name) { ui::GiveMoneyUI::inst().open(id, name); }},
        {"give_item", [](auto& id, auto& name) { ui::MyItemsUI::inst().showGivePanel(id, name); }},
        {"add_friend", [](auto& id, auto&) { request(CsKeys::QCMD_ADD_FRIEND, friends, id); }},
        {"remove_friend", [](auto& id, auto&) { request(CsKeys::QCMD_REMOVE_FRIEND, friends, id); }},
        {"add_blacklist", [](auto& id, auto&) { request(CsKeys::QCMD_ADD_FRIEND, blacklist, id); }},
        {"remove_blacklist", [](auto& id, auto&) { request(CsKeys::QCMD_REMOVE_FRIEND, blacklist, id); }},
        {"remove_chouren", [](auto& id, auto&) { request(CsKeys::QCMD_REMOVE_FRIEND, enemies, id); }},
        {"remove_duishou", [](auto& id, auto&) { request(CsKeys::QCMD_REMOVE_FRIEND, rivals, id); }},
        {"pm", [](auto& id, auto& name) { ui::ChatHandler::inst().startPrivateTalking(id, name); }},
        {"follow",
         [](auto& id, auto&) {
             // Someone who isn't found in the world can't be followed; nothing happens then,
             // though the key still counts as handled.
             if (game::Thing* thing = mv::World::inst().findThing(id))
                 Player::inst().clickObject(thing, game::ActionType::FOLLOW);
         }},
        {"tanbao_bless", [](auto& id, auto&) { request(CsKeys::QCMD_TANBAO_ZHUFU, id); }},
        {"jin_yan", [](auto& id, auto&) { ui::ZhenYingUI::inst().order(ui::KingOrder::mute, id); }},
        {"qiu_jin", [](auto& id, auto&) { ui::ZhenYingUI::inst().order(ui::KingOrder::imprison, id); }},
    };
    // Only the part before the first blank is looked up, so "pm 3" finds "pm". Without a blank
    // find gives npos, and the whole key is taken.
    const auto found = actions.find(key.substr(0, key.find(' ')));
    if (found == actions.end()) return false;
    found->second(userId, userName);
    // Says that the key was known and its action called, not that the action achieved anything.
    return true;
}

namespace {

// Beside the window that stands at the left, if another one does.
void toggleBackpack() {
    ui::MyItemsUI& backpack = ui::MyItemsUI::inst();
    const Window* left = coe::WindowManager::inst().leftWindow();
    // The backpack doesn't count as another window. If it stands at the left itself, it is toggled
    // at that same side; with the quests at the left it gets the right.
    backpack.toggleStatus(!left || left == &backpack ? Window::LEFT : Window::RIGHT);
}

void toggleQuests() {
    ui::TaskUI& quests = ui::TaskUI::inst();
    quests.isShowing() ? quests.hide(Window::LEFT) : quests.show(Window::LEFT);
}

}  // namespace

void Game::doFunction(int number, const std::string&) {
    // Named functions and lambdas without captures both turn into the plain pointers held here.
    // The text argument is left unnamed because no function takes one.
    static const std::map<int, void (*)()> functions = {
        {core::FN_CHARACTER, [] { ui::MyInfoUI::inst().toggleStatus(Window::LEFT); }},
        {core::FN_BACKPACK, toggleBackpack},
        {core::FN_COMPANIONS, [] { ui::MountPetUI::inst().toggleStatus(Window::LEFT); }},
        {core::FN_CHANGE_ROLE, [] { core::GameLine::inst().sendChangeRole(); }},
        {core::FN_SKILLS, [] { ui::SkillUI::inst().toggleStatus(Window::LEFT); }},
        {core::FN_QUESTS, toggleQuests},
        {core::FN_SOCIAL, [] { ui::SnsUI::inst().toggleStatus(Window::LEFT); }},
        {core::FN_TREASURES, [] { ui::TanBaoUI::inst().toggleStatus(); }},
        {core::FN_AUTO_PLAY, [] { ui::BotSetupUI::inst().toggleStatus(); }},
        {core::FN_RANKINGS, [] { ui::SortBoardUI::inst().toggleStatus(); }},
        {core::FN_MALL, [] { ui::MallUI::inst().toggleStatus(); }},
        {core::FN_ACTIVITIES, [] { ui::ChangYongZhiYinUI::inst().showHuoDong(0); }},
        {core::FN_MAP, [] { ui::MapUI::inst().toggleStatus(); }},
        {core::FN_TEAM, [] { ui::SnsUI::inst().openTeam(); }},
        {core::FN_SETTINGS, [] { ui::SettingsUI::inst().toggleStatus(Window::LEFT); }},
        {core::FN_ACHIEVEMENTS, [] { ui::ChengJiuUI::inst().toggleStatus(); }},
        {core::FN_VIP, [] { ui::ChangYongZhiYinUI::inst().showVip(0); }},
        {core::FN_GODS, [] { ui::TianShenDetailUI::inst().toggle(); }},
        {core::FN_ATTACK, [] { Player::inst().attackTheNearest(); }},
        {core::FN_QUEST_DETAILS, [] { ui::TaskDetailsUI::inst().toggleStatus(); }},
    };
    // The lookup never adds an entry, as operator[] would; a number without a function is passed
    // over.
    if (const auto found = functions.find(number); found != functions.end()) found->second();
}

}  // namespace app
