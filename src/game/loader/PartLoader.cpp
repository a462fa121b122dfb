/*
 * Requests one byte range and accepts it only at its exact length. Wrong answers and network
 * errors both end in repeat(), which starts the whole range again after a rest, or gives up.
 * dispose() makes the loader idle before an end event goes out, so that a listener can load the
 * next part within it.
 */
#include "game/loader/PartLoader.h"

#include "game/Logger.h"
#include "game/Timers.h"
#include "stage/base/Numbers.h"

namespace game {

void PartLoader::load(const std::string& url, int64_t first, int64_t last) {
    dispose();
    url_ = url;
    first_ = first;
    last_ = last;
    failures_ = 0;
    data_.clear();
    idle_ = false;
    request();
}

// The offsets and the data are kept: listeners read them after the end, to store the part or hand
// it to another loader.
void PartLoader::dispose() {
    Timers::inst().remove({this, &PartLoader::request});
    if (Ref<HttpRequest> request = std::exchange(request_, nullptr)) request->close();
    bytesLoaded_ = 0;
    idle_ = true;
}

void PartLoader::request() {
    bytesLoaded_ = 0;
    request_ = make<HttpRequest>();
    request_->listen(ProgressEvent::PROGRESS, {this, &PartLoader::onProgress});
    request_->listen(Event::COMPLETE, {this, &PartLoader::onComplete});
    request_->listen(Event::ERROR, {this, &PartLoader::onError});
    const std::string range = "bytes=" + std::to_string(first_) + "-" + std::to_string(last_);
    // Both ends of the range count, so 0 to 1,023,999 are 1,024,000 bytes, which is also the most
    // that is accepted.
    request_->load(url_, {.headers = {{"Range", range}}, .fresh = true, .sizeLimit = size()});
}

// A server that knows no ranges answers with the whole file, which may be what was asked for.
bool PartLoader::fits() const {
    if (request_->status() == 200) return first_ == 0;
    const std::string range = request_->header("Content-Range");
    // The slash at the end keeps "0-1023" from matching an answer for "0-10239". A partial answer
    // without the header is let through.
    const std::string expected = "bytes " + std::to_string(first_) + "-" + std::to_string(last_) + "/";
    return request_->status() == 206 && (range.empty() || range.starts_with(expected));
}

void PartLoader::onProgress(ProgressEvent& progress) {
    // The body of an error answer is not part of the file, so it is not counted.
    if (request_->status() >= 400) return;
    // Not worth waiting for: it may be long.
    if (!fits() || (progress.total > 0 && whole64(progress.total) != size())) return repeatForContent();
    bytesLoaded_ = whole64(progress.loaded);
    dispatch(progress.copy());
}

void PartLoader::onComplete() {
    if (static_cast<int64_t>(request_->bytes().size()) != size()) return repeatForContent();
    // Taken before dispose(), which closes and releases the request.
    data_ = std::move(request_->bytes());
    Ref<Object> alive(this);
    dispose();
    dispatch(Event::COMPLETE);
}

void PartLoader::repeatForContent() {
    Logger::print("onContentError " + std::to_string(first_) + " " + std::to_string(request_->bytes().size()) + " " +
                  std::to_string(size()));
    repeat(wrongContent);
}

void PartLoader::repeat(const std::string& reason) {
    auto error = make<ErrorEvent>(reason);
    Ref<Object> alive(this);
    // Failures 1 to 3 lead to another attempt and the fourth ends the load. While it rests the
    // loader is not idle, so it gets no other part.
    if (++failures_ <= repeats) {
        request_->close();
        bytesLoaded_ = 0;
        return Timers::inst().add(rest, 1, {this, &PartLoader::request});
    }
    dispose();
    dispatch(error);
}

}  // namespace game
