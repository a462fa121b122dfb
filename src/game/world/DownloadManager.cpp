/*
 * Queues resources in a BulkLoader under their paths and routes each finished one: first to the
 * content handler, then to the animation it belongs to, if any, and last to the running batch. An
 * animation's loading flag is set when it is queued and keeps it from being queued twice. For a
 * batch, startBatch() queues the added files, progress events and finished files move the shown
 * progress, and the last file counted sets a timer for completeBatch().
 */
#include "game/world/DownloadManager.h"

#include <algorithm>

#include "game/Logger.h"
#include "game/Timers.h"
#include "game/jta/AniDef.h"
#include "stage/loop/Loop.h"

namespace game {

void DownloadManager::onMade() {
    loader_->listen(BulkItemEvent::ITEM_COMPLETE, {this, &DownloadManager::onItemComplete});
    loader_->listen(BulkItemEvent::ITEM_ERROR, {this, &DownloadManager::onItemError});
}

bool DownloadManager::load(const std::string& path, const Ref<Record>& props) {
    if (Ref<AniDef> animation = animationOf(path)) {
        // One on its way gives true, since the caller still has to wait; one already loaded gives
        // false.
        if (animation->loaded || animation->loading) return !animation->loaded;
        animation->loading = true;
    }
    loader_->add(getURL(path), path, props);
    return true;
}

bool DownloadManager::cancel(const std::string& path) {
    if (!loader_->remove(path)) return false;
    // Without this a later load() would take the animation for one still on its way.
    if (Ref<AniDef> animation = animationOf(path)) animation->loading = false;
    return true;
}

void DownloadManager::onItemComplete(BulkItemEvent& event) {
    LoadingItem& item = *event.item;
    Logger::print("loaded " + logName(item), Logger::TYPE_RESOURCE);
    try {
        // takeAnimation() gives false while frame libraries are still to come, or when it has
        // reported a failure itself; neither may count as loaded.
        if (!contentHandler_(item) && !takeAnimation(item)) return;
    } catch (const std::exception& error) {
        Logger::print("read '" + item.id() + "' failed: " + error.what(), Logger::TYPE_RESOURCE,
                      Logger::SEVERITY_ERROR);
        if (Ref<AniDef> animation = animationOf(item.id())) animation->loading = false;
        return failBatch(item);
    }
    countLoaded(item.id());
}

void DownloadManager::onItemError(BulkItemEvent& event) {
    LoadingItem& item = *event.item;
    Logger::print("load " + item.url() + " failed " + item.error(), Logger::TYPE_RESOURCE, Logger::SEVERITY_ERROR);
    // Comes before failBatch(), so that the error callback finds the loading flag of a batch's
    // animation already cleared and may ask for it again.
    skipAnimation(item);
    failBatch(item);
}

void DownloadManager::failBatch(LoadingItem& item) {
    if (!batch_.contains(item.id())) return;
    batchHasError_ = true;
    Loop::inst().guard([&] { onBatchError_(item); });
}

void DownloadManager::addBatch(const std::string& path, const Ref<Record>& props, int sizeLevel) {
    auto own = props ? props : make<Record>();
    own->set(LoaderExt::PROGRESS_ENABLED, true);
    // Adding a path again replaces its properties and size but keeps its place in the order.
    if (!batch_.contains(path)) batchOrder_.push_back(path);
    batch_[path] = {own, sizeLevel};
}

void DownloadManager::startBatch(const Delegate<void()>& onComplete, const Delegate<void(LoadingItem&)>& onError,
                                 const Delegate<void()>& onProgress) {
    onBatchComplete_ = onComplete;
    onBatchError_ = onError;
    onBatchProgress_ = onProgress;
    batchTotalProgress_ = batchItemProgress_ = 0;
    batchTotalCount_ = batchLoadedCount_ = batchLoadedAside_ = 0;
    batchHasError_ = false;
    followed_.clear();

    double levels = 0;
    for (const auto& [path, file] : batch_) levels += file.sizeLevel;
    for (const std::string& path : batchOrder_) {
        BatchFile& file = batch_[path];
        // Sizes 2, 2 and 4 give the weights 0.25, 0.25 and 0.5.
        file.weight = file.sizeLevel / levels;
        if (load(path, file.props)) ++batchTotalCount_;
    }
    if (batchTotalCount_ > 0) {
        loader_->listen(BulkProgressEvent::PROGRESS, {this, &DownloadManager::onBulkProgress});
    } else {
        onBatchComplete_ = onBatchProgress_ = {};
        onBatchError_ = {};
        // Even with nothing to wait for, the completion comes from the timer and not from inside
        // this call.
        Timers::inst().add(1, 1, onComplete);
    }
}

void DownloadManager::resetBatch() {
    // A completion that is already scheduled would otherwise hit the next batch.
    Timers::inst().remove({this, &DownloadManager::completeBatch});
    loader_->unlisten(BulkProgressEvent::PROGRESS, {this, &DownloadManager::onBulkProgress});
    // Transfers are not stopped here; once their paths are gone from batch_, their results no
    // longer touch the batch.
    batch_.clear();
    batchOrder_.clear();
    batchTotalCount_ = 0;
    batchTotalProgress_ = 0;
    batchHasError_ = false;
    followed_.clear();
    onBatchComplete_ = onBatchProgress_ = {};
    onBatchError_ = {};
}

// With 0.25 finished and a followed file of weight 0.5 half loaded, this gives 0.5.
double DownloadManager::batchTotalProgress() const {
    auto file = batch_.find(followed_);
    return batchTotalProgress_ + (file == batch_.end() ? 0 : batchItemProgress_ * file->second.weight);
}

// Of the files that load at the same time one is followed, so that its progress only rises.
void DownloadManager::onBulkProgress(BulkProgressEvent& event) {
    const std::string& path = event.item->id();
    if (!batch_.contains(path)) return;
    if (followed_.empty()) followed_ = path;
    if (followed_ != path) return;
    showProgress(progressOf(*event.item));
}

void DownloadManager::showProgress(double ofFile) {
    batchItemProgress_ = ofFile;
    Loop::inst().guard([&] { onBatchProgress_(); });
}

void DownloadManager::countLoaded(const std::string& path) {
    if (!batch_.contains(path)) return;
    // A file that finishes beside the followed one adds its weight at once but is counted later:
    // if B finishes while A is followed, the loaded count stays 0, then rises to 2 with A.
    bool shown = followed_.empty() || followed_ == path;
    if (shown) {
        followed_ = path;
        showProgress(1);
    }
    auto file = batch_.find(path);
    if (file == batch_.end()) return;  // the owner has reset the batch
    batchTotalProgress_ += file->second.weight;
    ++batchLoadedAside_;
    if (!shown) return;
    batchLoadedCount_ += std::exchange(batchLoadedAside_, 0);
    // The file's whole weight is in the total now, so its own progress must go back to 0 or it
    // would count twice.
    batchItemProgress_ = 0;
    followed_.clear();
    if (batchLoadedCount_ == batchTotalCount_) Timers::inst().add(1, 1, {this, &DownloadManager::completeBatch});
}

void DownloadManager::completeBatch() {
    // resetBatch() clears the callback, so it is copied first; it is called last so that it can
    // set up a new batch without having it wiped.
    Delegate<void()> onComplete = onBatchComplete_;
    bool failed = batchHasError_;
    resetBatch();
    if (!failed) onComplete();
}

}  // namespace game
