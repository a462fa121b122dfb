// The practice servers for the installed app, which is started with them: practice_velmor PROGRAM FOLDER [RATE]. What
// lies in FOLDER as NAME.zip is what the update server offers, over a line of RATE bytes a second; its versions are the
// minutes at which it was built.
#include <uv.h>

#include <chrono>
#include <filesystem>
#include <iostream>

#include "game/json/JSONrev.h"
#include "practice/server/Land.h"
#include "practice/server/UpdateServer.h"
#include "practice/server/World.h"
#include "stage/files/Files.h"
#include "stage/files/SecretStore.h"
#include "stage/loop/Loop.h"
#include "support/Folders.h"

using namespace stage;

namespace {

constexpr int webPort = 38080, tcpPort = 38000;  // where test builds look for them

int versionOf(const std::string& file) {
    const auto written = std::chrono::file_clock::to_sys(std::filesystem::last_write_time(file));
    return static_cast<int>(std::chrono::floor<std::chrono::minutes>(written.time_since_epoch()).count());
}

void offer(practice::UpdateServer& server, const std::string& folder) {
    auto pack = [&](const std::string& name, const char* description) {
        const std::string file = folder + "/" + name + ".zip";
        const int version = versionOf(file);
        Ref<Record> offered = server.offer(file, description, name + "_v" + std::to_string(version) + ".zip");
        offered->set("ver", version);
        return offered;
    };
    Ref<Record> library = pack("lib", "新的游戏程序"), world = pack("world", "清溪的山水与人物");
    world->set("lvl", 0);
    server.versions = makeRecord(
        {{"code", 0},
         {"def", pack("def", "")},
         {"lib", makeRecord({{"ver", library->get("ver")}, {"full", library}, {"add", library}})},
         {"res", makeRecord({{"ver", world->get("ver")}, {"full", makeList({world})}, {"add", makeList({world})}})}});
}

// The practice account is known to a new installation, so that nobody has to type it.
void rememberAccount(const std::string& documents, const practice::World& world) {
    files::setFolders(test::built(), documents);
    if (SecretStore::get("accountInfo")) return;
    const auto& [account, password] = *world.accounts.begin();
    const std::string text = game::JSONrev::encode(makeRecord({{"account", account}, {"password", password}}));
    SecretStore::set("accountInfo", bytesOf(text));
}

// Ends this program with it.
void startApp(const std::string& program, const std::string& home) {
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
    options.exit_cb = [](uv_process_t*, int64_t status, int) { Loop::inst().quit(static_cast<int>(status)); };
    static uv_process_t process;
    if (int failure = uv_spawn(Loop::inst().uv(), &process, &options))
        throw Error(program + " can't be started: " + uv_strerror(failure));
}

}  // namespace

int main(int count, char** words) try {
    if (count != 3 && count != 4) throw Error("practice_velmor PROGRAM FOLDER [RATE]");
    const std::string home = test::built() + "/practice/home";
    auto world = make<practice::World>(test::built(), webPort);
    world->roles = practice::wanderers();
    world->land->lively = true;
    auto updates = make<practice::UpdateServer>(world->web, tcpPort);
    offer(*updates, words[2]);
    if (count == 4) world->web->fileRate = std::stod(words[3]);
    rememberAccount(home + "/velmor", *world);
    startApp(words[1], home);
    return Loop::inst().run();
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
