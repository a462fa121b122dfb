/*
 * Serves an archive from bytes_: sources hand out copies of its parts, and an index, made on
 * request, leads from names to entries.
 */
#include "game/zip/ZipBuffer.h"

namespace game {

using namespace stage;

void ZipBuffer::createNameIndex() {
    if (!nameIndex_.empty()) return;
    for (const ZipEntry& entry : entries()) nameIndex_[entry.name] = &entry;
}

const ZipEntry* ZipBuffer::getEntryByName(std::string_view name) const {
    auto found = nameIndex_.find(name);
    return found == nameIndex_.end() ? nullptr : found->second;
}

std::unique_ptr<ZipReader::Source> ZipBuffer::open() const {
    struct MemorySource : Source {
        explicit MemorySource(ByteView bytes) : bytes(bytes) {}
        int64_t size() override { return static_cast<int64_t>(bytes.size()); }
        Bytes read(int64_t offset, int64_t size) override {
            // Subtracting avoids an overflow that offset + size could have: of 100 bytes, 20 from
            // offset 90 are refused, as 20 > 10.
            if (offset < 0 || size < 0 || offset > this->size() || size > this->size() - offset)
                throw Error("the archive ends too early");
            ByteView part = bytes.subspan(static_cast<size_t>(offset), static_cast<size_t>(size));
            return {part.begin(), part.end()};
        }
        ByteView bytes;
    };
    // The source only views bytes_, so it must not outlive this buffer.
    return std::make_unique<MemorySource>(bytes_);
}

}  // namespace game
