#pragma once
#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "game/loader/PartLoader.h"
#include "game/loader/SizeLoader.h"
#include "stage/files/OpenFile.h"

namespace game {

// The `code` of an ERROR for which the device's storage is to blame, not the network.
constexpr int STORAGE_ERROR = -1;

// Fetches a large file in parts, several at once, and goes on where an earlier try of the same file has ended: what has
// arrived lies in order in a file beside the target, with ".tmp" behind its name.
//
// A download ends in one COMPLETE, with the whole file in its place, or one ERROR; in none after cancel(). PROGRESS
// counts what lay there before, and comes once more when nothing arrives any more: the speed is 0 then. It keeps itself
// alive while it is at work.
class Downloader : public EventDispatcher {
public:
    struct Options {
        int loaders = 3;
        int64_t partSize = 1'024'000;
    };

    // Ends what runs before.
    void download(const std::string& url, const std::string& filePath, Options options);
    void download(const std::string& url, const std::string& filePath) { download(url, filePath, Options()); }
    void cancel();

    const std::string& url() const { return url_; }
    const std::string& filePath() const { return filePath_; }
    int speed() const { return speed_; }  // bytes a second

private:
    struct Part {
        int64_t first, last;
    };

    std::string resumePath() const { return filePath_ + ".tmp"; }
    void onSized();
    void onSizeError(ErrorEvent& error) { fail(error.text); }
    void handOut();
    std::optional<Part> takePart();
    void onPart(Event& event);
    void onPartError(ErrorEvent& error);
    void onPartProgress();
    void reportProgress();
    void write();
    void writeRest();
    void onWriteTick();
    void measureSpeed();
    void complete();
    void fail(const std::string& text, int code = 0);

    std::string url_, filePath_;
    Options options_;
    Ref<SizeLoader> size_;
    std::vector<Ref<PartLoader>> loaders_;
    std::vector<Part> failed_;
    std::deque<Bytes> waiting_;  // parts in their order, from the next to be written on; empty ones are missing
    std::optional<files::OpenFile> resume_;
    int64_t total_ = 0, written_ = 0, nextFirst_ = 0, arrived_ = 0;

    int speed_ = 0;
    int64_t reported_ = 0, measured_ = 0;
    double lastMeasure_ = 0, interval_ = 0;
    Ref<Object> alive_;
};

}  // namespace game
