/*
 * Unpacks a zlib stream into a buffer that starts small and doubles until the stream ends, with
 * the caller's limit as a ceiling beyond which it throws an Error.
 */
#include "game/zip/Zlib.h"

#include <zlib.h>

#include <algorithm>
#include <limits>
#include <memory>

#include "stage/base/Error.h"

namespace game {

using namespace stage;

Bytes inflated(ByteView packed, size_t limit) {
    if (packed.size() > std::numeric_limits<uInt>::max()) throw Error("the packed data is too large");
    z_stream stream = {};
    if (inflateInit(&stream) != Z_OK) throw Error("out of memory");
    std::unique_ptr<z_stream, int (*)(z_stream*)> ended(&stream, inflateEnd);
    stream.next_in = const_cast<Bytef*>(packed.data());
    stream.avail_in = static_cast<uInt>(packed.size());

    // One byte to spare lets the end be seen at once.
    Bytes result(std::min(packed.size() * 4, limit) + 1);
    // With 10 packed bytes and a limit of 100 the buffer is 41, 82, then 101 bytes long; the 101st
    // byte tells too much data from exactly enough.
    while (true) {
        stream.next_out = result.data() + stream.total_out;
        stream.avail_out = static_cast<uInt>(result.size() - stream.total_out);
        int status = inflate(&stream, Z_FINISH);
        if (stream.total_out > limit) throw Error("the packed data is too large");
        if (status == Z_STREAM_END) break;
        // Room left over without the end means that the input ran out early.
        if (stream.avail_out > 0 || (status != Z_OK && status != Z_BUF_ERROR))
            throw Error("the packed data is damaged");
        result.resize(std::min(result.size() * 2, limit + 1));
    }
    result.resize(stream.total_out);
    return result;
}

}  // namespace game
