#include "game/update/VersionCheck.h"

#include "game/Logger.h"
#include "game/Timers.h"
#include "game/json/JSONParseError.h"
#include "game/json/JSONrev.h"
#include "game/update/ServerAddressInfo.h"
#include "stage/loop/Frames.h"

namespace game {

namespace {
constexpr int routes = 3;
constexpr int patience = 5 * Frames::rate, longest = 30 * Frames::rate;
constexpr int unreadable = 10001;
constexpr int64_t longestAnswer = 1 << 20;

std::string queryOf(const Record& keys) {
    std::string query;
    for (const auto& [key, value] : keys)
        query += (query.empty() ? "" : "&") + encodeQuery(key.view()) + "=" + encodeQuery(value.str());
    return query;
}
}  // namespace

void VersionCheck::start(const Record& keys) {
    cancel();
    query_ = queryOf(keys);
    nextRoute_ = 0;
    alive_ = this;
    Timers::inst().add(longest, 1, {this, &VersionCheck::onTooLong});
    startRoute();
}

void VersionCheck::cancel() {
    Ref<Object> alive = std::move(alive_);
    Timers::inst().remove({this, &VersionCheck::startRoute});
    Timers::inst().remove({this, &VersionCheck::onTooLong});
    for (const auto& request : std::exchange(requests_, {})) request->close();
    if (auto request = std::exchange(tcpRequest_, nullptr)) request->close();
}

void VersionCheck::startRoute() {
    const ServerAddressInfo& servers = ServerAddressInfo::current();
    const int route = nextRoute_++;
    if (route == 1 && servers.verCheckTcpHost.empty()) return startRoute();
    if (nextRoute_ < routes)
        Timers::inst().add(patience, 1, {this, &VersionCheck::startRoute});
    else
        Timers::inst().remove({this, &VersionCheck::startRoute});
    if (route == 0) ask("ip", servers.verCheck2);
    if (route == 1) askByTcp();
    if (route == 2) ask("host", servers.verCheck);
}

void VersionCheck::ask(const std::string& name, const std::string& address) {
    Logger::print("verCheck " + name + " " + address);
    auto request = make<HttpRequest>();
    requests_.push_back(request);
    request->listen(Event::COMPLETE, {this, "answer", [this, name](Event& event) {
                                          onAnswer(name, event.targetAs<HttpRequest>()->text());
                                      }});
    request->listen(Event::ERROR, {this, "failed", [this, name](Event& event) {
                                       std::erase(requests_, event.targetAs<HttpRequest>());
                                       onFailed(name, static_cast<ErrorEvent&>(event).text);
                                   }});
    request->load(address + "?" + query_, {.sizeLimit = longestAnswer});
}

void VersionCheck::askByTcp() {
    const ServerAddressInfo& servers = ServerAddressInfo::current();
    Logger::print("verCheck tcp " + servers.verCheckTcpHost);
    tcpRequest_ = make<SimpleTcpRequest>();
    tcpRequest_->listen(Event::COMPLETE, {this, "answer", [this](Event&) { onAnswer("tcp", tcpRequest_->data()); }});
    tcpRequest_->listen(Event::ERROR, {this, "failed", [this](Event& event) {
                                           tcpRequest_ = nullptr;
                                           onFailed("tcp", static_cast<ErrorEvent&>(event).text);
                                       }});
    tcpRequest_->send(servers.verCheckTcpHost, servers.verCheckTcpPort, query_ + "\n", "\n");
}

void VersionCheck::onAnswer(const std::string& route, const std::string& text) {
    Logger::print("verCheck complete " + route);
    try {
        result_ = JSONrev::decode(text);
        if (!result_.record()) throw Error("the answer is no record of versions");
    } catch (const JSONParseError& error) {
        result_ = makeRecord({{"code", unreadable}, {"msg", error.toString()}});
    } catch (const std::exception& error) {
        result_ = makeRecord({{"code", unreadable}, {"msg", error.what()}});
    }
    Ref<Object> alive(this);
    cancel();
    dispatch(Event::COMPLETE);
}

void VersionCheck::onFailed(const std::string& route, const std::string& text) {
    Logger::print("verCheck failed " + route);
    if (nextRoute_ < routes) startRoute();
    if (requests_.empty() && !tcpRequest_) fail(text);
}

// A byte now and then is no silence, but who waits for the game can't tell the difference.
void VersionCheck::onTooLong() {
    Logger::print("verCheck too slow");
    fail("版本服务器回应太慢");
}

void VersionCheck::fail(const std::string& text) {
    Ref<Object> alive(this);
    cancel();
    dispatch(make<ErrorEvent>(text));
}

}  // namespace game
