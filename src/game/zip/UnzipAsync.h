#pragma once
#include <optional>

#include "game/zip/UnzipEngine.h"
#include "stage/files/Files.h"
#include "stage/files/OpenFile.h"

namespace game {

// Unpacks as fast as the disk takes it: reads and unpacks here, and writes several files at once on
// worker threads.
class UnzipAsync : public UnzipEngine {
protected:
    void begin() override;
    void end() override;

private:
    void startUnzipItem();
    void unzipItem();
    void write(const Item& item, Bytes data);
    void rewrite(const Item& item, const std::string& failure);
    void finish(const Item& item);

    size_t nextItem_ = 0, written_ = 0;
    int started_ = 0;
    int64_t doneSize_ = 0;
    ZipFile* sourcePack_ = nullptr;
    std::optional<files::OpenFile> source_;
    std::vector<Ref<files::Job>> jobs_;
};

}  // namespace game
