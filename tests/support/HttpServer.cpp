/*
 * Runs a web server on a free local port, in a thread of its own, for tests of loading. A request
 * is noted, then answered by the handler of its path, or else by a file of the folder. Replies can
 * break off or pause midway, and resume lets a paused one go on. Tests and connection threads meet
 * in one shared state under a mutex.
 */
#include "support/HttpServer.h"

#include <httplib.h>

#include <condition_variable>
#include <filesystem>
#include <mutex>
#include <thread>

#include "stage/files/Files.h"

namespace test {

// Owned jointly by the HttpServer and its connection threads, since those are detached and may
// outlast it.
struct HttpServer::Inside : std::enable_shared_from_this<Inside> {
    httplib::Server server;
    std::string folder;
    int port = 0;
    std::thread thread;

    // Guards the fields below it; folder and port are set before the thread starts and then only
    // read.
    mutable std::mutex mutex;
    std::condition_variable resumed;
    int resumes = 0;
    bool ending = false;
    std::map<std::string, Handler> handlers;
    std::vector<Request> requests;

    void wait() {
        std::unique_lock lock(mutex);
        // Each resume lets one wait through, even if it came first: the count goes to 1 and the
        // next wait takes it back to 0 at once. When ending, the count no longer matters.
        resumed.wait(lock, [this] { return ending || resumes > 0; });
        --resumes;
    }

    Reply reply(const Request& request) {
        // Copied under the lock but called without it, so that a handler may itself wait or use
        // the server's other methods.
        Handler handler;
        {
            std::lock_guard lock(mutex);
            requests.push_back(request);
            if (ending) return {.status = 503};
            if (auto found = handlers.find(request.path); found != handlers.end()) handler = found->second;
        }
        if (handler) return handler(request);
        std::string path = folder + request.path;
        // Without a folder, the path would be looked up from the root of the disk.
        if (folder.empty() || request.path.find("..") != std::string::npos || !std::filesystem::is_regular_file(path))
            return {.status = 404, .body = "not here"};
        return {.body = std::string(stage::textOf(stage::files::read(path)))};
    }

    void answer(const httplib::Request& asked, httplib::Response& response) {
        Request request{asked.method, asked.path, asked.body, {}, {}, asked.remote_port};
        request.headers.insert(asked.headers.begin(), asked.headers.end());
        request.query.insert(asked.params.begin(), asked.params.end());
        Reply reply = this->reply(request);
        if (reply.status != 200) response.status = reply.status;  // else the range decides: 200 or 206
        for (const auto& [name, value] : reply.headers) response.set_header(name, value);
        const char* type = "application/octet-stream";
        if (std::min(reply.cutAt, reply.stallAt) >= reply.body.size()) return response.set_content(reply.body, type);
        size_t size = reply.body.size();
        // The full size is promised, so a cut looks like a broken connection. With 100 bytes,
        // stallAt 30 and cutAt 60, it sends 0 to 30, waits once, sends 30 to 60, then fails. The
        // reply is copied because this runs after answer has returned.
        response.set_content_provider(
            size, type, [this, reply, stalled = false](size_t offset, size_t length, httplib::DataSink& sink) mutable {
                if (offset >= reply.cutAt) return false;
                size_t end = std::min(offset + length, reply.cutAt);
                if (!stalled && end > reply.stallAt) {
                    if (offset >= reply.stallAt) {
                        stalled = true;
                        wait();
                    } else
                        end = reply.stallAt;
                }
                return sink.write(reply.body.data() + offset, end - offset);
            });
    }
};

namespace {
// A thread for each connection: idle ones neither keep others waiting nor the server from ending.
class Connections : public httplib::TaskQueue {
public:
    explicit Connections(std::weak_ptr<void> server) : server_(std::move(server)) {}
    void enqueue(std::function<void()> connection) override {
        // Holding alive until the connection ends keeps the server's state from going away under
        // it.
        std::thread([connection = std::move(connection), alive = server_.lock()] { connection(); }).detach();
    }
    void shutdown() override {}

private:
    std::weak_ptr<void> server_;
};
}  // namespace

HttpServer::HttpServer(const std::string& folder) : inside_(std::make_shared<Inside>()) {
    Inside* inside = inside_.get();
    inside->folder = folder;
    httplib::Server& server = inside->server;
    // Weak here and a bare pointer in answer: the server is part of Inside, and would otherwise
    // keep its own owner alive for good.
    server.new_task_queue = [alive = std::weak_ptr<void>(inside_)] { return new Connections(alive); };
    server.set_tcp_nodelay(true);
    server.set_keep_alive_max_count(1000);
    auto answer = [inside](const httplib::Request& request, httplib::Response& response) {
        inside->answer(request, response);
    };
    server.Get(".*", answer);
    server.Post(".*", answer);
    inside->port = server.bind_to_any_port("127.0.0.1");
    // The port is bound already, so address is right from the start. The constructor returns only
    // when the server runs.
    inside->thread = std::thread([&server] { server.listen_after_bind(); });
    while (!server.is_running()) std::this_thread::yield();
}

HttpServer::~HttpServer() {
    {
        std::lock_guard lock(inside_->mutex);
        // Set before stopping, so that paused replies go on and later requests get 503 instead of
        // a handler that might wait.
        inside_->ending = true;
    }
    inside_->resumed.notify_all();
    inside_->server.stop();
    inside_->thread.join();
}

std::string HttpServer::address(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(inside_->port) + path;
}

void HttpServer::put(const std::string& path, Reply reply) {
    on(path, [reply = std::move(reply)](const Request&) { return reply; });
}

void HttpServer::on(const std::string& path, Handler handler) {
    std::lock_guard lock(inside_->mutex);
    inside_->handlers[path] = std::move(handler);
}

// For handlers that hold back a reply; it draws on the same count of resumes as paused bodies.
void HttpServer::wait() { inside_->wait(); }

void HttpServer::resume() {
    {
        std::lock_guard lock(inside_->mutex);
        ++inside_->resumes;
    }
    inside_->resumed.notify_all();
}

std::vector<HttpServer::Request> HttpServer::requests() const {
    std::lock_guard lock(inside_->mutex);
    // A copy, as connections may add to the list while a test reads it.
    return inside_->requests;
}

}  // namespace test
