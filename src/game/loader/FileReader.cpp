/*
 * Turns an address into a local path, with a range if it names a pack, and fetches the bytes
 * through a file job or, for an immediate read, in a timer call. Starting and closing share
 * close(), which drops the job, both timers and the content, so an earlier read can't answer for a
 * later one.
 */
#include "game/loader/FileReader.h"

#include "game/Timers.h"
#include "stage/base/Numbers.h"

namespace game {

// The address must hold the mark, which is() tells. "a.pack-!!-100-50/b-c.png" gives pack
// "a.pack", offset 100 and size 50.
PackAddress PackAddress::read(std::string_view address) {
    size_t mark = address.find("-!!-");
    std::string_view range = address.substr(mark + 4);
    // Cut at the first slash before the dash is looked for, so dashes in the path don't matter.
    range = range.substr(0, range.find('/'));
    // Without a dash, all of the range is the offset and the text for the size is empty.
    size_t between = std::min(range.find('-'), range.size());
    return {std::string(address.substr(0, mark)), leadingWhole(range.substr(0, between)),
            leadingWhole(range.substr(std::min(between + 1, range.size())))};
}

std::string PackAddress::write(std::string_view path) const {
    return pack + "-!!-" + std::to_string(offset) + "-" + std::to_string(size) + "/" + std::string(path);
}

void FileReader::load(const std::string& address, bool atOnce) {
    close();
    if (PackAddress::is(address)) {
        PackAddress place = PackAddress::read(address);
        path_ = files::localPath(place.pack);
        // Nothing to read, but an answer is due all the same.
        if (place.size == 0) return Timers::inst().add(1, 1, {this, &FileReader::onRead});
        job_ = make<files::Job>();
        job_->read(path_, place.offset, place.size);
    } else {
        path_ = files::localPath(address);
        if (atOnce) return Timers::inst().add(1, 1, {this, &FileReader::readNow});
        job_ = make<files::Job>();
        job_->read(path_);
    }
    job_->listen(Event::COMPLETE, {this, &FileReader::onRead});
    job_->listen(Event::ERROR, {this, &FileReader::onFailed});
}

void FileReader::close() {
    Timers::inst().remove({this, &FileReader::onRead});
    Timers::inst().remove({this, &FileReader::readNow});
    if (job_) job_->close();
    job_ = nullptr;
    content_.clear();
}

void FileReader::readNow() {
    try {
        content_ = files::read(path_);
    } catch (const Error& error) {
        dispatch(make<ErrorEvent>(error.what(), error.code()));
        return;
    }
    dispatch(Event::COMPLETE);
}

void FileReader::onRead() {
    // Without a job this is the empty range, and the content stays empty as close() left it.
    if (job_) content_ = std::move(job_->bytes());
    job_ = nullptr;
    dispatch(Event::COMPLETE);
}

void FileReader::onFailed(ErrorEvent& event) {
    job_ = nullptr;
    dispatch(event.copy());
}

}  // namespace game
