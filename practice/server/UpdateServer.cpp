/*
 * Answers version checks with `versions` as JSON, over HTTP and as a single line over TCP, and
 * serves the pack files which that answer points to. The answer is encoded anew for each check, so
 * a change to `versions` shows at the next one. offer() both serves a file and describes it, and
 * offerBuilt() puts a whole answer together from such descriptions. Reports from devices are only
 * collected.
 */
#include "practice/server/UpdateServer.h"

#include <chrono>
#include <filesystem>

#include "game/json/JSONrev.h"
#include "game/utils/UtilsStr.h"
#include "stage/files/Files.h"

namespace practice {

// What the line says does not matter; its end is the question.
class UpdateServer::TcpClient : public Connection {
public:
    explicit TcpClient(UpdateServer* server) : server_(server) {}

private:
    void receive(ByteView bytes) override {
        asked_ += textOf(bytes);
        // A line may come in pieces, so they are gathered until a line end is among them. Several
        // lines that arrive together get one answer, since all of the text is dropped.
        if (!server_ || asked_.find('\n') == std::string::npos) return;
        asked_.clear();
        // Line ends within would end the answer.
        std::string line = server_->answer();
        std::erase_if(line, [](char character) { return character == '\n' || character == '\r'; });
        line += '\n';
        const ByteView answer = bytesOf(line);
        write({answer.begin(), answer.end()});
    }

    // Weak, because an open connection keeps itself alive and may outlast the server; it then
    // stays silent.
    Weak<UpdateServer> server_;
    std::string asked_;
};

class UpdateServer::TcpServer : public Listener {
public:
    TcpServer(UpdateServer* server, int port) : Listener(port), server_(server) {}

private:
    Ref<Connection> admit() override { return make<TcpClient>(server_.get()); }
    Weak<UpdateServer> server_;
};

void UpdateServer::onMade() {
    tcp_ = make<TcpServer>(this, tcpPort_);
    // The web server keeps these handlers and this object keeps the web server, so a strong
    // reference here would close a ring.
    auto self = Weak<UpdateServer>(this);
    // Test builds ask without the folder.
    for (const std::string folder : {"", "/edition"}) {
        web_->on(folder + "/mVer.do", [self](const auto&) { return WebServer::Reply{self->answer()}; });
        web_->on(folder + "/mReg.do", [self](const auto& request) {
            self->reports.push_back(request.body);
            return WebServer::Reply{"{}"};
        });
    }
}

int UpdateServer::tcpPort() const { return tcp_->port(); }

std::string UpdateServer::answer() const { return game::JSONrev::encode(versions); }

// Both serve() and offer() take the path from here, so the address in the answer is the one that
// is served. A given name replaces the file's own: "a.zip" becomes "/packs/a.zip".
std::string UpdateServer::pathOf(const std::string& file, const std::string& name) {
    return "/packs/" + (name.empty() ? game::UtilsStr::getFileFullName(file) : name);
}

void UpdateServer::serve(const std::string& file, const std::string& name) {
    web_->on(pathOf(file, name),
             [file](const auto&) { return WebServer::Reply{.type = "application/octet-stream", .file = file}; });
}

Ref<Record> UpdateServer::offer(const std::string& file, const std::string& description, const std::string& name) {
    serve(file, name);
    // The size is taken now, while the file is opened at each download. A file that changes
    // afterwards has to be offered again.
    return makeRecord({{"url", web_->address(pathOf(file, name))}, {"size", files::size(file)}, {"dsc", description}});
}

void UpdateServer::offerBuilt(const std::string& folder) {
    const auto fileOf = [&](const std::string& pack) { return folder + "/" + pack + ".zip"; };
    // All or nothing: if one pack is missing, `versions` stays as it was.
    for (const char* pack : {"def", "lib", "world"})
        if (!files::exists(fileOf(pack))) return;
    const auto built = [&](const std::string& pack, const char* description = "") {
        // The file clock has an epoch of its own, so the time is converted to system time before
        // the minutes are counted. 1700000000 seconds give version 28333333, and the world is then
        // served as "world_v28333333.zip". Two builds within the same minute share version and
        // name.
        const auto written = std::chrono::file_clock::to_sys(std::filesystem::last_write_time(fileOf(pack)));
        const auto version = std::chrono::floor<std::chrono::minutes>(written.time_since_epoch()).count();
        Ref<Record> offered = offer(fileOf(pack), description, pack + "_v" + std::to_string(version) + ".zip");
        offered->set("ver", version);
        return offered;
    };
    const Ref<Record> library = built("lib", "新的游戏程序"), world = built("world", "清溪的山水与人物");
    world->set("lvl", 0);
    // There are no partial packs: `full` and `add` name the same one. For "lib" each is a single
    // record, for "res" a list.
    versions = makeRecord(
        {{"code", 0},
         {"def", built("def")},
         {"lib", makeRecord({{"ver", library->get("ver")}, {"full", library}, {"add", library}})},
         {"res", makeRecord({{"ver", world->get("ver")}, {"full", makeList({world})}, {"add", makeList({world})}})}});
}

}  // namespace practice
