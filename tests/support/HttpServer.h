#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace test {

// A real HTTP server on loopback, on threads of its own. It serves a folder and single answers, and
// honours "Range" for both:
//
//     test::HttpServer server(folder);
//     server.put("/hello", {.body = "你好"});
//     request->load(server.address("/hello"));
//
// What is no HTTP at all is a matter for TcpServer.
class HttpServer {
public:
    struct Request {
        std::string method, path, body;
        std::map<std::string, std::string> headers, query;
        int connection;  // the client's port, so the same number is the same connection
    };
    struct Reply {
        int status = 200;
        std::string body = {};
        std::map<std::string, std::string> headers = {};
        // After so many bytes of the body the connection is cut, or nothing more comes until resume().
        size_t cutAt = SIZE_MAX;
        size_t stallAt = SIZE_MAX;
    };
    // Runs on a thread of the server; it may call wait().
    using Handler = std::function<Reply(const Request&)>;

    explicit HttpServer(const std::string& folder = {});
    ~HttpServer();

    // "http://127.0.0.1:PORT" and the path.
    std::string address(const std::string& path = {}) const;
    void put(const std::string& path, Reply reply);
    void on(const std::string& path, Handler handler);

    // Holds an answer back until resume() or the server's end.
    void wait();
    // Lets one answer go on that stalls or waits, or the next that will.
    void resume();

    // What was asked for, in order.
    std::vector<Request> requests() const;

private:
    struct Inside;
    std::shared_ptr<Inside> inside_;
};

}  // namespace test
