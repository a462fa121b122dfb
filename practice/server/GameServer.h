#pragma once
#include <functional>
#include <unordered_map>
#include <vector>

#include "practice/server/Session.h"

namespace practice {

// Speaks the frames of the game protocol on loopback; what it says is registered by command. It runs on
// the program's own loop, so a test of client and server is one deterministic run.
class GameServer : public Object {
public:
    using Answer = std::function<void(Session&, Packet&)>;

    // Port 0 takes a free one.
    explicit GameServer(int port = 0) : port_(port) {}
    ~GameServer() override;

    int port() const { return port_; }
    void on(int command, Answer answer) { answers_[command] = std::move(answer); }
    // Called for a connection before anything is read.
    std::function<void(Session&)> greet;
    // Called when a client has ended its connection; not when this server has.
    std::function<void(Session&)> left;
    // New connections are closed at once.
    bool refusing = false;

    const std::vector<Ref<Session>>& sessions() const { return sessions_; }
    // The commands received, in order, for tests that look at what a client did.
    std::vector<int> heard;
    void closeAll();

protected:
    void onMade() override;

private:
    friend class Session;
    void accept();
    void answer(Session& session, int command, Packet& body);
    void forget(Session& session);

    int port_;
    uv_tcp_s* handle_ = nullptr;
    std::vector<Ref<Session>> sessions_;
    std::unordered_map<int, Answer> answers_;
};

}  // namespace practice
