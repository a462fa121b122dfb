/*
 * Tests packs by unpacking their entries on workers, and adds up the disk space that the files
 * would need. start() leaves the work to a later turn of the loop, where plan() cuts the entries
 * into batches. Three chains then each take a batch, account for it in finishBatch() and take the
 * next. A chain that finds no batch left and none running ends the test; the first damage ends it
 * through fail().
 */
#include "game/zip/PackTest.h"

#include <algorithm>

#include "game/zip/EntryStream.h"

namespace game {

namespace {
constexpr size_t chains = 3;  // one worker stays free for pictures and the like
constexpr int64_t batchSize = 1'000'000;
constexpr int64_t blockSize = 4096;  // a file or folder takes up at least one
}  // namespace

struct PackTest::Batch {
    std::string pack;
    std::vector<ZipEntry> entries;
    int64_t size = 0;  // unpacked, as the pack says
    int64_t room = 0;
    std::string damage;

    // Runs on a worker and writes only to its own batch. An exception becomes text, which
    // finishBatch() turns into an ERROR.
    void work() {
        try {
            const files::OpenFile file(pack, files::OpenFile::For::reading);
            std::string_view before;
            for (const ZipEntry& entry : entries) {
                const std::string_view name = entry.name;
                const auto own = std::mismatch(name.begin(), name.end(), before.begin(), before.end()).first;
                // One block for the entry and one for each folder that the previous name did not
                // share: after "a/b/x", the name "a/c/d/y" has "c/d/y" of its own, so 3 * 4096 =
                // 12288.
                room += (1 + std::count(own, name.end(), '/')) * blockSize;
                streamEntry(file, entry, [this](ByteView piece) { room += static_cast<int64_t>(piece.size()); });
                before = name;
            }
        } catch (const std::exception& error) {
            damage = error.what();
        }
    }
};

void PackTest::start(const std::vector<Ref<ZipFile>>& packs) {
    cancel();
    packs_ = packs;
    running_ = 0;
    done_ = total_ = 0;
    badPack_.clear();
    room_.clear();
    for (const auto& pack : packs_) {
        total_ += pack->sourceSize();
        room_[pack->file()] = 0;
    }
    alive_ = this;
    tickets_.assign(chains, nullptr);
    Loop::inst().later([self = Ref<PackTest>(this), run = packs_] {
        // A cancel(), or a start() with other packs, may have come in between; then this run is
        // dropped.
        if (!self->alive_ || self->packs_ != run) return;
        for (const auto& pack : run)
            if (!pack->problem().empty()) return self->fail(pack->file(), pack->problem());
        self->plan();
        for (size_t chain = 0; chain < chains && self->alive_; ++chain) self->startBatch(chain);
    });
}

void PackTest::cancel() {
    Ref<Object> alive = std::move(alive_);
    tickets_.clear();
    packs_.clear();
    batches_.clear();
}

// A large file that came last would keep one worker busy while the others have nothing to do.
void PackTest::plan() {
    for (const auto& pack : packs_) {
        std::shared_ptr<Batch> batch;
        for (const ZipEntry& entry : pack->entries()) {
            // A batch closes once it has reached the limit, so it may exceed it: of four entries
            // of 400,000 bytes the first three share a batch.
            if (!batch || batch->size >= batchSize) {
                batch = std::make_shared<Batch>();
                batch->pack = pack->file();
                batches_.push_back(batch);
            }
            batch->entries.push_back(entry);
            batch->size += entry.sourceSize;
        }
    }
    std::stable_sort(batches_.begin(), batches_.end(), [](const auto& a, const auto& b) { return a->size < b->size; });
}

void PackTest::startBatch(size_t chain) {
    if (batches_.empty()) {
        if (running_ > 0) return;
        // cancel() gives up the reference that the object holds to itself, so this one must last
        // until the listeners are done. room_ survives cancel() for them.
        Ref<Object> alive(this);
        cancel();
        dispatch(Event::COMPLETE);
        return;
    }
    const std::shared_ptr<Batch> batch = std::move(batches_.back());
    batches_.pop_back();
    ++running_;
    tickets_[chain] =
        Loop::inst().work([batch] { batch->work(); }, [this, chain, batch] { finishBatch(chain, *batch); });
}

void PackTest::finishBatch(size_t chain, const Batch& batch) {
    --running_;
    if (!batch.damage.empty()) return fail(batch.pack, batch.damage);
    done_ += batch.size;
    room_[batch.pack] += batch.room;
    Ref<Object> alive(this);
    dispatch(make<ProgressEvent>(static_cast<double>(done_), static_cast<double>(total_)));
    // A listener of PROGRESS may have called cancel(), which empties alive_.
    if (alive_) startBatch(chain);
}

void PackTest::fail(const std::string& pack, const std::string& text) {
    badPack_ = pack;
    Ref<Object> alive(this);
    cancel();
    dispatch(make<ErrorEvent>(text));
}

}  // namespace game
