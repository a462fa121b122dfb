#include "practice/server/WebServer.h"

#include <algorithm>

#include "stage/base/Numbers.h"
#include "stage/net/HttpRequest.h"

namespace practice {

class WebServer::Client : public Connection {
public:
    explicit Client(WebServer* server) : server_(server) {}
    void send(const Reply& reply);

private:
    void receive(ByteView bytes) override;

    Weak<WebServer> server_;
    std::string received_;
};

namespace {
constexpr std::string_view headersEnd = "\r\n\r\n";

size_t bodyLength(std::string headers) {
    std::transform(headers.begin(), headers.end(), headers.begin(), [](unsigned char c) { return std::tolower(c); });
    constexpr std::string_view name = "\r\ncontent-length:";
    const size_t at = headers.find(name);
    if (at == std::string::npos) return 0;
    const size_t digits = headers.find_first_not_of(' ', at + name.size());
    return static_cast<size_t>(leadingWhole(std::string_view(headers).substr(digits)));
}

// "GET /path?name=value HTTP/1.1"
WebServer::Request read(std::string_view text, std::string body) {
    WebServer::Request request{.path = "", .body = std::move(body), .query = {}};
    text.remove_prefix(std::min(text.find(' ') + 1, text.size()));
    std::string_view address = text.substr(0, text.find(' '));
    const size_t question = std::min(address.find('?'), address.size());
    request.path = address.substr(0, question);
    std::string_view query = address.substr(std::min(question + 1, address.size()));
    while (!query.empty()) {
        const std::string_view pair = query.substr(0, query.find('&'));
        query.remove_prefix(std::min(pair.size() + 1, query.size()));
        const size_t equals = std::min(pair.find('='), pair.size());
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
    const size_t body = end + headersEnd.size(), length = bodyLength(received_.substr(0, end));
    if (received_.size() - body < length) return;
    const Request request = read(received_, received_.substr(body, length));
    received_.clear();
    if (WebServer* server = server_.get()) server->answer(*this, request);
}

void WebServer::Client::send(const Reply& reply) {
    const std::string text = "HTTP/1.1 " + std::to_string(reply.status) + " .\r\nContent-Type: " + reply.type +
                             "\r\nContent-Length: " + std::to_string(reply.body.size()) + std::string(headersEnd) +
                             reply.body;
    const ByteView bytes = bytesOf(text);
    write({bytes.begin(), bytes.end()});
}

std::string WebServer::address(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(port()) + path;
}

Ref<Connection> WebServer::admit() { return make<Client>(this); }

void WebServer::answer(Client& client, const Request& request) {
    heard.push_back(request);
    if (auto fault = faults.extract(request.path)) {
        if (fault.mapped() == Fault::refuse) client.send({"", 503});
        if (fault.mapped() == Fault::babble) client.send({"<html>502</html>"});
        return;
    }
    auto found = answers_.find(request.path);
    client.send(found == answers_.end() ? Reply{"", 404} : found->second(request));
}

}  // namespace practice
