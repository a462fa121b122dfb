#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/zip/ZipFile.h"
#include "stage/event/EventDispatcher.h"
#include "stage/loop/Loop.h"

namespace game {

using namespace stage;

// Compares every file of packs with its checksum, on workers. Ends in one COMPLETE, or in one ERROR at the first
// damage; in none after cancel(). PROGRESS counts unpacked bytes. It keeps itself alive while it is at work.
class PackTest : public EventDispatcher {
public:
    void start(const std::vector<Ref<ZipFile>>& packs);
    void cancel();
    // The pack in which something is damaged, after an ERROR.
    const std::string& badPack() const { return badPack_; }
    // What the files and folders of a pack take up on a disk, after COMPLETE. Its own figures may say anything.
    int64_t room(const ZipFile& pack) const { return room_.at(pack.file()); }

private:
    struct Batch;
    void plan();
    void startBatch(size_t chain);
    void finishBatch(size_t chain, const Batch& batch);
    void fail(const std::string& pack, const std::string& text);

    std::vector<Ref<ZipFile>> packs_;
    std::vector<std::shared_ptr<Batch>> batches_;  // still to be tested, the largest last
    int running_ = 0;
    int64_t done_ = 0, total_ = 0;
    std::string badPack_;
    std::map<std::string, int64_t> room_;  // by the paths of the packs
    std::vector<Loop::Ticket> tickets_;
    Ref<Object> alive_;
};

}  // namespace game
