#pragma once
#include <memory>

#include "game/zip/UnzipEngine.h"
#include "stage/files/OpenFile.h"
#include "stage/loop/Loop.h"

namespace game {

// Unpacks as fast as the device can, on worker threads: several batches of files at once.
class UnzipAsync : public UnzipEngine {
protected:
    void begin() override;
    void end() override;

private:
    struct Batch;
    struct Run;

    static bool othersAtWork();

    void startChain();
    void startBatch(int chain);
    void finishBatch(const Batch& batch);
    void stop(const Failure& failure);
    bool rewrite(const Item& item, const Failure& failure);

    size_t nextItem_ = 0, written_ = 0;
    int chains_ = 0;
    int64_t doneSize_ = 0;
    ZipFile* sourcePack_ = nullptr;
    std::shared_ptr<const files::OpenFile> source_;
    std::vector<Loop::Ticket> tickets_;  // one for each chain
    std::shared_ptr<Run> run_;
};

}  // namespace game
