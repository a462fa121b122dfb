/*
 * Carries a run of unpacking from start to end, whatever way the files are written. start() ends
 * an earlier run, checks all packs, plans one item for each target path and hands over to the
 * subclass's begin(), which comes back through report(), complete() or fail(). Both endings go
 * through cancel(), which calls end() and empties the callbacks. alive_ holds the engine during a
 * run, and runs_ tells one run from the next.
 */
#include "game/zip/UnzipEngine.h"

#include <filesystem>

#include "game/Timers.h"
#include "game/utils/Paths.h"
#include "stage/base/Numbers.h"
#include "stage/base/TextHash.h"
#include "stage/loop/Loop.h"

namespace game {

namespace {
constexpr int64_t expectedRate = 666000;  // bytes a second

// "a//b" and "./a/b" are written to the same file.
std::string targetOf(const ZipEntry& entry) { return std::filesystem::path(entry.name).lexically_normal().string(); }
}  // namespace

void UnzipEngine::start(const Packs& packs, const std::string& target, const OnCompleted& onCompleted,
                        const OnProgress& onProgress, const OnError& onError) {
    cancel();
    packs_ = packs;
    target_ = target;
    onCompleted_ = onCompleted;
    onProgress_ = onProgress;
    onError_ = onError;
    alive_ = this;
    ++runs_;
    std::string looksAt;
    try {
        // Nothing is written before all packs have been looked at.
        for (const auto& pack : packs_) {
            // A failure of the check names this pack; one in plan() or begin() names none, as the
            // path is cleared before them.
            looksAt = pack->file();
            check(*pack);
        }
        looksAt.clear();
        plan();
        begin();
    } catch (const std::exception& error) {
        // It comes again through fail() and cancel(), and perhaps without a finished begin(), so
        // an end() must bear both.
        end();
        failure_ = Failure::of(error, looksAt);
        Timers::inst().add(1, 1, {this, &UnzipEngine::reportFailure});
    }
}

void UnzipEngine::check(ZipFile& pack) {
    if (!pack.problem().empty()) throw Error(pack.file() + ": " + pack.problem());
    for (const ZipEntry& entry : pack.entries())
        if (!isPackedName(entry.name)) throw Error(pack.file() + " has a file that lies outside: " + entry.name);
}

void UnzipEngine::plan() {
    compressSize_ = sourceSize_ = skippedCompressSize_ = skippedSourceSize_ = 0;
    // The last entry for each normalised path. The second pass keeps an entry only if it is this
    // very one: with "a" in the first pack and "./a" in the second, only the second becomes an
    // item.
    TextMap<const ZipEntry*> latest;
    for (const auto& pack : packs_) {
        for (const ZipEntry& entry : pack->entries()) latest[targetOf(entry)] = &entry;
        compressSize_ += pack->compressSize();
        sourceSize_ += pack->sourceSize();
    }
    for (const auto& pack : packs_) {
        for (const ZipEntry& entry : pack->entries()) {
            if (latest[targetOf(entry)] == &entry) {
                items_.push_back({pack.get(), &entry});
            } else {
                skippedCompressSize_ += entry.size;
                skippedSourceSize_ += entry.sourceSize;
            }
        }
    }
}

Bytes UnzipEngine::checked(const ZipEntry& entry, Bytes contents) {
    if (ZipReader::getCRCValue(contents) != entry.crc) throw Error(entry.name + " is damaged");
    return contents;
}

void UnzipEngine::cancel() {
    // Taken first, so that a second call returns at once; held keeps the engine in being until the
    // last line.
    Ref<Object> held = std::move(alive_);
    if (!held) return;
    Timers::inst().remove({this, &UnzipEngine::reportFailure});
    onCompleted_ = {};
    onProgress_ = {};
    onError_ = {};
    end();
    if (smoothProgress_) smoothProgress_->stop();
    items_.clear();
    packs_.clear();
}

bool UnzipEngine::report(int64_t done, int64_t total) {
    int run = runs_;
    Ref<Object> alive(this);  // the callback may let go of it
    // A progress that cannot be shown is no reason to stop half-way.
    Loop::inst().guard([&] { onProgress_(done, total); });
    // The callback may cancel and start anew: then alive_ is set again, but runs_ has moved on.
    return alive_ && run == runs_;
}

void UnzipEngine::startSmoothProgress(int64_t bytes) {
    if (!smoothProgress_) {
        smoothProgress_ = make<SmoothProgress>();
        smoothProgress_->listen(ProgressEvent::PROGRESS, {this, &UnzipEngine::onSmoothProgress});
    }
    smoothProgress_->start(whole(static_cast<double>(bytes / expectedRate)));
}

void UnzipEngine::adjustProgress(int64_t done, int64_t total) {
    if (total > 0) smoothProgress_->adjust(whole(static_cast<double>(done) / static_cast<double>(total) * 100));
}

void UnzipEngine::onSmoothProgress(ProgressEvent& progress) {
    report(whole64(progress.loaded), whole64(progress.total));
}

void UnzipEngine::complete() {
    // A copy, as cancel() empties the member and may drop the last reference to the engine; no
    // member may be touched after it.
    OnCompleted call = onCompleted_;
    cancel();
    call();
}

void UnzipEngine::fail(const Failure& failure) {
    OnError call = onError_;
    cancel();
    call(failure);
}

// The copy outlives cancel(), after which failure_ may be gone with the engine.
void UnzipEngine::reportFailure() { fail(Failure(failure_)); }

UnzipEngine::Failure UnzipEngine::Failure::of(const std::exception& error, const std::string& pack) {
    auto* coded = dynamic_cast<const Error*>(&error);
    return {error.what(), pack, coded ? coded->code() : 0};
}

}  // namespace game
