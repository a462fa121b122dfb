/*
 * Lists a zip archive and unpacks its entries. The getters go through list(), which reads the
 * directory on first use and keeps either the entries or a problem. readDirectory() finds the
 * closing record at the archive's tail, walks the directory before it and refuses entries that
 * overlap. For contents, the entry's own header tells where the stored bytes begin, and unpack()
 * inflates them. Subclasses supply the bytes through open().
 */
#include "game/zip/ZipReader.h"

#include <zlib.h>

#include <algorithm>
#include <limits>

namespace game {

using namespace stage;

namespace {
constexpr size_t endSize = 22, centralSize = 46;
constexpr int64_t longestComment = 0xFFFF;
constexpr size_t uncountedFiles = 0xFFFF;  // so many or more
constexpr uint32_t centralMark = 0x02014b50;

// Lowest byte first: 50 4b 01 02 gives 0x02014b50. The caller makes sure that at + width lies
// within the bytes.
uint32_t number(ByteView bytes, size_t at, int width) {
    uint32_t value = 0;
    for (int i = 0; i < width; ++i) value |= static_cast<uint32_t>(bytes[at + i]) << (8 * i);
    return value;
}

// The record that closes the archive. A comment of any length may stand behind it.
std::optional<size_t> findEnd(ByteView tail) {
    // Goes backwards from the last place where a record fits, so the tail must have at least
    // endSize bytes; with just 22, only place 0 is tried. The comment's length must lead exactly
    // to the end, which rules out most chance matches of the mark.
    for (size_t at = tail.size() - endSize + 1; at-- > 0;)
        if (number(tail, at, 4) == 0x06054b50 && at + endSize + number(tail, at + 20, 2) == tail.size()) return at;
    return {};
}
}  // namespace

const std::vector<ZipEntry>& ZipReader::entries() {
    list();
    return entries_;
}

const std::string& ZipReader::problem() {
    list();
    return problem_;
}

int64_t ZipReader::compressSize() {
    list();
    return compressSize_;
}

int64_t ZipReader::sourceSize() {
    list();
    return sourceSize_;
}

void ZipReader::list() {
    // Set before reading, so a failure is not tried again: problem_ stays, and the sizes stay 0.
    if (std::exchange(listed_, true)) return;
    try {
        readDirectory(*open());
        for (const ZipEntry& entry : entries_) {
            compressSize_ += entry.size;
            sourceSize_ += entry.sourceSize;
        }
    } catch (const std::exception& error) {
        problem_ = error.what();
        // Drops what was listed before the failure, so that a damaged archive shows no entries.
        entries_.clear();
    }
}

void ZipReader::readDirectory(Source& source) {
    int64_t length = source.size();
    if (length < static_cast<int64_t>(endSize)) throw Error("this is no zip archive");
    int64_t tailSize = endSize;
    // Enough for an archive without a comment. Otherwise up to 22 + 65535 = 65557 bytes are read
    // and searched.
    Bytes tail = source.read(length - tailSize, tailSize);
    std::optional<size_t> end = findEnd(tail);
    if (!end) {
        tailSize = std::min<int64_t>(length, endSize + longestComment);
        tail = source.read(length - tailSize, tailSize);
        end = findEnd(tail);
    }
    if (!end) throw Error("this is no zip archive");

    const size_t count = number(tail, *end + 10, 2);
    // stop is where the closing record begins: in an archive of 1000 bytes without a comment, 1000
    // - 22 + 0 = 978. The directory is read from start up to there.
    int64_t start = number(tail, *end + 16, 4), stop = length - tailSize + static_cast<int64_t>(*end);
    if (start > stop) throw Error("the archive's directory is damaged");
    Bytes directory = source.read(start, stop - start);
    // A record takes at least 46 bytes, so 460 bytes of directory reserve room for ten entries at
    // most, whatever the count says.
    entries_.reserve(std::min(count, directory.size() / centralSize));
    size_t at = 0;
    for (size_t i = 0; i < count; ++i) {
        if (at + centralSize > directory.size() || number(directory, at, 4) != centralMark)
            throw Error("the archive's directory is damaged");
        size_t nameLength = number(directory, at + 28, 2);
        // Name, extra field and comment follow the fixed part: a name of 5 bytes and nothing else
        // puts the next record 51 bytes on.
        size_t next = at + centralSize + nameLength + number(directory, at + 30, 2) + number(directory, at + 32, 2);
        if (next > directory.size()) throw Error("the archive's directory is damaged");
        std::string name(textOf(ByteView(directory).subspan(at + centralSize, nameLength)));
        // A name that ends in a slash is a folder and gets no entry. In the others "\" becomes
        // "/", so that later steps meet one separator only.
        if (!name.ends_with('/') && !name.ends_with('\\')) {
            std::replace(name.begin(), name.end(), '\\', '/');
            entries_.push_back({.pkg = pkg_,
                                .name = std::move(name),
                                .offset = number(directory, at + 42, 4),
                                .size = number(directory, at + 20, 4),
                                .sourceSize = number(directory, at + 24, 4),
                                .compress = static_cast<int>(number(directory, at + 10, 2)),
                                .crc = number(directory, at + 16, 4)});
        }
        at = next;
    }

    // The count has two bytes, so 65535 is accepted only if the records use up the whole
    // directory; bytes left over mean more files.
    if (count == uncountedFiles && at < directory.size()) throw Error("the archive has too many files");
    refuseSharedBytes(start);
}

// Entries that lie over each other would let a small archive grow without bounds.
void ZipReader::refuseSharedBytes(int64_t end) const {
    std::vector<const ZipEntry*> order;
    order.reserve(entries_.size());
    for (const ZipEntry& entry : entries_) order.push_back(&entry);
    std::sort(order.begin(), order.end(), [](auto* a, auto* b) { return a->offset > b->offset; });
    // Goes from the last entry to the first, and each must end by the start of the one before it
    // in this order, the first by the directory. Two entries at the same offset fail too, as the
    // header alone has a length.
    for (const ZipEntry* entry : order) {
        if (entry->offset + entryHeaderSize + entry->size > end) throw Error(entry->name + " lies over other bytes");
        end = entry->offset;
    }
}

// The header in front of the data has its own lengths for name and extra field, which may differ
// from the directory's. start must hold the fixed part, up to byte 30.
int64_t entryHeaderLength(const ZipEntry& entry, ByteView start) {
    if (number(start, 0, 4) != 0x04034b50) throw Error(entry.name + " is not where the archive says");
    return entryHeaderSize + number(start, 26, 2) + number(start, 28, 2);
}

int64_t ZipReader::dataOffset(const ZipEntry& entry) const { return dataOffsetIn(*open(), entry); }

// One source serves both the header and the data. The checksum is not compared here; that is up to
// the caller.
Bytes ZipReader::getEntryData(const ZipEntry& entry, size_t most) const {
    if (entry.size == 0) return {};
    std::unique_ptr<Source> source = open();
    return unpack(entry, source->read(dataOffsetIn(*source, entry), entry.size), most);
}

bool ZipReader::validate(bool fast) {
    if (valid_) return *valid_;
    size_t count = entries().size();
    if (count == 0) return *(valid_ = false);
    // Samples the first, last and middle entry: of 10 entries 0, 9 and 5, of a single one just 0.
    std::vector<size_t> tested = {0};
    for (size_t index : {count - 1, count / 2})
        if (std::find(tested.begin(), tested.end(), index) == tested.end()) tested.push_back(index);
    for (size_t index : tested) {
        const ZipEntry& entry = entries_[index];
        if (fast && entry.compress != 0 && entry.size > 300000) continue;
        try {
            if (getCRCValue(getEntryData(entry)) != entry.crc) return *(valid_ = false);
        } catch (const std::exception&) {
            return false;  // it may be readable the next time
        }
    }
    return *(valid_ = true);
}

uint32_t ZipReader::getCRCValue(ByteView bytes) {
    return static_cast<uint32_t>(crc32_z(0, bytes.data(), bytes.size()));
}

Bytes unpack(const ZipEntry& entry, Bytes stored, size_t most) {
    if (entry.compress == 0 || stored.empty()) return stored;
    // zlib counts its input in a uInt; a larger size would be cut off by the cast below.
    if (stored.size() > std::numeric_limits<uInt>::max()) throw Error(entry.name + " is too large");
    z_stream stream = {};
    // The negative window size means raw deflate data, as zip stores it, without zlib's header and
    // checksum.
    if (inflateInit2(&stream, -MAX_WBITS) != Z_OK) throw Error("out of memory");
    // Frees zlib's state on every way out, the throws included.
    std::unique_ptr<z_stream, int (*)(z_stream*)> ended(&stream, inflateEnd);
    stream.next_in = stored.data();
    stream.avail_in = static_cast<uInt>(stored.size());

    // Deflated bytes grow by no more than 1032 times, whatever the archive claims. One byte to spare
    // lets the end be seen at once.
    size_t expected = std::min<size_t>(entry.sourceSize, stored.size() * 1032) + 1;
    Bytes result(std::min(expected, most));
    while (true) {
        // Worked out anew on each round, as resize() may have moved the bytes.
        stream.next_out = result.data() + stream.total_out;
        stream.avail_out = static_cast<uInt>(result.size() - stream.total_out);
        int status = inflate(&stream, Z_FINISH);
        if (status == Z_STREAM_END) break;
        // A full buffer only asks for more room. Room left without the end of the stream means
        // that the input is cut short or broken.
        if (stream.avail_out > 0 || (status != Z_OK && status != Z_BUF_ERROR)) throw Error(entry.name + " is damaged");
        if (result.size() >= most) throw Error(entry.name + " is too large");
        // If 1000 bytes were claimed but 3000 come, the buffer grows from 1001 to 2002 and 4004
        // and is cut to 3000 at the end, provided most allows it.
        result.resize(std::min(result.size() * 2, most));
    }
    result.resize(stream.total_out);
    return result;
}

}  // namespace game
