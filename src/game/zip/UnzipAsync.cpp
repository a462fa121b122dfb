#include "game/zip/UnzipAsync.h"

#include "game/Logger.h"
#include "game/Timers.h"

namespace game {

namespace {
constexpr int concurrentWrites = 5;
}

void UnzipAsync::begin() {
    nextItem_ = written_ = 0;
    started_ = 0;
    doneSize_ = skippedSourceSize_;
    Timers::inst().add(1, 1, {this, &UnzipAsync::startUnzipItem});
    report(0, sourceSize_);
}

// Writes that are under way are finished, but nobody is told any more.
void UnzipAsync::end() {
    Timers::inst().remove({this, &UnzipAsync::startUnzipItem});
    for (const auto& job : jobs_) job->close();
    jobs_.clear();
    source_.reset();
    sourcePack_ = nullptr;
}

// One more chain of writes on each frame, so that the first frames are not all work.
void UnzipAsync::startUnzipItem() {
    if (items_.empty()) return complete();
    if (nextItem_ == items_.size()) return;
    if (++started_ < concurrentWrites) Timers::inst().add(1, 1, {this, &UnzipAsync::startUnzipItem});
    unzipItem();
}

void UnzipAsync::unzipItem() {
    Item item = items_[nextItem_++];
    try {
        if (std::exchange(sourcePack_, item.pack) != item.pack)
            source_.emplace(item.pack->file(), files::OpenFile::For::reading);
        write(item, unpack(*item.entry, source_->read(item.entry->offset, item.entry->size)));
    } catch (const std::exception& error) {
        std::string text = error.what();
        Logger::print("UnzipAsync:" + text);
        fail(text);
    }
}

void UnzipAsync::write(const Item& item, Bytes data) {
    auto job = make<files::Job>();
    auto ended = [this, item, job = job.get()](Event& event) {
        std::erase(jobs_, job);
        if (event.type() == Event::COMPLETE)
            finish(item);
        else
            rewrite(item, static_cast<ErrorEvent&>(event).text);
    };
    job->listen(Event::COMPLETE, {this, "written", ended});
    job->listen(Event::ERROR, {this, "written", ended});
    jobs_.push_back(job);
    job->write(target_ + item.entry->name, std::move(data));
}

void UnzipAsync::rewrite(const Item& item, const std::string& failure) {
    Logger::print("UnzipHelper io:" + failure);
    try {
        files::write(target_ + item.entry->name, item.pack->getEntryData(*item.entry));
    } catch (const std::exception& error) {
        std::string text = error.what();
        Logger::print("UnzipHelper rewrite:" + text);
        return fail(text);
    }
    finish(item);
}

void UnzipAsync::finish(const Item& item) {
    doneSize_ += item.entry->sourceSize;
    ++written_;
    if (!report(doneSize_, sourceSize_)) return;
    if (written_ == items_.size())
        complete();
    else if (nextItem_ < items_.size())
        unzipItem();
}

}  // namespace game
