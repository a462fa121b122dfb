/*
 * Starts the game in a fixed order and carries it between the entry screen and play. init readies
 * configuration, texts and libraries and puts up the first layers; onResourceLoaded1 then makes
 * the common dialogs, and onResourceLoaded2 the handlers, the main screen and the windows that
 * listen. onLoggedIn and onLoggedOut clear what one spell of play leaves behind, and the role kept
 * in iRole decides how much of the screens survives the next login.
 */
#include "app/Game.h"

#include <algorithm>

#include "app/Belongings.h"
#include "app/ClanHandler.h"
#include "app/MainHandler.h"
#include "app/Ports.h"
#include "app/WideScreen.h"
#include "coe/CoeConfig.h"
#include "coe/WindowManager.h"
#include "core/AccountInfo.h"
#include "core/CsKeys.h"
#include "core/Extentions.h"
#include "core/GameConfig.h"
#include "core/Texts.h"
#include "core/ThemeSong.h"
#include "game/Logger.h"
#include "game/Timers.h"
#include "game/json/JSONrev.h"
#include "game/jta/DecodeSupport.h"
#include "game/update/ServerAddressInfo.h"
#include "game/utils/UtilsStr.h"
#include "game/world/AirResLocation.h"
#include "game/world/AnimationManager.h"
#include "game/world/DownloadManager.h"
#include "game/world/effect/SkillEffect.h"
#include "mv/Player.h"
#include "mv/SkillCD.h"
#include "mv/World.h"
#include "mv/addin/SpeakWin.h"
#include "mv/effect/GenericSkill.h"
#include "mv/ports/PlayPort.h"
#include "partner/BrowserUI.h"
#include "partner/Partner.h"
#include "stage/device/Device.h"
#include "stage/display/Stage.h"
#include "stage/draw/Screen.h"
#include "stage/files/Files.h"
#include "tooltip/TooltipManager.h"
#include "ui/ConfirmDialog.h"
#include "ui/DelayDownloaderUI.h"
#include "ui/MessageDialog.h"
#include "ui/ModalWaitingUI.h"
#include "ui/Page.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/character/MyInfoUI.h"
#include "ui/chengjiu/ChengJiuPrompt.h"
#include "ui/guide/GuideUI.h"
#include "ui/guide/MyGuides.h"
#include "ui/kuafupk/InstanceEnquireUI.h"
#include "ui/login/EntryUI.h"
#include "ui/main/AlertBox.h"
#include "ui/main/ChatHandler.h"
#include "ui/main/CorpseUI.h"
#include "ui/main/MainUI.h"
#include "ui/main/NPCInfoUI.h"
#include "ui/main/PrivateChatUI.h"
#include "ui/main/SmileyFactory.h"
#include "ui/main/TalkUI.h"
#include "ui/main/VipIconFactory.h"
#include "ui/paohuan/PaoHuanUI.h"
#include "ui/zhiyin/ChangYongZhiYinUI.h"

