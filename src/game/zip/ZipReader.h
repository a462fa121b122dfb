#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "game/zip/ZipEntry.h"
#include "stage/base/Bytes.h"

namespace game {

constexpr size_t largestInMemory = 128 << 20;

// Reads a zip archive: plain and deflated files, without encryption, in one part of less than 4 GB.
class ZipReader : public stage::Object {
public:
    // The files in the archive's order, without its folders; empty when it cannot be read.
    const std::vector<ZipEntry>& entries();
    // Why the archive could not be listed; empty when it could.
    const std::string& problem();
    int64_t compressSize();
    int64_t sourceSize();

    // An Error when the bytes are missing, can't be unpacked or become more than `most`; they are not compared with the
    // checksum.
    stage::Bytes getEntryData(const ZipEntry& entry, size_t most = largestInMemory) const;
    // Where the entry's stored bytes begin.
    int64_t dataOffset(const ZipEntry& entry) const;
    // Compares the first, last and middle file with their checksums. Fast leaves out large packed ones.
    bool validate(bool fast);

    static uint32_t getCRCValue(stage::ByteView bytes);

protected:
    explicit ZipReader(int pkg) : pkg_(pkg) {}

    // The archive's bytes; open for as long as this lives.
    struct Source {
        virtual ~Source() = default;
        virtual int64_t size() = 0;
        virtual stage::Bytes read(int64_t offset, int64_t size) = 0;
    };
    virtual std::unique_ptr<Source> open() const = 0;

private:
    void list();
    void readDirectory(Source& source);
    void refuseSharedBytes(int64_t end) const;

    int pkg_;
    bool listed_ = false;
    std::string problem_;
    std::vector<ZipEntry> entries_;
    int64_t compressSize_ = 0, sourceSize_ = 0;
    std::optional<bool> valid_;
};

// The length of the header in front of an entry's stored bytes, from its first bytes. Only there it stands.
constexpr int64_t entryHeaderSize = 30;
int64_t entryHeaderLength(const ZipEntry& entry, stage::ByteView start);

// The same as ZipReader::dataOffset, from an archive that is open already.
template <class Source>
int64_t dataOffsetIn(Source& archive, const ZipEntry& entry) {
    return entry.offset + entryHeaderLength(entry, archive.read(entry.offset, entryHeaderSize));
}

// The contents of an entry from its stored bytes; an Error when they become more than `most`.
stage::Bytes unpack(const ZipEntry& entry, stage::Bytes stored, size_t most = largestInMemory);

}  // namespace game
