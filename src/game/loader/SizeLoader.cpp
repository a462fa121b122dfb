/*
 * Fetches an address only until a progress event tells the total size, then closes the connection
 * and announces the result. One request starts at once and an identical second one after five
 * seconds without a result; both report to the same handler, so whichever speaks first decides. A
 * first request that ends without a usable answer is started again after a rest, a limited number
 * of times. Success and failure alike pass through dispose(), which drops both requests and both
 * timers before the event goes out.
 */
#include "game/loader/SizeLoader.h"

#include "game/Timers.h"
#include "game/loader/PartLoader.h"
#include "stage/base/Numbers.h"
#include "stage/base/Utf.h"
#include "stage/loop/Frames.h"

namespace game {

namespace {
constexpr int patience = 5 * Frames::rate;
}

void SizeLoader::load(const std::string& url) {
    dispose();
    url_ = url;
    failures_ = 0;
    resultSize_ = 0;
    Timers::inst().add(patience, 1, {this, &SizeLoader::startSecond});
    startFirst();
}

void SizeLoader::dispose() {
    Timers::inst().remove({this, &SizeLoader::startFirst});
    Timers::inst().remove({this, &SizeLoader::startSecond});
    if (first_) first_->close();
    if (second_) second_->close();
    first_ = second_ = nullptr;
}

Ref<HttpRequest> SizeLoader::request() {
    auto request = make<HttpRequest>();
    request->listen(ProgressEvent::PROGRESS, {this, &SizeLoader::onProgress});
    return request;
}

void SizeLoader::startFirst() {
    first_ = request();
    first_->listen(Event::COMPLETE, {this, &SizeLoader::onFirstEnded});
    first_->listen(Event::ERROR, {this, &SizeLoader::onFirstEnded});
    first_->load(url_, {.fresh = true});
}

void SizeLoader::startSecond() {
    second_ = request();
    second_->load(url_, {.fresh = true});
}

void SizeLoader::onProgress(ProgressEvent& progress) {
    auto* request = progress.targetAs<HttpRequest>();
    // Status, header and total are read first, because fail() and dispose() release the request.
    const int status = request->status();
    const bool page = utf::lower(request->header("Content-Type")).starts_with("text/html");
    const int64_t size = whole64(progress.total);
    if (status != 200) return fail("服务器回应 " + std::to_string(status));
    if (page || size <= 0) return fail(PartLoader::wrongContent);
    // A listener may let go of the last reference to this loader, so one is held until dispatch()
    // has returned.
    Ref<Object> alive(this);
    dispose();
    resultSize_ = size;
    dispatch(Event::COMPLETE);
}

// Without having announced anything.
void SizeLoader::onFirstEnded(Event& event) {
    auto* error = dynamic_cast<ErrorEvent*>(&event);
    // If repeats were 2, the first and second failure would each lead to a new attempt and the
    // third to the error.
    if (++failures_ <= PartLoader::repeats)
        return Timers::inst().add(PartLoader::rest, 1, {this, &SizeLoader::startFirst});
    fail(error ? error->text : PartLoader::wrongContent);
}

void SizeLoader::fail(const std::string& text) {
    // Built before dispose(), since the text may belong to something that is released there.
    auto error = make<ErrorEvent>(text);
    Ref<Object> alive(this);
    dispose();
    dispatch(error);
}

}  // namespace game
