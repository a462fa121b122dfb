#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "practice/server/Tcp.h"
#include "stage/loop/SystemTimer.h"

namespace practice {

// Answers HTTP requests; what it says is registered by path.
class WebServer : public Listener {
public:
    struct Request {
        std::string path, body;
        std::map<std::string, std::string> query;
        std::string range;  // "bytes=0-99" of those who want a part of a file
        std::string operator[](const std::string& name) const {
            auto found = query.find(name);
            return found == query.end() ? "" : found->second;
        }
    };
    struct Reply {
        std::string body;
        int status = 200;
        std::string type = "application/json";
        std::string file = {};  // sent in place of the body, and in parts on request
    };
    using Answer = std::function<Reply(const Request&)>;

    explicit WebServer(int port = 0) : Listener(port) {}

    // "http://127.0.0.1:PORT" and the path.
    std::string address(const std::string& path = {}) const;
    void on(const std::string& path, Answer answer) { answers_[path] = std::move(answer); }
    // The line's speed for files, in bytes a second; 0 is as fast as it goes.
    double fileRate = 0;
    // What is to go wrong, by path.
    std::map<std::string, Fault> faults;
    // What was asked for, in order.
    std::vector<Request> heard;

private:
    class Client;
    Ref<Connection> admit() override;
    void answer(Client& client, const Request& request);
    void sendSlowly(const Ref<Client>& client);
    void sendMore();

    std::map<std::string, Answer> answers_;
    std::vector<Ref<Connection>> slow_;  // who are being sent files
    Ref<SystemTimer> timer_;
};

}  // namespace practice
