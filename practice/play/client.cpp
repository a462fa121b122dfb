// Starts a client in the practice world: practice_client PROGRAM FOLDER [RATE]. The first one on this machine brings
// the servers, and later ones join him, each with an account of his own; the servers stay until all have gone.
//
// The packs in FOLDER are what the update server offers to installed apps, over a line of RATE bytes a second.
#include <uv.h>

#include <chrono>
#include <filesystem>
#include <iostream>
#include <thread>

#include "game/json/JSONrev.h"
#include "practice/server/Keeping.h"
#include "practice/server/Land.h"
#include "practice/server/Later.h"
#include "practice/server/Seats.h"
#include "practice/server/UpdateServer.h"
#include "practice/server/World.h"
#include "stage/files/Files.h"
#include "stage/files/SecretStore.h"
#include "stage/loop/Loop.h"
#include "stage/loop/SystemTimer.h"
#include "support/Folders.h"
#include "support/Resources.h"

using namespace stage;

namespace {

constexpr double second = 1000;

class Servers : public Object {
public:
    Servers(std::string packs, double rate, std::string rolesFile)
        : packs_(std::move(packs)), rate_(rate), rolesFile_(std::move(rolesFile)) {}

    void save() { keeper_->save(); }

protected:
    void onMade() override {
        test::readDefinitions();  // in tests the client beside the servers has them
        world_ = make<practice::World>(test::built(), practice::World::publicPort);
        keeper_ = practice::keepRoles(*world_, rolesFile_);
        world_->land->lively = true;
        world_->web->fileRate = rate_;
        updates_ = make<practice::UpdateServer>(world_->web, tcpPort);
        offerAll();
        // Who joins later may have built newer ones.
        timer_ = make<SystemTimer>(second, Delegate<void()>{this, &Servers::offerAll});
        timer_->start();
    }

private:
    static constexpr int tcpPort = 38001;  // where apps look for it

    void offerAll() { updates_->offerBuilt(packs_); }

    const std::string packs_;
    const double rate_;
    const std::string rolesFile_;
    Ref<practice::World> world_;
    Ref<practice::Keeper> keeper_;
    Ref<practice::UpdateServer> updates_;
    Ref<SystemTimer> timer_;
};

practice::Seat sitDown(const std::string& folder) {
    // Servers that are about to end have all seats for a moment.
    for (int tries = 0; tries < 20; ++tries) {
        if (auto seats = practice::takeSeats(folder, 1); !seats.empty()) return std::move(seats[0]);
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    throw Error("So many play already that no account is left");
}

// The account is known to a new installation, so that nobody has to type it.
void rememberAccount(const practice::Seat& seat, const std::string& documents) {
    files::setFolders(test::built(), documents);
    if (SecretStore::get("accountInfo")) return;
    const Value account = makeRecord({{"account", seat.account}, {"password", practice::World::password}});
    SecretStore::set("accountInfo", bytesOf(game::JSONrev::encode(account)));
}

void startApp(const std::string& program, const std::string& home, std::function<void(int)> ended) {
    setenv("XDG_DATA_HOME", home.c_str(), 1);
    std::string path = program;
    char* arguments[] = {path.data(), nullptr};
    uv_stdio_container_t streams[3];
    for (int i = 0; i < 3; ++i) streams[i] = {UV_INHERIT_FD, {.fd = i}};
    uv_process_options_t options{};
    options.file = arguments[0];
    options.args = arguments;
    options.stdio = streams;
    options.stdio_count = 3;
    static const std::function<void(int)> onEnd = std::move(ended);
    options.exit_cb = [](uv_process_t*, int64_t status, int) { onEnd(static_cast<int>(status)); };
    static uv_process_t process;
    if (int failure = uv_spawn(Loop::inst().uv(), &process, &options))
        throw Error(program + " can't be started: " + uv_strerror(failure));
}

[[noreturn]] void play(const std::string& program, const std::string& packs, double rate) {
    const std::string folder = test::built() + "/practice/seats";
    practice::Seat seat = sitDown(folder);
    const auto serving = files::FolderLock::take(folder);
    const Ref<Servers> servers = serving ? make<Servers>(packs, rate, folder + "/roles.json") : nullptr;

    const std::string home = seat.home + "/" + std::filesystem::path(program).filename().string();
    rememberAccount(seat, home + "/velmor");
    int result = 0;
    std::vector<practice::Seat> free;
    const std::function<void()> leave = [&] {
        if (serving) free = practice::takeSeats(folder);
        if (!serving || free.size() == practice::seatCount) return Loop::inst().quit();
        free.clear();
        practice::after(second, leave);
    };
    startApp(program, home, [&](int status) {
        result = status;
        seat.lock.reset();  // he may come back while others play on
        leave();
    });
    Loop::inst().run();
    if (servers) servers->save();
    std::quick_exit(result);  // seats and ports are free at once
}

}  // namespace

int main(int count, char** words) try {
    if (count != 3 && count != 4) throw Error("practice_client PROGRAM FOLDER [RATE]");
    play(words[1], words[2], count == 4 ? std::stod(words[3]) : 0);
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
