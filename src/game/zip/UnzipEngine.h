#pragma once
#include <string>
#include <vector>

#include "game/zip/SmoothProgress.h"
#include "game/zip/ZipFile.h"
#include "stage/base/Delegate.h"

namespace game {

using namespace stage;

// What the ways to unpack have in common. A run ends in exactly one of onCompleted and onError, on a
// later tick, or in neither after cancel(). It keeps itself alive.
class UnzipEngine : public Object {
public:
    using Packs = std::vector<Ref<ZipFile>>;
    using OnCompleted = Delegate<void()>;
    using OnProgress = Delegate<void(int64_t, int64_t)>;  // done, total
    // Why a run has ended, and at which pack; the code is the system's, or 0 where it is not to blame.
    struct Failure {
        std::string text, pack;
        int code = 0;
        static Failure of(const std::exception& error, const std::string& pack);
    };
    using OnError = Delegate<void(const Failure&)>;

    void start(const Packs& packs, const std::string& target, const OnCompleted& onCompleted,
               const OnProgress& onProgress, const OnError& onError);
    void cancel();

protected:
    // A file to write: its entry and the pack that holds it.
    struct Item {
        ZipFile* pack;
        const ZipEntry* entry;
    };

    virtual void begin() = 0;
    // Lets go of all that the run has open.
    virtual void end() = 0;

    // The entry's contents, or an Error when they are not what the pack was made of.
    static Bytes checked(const ZipEntry& entry, Bytes contents);

    // False when the callback has ended this run.
    bool report(int64_t done, int64_t total);
    // Reports a smooth progress for the work on so many bytes, and corrects it.
    void startSmoothProgress(int64_t bytes);
    void adjustProgress(int64_t done, int64_t total);
    void complete();
    void fail(const Failure& failure);

    Packs packs_;
    std::string target_;
    std::vector<Item> items_;  // in the order of the packs
    // Sizes in the archives and outside, of all entries and of those that a later pack replaces, which
    // count as done.
    int64_t compressSize_ = 0, sourceSize_ = 0;
    int64_t skippedCompressSize_ = 0, skippedSourceSize_ = 0;

private:
    static void check(ZipFile& pack);
    void plan();
    void onSmoothProgress(ProgressEvent& progress);
    void reportFailure();

    OnCompleted onCompleted_;
    OnProgress onProgress_;
    OnError onError_;
    Failure failure_;
    Ref<SmoothProgress> smoothProgress_;
    Ref<Object> alive_;
    int runs_ = 0;
};

}  // namespace game
