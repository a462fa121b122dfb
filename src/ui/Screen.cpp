#include "ui/Screen.h"

#include <algorithm>

#include "core/GameLine.h"
#include "core/ports/GamePort.h"
#include "stage/loop/Loop.h"

namespace ui {

using core::CsKeys;
using core::SocketClient;
using core::XDataEvent;

namespace {
SocketClient& client() { return core::GameLine::inst().client(); }
}  // namespace

Screen::Screen(std::string library, bool hasFrame, std::string style)
    : Window(hasFrame, std::move(style)), library_(make<core::SwfLib>(std::move(library))) {}

void Screen::onMade() {
    Window::onMade();
    for (Name end : {SocketClient::DISCONNECTED, SocketClient::CONNECTED})
        client().listen(end, {this, &Screen::onLineChanged});
}

void Screen::onLineChanged() {
    // Nobody answers the old line's requests.
    if (!pending_.empty()) closeModalWait();
    pending_.clear();
}

void Screen::update() {
    if (built_ && isShowing()) refresh();
}

void Screen::onShown() {
    if (built_) return refresh();
    if (library_->ready()) return onArt();
    showModalWait();
    library_->load({this, &Screen::onArt}, {}, {this, &Screen::onNoArt});
}

void Screen::onArt() {
    if (built_ || !isShowing()) return;
    build();
    built_ = true;
    closeModalWait();
    for (auto& [message, ear] : ears_)
        if (std::exchange(ear.waits, false)) Loop::inst().guard([&] { ear.handler(std::exchange(ear.early, {})); });
    refresh();
}

void Screen::onNoArt() {
    closeModalWait();
    hide();
}

void Screen::send(int request, const Heard& done, const std::vector<Value>& arguments, bool covered) {
    if (listening_.insert(request).second)
        client().addARetListener(request, {this, CsKeys::QCMD_NAMES[request], [this, request](Event& event) {
                                               onResult(request, static_cast<XDataEvent&>(event).data);
                                           }});
    if (!client().connection().connected()) return;
    pending_[request].push_back({done});
    if (covered) showModalWait(request);
    client().send(request, arguments);
}

bool Screen::asked(int request) const {
    auto found = pending_.find(request);
    return found != pending_.end() &&
           std::ranges::any_of(found->second, [](const Pending& one) { return !one.forgotten; });
}

void Screen::forget(int request) {
    if (!asked(request)) return;
    for (Pending& one : pending_[request]) one = {{}, true};
    closeModalWait(request);
}

void Screen::takeAnswered(int request, bool forgotten) {
    std::deque<Pending>& all = pending_[request];
    const auto one = std::ranges::find(all, forgotten, &Pending::forgotten);
    if (one != all.end()) all.erase(one);
    if (!asked(request)) closeModalWait(request);
}

std::optional<Screen::Heard> Screen::takePending(int request) {
    std::deque<Pending>& all = pending_[request];
    if (all.empty()) return {};
    Heard done = std::move(all.front().done);
    all.pop_front();
    if (!asked(request)) closeModalWait(request);
    return done;
}

void Screen::onResult(int request, const Value& result) {
    std::optional<Heard> done = takePending(request);
    if (!done) return;
    prompt(request, result);
    (*done)(result);
}

void Screen::prompt(int, const Value& result) { core::GamePort::inst().promptResult(result); }

void Screen::hear(int message, const Heard& handler) { hearAnswer(message, 0, handler); }

void Screen::hearAnswer(int message, int request, const Heard& handler, bool unasked) {
    ears_[message] = {handler, request, unasked};
    client().addACmdListener(message, {this, CsKeys::ACMD_NAMES[message], [this, message](Event& event) {
                                           onMessage(message, static_cast<XDataEvent&>(event).data);
                                       }});
}

void Screen::onMessage(int message, const Value& data) {
    Ear& ear = ears_[message];
    if (ear.answers && !ear.unasked && !asked(ear.answers)) return;
    if (ear.answers && !isMyAnswer(message, data)) return takeAnswered(ear.answers, true);
    if (ear.answers) takeAnswered(ear.answers);
    if (built_) return ear.handler(data);
    ear.early = data;
    ear.waits = true;
}

}  // namespace ui
