/*
 * Reads the packed bytes of an entry in pieces of up to 128 KiB, inflates them if the entry is
 * compressed, and passes the results on. `next` pulls data from the archive, and `pass` adds each
 * piece to the running checksum before the receiver gets it. The comparison comes after the last
 * piece, so the receiver has already had all the data when a mismatch throws.
 */
#include "game/zip/EntryStream.h"

#include <zlib.h>

#include <algorithm>
#include <memory>

#include "game/zip/ZipReader.h"

namespace game {

using namespace stage;

namespace {
constexpr int64_t pieceSize = 128 * 1024;
constexpr uint64_t largestFile = 1u << 30;

void inflateTo(const ZipEntry& entry, const std::function<Bytes()>& next, const std::function<void(ByteView)>& take) {
    z_stream stream = {};
    // The negative window size makes zlib expect raw deflate data, without a zlib header or
    // trailer.
    if (inflateInit2(&stream, -MAX_WBITS) != Z_OK) throw Error("out of memory");
    std::unique_ptr<z_stream, int (*)(z_stream*)> ended(&stream, inflateEnd);
    Bytes packed, piece(pieceSize);
    for (int status = Z_OK; status != Z_STREAM_END;) {
        // next_in points into `packed`, so that is replaced only once all its input is used up.
        if (stream.avail_in == 0) {
            packed = next();
            stream.next_in = packed.data();
            stream.avail_in = static_cast<uInt>(packed.size());
        }
        stream.next_out = piece.data();
        stream.avail_out = static_cast<uInt>(piece.size());
        status = inflate(&stream, Z_NO_FLUSH);
        if (status != Z_OK && status != Z_STREAM_END) throw Error(entry.name + " is damaged");
        if (stream.total_out > largestFile) throw Error(entry.name + " is too large");
        take(ByteView(piece).first(piece.size() - stream.avail_out));
    }
}
}  // namespace

void streamEntry(const files::OpenFile& archive, const ZipEntry& entry, const std::function<void(ByteView)>& take) {
    uLong checksum = crc32(0, nullptr, 0);
    auto pass = [&](ByteView piece) {
        checksum = crc32_z(checksum, piece.data(), piece.size());
        take(piece);
    };
    int64_t at = dataOffsetIn(archive, entry), left = entry.size;
    auto next = [&] {
        const int64_t size = std::min(left, pieceSize);
        if (size == 0) throw Error(entry.name + " is damaged");
        at += size;
        left -= size;
        return archive.read(at - size, size);
    };
    if (entry.compress != 0 && entry.size > 0)
        inflateTo(entry, next, pass);
    else
        while (left > 0) pass(next());
    if (checksum != entry.crc) throw Error(entry.name + " is damaged");
}

}  // namespace game
