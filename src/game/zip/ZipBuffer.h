#pragma once
#include <string_view>

#include "game/zip/ZipReader.h"
#include "stage/base/TextHash.h"

namespace game {

// A zip archive in memory.
class ZipBuffer : public ZipReader {
public:
    explicit ZipBuffer(stage::Bytes bytes, int pkg = 0) : ZipReader(pkg), bytes_(std::move(bytes)) {}

    void createNameIndex();
    // Null for an unknown name, and always before the index was made. Of equal names the last one counts.
    const ZipEntry* getEntryByName(std::string_view name) const;

protected:
    std::unique_ptr<Source> open() const override;

private:
    stage::Bytes bytes_;
    stage::TextMap<const ZipEntry*, std::string_view> nameIndex_;
};

}  // namespace game
