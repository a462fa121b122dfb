#include "stage/sound/VorbisFile.h"

#include <vorbis/codec.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <memory>
#include <optional>
#include <vector>

#include "stage/base/Error.h"

namespace stage {

namespace {
constexpr int64_t mostCodes = 50'000, mostValues = 1'000'000;  // several times what encoders write
constexpr int headers = 3;

// The largest number that is at most `limit` when it is raised to that power.
int64_t root(int64_t limit, int64_t power) {
    auto fits = [&](int64_t number) {
        int64_t result = 1;
        for (int64_t i = 0; i < power && result <= limit; ++i) result *= number;
        return result <= limit;
    };
    int64_t found = 0;
    while (fits(found + 1)) ++found;
    return found;
}

// A few bytes can announce millions of codes, for which the decoder takes memory on its stack. What is wrong with the
// code books otherwise is left to it.
void checkCodeBooks(const ogg_packet& setup) {
    oggpack_buffer bits;
    oggpack_readinit(&bits, setup.packet, static_cast<int>(setup.bytes));
    auto read = [&](int size) -> int64_t { return oggpack_read(&bits, size); };  // -1 behind the end
    oggpack_adv(&bits, 7 * 8);
    int64_t codes = 0, values = 0;
    for (int64_t books = read(8) + 1; books > 0; --books) {
        oggpack_adv(&bits, 24);
        const int64_t dimensions = read(16), entries = read(24);
        if (dimensions <= 0 || entries <= 0) return;
        codes += entries;
        values += entries * dimensions;
        if (codes > mostCodes || values > mostValues) throw Error("the sound has too many codes");
        if (read(1) != 0) {  // how many there are of each length
            read(5);
            for (int64_t known = 0, more = 0; known < entries; known += more)
                if ((more = read(std::bit_width(static_cast<uint32_t>(entries - known)))) < 0) return;
        } else {
            const bool marked = read(1) != 0;
            for (int64_t i = 0; i < entries; ++i)
                if (!marked || read(1) != 0) read(5);
        }
        const int64_t mapping = read(4);
        if (mapping == 0) continue;
        oggpack_adv(&bits, 2 * 32);
        const int64_t size = read(4) + 1, count = mapping == 1 ? root(entries, dimensions) : entries * dimensions;
        if (count * size > setup.bytes * 8) return;
        oggpack_adv(&bits, static_cast<int>(1 + count * size));
    }
}

class Stream {
public:
    Stream(const VorbisFile& heard, int number) : heard_(heard) {
        ogg_stream_init(&packets_, number);
        vorbis_info_init(&info_);
        vorbis_comment_init(&comment_);
    }
    Stream(const Stream&) = delete;
    ~Stream() {
        if (plays()) {
            vorbis_block_clear(&block_);
            vorbis_dsp_clear(&decoder_);
        }
        vorbis_comment_clear(&comment_);
        vorbis_info_clear(&info_);
        ogg_stream_clear(&packets_);
    }

    bool plays() const { return headers_ == headers; }
    // Its own pages only. False when it can't go on.
    bool read(ogg_page& page) {
        ogg_stream_pagein(&packets_, &page);
        ogg_packet packet;
        for (int found; (found = ogg_stream_packetout(&packets_, &packet)) != 0;) {
            if (found < 0) continue;  // a hole
            if (plays())
                decode(packet);
            else if (!readHeader(packet))
                return false;
        }
        return true;
    }

private:
    bool readHeader(ogg_packet& packet) {
        if (headers_ + 1 == headers) checkCodeBooks(packet);
        if (vorbis_synthesis_headerin(&info_, &comment_, &packet) != 0) return false;
        if (headers_ + 1 == headers) {
            heard_.onFormat(info_.channels, info_.rate);
            if (vorbis_synthesis_init(&decoder_, &info_) != 0) return false;
            vorbis_block_init(&decoder_, &block_);
        }
        ++headers_;
        return true;
    }
    void decode(ogg_packet& packet) {
        if (vorbis_synthesis(&block_, &packet) == 0) vorbis_synthesis_blockin(&decoder_, &block_);
        float** channels = nullptr;
        const int count = vorbis_synthesis_pcmout(&decoder_, &channels);
        if (count <= 0) return;
        samples_.resize(static_cast<size_t>(count) * static_cast<size_t>(info_.channels));
        int16_t* to = samples_.data();
        for (int i = 0; i < count; ++i)
            for (int channel = 0; channel < info_.channels; ++channel)
                *to++ = static_cast<int16_t>(std::lrint(std::clamp(channels[channel][i] * 32768.f, -32768.f, 32767.f)));
        vorbis_synthesis_read(&decoder_, count);
        heard_.onSamples({reinterpret_cast<const uint8_t*>(samples_.data()), samples_.size() * sizeof(int16_t)});
    }

    const VorbisFile& heard_;
    ogg_stream_state packets_;
    vorbis_info info_;
    vorbis_comment comment_;
    vorbis_dsp_state decoder_;
    vorbis_block block_;
    int headers_ = 0;  // that were read
    std::vector<int16_t> samples_;
};
}  // namespace

void VorbisFile::read(ByteView file) const {
    ogg_sync_state pages;
    ogg_sync_init(&pages);
    std::unique_ptr<ogg_sync_state, int (*)(ogg_sync_state*)> cleared(&pages, ogg_sync_clear);
    char* const copy = ogg_sync_buffer(&pages, static_cast<long>(file.size()));
    if (!copy) throw Error("no memory for a sound");
    std::copy(file.begin(), file.end(), copy);
    ogg_sync_wrote(&pages, static_cast<long>(file.size()));

    std::optional<Stream> stream;
    ogg_page page;
    for (int found; (found = ogg_sync_pageout(&pages, &page)) != 0;) {
        if (found < 0) continue;  // bytes between the pages
        // Streams of other kinds may be woven in.
        const bool begins =
            ogg_page_bos(&page) && textOf({page.body, static_cast<size_t>(page.body_len)}).starts_with("\1vorbis");
        if (begins && (!stream || stream->plays())) stream.emplace(*this, ogg_page_serialno(&page));
        if (stream && !stream->read(page)) return;
    }
}

}  // namespace stage
