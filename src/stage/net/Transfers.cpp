/*
 * Drives libcurl's multi interface from the libuv loop. libcurl says through watchSocket() which
 * sockets to watch and through setAlarm() when to wake it; both lead to advance(), which lets it
 * work and then collects the transfers that have ended. running_ holds the callback of each
 * transfer between add() and its end or remove(), and an ended transfer is removed before its
 * callback runs.
 */
#include "stage/net/Transfers.h"

#include <uv.h>

#include "stage/loop/Loop.h"

namespace stage {

Transfers& Transfers::inst() {
    // Made with new and not deleted, so it outlives whatever still uses it while the program
    // exits.
    static Transfers& transfers = *new Transfers();
    return transfers;
}

Transfers::Transfers() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    all_ = curl_multi_init();
    if (!all_) throw Error("the network library does not start");
    alarm_ = new uv_timer_t;
    // The alarm must be ready before libcurl learns of setAlarm(), which uses it unchecked.
    uv_timer_init(Loop::inst().uv(), alarm_);
    alarm_->data = this;
    curl_multi_setopt(all_, CURLMOPT_SOCKETFUNCTION, &Transfers::watchSocket);
    curl_multi_setopt(all_, CURLMOPT_SOCKETDATA, this);
    curl_multi_setopt(all_, CURLMOPT_TIMERFUNCTION, &Transfers::setAlarm);
    curl_multi_setopt(all_, CURLMOPT_TIMERDATA, this);
}

void Transfers::add(CURL* transfer, std::function<void(CURLcode)> done) {
    running_[transfer] = std::move(done);
    curl_multi_add_handle(all_, transfer);
}

void Transfers::remove(CURL* transfer) {
    // An unknown or already ended transfer is left alone, so removing twice does no harm.
    if (running_.erase(transfer) > 0) curl_multi_remove_handle(all_, transfer);
}

// libcurl hands back as watcher what was assigned to the socket, which is null the first time. The
// poll handle is made then and kept until CURL_POLL_REMOVE.
int Transfers::watchSocket(CURL*, curl_socket_t socket, int what, void* self, void* watcher) {
    auto* transfers = static_cast<Transfers*>(self);
    auto* poll = static_cast<uv_poll_t*>(watcher);
    if (what == CURL_POLL_REMOVE) {
        if (!poll) return 0;
        curl_multi_assign(transfers->all_, socket, nullptr);
        uv_poll_stop(poll);
        uv_close(reinterpret_cast<uv_handle_t*>(poll),
                 [](uv_handle_t* handle) { delete reinterpret_cast<uv_poll_t*>(handle); });
        return 0;
    }
    if (!poll) {
        poll = new uv_poll_t;
        if (uv_poll_init_socket(Loop::inst().uv(), poll, socket) != 0) {
            delete poll;
            return -1;
        }
        poll->data = self;
        curl_multi_assign(transfers->all_, socket, poll);
    }
    int events = (what & CURL_POLL_IN ? UV_READABLE : 0) | (what & CURL_POLL_OUT ? UV_WRITABLE : 0);
    // Starting a poll that already runs just replaces the events it waits for.
    uv_poll_start(poll, events, [](uv_poll_t* poll, int status, int events) {
        // A dead connection is for libcurl to find: told of an error, it would not try another one.
        int ready = status < 0 ? CURL_CSELECT_IN | CURL_CSELECT_OUT : 0;
        if (events & UV_READABLE) ready |= CURL_CSELECT_IN;
        if (events & UV_WRITABLE) ready |= CURL_CSELECT_OUT;
        uv_os_fd_t socket;
        if (uv_fileno(reinterpret_cast<uv_handle_t*>(poll), &socket) != 0) return;
        static_cast<Transfers*>(poll->data)->advance(socket, ready);
    });
    return 0;
}

int Transfers::setAlarm(CURLM*, long milliseconds, void* self) {
    uv_timer_t* alarm = static_cast<Transfers*>(self)->alarm_;
    if (milliseconds < 0) return uv_timer_stop(alarm);
    // libuv may be early by a part of a millisecond, and libcurl would not ask again.
    auto wait = static_cast<uint64_t>(milliseconds > 0 ? milliseconds + 1 : 0);
    // Timers count from the loop's cached time; after long work that lies in the past, and the
    // alarm would ring too early.
    uv_update_time(Loop::inst().uv());
    // Even a wait of 0 goes through the loop, since libcurl must not be entered again from its own
    // callback.
    return uv_timer_start(
        alarm, [](uv_timer_t* alarm) { static_cast<Transfers*>(alarm->data)->advance(CURL_SOCKET_TIMEOUT, 0); }, wait,
        0);
}

void Transfers::advance(curl_socket_t socket, int ready) {
    int left;
    curl_multi_socket_action(all_, socket, ready, &left);
    while (CURLMsg* message = curl_multi_info_read(all_, &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        // The message does not outlive the removal.
        CURL* transfer = message->easy_handle;
        CURLcode result = message->data.result;
        auto found = running_.find(transfer);
        if (found == running_.end()) continue;
        // Moved out first, because remove() destroys the entry that holds it.
        auto done = std::move(found->second);
        remove(transfer);
        Loop::inst().guard([&] { done(result); });
    }
}

}  // namespace stage
