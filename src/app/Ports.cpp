/*
 * Connects the ports, which are abstract interfaces declared in lower layers, to the screens and
 * singletons that do the work. Each struct implements one port and mostly forwards its calls, so
 * code below can reach the interface without including it. servePorts() registers one lasting
 * object per port, and has to run before anything calls through them. Apart from the touch
 * requests kept by NpcAnswers, the structs hold no state; it stays in the singletons.
 */
#include "app/Ports.h"

#include "app/Game.h"
#include "app/MainHandler.h"
#include "coe/WeakMap.h"
#include "coe/ports/IconPort.h"
#include "core/ports/ChatPort.h"
#include "core/ports/EntryPort.h"
#include "core/ports/PlayerPort.h"
#include "core/ports/WorldPort.h"
#include "game/update/UpdatePlan.h"
#include "game/utils/Paths.h"
#include "game/world/DownloadManager.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/ports/DownloadPort.h"
#include "mv/ports/GuidePort.h"
#include "mv/ports/MainPort.h"
#include "mv/ports/MapPort.h"
#include "mv/ports/NoticePort.h"
#include "mv/ports/NpcPort.h"
#include "mv/ports/PlayPort.h"
#include "mv/ports/SnsPort.h"
#include "ui/DelayDownloaderUI.h"
#include "ui/ItemActions.h"
#include "ui/ReliveDialog.h"
#include "ui/friend/SnsUI.h"
#include "ui/guide/GuideUI.h"
#include "ui/guide/MyGuides.h"
#include "ui/login/EntryUI.h"
#include "ui/login/MiniDialogs.h"
#include "ui/main/ChatHandler.h"
#include "ui/main/CorpseUI.h"
#include "ui/main/FlashText.h"
#include "ui/main/MainUI.h"
#include "ui/main/MapUI.h"
#include "ui/main/NPCInfoUI.h"
#include "ui/main/TalkUI.h"
#include "ui/main/TempMsgBox.h"
#include "ui/main/TouchRequest.h"
#include "ui/play/BotSetupUI.h"
#include "ui/play/TanBaoUI.h"
#include "ui/team/TeamDetailUI.h"

