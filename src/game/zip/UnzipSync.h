#pragma once
#include <optional>

#include "game/zip/UnzipEngine.h"
#include "stage/files/NewFile.h"

namespace game {

// Unpacks in small slices on the frames, so that a phone goes on drawing. Large files are read and
// written over several frames; only unpacking one takes place at once.
class UnzipSync : public UnzipEngine {
protected:
    void begin() override;
    void end() override;

private:
    struct File {
        const ZipEntry* entry = nullptr;
        const ZipFile* pack = nullptr;
        int64_t start = 0;  // of its bytes in the pack
        Bytes data;
        size_t done = 0;  // of the data, while it is read or written in pieces
    };

    void run();
    void read();
    bool enoughWaits() const;
    void write();
    void readPart(int64_t size);
    void writePart(size_t size);
    void openSource();
    void openTarget();
    void queue(File file);

    size_t nextItem_ = 0, written_ = 0;
    int64_t totalSize_ = 0, doneSize_ = 0;
    ZipFile* sourcePack_ = nullptr;
    std::optional<files::OpenFile> source_;
    std::optional<files::NewFile> output_;
    std::string folder_;            // the one made last
    std::vector<File> writeQueue_;  // the latest is written first
    std::optional<File> reading_, writing_;
};

}  // namespace game
