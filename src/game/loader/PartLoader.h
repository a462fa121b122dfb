#pragma once
#include <string>

#include "stage/net/HttpRequest.h"

namespace game {

using namespace stage;

// Fetches a range of a file on a server, and asks again when that fails. Each load ends in one COMPLETE or one ERROR,
// and in none after dispose(). One object serves load after load.
class PartLoader : public EventDispatcher {
public:
    static constexpr int repeats = 3;
    static constexpr int rest = 24;  // ticks before each
    static constexpr const char* wrongContent = "内容异常";

    ~PartLoader() override { dispose(); }

    // Both offsets belong to the part.
    void load(const std::string& url, int64_t first, int64_t last);
    void dispose();

    int64_t startPos() const { return first_; }
    int64_t endPos() const { return last_; }
    int64_t size() const { return last_ - first_ + 1; }
    int64_t bytesLoaded() const { return bytesLoaded_; }  // of the attempt in hand; 0 when idle
    bool idle() const { return idle_; }
    Bytes& data() { return data_; }

private:
    void request();
    bool fits() const;
    void onProgress(ProgressEvent& progress);
    void onComplete();
    void onError(ErrorEvent& error) { repeat(error.text); }
    void repeat(const std::string& reason);
    void repeatForContent();

    std::string url_;
    int64_t first_ = 0, last_ = -1, bytesLoaded_ = 0;
    int failures_ = 0;
    bool idle_ = true;
    Bytes data_;
    Ref<HttpRequest> request_;
};

}  // namespace game
