#pragma once
#include <string>
#include <vector>

#include "practice/server/WebServer.h"
#include "stage/base/Value.h"

namespace practice {

// Tells clients which versions there are, over HTTP and with one line over TCP, and has the packs. Everybody is offered
// the same; clients choose.
class UpdateServer : public Object {
public:
    explicit UpdateServer(Ref<WebServer> web, int tcpPort = 0) : web_(std::move(web)), tcpPort_(tcpPort) {}

    // The answer to version checks, see offer().
    Ref<Record> versions = makeRecord({{"code", 0}});
    // A file as a pack of that answer: its address, size and description. It is served under its own name or the one
    // given; further files, such as signatures, are served as well.
    Ref<Record> offer(const std::string& file, const std::string& description = {}, const std::string& name = {});
    void serve(const std::string& file, const std::string& name = {});
    // The game's own packs, once all of them lie in that folder. Their versions are the minutes at which they were
    // built.
    void offerBuilt(const std::string& folder);

    int tcpPort() const;
    WebServer& web() { return *web_; }
    // What devices have reported about themselves, as they wrote it.
    std::vector<std::string> reports;

private:
    class TcpClient;
    class TcpServer;
    void onMade() override;
    std::string answer() const;
    static std::string pathOf(const std::string& file, const std::string& name);

    const Ref<WebServer> web_;
    const int tcpPort_;
    Ref<Listener> tcp_;
};

}  // namespace practice
