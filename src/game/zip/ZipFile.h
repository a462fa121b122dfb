#pragma once
#include "game/zip/ZipReader.h"

namespace game {

// A zip archive in a file. The file is open only while it is being read.
class ZipFile : public ZipReader {
public:
    explicit ZipFile(std::string file, int pkg = 0) : ZipReader(pkg), file_(std::move(file)) {}

    // The archive's path.
    const std::string& file() const { return file_; }

protected:
    std::unique_ptr<Source> open() const override;

private:
    std::string file_;
};

}  // namespace game
