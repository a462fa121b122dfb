/*
 * Starts the whole game against practice servers in the same process and plays its first role. The
 * constructor goes through the start in order: folders and roles, the game, the port for its
 * messages, then the login, until the first scene is ready. After that a test acts through open()
 * and press(), which wait by settle(), and reads what the game said from the lists that the port's
 * methods fill.
 */
#include "support/Play.h"

#include <filesystem>

#include "core/AccountInfo.h"
#include "core/GameLine.h"
#include "mv/World.h"
#include "stage/files/Files.h"
#include "support/Seen.h"
#include "ui/login/EntryUI.h"

namespace test {

using namespace stage;
using core::GameLine;

Play::Play(int width, int height)
    : TestStage(width, height), servers(make<practice::World>(built())), game(make<app::Game>()) {
    files::setFolders(built(), documents_.path);
    servers->roles = {{.id = "u1", .name = "小龙", .seasoned = true}, {.id = "u2", .name = "云儿", .seasoned = true}};
    stage.add(game);
    game->init();
    GamePort::set(this);
    servers->receiveClient();

    // Past the account and the areas: the role that is online already goes on by itself.
    core::AccountInfo::key = practice::World::loginKey;
    GameLine::inst().setServer("127.0.0.1", servers->entry->port());
    GameLine::inst().iCanAutoLogin = true;
    role().online = true;
    if (!until([this] { return entered_; })) throw Error("the art of the entry screens did not come");
    ui::EntryUI::inst().doSelectRole();
    if (!until([] { return mv::World::inst().sceneReady; }, 60000)) throw Error("the practice servers let nobody in");
    // Loads the art libraries that the start has not brought, so that no window has to wait for
    // its own.
    for (const auto& file : std::filesystem::directory_iterator(built() + "/lib"))
        if (const std::string library = file.path().stem().string();
            file.path().extension() == ".art" && !core::SwfLib::ready(library))
            Toolkit::load(library);
    settle();
}

// Only sets the flag that the constructor waits for; the choice of the role happens there, outside
// this callback.
void Play::onResourceLoaded1() {
    GameAnswers::onResourceLoaded1();
    entered_ = true;
}

// The port holds a bare pointer to this object, so it must be cleared before the object is gone.
Play::~Play() { GamePort::set(nullptr); }

// The first session of the first line that has one. Throws if there is none, as may be after
// cutLine().
practice::Session& Play::session() {
    for (const auto& line : servers->lines)
        if (!line->sessions().empty()) return *line->sessions()[0];
    throw Error("nobody plays");
}

// Taking the index of the window manager pushes that one up by one, so the object ends right below
// the windows.
void Play::put(const Ref<DisplayObject>& object) { game->addAt(object, game->indexOf(&coe::WindowManager::inst())); }

// The first settle() gives the window time to ask for something, the wait lets a modal one get it,
// and the second covers what the answer brings. Running out of the 2000 is no error here.
void Play::open(coe::Window& window, int slot) {
    window.show(slot);
    settle();
    until([&window] { return !window.modalWaiting(); }, 2000);
    settle();
}

void Play::press(const std::string& called) {
    tap(controlIn(stage, called));
    settle();
}

// Both must be fulfilled, more than 20 rounds and 350 on the clock: rounds alone pass too quickly
// on a fast machine, time alone may hold few frames on a slow one.
void Play::settle() {
    constexpr double glance = 350;
    const double seen = Clock::running() + glance;
    int frames = 0;
    until([&] { return ++frames > 20 && Clock::running() >= seen; });
}

void Play::cutLine() {
    session().close();
    settle();
}

// Clears no as well, so that a test cannot answer an earlier question by mistake.
void Play::alert(const std::string& text, const std::string&, std::function<void()> answer) {
    said.push_back(text);
    yes = std::move(answer);
    no = nullptr;
}

void Play::confirm(const std::string& question, std::function<void()> onYes, std::function<void()> onNo) {
    said.push_back(question);
    yes = std::move(onYes);
    no = std::move(onNo);
}

void Play::promptResult(const Value& result, bool) {
    if (std::string text = result["msg"].str(); !text.empty()) said.push_back(text);
}

void Play::sysMessage(const std::string& text) {
    chat.push_back(text);
    GameAnswers::sysMessage(text);
}

}  // namespace test
