/*
 * Moves files through two stages on each frame, within a budget of bytes for each. read() collects
 * an entry's stored bytes in reading_, and queue() unpacks and checks them and puts the result
 * into writeQueue_. write() takes files from there into writing_ and on to output_. A file that
 * exceeds the budget stays in reading_ or writing_ until the next frame. The run is complete when
 * written_ reaches the number of items.
 */
#include "game/zip/UnzipSync.h"

#include <algorithm>

#include "game/Logger.h"
#include "game/Timers.h"
#include "stage/files/Files.h"

namespace game {

namespace {
// The work of one frame.
constexpr int64_t readPerRound = 51200, writePerRound = 51200;
constexpr int filesPerRound = 5;
constexpr size_t longestQueue = 50, mostWaiting = 8 << 20;  // files, bytes
}  // namespace

void UnzipSync::begin() {
    nextItem_ = written_ = 0;
    // Bytes count once when read and once when written: 40 stored bytes that become 100 make a
    // total of 140.
    totalSize_ = compressSize_ + sourceSize_;
    doneSize_ = skippedCompressSize_ + skippedSourceSize_;
    startSmoothProgress(totalSize_);
    Timers::inst().add(1, 0, {this, &UnzipSync::run});
}

void UnzipSync::end() {
    Timers::inst().remove({this, &UnzipSync::run});
    source_.reset();
    output_.reset();
    sourcePack_ = nullptr;
    reading_.reset();
    writing_.reset();
    writeQueue_.clear();
    folder_.clear();
}

void UnzipSync::run() {
    bool writing = false;
    try {
        read();
        writing = true;
        write();
    } catch (const std::exception& error) {
        Logger::print(std::string("UnzipSync error: ") + error.what());
        // A half-written file may be waiting while read() fails, so writing_ alone does not tell
        // which pack is to blame.
        return fail(Failure::of(error, (writing && writing_ ? writing_->pack : sourcePack_)->file()));
    }
    adjustProgress(doneSize_, totalSize_);
    if (written_ == items_.size()) complete();
}

// A file is unpacked as soon as it is read, and may grow a thousandfold.
bool UnzipSync::enoughWaits() const {
    size_t waiting = writing_ ? writing_->data.size() - writing_->done : 0;
    for (const File& file : writeQueue_) waiting += file.data.size();
    return writeQueue_.size() >= longestQueue || waiting >= mostWaiting;
}

void UnzipSync::read() {
    int64_t budget = readPerRound;
    if (reading_) {
        // With a fresh budget on each frame, 120000 stored bytes are read as 51200, 51200 and
        // 17600. If they are not compressed, the last frame has 33600 left for other files.
        int64_t part = std::min<int64_t>(reading_->entry->size - reading_->done, budget);
        readPart(part);
        budget -= part;
        if (reading_->done == reading_->entry->size) {
            // Unpacking a large file is enough for one frame.
            if (reading_->entry->compress != 0) budget = 0;
            queue(std::move(*reading_));
            reading_.reset();
        }
    }
    while (budget > 0 && nextItem_ < items_.size() && !enoughWaits()) {
        const auto [pack, entry] = items_[nextItem_];
        // It looks at items_[nextItem_], so it must come before the index moves on.
        openSource();
        ++nextItem_;
        reading_ = File{entry, pack, dataOffsetIn(*source_, *entry), {}};
        int64_t part = std::min<int64_t>(entry->size, budget);
        readPart(part);
        // The budget is spent. A file of just this size is complete but stays in reading_; the
        // next call reads 0 bytes more and queues it.
        if (part == budget) return;
        budget -= part;
        queue(std::move(*reading_));
        reading_.reset();
    }
}

void UnzipSync::openSource() {
    ZipFile* pack = items_[nextItem_].pack;
    // sourcePack_ is set before the file is opened, so that run() can name the right pack when
    // opening fails.
    if (std::exchange(sourcePack_, pack) != pack) source_.emplace(pack->file(), files::OpenFile::For::reading);
}

void UnzipSync::readPart(int64_t size) {
    Bytes part = source_->read(reading_->start + static_cast<int64_t>(reading_->done), size);
    if (reading_->data.empty())
        reading_->data = std::move(part);
    else
        reading_->data.insert(reading_->data.end(), part.begin(), part.end());
    reading_->done += static_cast<size_t>(size);
    doneSize_ += size;
}

// A damaged file throws here, before its target is opened.
void UnzipSync::queue(File file) {
    file.data = checked(*file.entry, unpack(*file.entry, std::move(file.data)));
    // Until now it counted stored bytes read; from here it counts unpacked bytes written.
    file.done = 0;
    // The archive may be wrong about the size.
    totalSize_ += static_cast<int64_t>(file.data.size()) - file.entry->sourceSize;
    writeQueue_.push_back(std::move(file));
}

void UnzipSync::write() {
    int64_t budget = writePerRound;
    auto writeOn = [&] {
        size_t part = std::min(writing_->data.size() - writing_->done, static_cast<size_t>(budget));
        writePart(part);
        budget -= static_cast<int64_t>(part);
    };
    // There is one output_, so the file begun earlier must be done before another is opened; if it
    // uses up the budget, the loop does not start.
    if (writing_) writeOn();
    // Empty files take nothing from the budget, so the number of files begun needs a limit of its
    // own.
    for (int started = 0; budget > 0 && started < filesPerRound && !writeQueue_.empty(); ++started) {
        writing_ = std::move(writeQueue_.back());
        writeQueue_.pop_back();
        openTarget();
        writeOn();
    }
}

void UnzipSync::openTarget() {
    std::string path = target_ + writing_->entry->name;
    std::string folder = path.substr(0, path.rfind('/'));
    if (folder != folder_) files::makeFolder(folder);
    folder_ = folder;
    output_.emplace(path);
}

void UnzipSync::writePart(size_t size) {
    output_->write(ByteView(writing_->data).subspan(writing_->done, size));
    writing_->done += size;
    doneSize_ += static_cast<int64_t>(size);
    // An empty file arrives here with 0 of 0 and is finished by its first call.
    if (writing_->done < writing_->data.size()) return;
    output_->finish();
    output_.reset();
    writing_.reset();
    ++written_;
}

}  // namespace game
