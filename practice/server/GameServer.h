#pragma once
#include <functional>
#include <unordered_map>
#include <vector>

#include "practice/server/Session.h"

namespace practice {

// Speaks the frames of the game protocol; what it says is registered by command.
class GameServer : public Listener {
public:
    using Answer = std::function<void(Session&, Packet&)>;

    explicit GameServer(int port = 0) : Listener(port) {}
    ~GameServer() override { closeAll(); }

    // Fails when somebody answers that command already.
    void on(int command, Answer answer);
    // In place of that answer.
    void replace(int command, Answer answer) { answers_[command] = std::move(answer); }
    // Called for a connection before anything is read.
    std::function<void(Session&)> greet;
    // Called when a client has ended its connection; not when this server has.
    std::function<void(Session&)> left;
    // New connections are closed at once.
    bool refusing = false;
    // Has something else sent in place of a record, such as one with the longest names that there can be.
    std::function<Value(const Value& body)> retell;
    // What is to go wrong, by command.
    std::unordered_map<int, Fault> faults;

    const std::vector<Ref<Session>>& sessions() const { return sessions_; }
    // The commands received, in order, for tests that look at what a client did.
    std::vector<int> heard;
    void closeAll();

private:
    friend class Session;
    Ref<Connection> admit() override;
    void answer(Session& session, int command, Packet& body);

    std::vector<Ref<Session>> sessions_;
    std::unordered_map<int, Answer> answers_;
};

}  // namespace practice
