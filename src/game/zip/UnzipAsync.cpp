#include "game/zip/UnzipAsync.h"

#include <algorithm>
#include <atomic>
#include <optional>

#include "game/Logger.h"
#include "game/Timers.h"
#include "game/zip/EntryStream.h"
#include "stage/files/Files.h"
#include "stage/files/NewFile.h"

namespace game {

namespace {
constexpr int mostChains = 5;
// Small files go to a worker together: handing them over one by one takes longer than unpacking them.
constexpr int64_t batchSize = 500'000;
// A larger file is not held in memory.
constexpr uint32_t mostInMemory = 2'000'000;

bool isLarge(const ZipEntry& entry) { return std::max(entry.size, entry.sourceSize) > mostInMemory; }
}  // namespace

// What the workers of a run share. It lives until the last of them is done.
struct UnzipAsync::Run {
    std::atomic<bool> ended = false;
};

namespace {
// Runs that were ended while workers were at it, perhaps in the middle of a file.
std::vector<std::weak_ptr<void>> leaving;
}  // namespace

// What a worker needs, in copies of its own, and how it went.
struct UnzipAsync::Batch {
    struct File {
        ZipEntry entry;
        std::string path;
        std::optional<Failure> failure;  // why it could not be written
    };
    std::shared_ptr<const Run> run;
    size_t firstItem;
    int chain;
    std::shared_ptr<const files::OpenFile> source;
    std::vector<File> files;
    std::optional<Failure> damage;  // why it could not be read; ends the batch
    std::string folder;             // made last

    void work() {
        for (File& file : files) {
            if (run->ended) return;
            if (isLarge(file.entry)) {
                if (!stream(file)) return;
                continue;
            }
            Bytes data;
            try {
                const int64_t offset = dataOffsetIn(*source, file.entry);
                data = checked(file.entry, unpack(file.entry, source->read(offset, file.entry.size)));
            } catch (const std::exception& error) {
                return endAt(file, error);
            }
            if (run->ended) return;
            try {
                makeFolderOf(file);
                files::NewFile target(file.path);
                target.write(data);
                target.finish();
            } catch (const std::exception& error) {
                file.failure = Failure::of(error, source->path());
            }
        }
    }

    // Files of a folder mostly stand together in a pack.
    void makeFolderOf(const File& file) {
        std::string wanted = file.path.substr(0, file.path.rfind('/'));
        if (wanted == folder) return;
        files::makeFolder(wanted);
        folder = std::move(wanted);
    }

    // False when it could not be read.
    bool stream(File& file) {
        bool writing = true;
        try {
            makeFolderOf(file);
            files::NewFile target(file.path);
            writing = false;
            streamEntry(*source, file.entry, [&](ByteView piece) {
                if (run->ended) throw Error("ended");
                writing = true;
                target.write(piece);
                writing = false;
            });
            writing = true;
            target.finish();
        } catch (const std::exception& error) {
            if (!writing) return endAt(file, error), false;
            file.failure = Failure::of(error, source->path());
        }
        return true;
    }

    void endAt(const File& file, const std::exception& error) {
        damage = Failure::of(error, source->path());
        files.resize(static_cast<size_t>(&file - files.data()));
    }
};

void UnzipAsync::begin() {
    // A large file that came last would keep one worker busy while the others have nothing to do.
    std::stable_partition(items_.begin(), items_.end(), [](const Item& item) { return isLarge(*item.entry); });
    nextItem_ = written_ = 0;
    chains_ = 0;
    doneSize_ = skippedSourceSize_;
    tickets_.assign(mostChains, nullptr);
    run_ = std::make_shared<Run>();
    Timers::inst().add(1, 1, {this, &UnzipAsync::startChain});
    report(0, sourceSize_);
}

// The file that a worker is writing is finished, but nobody is told any more.
void UnzipAsync::end() {
    if (run_) {
        run_->ended = true;
        leaving.push_back(std::exchange(run_, nullptr));
    }
    Timers::inst().remove({this, &UnzipAsync::startChain});
    tickets_.clear();
    source_ = nullptr;
    sourcePack_ = nullptr;
}

// Their last files may be ours.
bool UnzipAsync::othersAtWork() {
    std::erase_if(leaving, [](const auto& run) { return run.expired(); });
    return !leaving.empty();
}

// One more on each frame. Each goes on by itself until no file is left.
void UnzipAsync::startChain() {
    if (items_.empty()) return complete();
    if (nextItem_ == items_.size()) return;
    if (othersAtWork()) return Timers::inst().add(1, 1, {this, &UnzipAsync::startChain});
    if (chains_ + 1 < mostChains) Timers::inst().add(1, 1, {this, &UnzipAsync::startChain});
    startBatch(chains_++);
}

void UnzipAsync::startBatch(int chain) {
    auto batch = std::make_shared<Batch>();
    batch->run = run_;
    batch->chain = chain;
    batch->firstItem = nextItem_;
    ZipFile* pack = items_[nextItem_].pack;
    try {
        if (std::exchange(sourcePack_, pack) != pack)
            source_ = std::make_shared<files::OpenFile>(pack->file(), files::OpenFile::For::reading);
    } catch (const std::exception& error) {
        return stop(Failure::of(error, pack->file()));
    }
    batch->source = source_;
    for (int64_t size = 0; size < batchSize && nextItem_ < items_.size() && items_[nextItem_].pack == pack;
         ++nextItem_) {
        const ZipEntry& entry = *items_[nextItem_].entry;
        batch->files.push_back({entry, target_ + entry.name, {}});
        size += entry.size + entry.sourceSize;
    }
    tickets_[chain] = Loop::inst().work([batch] { batch->work(); }, [this, batch] { finishBatch(*batch); });
}

void UnzipAsync::finishBatch(const Batch& batch) {
    for (size_t i = 0; i < batch.files.size(); ++i) {
        const Item& item = items_[batch.firstItem + i];
        if (batch.files[i].failure && !rewrite(item, *batch.files[i].failure)) return;
        doneSize_ += item.entry->sourceSize;
        ++written_;
        if (!report(doneSize_, sourceSize_)) return;
    }
    if (batch.damage) return stop(*batch.damage);
    if (written_ == items_.size())
        complete();
    else if (nextItem_ < items_.size())
        startBatch(batch.chain);
}

// Once more at once: what was in the way may be gone. Else the first failure counts: now a large file may only fail for
// not fitting into memory.
bool UnzipAsync::rewrite(const Item& item, const Failure& failure) {
    Logger::print("UnzipHelper io:" + failure.text);
    try {
        files::write(target_ + item.entry->name, checked(*item.entry, item.pack->getEntryData(*item.entry)));
        return true;
    } catch (const std::exception& error) {
        Logger::print(std::string("UnzipHelper rewrite:") + error.what());
        fail(failure);
        return false;
    }
}

void UnzipAsync::stop(const Failure& failure) {
    Logger::print("UnzipAsync:" + failure.text);
    fail(failure);
}

}  // namespace game
