/*
 * Runs the screens before the game: preloading, login, registration, choice of area and the roles.
 * onMade prepares the resource updater and waits for the first batch of files; start then builds
 * the panels, starts the second batch and hands over to Partner. The do... methods switch panels
 * through showPanel, after bringBack has put the screen on the root again if it was taken off.
 * doSelectRole also waits for the second batch before it shows the roles and connects. Failures
 * that leave no way on end in quit.
 */
#include "ui/login/EntryUI.h"

#include "coe/WindowManager.h"
#include "core/AccountInfo.h"
#include "core/GameConfig.h"
#include "core/GameLine.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "core/ThemeSong.h"
#include "core/ports/GamePort.h"
#include "game/Logger.h"
#include "game/Timers.h"
#include "game/update/UpdatePlan.h"
#include "game/utils/UtilsStr.h"
#include "game/world/AirResLocation.h"
#include "game/world/DownloadManager.h"
#include "partner/Partner.h"
#include "stage/display/Stage.h"
#include "stage/files/Files.h"
#include "stage/module/ModuleRoot.h"
#include "stage/motion/Motion.h"
#include "ui/login/AccountChooseAreaPanel.h"
#include "ui/login/AccountLoginPanel.h"
#include "ui/login/AccountRegisterPanel.h"
#include "ui/login/MiniDialogs.h"
#include "ui/login/RolesPanel.h"
#include "ui/login/ScrollingBackground.h"
#include "ui/login/SwfPreloader.h"
#include "ui/panels.h"