namespace app {

int GameAnswers::screenWidth() { return Game::inst().screenWidth(); }
int GameAnswers::screenHeight() { return Game::inst().screenHeight(); }
// The game object is itself the root container, so its own address is returned.
Container* GameAnswers::root() { return &Game::inst(); }
void GameAnswers::showModalWait(WaitKind kind) { Game::inst().showModalWait(kind); }
void GameAnswers::closeModalWait() { Game::inst().closeModalWait(); }
// The callbacks are taken by value and moved on, which spares a copy of whatever they captured.
void GameAnswers::alert(const std::string& text, const std::string& caption, std::function<void()> done) {
    Game::inst().alert(text, caption, std::move(done));
}
void GameAnswers::confirm(const std::string& question, std::function<void()> yes, std::function<void()> no) {
    Game::inst().confirm(question, std::move(yes), std::move(no));
}
void GameAnswers::promptResult(const Value& result, bool inBox) { Game::inst().promptResult(result, inBox); }
void GameAnswers::sysMessage(const std::string& text) { Game::inst().sysMessage(text); }
void GameAnswers::handleCommand(const std::string& command) { Game::inst().handleCommand(command); }
bool GameAnswers::handleUserMenu(const std::string& key, const std::string& id, const std::string& name) {
    return Game::inst().handleUserMenu(key, id, name);
}
void GameAnswers::doFunction(int number, const std::string& argument) { Game::inst().doFunction(number, argument); }
void GameAnswers::disableInput(bool disabled) { Game::inst().disableInput(disabled); }
void GameAnswers::setWideScreen(bool on) { Game::inst().setWideScreen(on); }
// Answered by the downloader screen's static function rather than by Game, unlike the rest of this
// struct.
bool GameAnswers::mapIsOK(const std::string& sceneId) { return ui::DelayDownloaderUI::hasScene(sceneId); }
void GameAnswers::onResourceLoaded1() { Game::inst().onResourceLoaded1(); }
void GameAnswers::onResourceLoaded2() { Game::inst().onResourceLoaded2(); }
void GameAnswers::onLoggedIn() { Game::inst().onLoggedIn(); }
void GameAnswers::onLoggedOut() { Game::inst().onLoggedOut(); }
void GameAnswers::doConfirmExit() { Game::inst().doConfirmExit(); }
void GameAnswers::exit() { Game::inst().exit(); }

namespace {

// In the order of their names.

struct ChatAnswers : core::ChatPort {
    void addChatMsg(const Ref<Record>& message) override { ui::ChatHandler::inst().addChatMsg(message); }
};

struct DownloadAnswers : mv::DownloadPort {
    void open() override { ui::DelayDownloaderUI::open(); }
};

// Login steps go to EntryUI, while message boxes go to MiniDialogs.
struct EntryAnswers : core::EntryPort {
    void doLogin() override { ui::EntryUI::inst().doLogin(); }
    void doChooseArea() override { ui::EntryUI::inst().doChooseArea(); }
    void doSelectRole() override { ui::EntryUI::inst().doSelectRole(); }
    void messageBox(const std::string& text) override { ui::MiniDialogs::inst().messageBox(text, {}, false); }
    void closeMessageBox() override { ui::MiniDialogs::inst().closeMessageBox(); }
    // The screen counts as showing while it has a parent; leave() ends that by taking it out of
    // its parent. The pointer is converted to bool.
    bool showing() override { return ui::EntryUI::inst().parent(); }
    void leave() override { ui::EntryUI::inst().removeFromParent(); }
    // The scene serves only to choose the kind: PLVL35 if the downloader lists it as deferred,
    // PLVL0 otherwise. EntryUI then gets the file, that kind and the flag, in this order.
    bool mend(const std::string& scene, const std::string& file, bool everybodyHasIt) override {
        const char* kind = ui::DelayDownloaderUI::isDeferred(scene) ? game::PLVL35 : game::PLVL0;
        return ui::EntryUI::inst().mend(file, kind, everybodyHasIt);
    }
};

struct GuideAnswers : mv::GuidePort {
    void enterScene() override { ui::MyGuides::enterScene(); }
    void addNPC(game::Thing* npc) override { ui::MyGuides::addNPC(npc); }
    void hideOn(game::Thing* thing) override { ui::GuideUI::inst().hideOn(thing); }
};

// Lets lower layers put work into the handler's queues. The arguments are taken by value and
// moved, so a caller that gives a temporary or moves its own list causes no copy.
struct HandlerAnswers : core::MainHandlerPort {
    void clearQueue() override { MainHandler::inst().clearQueue(); }
    void queueUpdate(core::WorldUpdate update, Arguments arguments) override {
        MainHandler::inst().queueUpdate(update, std::move(arguments));
    }
    void queueIdleJob(core::WorldUpdate update, Arguments arguments) override {
        MainHandler::inst().queueIdleJob(update, std::move(arguments));
    }
    void showCommandBuyWindow(Record& result) override { MainHandler::inst().showCommandBuyWindow(result); }
};

struct IconAnswers : coe::IconPort {
    // The size is chosen by the ending alone: a path p becomes "p_b.art" for the big icon and
    // "p.art" for the small one. The download manager then makes the full address from it.
    std::string address(const std::string& id, bool big) override {
        const std::string path = mv::World::getIconResourcePath(id) + (big ? "_b.art" : ".art");
        return game::DownloadManager::inst().getURL(path);
    }
    // The resource server's alone.
    bool isOurs(const std::string& address) override {
        const std::string& server = game::DownloadManager::inst().resLocation()->baseURL();
        // The test for an empty server must come first, because every string starts with the empty
        // one. What follows the base is checked as a resource path: for base "S/" and address
        // "S/a/b.art" that is "a/b.art". A matching beginning is therefore not enough.
        return !server.empty() && address.starts_with(server) && game::isResourcePath(address.substr(server.size()));
    }
};

// Callers see one port, but the work is split: some calls go to the main screen itself, those
// about signs and tools to signs(), and those about hotkeys to hotkeyBar(). Moving a method
// between these parts needs a change only here.
struct MainAnswers : mv::MainPort {
    using UI = ui::MainUI;
    // The screen is handed out as a plain Container, so callers can add to it without knowing its
    // class.
    Container* screen() override { return &UI::inst(); }
    DisplayObject* button(const std::string& name) override { return UI::inst().button(name); }
    double guaJiSignY() override { return UI::inst().signs().guaJiSignY(); }
    void reset() override { UI::inst().reset(); }
    void showFbTools() override { UI::inst().signs().showFbTools(); }
    void addQuitButton() override { UI::inst().signs().addQuitButton(); }
    void showPkModel(int mode) override { UI::inst().signs().showPkModel(mode); }
    void updateStickVisible() override { UI::inst().updateStickVisible(); }
    void updatePlayerInfo() override { UI::inst().updatePlayerInfo(); }
    void setTime(double seconds) override { UI::inst().setTime(seconds); }
    void setWeather(int type) override { UI::inst().setWeather(type); }
    void showCritterStatus(game::Thing* thing) override { UI::inst().showCritterStatus(thing); }
    void showPetPanel(bool shown) override { UI::inst().showPetPanel(shown); }
    void showGuaJiSign() override { UI::inst().signs().showGuaJiSign(); }
    void hideGuaJiSign() override { UI::inst().signs().hideGuaJiSign(); }
    void updateHotkeys() override { UI::inst().hotkeyBar().updateHotkeys(); }
    void notifyPreparing(const std::string& id, int percent) override {
        UI::inst().hotkeyBar().notifyPreparing(id, percent);
    }
    void notifyCooling(const std::string& id, int percent) override {
        UI::inst().hotkeyBar().notifyCooling(id, percent);
    }
};

// Both calls go through inst() with no test for existence, so they can be what first makes the map
// screen.
struct MapAnswers : mv::MapPort {
    void onMapMoved() override { ui::MapUI::inst().onMapMoved(); }
    void notifyNPCListUpdated() override { ui::MapUI::inst().notifyNPCListUpdated(); }
};

// Spreads notices over three places: rising texts, flashes that are first added under a group and
// key and later played by the same pair, and the relive dialog.
struct NoticeAnswers : mv::NoticePort {
    void rise(const std::string& text, bool red) override { ui::TempMsgBox::inst().open(text, red); }
    void addFlash(const std::string& group, const std::string& key, const Ref<DisplayObject>& clip, double x,
                  double y) override {
        ui::FlashText::addItem(group, key, clip, x, y);
    }
    void playFlash(const std::string& group, const std::string& key) override { ui::FlashText::play(group, key); }
    void openRelive(const std::string& killer) override { ui::ReliveDialog::inst().open(killer); }
    void hideRelive() override {
        // Hiding must not be what creates the dialog, hence the test before inst().
        if (ui::ReliveDialog::exists()) ui::ReliveDialog::inst().hide();
    }
};

struct NpcAnswers : mv::NpcPort {
    void openNpc(const std::string& name) override { ui::NPCInfoUI::inst().open(name); }
    void openCorpse(const std::string& name) override { ui::CorpseUI::inst().open(name); }
    // The first run of an operation makes a request and gives it the record; later runs find that
    // request and send it again, with its state kept. The key is the record's address, so an equal
    // but separate record gets a request of its own.
    void runOperation(const Ref<Record>& operation) override {
        Ref<ui::TouchRequest>* request = requests_.find(operation.get());
        if (!request) {
            // The map returns a reference to the stored entry, so the request filled in on the
            // next line is the one that is kept.
            request = &requests_.set(operation.get(), make<ui::TouchRequest>());
            (*request)->setData(operation);
        }
        (*request)->send();
    }
    void talk(const Value& content) override { ui::TalkUI::inst().setContent(content); }
    void showTalk(bool visible) override { ui::TalkUI::inst().setVisible(visible); }
    // Read from a static field, so asking for the time of the last tap does not create the talk
    // screen.
    double lastTalkTap() override { return ui::TalkUI::iLastClickOnMe; }

private:
    coe::WeakMap<Ref<ui::TouchRequest>> requests_;  // each operation keeps what was typed for it
};

// The two calls that put something away first test whether the screen exists, since inst() would
// otherwise make it just to hide it. Completing a pick has no such test.
struct PlayAnswers : mv::PlayPort {
    void hideBotSetup() override {
        if (ui::BotSetupUI::exists()) ui::BotSetupUI::inst().hide();
    }
    void cancelPicking() override {
        if (ui::TanBaoUI::exists()) ui::TanBaoUI::inst().cancelPicking();
    }
    void completePicking(game::Cell cell) override { ui::TanBaoUI::inst().completePicking(cell); }
};

// The id belongs to the player object, but the role data is static and can be read without calling
// inst().
struct PlayerAnswers : core::PlayerPort {
    void detach() override { mv::Player::inst().detach(); }
    std::string id() override { return mv::Player::inst().id(); }
    Value roleData() override { return mv::Player::roleData; }
};

struct SnsAnswers : mv::SnsPort {
    void openTeam() override { ui::SnsUI::inst().openTeam(); }
    // Both screens can show the team, and each is told only if it exists already. The team screen
    // is told just that something changed; the detail screen also learns which member.
    void onTeamChanged(const std::string& userId) override {
        if (ui::SnsUI::exists()) ui::SnsUI::inst().onTeamChanged();
        if (ui::TeamDetailUI::exists()) ui::TeamDetailUI::inst().onMemberChanged(userId);
    }
};

struct WorldAnswers : core::WorldPort {
    void playEnvSound(bool on) override { mv::World::inst().playEnvSound(on); }
};

// Each type gets its own static object, made on the first call and kept until the program ends, so
// the pointer given to the port stays valid. Calling it again registers the same object.
template <class Answers>
void serve() {
    static Answers answers;
    Answers::set(&answers);
}

}  // namespace

// A new port needs its line here as well as its struct. ItemActions comes from the ui layer and is
// itself the implementation of its port, so it needs no struct above.
void servePorts() {
    serve<ChatAnswers>();
    serve<DownloadAnswers>();
    serve<EntryAnswers>();
    serve<GameAnswers>();
    serve<GuideAnswers>();
    serve<HandlerAnswers>();
    serve<IconAnswers>();
    serve<ui::ItemActions>();
    serve<MainAnswers>();
    serve<MapAnswers>();
    serve<NoticeAnswers>();
    serve<NpcAnswers>();
    serve<PlayAnswers>();
    serve<PlayerAnswers>();
    serve<SnsAnswers>();
    serve<WorldAnswers>();
}

}  // namespace app
