#pragma once
#include <atomic>
#include <functional>
#include <list>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>

namespace test {

// A TCP peer on loopback that follows a script, once for each connection, on a thread of its own:
//
//     test::TcpServer server([](test::TcpServer::Peer& peer) {
//         EXPECT_EQ(peer.read(5), "hello");
//         peer.write("welcome");
//     });
//     socket->connect("127.0.0.1", server.port());
//
// A connection is closed when its script ends. All end with the server.
class TcpServer {
public:
    class Peer {
    public:
        // Exactly so many bytes; fewer only when the client has closed.
        std::string read(size_t size);
        // Up to and with the mark.
        std::string readTo(std::string_view mark);
        void write(std::string_view bytes);
        // Says and reads nothing until the client closes or the server ends.
        void stall();
        // Ends the connection as a crash or a cut line would.
        void reset();
        int handle() const { return handle_; }

    private:
        friend class TcpServer;
        int handle_ = -1;
        std::thread thread_;
    };
    using Script = std::function<void(Peer&)>;

    // Port 0 takes a free one.
    explicit TcpServer(Script script, const std::string& host = "127.0.0.1", int port = 0);
    ~TcpServer();

    // For the connections that come from now on.
    void setScript(Script script);

    int port() const { return port_; }
    int connections() const { return connections_; }

private:
    void accept();

    Script script_;
    int port_ = 0;
    int listener_ = -1;
    std::atomic<int> connections_{0};
    std::atomic<bool> ending_{false};
    std::mutex mutex_;
    std::list<Peer> peers_;
    std::thread thread_;
};

}  // namespace test
