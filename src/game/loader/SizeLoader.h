#pragma once
#include <string>

#include "stage/net/HttpRequest.h"

namespace game {

using namespace stage;

// Learns how large a file on a server is: it begins to fetch it and stops as soon as the size is announced. Ends in one
// COMPLETE or one ERROR, and in none after dispose(). Pages that log-in gates answer with are errors.
class SizeLoader : public EventDispatcher {
public:
    ~SizeLoader() override { dispose(); }
    void load(const std::string& url);
    void dispose();
    int64_t resultSize() const { return resultSize_; }

private:
    void startFirst();
    void startSecond();
    Ref<HttpRequest> request();
    void onProgress(ProgressEvent& progress);
    void onFirstEnded(Event& event);
    void fail(const std::string& text);

    std::string url_;
    Ref<HttpRequest> first_, second_;  // the second only when the first is silent for long
    int failures_ = 0;
    int64_t resultSize_ = 0;
};

}  // namespace game
