/*
 * Asks for the size of a file first, then lets several part loaders fetch ranges of it and appends
 * these in order to the resume file, which is moved to the target at the end. onSized() sets the
 * starting point, handOut() gives work to idle loaders, onPart() puts what arrives into its slot
 * of waiting_, and write() takes slots from the front. The front slot belongs at offset written_,
 * so each write must advance both together. Both ways to end, complete() and fail(), go through
 * cancel() before they tell the listeners.
 */
#include "game/loader/Downloader.h"

#include <algorithm>

#include "game/Logger.h"
#include "game/Timers.h"
#include "stage/base/Numbers.h"
#include "stage/files/Files.h"
#include "stage/loop/Clock.h"

namespace game {

namespace {
constexpr int writeInterval = 2, measureInterval = 2;  // ticks
constexpr size_t mostWaiting = 8;                      // parts in memory behind a missing one
// In milliseconds: the measuring intervals grow from 500 over 1000 and 1500 to 2000 and stay
// there.
constexpr double firstMeasure = 500, longestMeasure = 2000;
}  // namespace

void Downloader::download(const std::string& url, const std::string& filePath, Options options) {
    const std::string newUrl = url, newPath = filePath;  // may be this object's own
    cancel();
    url_ = newUrl;
    filePath_ = newPath;
    options_ = options;
    // Set only after cancel(), which clears it. The checks after a write also read it to see
    // whether the download still runs.
    alive_ = this;
    total_ = measured_ = 0;
    reported_ = files::size(resumePath());
    interval_ = firstMeasure;
    lastMeasure_ = Clock::running();
    Timers::inst().add(measureInterval, 0, {this, &Downloader::measureSpeed});
    size_ = make<SizeLoader>();
    size_->listen(Event::COMPLETE, {this, &Downloader::onSized});
    size_->listen(Event::ERROR, {this, &Downloader::onSizeError});
    size_->load(url_);
}

void Downloader::cancel() {
    // Held to the end of the method, since this may be the last reference to the object. The
    // resume file stays on the disk for a later try.
    Ref<Object> alive = std::move(alive_);
    Timers::inst().remove({this, &Downloader::onWriteTick});
    Timers::inst().remove({this, &Downloader::measureSpeed});
    if (size_) size_->dispose();
    for (const auto& loader : std::exchange(loaders_, {})) loader->dispose();
    size_ = nullptr;
    failed_.clear();
    waiting_.clear();
    resume_.reset();
}

void Downloader::onSized() {
    total_ = size_->resultSize();
    try {
        // The file on the server was another one then.
        if (files::size(resumePath()) > total_) files::remove(resumePath());
        resume_.emplace(resumePath(), files::OpenFile::For::appending);
        // All positions start behind what an earlier try has left, so those bytes are neither
        // asked for nor counted as speed.
        written_ = nextFirst_ = arrived_ = reported_ = resume_->size();
    } catch (const std::exception& error) {
        return fail(error.what(), STORAGE_ERROR);
    }
    if (written_ == total_) return complete();

    Timers::inst().add(writeInterval, 0, {this, &Downloader::onWriteTick});
    for (int i = 0; i < options_.loaders; ++i) {
        auto loader = make<PartLoader>();
        loader->listen(Event::COMPLETE, {this, &Downloader::onPart});
        loader->listen(Event::ERROR, {this, &Downloader::onPartError});
        loader->listen(ProgressEvent::PROGRESS, {this, &Downloader::onPartProgress});
        loaders_.push_back(loader);
    }
    handOut();
}

// Loaders that find nothing more to do are let go.
void Downloader::handOut() {
    // A copy is walked through, because loaders are erased from the list on the way.
    for (const auto& loader : std::vector(loaders_)) {
        if (!loader->idle()) continue;
        // A failed part is handed out even when memory is full: it may be the very one the waiting
        // parts need before they can be written.
        if (failed_.empty() && waiting_.size() >= mostWaiting) return;
        if (auto part = takePart())
            loader->load(url_, part->first, part->last);
        else
            std::erase(loaders_, loader);
    }
}

std::optional<Downloader::Part> Downloader::takePart() {
    if (!failed_.empty()) {
        const Part part = failed_.back();
        failed_.pop_back();
        return part;
    }
    if (nextFirst_ == total_) return {};
    // The last offset is inclusive. Of 3,000,000 bytes with 1,024,000 there already, the parts are
    // 1,024,000 to 2,047,999 and 2,048,000 to 2,999,999.
    const Part part = {nextFirst_, std::min(nextFirst_ + options_.partSize, total_) - 1};
    nextFirst_ = part.last + 1;
    return part;
}

void Downloader::onPart(Event& event) {
    auto* loader = event.targetAs<PartLoader>();
    arrived_ += loader->size();
    // Only the final part may be shorter, so the distance is a whole number of parts. With
    // written_ at 1,024,000, a part from 3,072,000 gets place 2, and places 0 and 1 stay empty
    // until theirs arrive.
    const auto place = static_cast<size_t>((loader->startPos() - written_) / options_.partSize);
    if (waiting_.size() <= place) waiting_.resize(place + 1);
    // Must be taken before handOut(), as the loader clears its data when it loads again.
    waiting_[place] = std::move(loader->data());
    if (place == 0) write();
    if (alive_) handOut();
    if (alive_ && loaders_.empty()) writeRest();
}

// Nothing more is on its way, so there is nothing to wait for either.
void Downloader::writeRest() {
    while (alive_ && !waiting_.empty()) write();
    if (alive_) complete();
}

void Downloader::onPartError(ErrorEvent& error) {
    Logger::print("download thread exit: " + error.text, Logger::TYPE_GENERAL, Logger::SEVERITY_ERROR);
    auto* loader = error.targetAs<PartLoader>();
    // The loader has used up its own repeats, so it is dropped and its part left to the others.
    // The download fails when the last loader is lost.
    failed_.push_back({loader->startPos(), loader->endPos()});
    std::erase(loaders_, loader);
    if (loaders_.empty()) return fail(error.text);
    handOut();
}

void Downloader::onPartProgress() {
    int64_t done = arrived_;
    for (const auto& loader : loaders_) done += loader->bytesLoaded();
    // A repeated attempt starts again at 0 bytes, so the sum can fall, say from 900 to 500. That
    // counts as nothing, not as -400.
    measured_ += std::max<int64_t>(done - reported_, 0);
    reported_ = done;
    reportProgress();
}

void Downloader::reportProgress() {
    dispatch(make<ProgressEvent>(static_cast<double>(reported_), static_cast<double>(total_)));
}

// A part that is cut off by a full disk is still the beginning of what belongs there.
void Downloader::write() {
    try {
        resume_->write(waiting_.front());
    } catch (const std::exception& error) {
        return fail(error.what(), STORAGE_ERROR);
    }
    written_ += static_cast<int64_t>(waiting_.front().size());
    waiting_.pop_front();
}

void Downloader::onWriteTick() {
    if (written_ == total_) return complete();
    // An empty front is a part still missing; writing what lies behind it would put bytes in the
    // wrong place.
    if (waiting_.empty() || waiting_.front().empty()) return;
    write();
    if (alive_) handOut();
}

void Downloader::measureSpeed() {
    const double passed = Clock::running() - lastMeasure_;
    if (passed < interval_) return;
    // 300,000 bytes in 1500 ms make 200,000 a second. The time passed is at least the interval
    // here, so it is not 0.
    const int before = std::exchange(speed_, whole(static_cast<double>(measured_) * 1000 / passed));
    measured_ = 0;
    lastMeasure_ += passed;
    interval_ = std::min(interval_ + firstMeasure, longestMeasure);
    if (before > 0 && speed_ == 0) reportProgress();
}

void Downloader::complete() {
    try {
        resume_->close();
        files::move(resumePath(), filePath_);
    } catch (const std::exception& error) {
        return fail(error.what(), STORAGE_ERROR);
    }
    // cancel() gives up the object's hold on itself, so this one must last through the dispatch.
    // As all is cleared by then, a listener may start the next download at once.
    Ref<Object> alive(this);
    cancel();
    dispatch(Event::COMPLETE);
}

void Downloader::fail(const std::string& text, int code) {
    auto error = make<ErrorEvent>(text, code);
    Ref<Object> alive(this);
    cancel();
    dispatch(error);
}

}  // namespace game
