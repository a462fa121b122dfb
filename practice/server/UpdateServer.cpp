#include "practice/server/UpdateServer.h"

#include "game/json/JSONrev.h"
#include "game/utils/UtilsStr.h"
#include "stage/files/Files.h"

namespace practice {

class UpdateServer::TcpClient : public Connection {
public:
    explicit TcpClient(UpdateServer* server) : server_(server) {}

private:
    void receive(ByteView bytes) override {
        asked_ += textOf(bytes);
        if (!server_ || asked_.find('\n') == std::string::npos) return;
        asked_.clear();
        // Line ends within would end the answer.
        std::string line = server_->answer();
        std::erase_if(line, [](char character) { return character == '\n' || character == '\r'; });
        line += '\n';
        const ByteView answer = bytesOf(line);
        write({answer.begin(), answer.end()});
    }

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

std::string UpdateServer::pathOf(const std::string& file, const std::string& name) {
    return "/packs/" + (name.empty() ? game::UtilsStr::getFileFullName(file) : name);
}

void UpdateServer::serve(const std::string& file, const std::string& name) {
    web_->on(pathOf(file, name),
             [file](const auto&) { return WebServer::Reply{.type = "application/octet-stream", .file = file}; });
}

Ref<Record> UpdateServer::offer(const std::string& file, const std::string& description, const std::string& name) {
    serve(file, name);
    return makeRecord({{"url", web_->address(pathOf(file, name))}, {"size", files::size(file)}, {"dsc", description}});
}

}  // namespace practice
