#pragma once
#include <vector>

#include "game/loader/BulkLoader.h"
#include "game/world/ResLocation.h"
#include "stage/base/Single.h"
#include "stage/base/TextHash.h"

namespace game {

class AniDef;

// The one place through which resources are fetched by their relative paths, five at a time. A
// resource's path is its id in the queue.
class DownloadManager : public Object, public Single<DownloadManager> {
public:
    // How large a file of a batch is thought to be, which makes its share of the progress.
    enum SizeLevel {
        SIZE_LEVEL_TINY = 1,
        SIZE_LEVEL_SMALL = 2,
        SIZE_LEVEL_NORMAL = 4,
        SIZE_LEVEL_BIG = 8,
        SIZE_LEVEL_HUGE = 16
    };
    static constexpr int DEFAULT_MAX_CONNECTIONS = 5;

    const Ref<ResLocation>& resLocation() const { return resLocation_; }
    void setResLocation(Ref<ResLocation> location) { resLocation_ = std::move(location); }
    std::string getURL(const std::string& path) const { return resLocation_->getURL(path); }

    // Is given every finished item, with its id, content and properties, and says whether it has dealt
    // with it.
    using ContentHandler = Delegate<bool(LoadingItem&)>;
    void setContentHandler(const ContentHandler& handler) { contentHandler_ = handler; }

    // Queues a resource, unless it is queued already. False when there is nothing to wait for.
    bool load(const std::string& path, const Ref<Record>& props = {});
    // Takes it out of the queue. False when it does not wait there; what is being loaded goes on.
    bool cancel(const std::string& path);
    bool isLoading(const std::string& path) const { return loader_->holds(path); }

    // A batch is a set of resources that are waited for together, one batch at a time: resetBatch(),
    // addBatch() for each, startBatch(). It completes on the frame after its last file, and is then
    // reset. Every failure is told; after one the batch does not complete, and stays until it is reset.
    void addBatch(const std::string& path, const Ref<Record>& props = {}, int sizeLevel = SIZE_LEVEL_SMALL);
    void startBatch(const Delegate<void()>& onComplete, const Delegate<void(LoadingItem&)>& onError = {},
                    const Delegate<void()>& onProgress = {});
    void resetBatch();

    int batchTotalCount() const { return batchTotalCount_; }
    int batchLoadedCount() const { return batchLoadedCount_; }
    double batchTotalProgress() const;                               // 0 to 1
    double batchItemProgress() const { return batchItemProgress_; }  // of the file that is followed

private:
    friend class Single<DownloadManager>;
    struct BatchFile {
        Ref<Record> props;
        int sizeLevel;
        double weight = 0;
    };

    void onMade() override;
    void onItemComplete(BulkItemEvent& event);
    void onItemError(BulkItemEvent& event);
    void onBulkProgress(BulkProgressEvent& event);
    void showProgress(double ofFile);
    void countLoaded(const std::string& path);
    void failBatch(LoadingItem& item);
    void completeBatch();

    // Animations. Their frame libraries are fetched one after another, under the animation's own path.
    static Ref<AniDef> animationOf(const std::string& path);  // null for the path of something else
    static std::string logName(const LoadingItem& item);
    static double progressOf(const LoadingItem& item);
    // Gives the item to its animation; true when nothing more of it is to come.
    bool takeAnimation(LoadingItem& item);
    void skipAnimation(LoadingItem& item);
    bool loadNextFrameLib(AniDef& animation, LoadingItem& item);
    void loadFrameLib(const AniDef& animation, LoadingItem& item, int index);

    Ref<BulkLoader> loader_ = make<BulkLoader>(DEFAULT_MAX_CONNECTIONS);
    Ref<ResLocation> resLocation_ = make<ResLocation>();
    ContentHandler contentHandler_;

    TextMap<BatchFile> batch_;
    std::vector<std::string> batchOrder_;
    int batchTotalCount_ = 0, batchLoadedCount_ = 0;
    int batchLoadedAside_ = 0;  // loaded, but not shown before the followed file is
    double batchTotalProgress_ = 0, batchItemProgress_ = 0;
    std::string followed_;  // the file whose progress is shown
    bool batchHasError_ = false;
    Delegate<void()> onBatchComplete_, onBatchProgress_;
    Delegate<void(LoadingItem&)> onBatchError_;
};

}  // namespace game