namespace app {

using coe::CoeConfig;
using coe::WindowManager;
using core::GameConfig;
using game::Logger;
using game::UtilsStr;

namespace {
// Not owned: the constructor sets it and the destructor clears it, so the Game made last is the
// one inst returns.
Game* root = nullptr;

void logError(const std::string& text) { Logger::print(text, Logger::TYPE_GENERAL, Logger::SEVERITY_ERROR); }

// True if the object is of one of the listed classes or of a class derived from one; the fold
// stops at the first cast that succeeds.
template <class... T>
bool isOneOf(Object& one) {
    return (dynamic_cast<T*>(&one) || ...);
}

// Windows and the chat are the role's who played, but for those of the app itself.
bool belongsToRole(Object& one) {
    return isOneOf<coe::Window, ui::Page, ui::ChatHandler>(one) &&
           !isOneOf<ui::MessageDialog, ui::DelayDownloaderUI, partner::BrowserUI>(one);
}

std::string dataFolder() { return files::documentsFolder() + "/" + GameConfig::VELMOR_DIR; }
}  // namespace

Game::Game() { root = this; }

Game::~Game() {
    // Another Game may have become the root since; its pointer must stay.
    if (root == this) root = nullptr;
}

Game& Game::inst() {
    if (!root) throw Error("the game has no root yet");
    return *root;
}

// Operations other than "init" are passed over, with an empty value as the answer.
Value Game::call(const std::string& operation, const std::vector<Value>&) {
    if (operation == "init") init();
    return {};
}

ModuleRoot* Game::shell() {
    // Null comes back in three cases: this root is off the stage, it is itself the first child, or
    // the first child is no ModuleRoot.
    auto* first = stage() ? dynamic_cast<ModuleRoot*>(stage()->at(0)) : nullptr;
    return first == this ? nullptr : first;
}

// ---- the start

void Game::init() {
    // The order matters: configure sets up the log that measureScreen writes to, the texts must be
    // there for startPartner's failure message, and the measured size goes into the least size
    // below.
    servePorts();
    configure();
    core::Texts::init();
    core::CsKeys::build();
    iCookie = make<SharedStore>("mistvale2");
    measureScreen();
    setUpLibraries();
    // The least size is never above the measured one. A window 1280 wide with an INIT_SCREEN_WIDTH
    // beyond that gets 1280 as its least width.
    iLeastWidth = std::min(iScreenWidth, CoeConfig::INIT_SCREEN_WIDTH);
    iLeastHeight = std::min(iScreenHeight, CoeConfig::INIT_SCREEN_HEIGHT);
    stage()->screen()->setMinimumSize(iLeastWidth, iLeastHeight);
    stage()->listen(Event::RESIZE, {this, &Game::onResized});
    Device::inst().keepAwake(true);
    startPartner();

    iWideScreen = make<WideScreen>();
    iWideScreen->onResize();
    add(&mv::World::inst());
    add(&ui::EntryUI::inst());
    add(&WindowManager::inst());
}

void Game::configure() {
    GameConfig::init(shell());
    game::ServerAddressInfo::setTest(GameConfig::TEST_VERSION);
    constexpr int smoothPeriod = 10;
    if (GameConfig::PC) game::Timers::walkSupport().setupSystemTimer(smoothPeriod);
    constexpr int toFile = 1;
    Logger::init(toFile, dataFolder() + "/log.txt");
    // The mere presence of openlog.txt is enough; its content isn't read.
    if (files::exists(dataFolder() + "/openlog.txt")) Logger::setOpened(true);
    chooseResources();
}

void Game::chooseResources() {
    auto location = make<game::AirResLocation>();
    location->setBoundedPath("app:/res");
    location->setStoragePath(dataFolder() + "/res");
    game::DownloadManager::inst().setResLocation(location);
    try {
        // The first config.txt found decides, and the one in the data folder comes before the one
        // in the app folder. If it can't be read or decoded, the error ends the search without a
        // look at the other. Then, as when neither file exists, no base URL is set here and the
        // start goes on.
        for (const std::string& folder : {dataFolder(), files::appFolder()}) {
            const std::string file = folder + "/config.txt";
            if (!files::exists(file)) continue;
            location->setBaseURL(game::JSONrev::decode(textOf(files::read(file)))["RES_URL"].str());
            break;
        }
    } catch (const std::exception& error) {
        logError(error.what());
    }
    Logger::print("baseURL:" + location->baseURL());
    Logger::print("BoundedPath:" + location->boundedPath());
    Logger::print("StoragePath:" + location->storagePath());
}

void Game::measureScreen() {
    const int width = stage()->stageWidth(), height = stage()->stageHeight();
    // The longer side counts as the width, so a phone held upright at 720 by 1280 is measured as
    // 1280 by 720.
    iScreenWidth = std::max(width, height);
    iScreenHeight = std::min(width, height);
    Logger::print("screenWidth=" + std::to_string(iScreenWidth) + ",screenHeight=" + std::to_string(iScreenHeight));
}

// Before the screens hear of it, which ask for the size. A phone that is turned upright changes nothing.
void Game::onResized() {
    const int width = stage()->stageWidth(), height = stage()->stageHeight();
    // Here the sides aren't swapped. With a least size of 1280 by 720, a turn to 720 by 1280 fails
    // on the width, and the earlier size stays in force for everyone.
    if (width < iLeastWidth || height < iLeastHeight) return;
    iScreenWidth = width;
    iScreenHeight = height;
    iWideScreen->onResize();
    // A resize can come while resources still load: the waiting window is made in
    // onResourceLoaded1 and the main screen in onResourceLoaded2, so both are checked for.
    if (iModalWaitingUI) iModalWaitingUI->resize(width, height);
    if (ui::MainUI::exists()) mv::World::inst().resize(width, height);
    ui::EntryUI::inst().onResized();
    WindowManager::inst().onResized();
}

void Game::setUpLibraries() {
    game::SkillEffect::cfg_blendModeDisabled = game::SkillEffect::cfg_colorFiltersDisabled = true;
    mv::GenericSkill::cfg_hideNPCEffects = true;
    constexpr int animationsRest = 60;  // seconds
    game::AnimationManager::inst().setGcInterval(animationsRest);
    game::DownloadManager::inst().setContentHandler(&core::Extentions::downloadContentHandler);
    game::AnimationManager::inst().setContentHandler(&core::Extentions::AniContentHandler);
    core::AccountInfo::load();
    CoeConfig::init();
    UtilsStr::UBB_LARGE_FONT_SIZE = UtilsStr::UBB_NORMAL_FONT_SIZE = CoeConfig::LARGE_FONT_SIZE;
    UtilsStr::UBB_SMALL_FONT_SIZE = CoeConfig::SMALL_FONT_SIZE;
}

// Without its store channel the game goes on with the maker's own accounts.
void Game::startPartner() {
    ModuleRoot* app = shell();
    Value id, proxy;
    try {
        // With no app around it the game asks its own get, which Cloudmere overrides to answer
        // "partnerId". If either question throws, both values are cleared, so that an id isn't
        // used without the proxy that failed.
        id = (app ? app : this)->get("partnerId");
        proxy = (app ? app : this)->get("partnerProxy");
    } catch (const std::exception& error) {
        logError(std::string("get partnerProxy failed:") + error.what());
        id = proxy = {};
    }
    try {
        partner::Partner::init(id.str(), proxy);
    } catch (const std::exception& error) {
        // The failure is logged in any case, but shown in a box only if there is an app to show
        // it. init goes on either way.
        const std::string text = core::Texts::text("partner_failed") + "\n" + error.what();
        logError(text);
        if (app) app->call("quitBox", {text});
    }
}

void Game::onResourceLoaded1() {
    iModalWaitingUI = make<ui::ModalWaitingUI>(iScreenWidth, iScreenHeight);
    iMessageDialog = make<ui::MessageDialog>();
    iConfirmDialog = make<ui::ConfirmDialog>();
    // The list's type is written out because the two pointers are of different classes, from which
    // none could be deduced. Both events lead to placeVeil, so it runs when a dialog comes and
    // when it goes.
    for (coe::Window* dialog : std::initializer_list<coe::Window*>{iMessageDialog.get(), iConfirmDialog.get()})
        for (Name change : {Event::ADDED_TO_STAGE, Event::REMOVED_FROM_STAGE})
            dialog->listen(change, {this, &Game::placeVeil});
    // Before whoever has the focus; with no focus the stage itself is told.
    for (bool capture : {true, false}) stage()->listen(KeyEvent::DOWN, {this, &Game::onSystemKey}, capture);
}

void Game::onResourceLoaded2() {
    core::AccountInfo::save();
    MainHandler::inst().init();
    // These calls are made for their effect: the first inst makes the object, and its onMade
    // subscribes to answers and messages. Without them the clan id and the open windows would miss
    // changes.
    ClanHandler::inst();
    Belongings::inst();
    ui::ChatHandler::inst();
    stage()->listen(KeyEvent::DOWN, {this, &Game::onKey});
    tooltip::TooltipManager::inst();
    mv::SpeakWin::addObjectFactory(make<ui::SmileyFactory>());
    mv::SpeakWin::addObjectFactory(make<ui::VipIconFactory>());
    mv::World::inst().create();
    mv::World::inst().resize(iScreenWidth, iScreenHeight);

    ui::MainUI::inst();
    makeHearingWindows();
    // They are drawn in a frame of their own.
    game::Timers::inst().add(1, 1, {this, &Game::addLayers});
}

// Those that must be there when the first messages of the game come.
void Game::makeHearingWindows() {
    ui::TalkUI::inst();
    ui::NPCInfoUI::inst();
    ui::CorpseUI::inst();
    ui::PaoHuanUI::inst();
    ui::ChangYongZhiYinUI::inst();
    ui::MyItemsUI::inst();
    ui::MyInfoUI::inst();
}

void Game::addLayers() {
    // The order settles what lies above what, from the world at the back to the windows in front.
    // The three layers from init are added again so that the main screen comes between the world
    // and the entry screen.
    for (Container* layer : std::initializer_list<Container*>{&mv::World::inst(), &ui::MainUI::inst(),
                                                              &ui::EntryUI::inst(), &WindowManager::inst()})
        add(layer);
}

// ---- into play and back

void Game::onLoggedIn() {
    core::ThemeSong::inst().stop();
    game::DecodeSupport::decUsage();
    ui::MainUI::inst().setWeather(-1);
    mv::World::inst().reset();
    ui::GuideUI::inst().reset();
    // The area is part of the key, so equal role ids in two areas count as two roles.
    const std::string role = core::AccountInfo::areaID + " " + mv::Player::roleData["id"].str();
    const std::string before = std::exchange(iRole, role);
    // iRole is empty only before the first login, when there is nothing to forget. After "1 7",
    // another login as "1 7" keeps the screens, while "1 8" renews them.
    if (!before.empty() && before != role) forgetRole();
    nameWindow();
}

// The same role finds all as it was left; another one finds the screens as after a start.
void Game::forgetRole() {
    // Windows are closed before renew replaces the objects behind them.
    closeWindowsOfRole();
    Singles::renew(&belongsToRole);
    ui::MainUI::inst().forgetRole();
    // Asked first, so that no box is made only to be emptied.
    if (ui::AlertBox::exists()) ui::AlertBox::inst().forget();
    ui::PrivateChatUI::forgetTalks();
    ui::MyGuides::forget();
    mv::SkillCD::inst().forget();
    mv::Player::inst().iCurrentTaskMoveTarget.clear();
    // Made at once rather than when first opened, or they would miss the first messages for the
    // new role.
    makeHearingWindows();
}

void Game::closeWindowsOfRole() {
    // The filter takes modal windows too. This dialog isn't among the exceptions in belongsToRole,
    // so an open question closes, while iMessageDialog stays.
    iConfirmDialog->forget();
    WindowManager::inst().closeAll(&belongsToRole);
}

// "TITLE - ROLE", for who plays in several windows.
void Game::nameWindow() {
    Screen* window = stage()->screen();
    if (window->title().empty()) return;
    const std::string title = window->title();
    // An earlier role is cut off first: "星岚 - A" becomes "星岚 - B" and not "星岚 - A - B". Without "
    // - " find gives npos, and substr keeps the whole title.
    window->setTitle(title.substr(0, title.find(" - ")) + " - " + mv::Player::roleData["na"].str());
}

// iRole is left as it is, since the next login compares with it.
void Game::onLoggedOut() {
    mv::World& world = mv::World::inst();
    // Else the scene that loads would begin behind the entry screen, and close it.
    if (world.loadingScene()) world.map()->dispose();
    world.playEnvSound(false);
    if (ui::InstanceEnquireUI::exists()) ui::InstanceEnquireUI::inst().forget();
    WindowManager::inst().closeAllExceptModals();
    // Modal windows stay, as the message that the line is lost; but not those that ask about what was played.
    closeWindowsOfRole();
    ui::ChengJiuPrompt::clearAll();
    ui::GuideUI::inst().reset();
    // Else the next role's first step would bury a treasure.
    mv::PlayPort::inst().cancelPicking();
    partner::Partner::forgetOrder();
    mv::Player::inst().onLoggedOut();
}

void Game::disableInput(bool disabled) {
    // No count is kept here: one call with false undoes any number of calls with true.
    iInputDisabled = disabled;
    mv::World::inst().setKeysEnabled(!disabled);
    mv::World::inst().setInsideTakesPointer(!disabled);
}

void Game::setWideScreen(bool on) {
    iWideScreen->setOn(on);
    // Leaving the wide screen therefore enables input again, whoever had disabled it.
    disableInput(on);
    ui::MainUI::inst().setVisible(!on);
    WindowManager::inst().setVisible(!on);
}

void Game::doConfirmExit() {
    std::string question = core::Texts::text("exit_question");
    // The second line is added only while the partner login stands.
    if (partner::Partner::isLoggedIn()) question += "\n" + core::Texts::text("exit_while_hanging");
    confirm(question, [this] { exit(); });
}

void Game::exit() {
    // Takes back what init asked of the device.
    Device::inst().keepAwake(false);
    Device::inst().exit(0);
}

}  // namespace app