namespace ui {

using core::AccountInfo;
using core::GamePort;
using core::Texts;
using game::Logger;
using game::Timers;

// ---- the start

EntryUI::EntryUI() = default;
EntryUI::~EntryUI() = default;

void EntryUI::onMade() {
    iResourceUpdater = make<game::ResourceUpdater>(files::documentsFolder() + "/" + core::GameConfig::VELMOR_DIR);
    try {
        iResourceUpdater->init();
    } catch (const std::exception& error) {
        return quit(error.what());
    }
    // Must come before the updater gets its copy below; an id that exists already is kept.
    if (AccountInfo::clientID.empty()) AccountInfo::clientID = game::UtilsStr::generateUID();
    iResourceUpdater->clientId = AccountInfo::clientID;
    iResourceUpdater->channel = partner::Partner::ID;
    SwfPreloader::start();
    SwfPreloader::checkReady1({this, &EntryUI::start}, {this, &EntryUI::onPreloadFailed});
}

void EntryUI::start() {
    ScrollingBackground::prepare();
    GamePort::inst().onResourceLoaded1();
    core::ThemeSong::inst().play();
    startPanels();
    iBackground = make<ScrollingBackground>();
    // Index 0 keeps it behind the panels.
    addAt(iBackground, 0);
    iBackground->start();
    // Music and background stop whenever the screen leaves the stage; bringBack starts both again.
    listen(Event::REMOVED_FROM_STAGE, {this, &EntryUI::onLeft});
    addPacks();
    SwfPreloader::start2();
    try {
        partner::Partner::login();
    } catch (const std::exception& error) {
        return quit(error.what());  // the channel can't work in this app
    }
    leaveShell();
}

void EntryUI::startPanels() {
    for (auto [art, symbol] :
         {std::pair(&iLoginArt, "mobile登录"), {&iRegisterArt, "mobile注册"}, {&iAreaArt, "mobile选择分区"}})
        *art = core::SwfLib::createObject<Container>(symbol, "account");
    // The register panel needs the login panel, to which it returns a new account.
    iLoginPanel = make<AccountLoginPanel>(iLoginArt);
    iRegisterPanel = make<AccountRegisterPanel>(iRegisterArt, iLoginPanel);
    iAreaPanel = make<AccountChooseAreaPanel>(iAreaArt);
}

void EntryUI::addPacks() {
    auto* location = dynamic_cast<game::AirResLocation*>(game::DownloadManager::inst().resLocation().get());
    if (!location) return;
    // Each pack has its own try, so a broken one is logged and the others are still added.
    for (const std::string& pack : iResourceUpdater->resList()) try {
            location->addPackage(pack);
        } catch (const std::exception& error) {
            Logger::print(error.what(), Logger::TYPE_RESOURCE, Logger::SEVERITY_ERROR);
        }
}

// The shell is the module at the bottom of the stage, unless that is the game's own root.
// leaveShell moves it off that place, after which it is no longer found here.
ModuleRoot* EntryUI::shell() {
    Container* root = GamePort::inst().root();
    Stage* stage = root ? root->stage() : nullptr;
    auto* first = stage ? dynamic_cast<ModuleRoot*>(stage->at(0)) : nullptr;
    return first == root ? nullptr : first;
}

// Its last picture stays in front for a moment, while the entry screens draw themselves for the first time.
void EntryUI::leaveShell() {
    Ref<ModuleRoot> leaving = shell();
    if (!leaving) return;
    constexpr int ticks = 36;
    leaving->stage()->add(leaving);
    // Runs once, after 36 ticks.
    Timers::inst().add(ticks, 1, {leaving.get(), &ModuleRoot::dispose});
}

// Else every start would end here.
void EntryUI::onPreloadFailed(const std::string& errors) {
    bool mends = false;
    // The |= calls forget for every file, even after one has succeeded; a || would skip the rest.
    // Files under "data/" are kept under another version kind than the libraries.
    for (const std::string& file : SwfPreloader::failedFiles())
        mends |= iResourceUpdater->forget(file, file.starts_with("data/") ? game::DEF_VER : game::LIB_VER);
    quit(mends ? Texts::text("files_damaged") : Texts::text("files_missing") + "\n" + errors);
}

// A file that exists and is still reported counts as damaged. One that everybody should have
// counts as lost only when there is no server to fetch it from. The result is true if the updater
// had something to forget.
bool EntryUI::mend(const std::string& file, const std::string& kind, bool everybodyHasIt) {
    const bool damaged = files::exists(iResourceUpdater->resBasePath() + "/res/" + file);
    // Where there is a resource server, it may only be out of reach.
    const bool lost = everybodyHasIt && game::DownloadManager::inst().resLocation()->baseURL().empty();
    return (damaged || lost) && iResourceUpdater->forget(file, kind);
}

// While the shell is still at the bottom of the stage it shows the message, otherwise the dialog
// of the entry screens does.
void EntryUI::quit(const std::string& errors) {
    GamePort::inst().closeModalWait();
    if (ModuleRoot* app = shell())
        app->call("quitBox", {errors});
    else
        MiniDialogs::inst().quitBox(errors);
}

// ---- the panels

void EntryUI::doLogin(bool slide) {
    bringBack();
    showPanel(iLoginArt.get(), slide);
}

void EntryUI::doRegister(bool slide) {
    bringBack();
    showPanel(iRegisterArt.get(), slide);
}

void EntryUI::doChooseArea(bool slide) {
    bringBack();
    showPanel(iAreaArt.get(), slide);
    iAreaPanel->refresh();
}

void EntryUI::doSelectRole() {
    bringBack();
    // Also while the second batch is still on its way.
    GamePort::inst().showModalWait(core::WaitKind::CONNECTING);
    SwfPreloader::checkReady2({this, &EntryUI::showRoles}, {this, &EntryUI::onPreloadFailed});
}

void EntryUI::showRoles() {
    // The first call only readies the game and comes back two ticks later, still without a panel
    // but with iGameReady set, and then makes it. Later calls go straight to showing it.
    if (!iRolesPanel) {
        // Once, even if the panel fails and is tried again; the panel waits until the game's layers
        // are drawn.
        if (!std::exchange(iGameReady, true)) {
            GamePort::inst().onResourceLoaded2();
            return Timers::inst().add(2, 1, {this, &EntryUI::showRoles});
        }
        iRolesPanel = make<RolesPanel>();
        add(iRolesPanel);
    }
    showPanel(iRolesPanel.get(), true);
    GamePort::inst().showModalWait(core::WaitKind::CONNECTING);
    // One tick later, so that this call ends before the connection begins.
    Timers::inst().add(1, 1, {this, &EntryUI::connect});
}

void EntryUI::connect() { core::GameLine::inst().connectEntry(); }

// Does nothing while the screen has a parent. The window manager is added after it to stay in
// front.
void EntryUI::bringBack() {
    if (parent()) return;
    Container* root = GamePort::inst().root();
    root->add(this);
    root->add(&coe::WindowManager::inst());
    core::ThemeSong::inst().play();
    iBackground->start();
}

void EntryUI::onLeft() {
    core::ThemeSong::inst().stop();
    iBackground->stop();
}

// By what gives a panel its size, whatever stands out of it.
static const DisplayObject& measureOf(const Container& panel) {
    const DisplayObject* measure = panel.find("mcFakeBg");
    return measure ? *measure : panel;
}

void EntryUI::onResized() {
    if (iBackground) iBackground->place();
    // Without a slide showPanel takes the current panel off and adds it again, newly centred; the
    // copied Ref holds it meanwhile.
    if (iCurrentPanel) showPanel(Ref<Container>(iCurrentPanel).get(), false);
    if (MiniDialogs::exists()) MiniDialogs::inst().onResized();
}

void EntryUI::showPanel(Container* panel, bool slide) {
    constexpr double seconds = 0.5;
    constexpr int gap = 20;
    // An earlier slide may still be moving it, which would undo the centring.
    Motion::stop(panel, Property::x);
    centre(*panel, measureOf(*panel).width(), measureOf(*panel).height());
    if (iCurrentPanel && slide) {
        // Far enough left to hide the old panel: one 400 wide goes to -420. The centred x is read
        // before the new panel is put at the right edge to slide in.
        const double outside = -measureOf(*iCurrentPanel).width() - gap, place = panel->x();
        Motion::start(iCurrentPanel.get(), seconds, {{Property::x, outside}}, {.easing = ease::expoOut});
        panel->setX(GamePort::inst().screenWidth());
        Motion::start(panel, seconds, {{Property::x, place}}, {.easing = ease::expoOut});
    } else if (iCurrentPanel) {
        remove(iCurrentPanel.get());
    }
    // A panel that slid out is still a child, only off the screen, so it isn't added twice.
    // Without a slide the old one was removed.
    if (panel->parent() != this) add(panel);
    iCurrentPanel = panel;
}

}  // namespace ui
