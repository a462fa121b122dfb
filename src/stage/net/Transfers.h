#pragma once
#include <curl/curl.h>

#include <functional>
#include <unordered_map>

struct uv_timer_s;

namespace stage {

// Runs libcurl's transfers on the loop; they share connections. `done` is called outside of libcurl,
// so it may add and remove transfers.
class Transfers {
public:
    static Transfers& inst();
    void add(CURL* transfer, std::function<void(CURLcode)> done);
    void remove(CURL* transfer);

private:
    Transfers();
    static int watchSocket(CURL*, curl_socket_t socket, int what, void* self, void* watcher);
    static int setAlarm(CURLM*, long milliseconds, void* self);
    void advance(curl_socket_t socket, int ready);

    CURLM* all_;
    uv_timer_s* alarm_;
    std::unordered_map<CURL*, std::function<void(CURLcode)>> running_;
};

}  // namespace stage
