/*
 * A small HTTP server on top of Listener. A Client gathers bytes until a request is whole, read()
 * takes it apart, and WebServer::answer() lets a waiting fault strike or asks the handler
 * registered for the path. Client::send() writes the headers and a plain body; the contents of a
 * file follow through Client::sendMore(), at once or in portions that a timer hands out under
 * `fileRate`.
 */
#include "practice/server/WebServer.h"

#include <algorithm>
#include <optional>

#include "stage/base/Numbers.h"
#include "stage/files/Files.h"
#include "stage/files/OpenFile.h"
#include "stage/net/HttpRequest.h"

namespace practice {

class WebServer::Client : public Connection {
public:
    explicit Client(WebServer* server) : server_(server) {}
    void send(const Reply& reply, const std::string& range = {});
    // Up to so many bytes more of a file; how many there were.
    size_t sendMore(size_t size);
    // Also true once the client is gone, so that an aborted download leaves the queue.
    bool finished() const { return !open() || left_ == 0; }

private:
    void receive(ByteView bytes) override;

    Weak<WebServer> server_;
    std::string received_;
    // Opened by send() for a reply with a file; sendMore() relies on it.
    std::optional<files::OpenFile> file_;
    // The position of the next byte to send, and how many are still owed.
    int64_t at_ = 0, left_ = 0;
};

namespace {
// The largest number that survives the conversion to int64_t in Client::sendMore(); a greater one
// would turn negative there.
constexpr size_t wholeFile = INT64_MAX;
constexpr std::string_view headersEnd = "\r\n\r\n";

// The headers are put into lower case, so `name` must be given that way, and the value comes back
// so too.
std::string headerOf(std::string headers, const std::string& name) {
    std::transform(headers.begin(), headers.end(), headers.begin(), [](unsigned char c) { return std::tolower(c); });
    // The line break in front ties the match to the start of a line, so the name is not found
    // within a value.
    const size_t at = headers.find("\r\n" + name + ":");
    if (at == std::string::npos) return {};
    // The 3 skips the line break and the colon. The last header has no line break behind it; the
    // length is then huge and substr() takes all that is left.
    const size_t start = headers.find_first_not_of(' ', at + name.size() + 3);
    return headers.substr(start, headers.find("\r\n", start) - start);
}

// "GET /path?name=value HTTP/1.1"
WebServer::Request read(std::string_view text, std::string body) {
    WebServer::Request request{.path = "", .body = std::move(body), .query = {}, .range = {}};
    // Without a space find() gives npos, and adding 1 wraps to 0, so nothing is cut off.
    text.remove_prefix(std::min(text.find(' ') + 1, text.size()));
    std::string_view address = text.substr(0, text.find(' '));
    // From "/a?b=1&c" come the path "/a", `b` with "1" and `c` with an empty value. The limits
    // here and below turn "not found" into the end of the text.
    const size_t question = std::min(address.find('?'), address.size());
    request.path = address.substr(0, question);
    std::string_view query = address.substr(std::min(question + 1, address.size()));
    while (!query.empty()) {
        const std::string_view pair = query.substr(0, query.find('&'));
        query.remove_prefix(std::min(pair.size() + 1, query.size()));
        const size_t equals = std::min(pair.find('='), pair.size());
        // If a name comes twice, the later value stays.
        request.query[decodeQuery(pair.substr(0, equals))] =
            decodeQuery(pair.substr(std::min(equals + 1, pair.size())));
    }
    return request;
}
}  // namespace

void WebServer::Client::receive(ByteView bytes) {
    received_ += textOf(bytes);
    const size_t end = received_.find(headersEnd);
    if (end == std::string::npos) return;
    const size_t body = end + headersEnd.size(),
                 length = static_cast<size_t>(leadingWhole(headerOf(received_.substr(0, end), "content-length")));
    // The headers are there but the body is not yet whole: with a length of 10 and 4 bytes so far,
    // it waits for more.
    if (received_.size() - body < length) return;
    Request request = read(received_, received_.substr(body, length));
    request.range = headerOf(received_.substr(0, end), "range");
    // The request owns copies of its parts, so the text can go. Whatever stood behind the body
    // goes too, so a client has to wait for its answer before it asks again.
    received_.clear();
    if (WebServer* server = server_.get()) server->answer(*this, request);
}

void WebServer::Client::send(const Reply& reply, const std::string& range) {
    int status = reply.status;
    std::string headers;
    size_t size = reply.body.size();
    // A reply without a file has nothing more to send, even if an earlier one had.
    left_ = 0;
    if (!reply.file.empty()) {
        const int64_t whole = files::size(reply.file);
        // `last` is the last byte itself, not the one behind it. "bytes=100-199" of a file of 1000
        // leaves 200 - 100 = 100 bytes to send and is announced as "bytes 100-199/1000". An empty
        // file has `last` at -1 and leaves 0.
        int64_t first = 0, last = whole - 1;
        if (range.starts_with("bytes=")) {
            first = leadingWhole(range.substr(6));
            last = std::min(last, leadingWhole(range.substr(range.find('-') + 1)));
            status = 206;
            headers = "\r\nContent-Range: bytes " + std::to_string(first) + "-" + std::to_string(last) + "/" +
                      std::to_string(whole);
        }
        file_.emplace(reply.file, files::OpenFile::For::reading);
        at_ = first;
        left_ = std::max<int64_t>(0, last - first + 1);
        size = static_cast<size_t>(left_);
    }
    const std::string text = "HTTP/1.1 " + std::to_string(status) + " .\r\nContent-Type: " + reply.type + headers +
                             "\r\nContent-Length: " + std::to_string(size) + std::string(headersEnd) + reply.body;
    const ByteView bytes = bytesOf(text);
    write({bytes.begin(), bytes.end()});
}

size_t WebServer::Client::sendMore(size_t size) {
    Bytes part = file_->read(at_, std::min(static_cast<int64_t>(size), left_));
    // Noted before the move empties `part`. The read may give less than was asked for, so the
    // position follows what really came.
    const size_t sent = part.size();
    write(std::move(part));
    at_ += static_cast<int64_t>(sent);
    left_ -= static_cast<int64_t>(sent);
    return sent;
}

// All files share the line; what one leaves of its share is for the others.
void WebServer::sendMore() {
    // Belongs to the interval of 10 milliseconds in sendSlowly(): change one and the other must
    // follow, or the rate is no longer `fileRate`.
    constexpr double perSecond = 100;
    size_t line = static_cast<size_t>(fileRate / perSecond), others = slow_.size();
    for (const auto& each : slow_) {
        auto* client = static_cast<Client*>(each.get());
        // At a rate of 90000 a tick has 900 bytes, and the first of three clients may send 300. If
        // he needs just 100, the remaining 800 give the other two 400 each. The minimum of 1 keeps
        // files moving at very low rates, and a rate set to 0 meanwhile sends the rest at once.
        const size_t share = fileRate > 0 ? std::max<size_t>(1, line / others--) : wholeFile;
        // Limited because a client may send more than is left of the line, and an unsigned number
        // would wrap.
        if (!client->finished()) line -= std::min(line, client->sendMore(share));
    }
    // Done after the loop, since removing clients within it would upset the iteration.
    std::erase_if(slow_, [](const auto& client) { return static_cast<Client*>(client.get())->finished(); });
    if (slow_.empty()) timer_->stop();
}

void WebServer::sendSlowly(const Ref<Client>& client) {
    constexpr double interval = 10;
    if (fileRate == 0) {
        client->sendMore(wholeFile);
        return;
    }
    slow_.push_back(client);
    if (!timer_) timer_ = make<SystemTimer>(interval, Delegate<void()>(this, &WebServer::sendMore));
    // A timer that already runs keeps its beat when another download joins.
    if (!timer_->running()) timer_->start();
}

std::string WebServer::address(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(port()) + path;
}

Ref<Connection> WebServer::admit() { return make<Client>(this); }

void WebServer::answer(Client& client, const Request& request) {
    heard.push_back(request);
    // Taking the fault out makes it strike one request. A stall matches neither line below, so the
    // client gets no answer while the connection stays open. The request has been noted in `heard`
    // all the same.
    if (auto fault = faults.extract(request.path)) {
        if (fault.mapped() == Fault::refuse) client.send({"", 503});
        if (fault.mapped() == Fault::babble) client.send({"<html>502</html>"});
        return;
    }
    auto found = answers_.find(request.path);
    const Reply reply = found == answers_.end() ? Reply{"", 404} : found->second(request);
    client.send(reply, request.range);
    // Comes after send(), which has written the headers and set the part of the file that is due.
    if (!reply.file.empty()) sendSlowly(&client);
}

}  // namespace practice
