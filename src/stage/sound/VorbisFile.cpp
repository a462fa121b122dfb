#include "stage/sound/VorbisFile.h"

#include <vorbis/codec.h>

#include <algorithm>
#include <array>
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

// Reads the setup of a stream before the decoder does, and refuses what no encoder writes: a few bytes can announce
// millions of codes, for which the decoder takes memory on its stack, or a hundred times more work for each block.
class Setup {
public:
    explicit Setup(const ogg_packet& packet) {
        oggpack_readinit(&bits_, packet.packet, static_cast<int>(packet.bytes));
        skip(7 * 8);
    }
    void check(int channels) {
        checkCodeBooks();
        skip(16 * count(6));  // transforms, all of one kind
        for (int64_t left = count(6); left > 0; --left) checkFloor();
        for (int64_t left = count(6); left > 0; --left) checkResidue();
        for (int64_t left = count(6); left > 0; --left) checkMapping(channels);
    }

private:
    int64_t read(int size) {
        const int64_t value = oggpack_read(&bits_, size);
        if (value < 0) throw Error("the sound is damaged: its setup is too short");
        return value;
    }
    int64_t count(int size) { return read(size) + 1; }
    void skip(int64_t size) { oggpack_adv(&bits_, static_cast<int>(size)); }
    void addValues(int64_t values) {
        values_ += values;
        if (values_ > mostValues) throw Error("the sound has too many codes");
    }

    void checkCodeBooks() {
        int64_t codes = 0;
        for (int64_t books = count(8); books > 0; --books) {
            skip(24);
            const int64_t dimensions = read(16), entries = read(24);
            if (dimensions == 0 || entries == 0) throw Error("the sound is damaged: it has an empty code book");
            codes += entries;
            if (codes > mostCodes) throw Error("the sound has too many codes");
            bookValues_.push_back(entries * dimensions);
            addValues(bookValues_.back());
            if (read(1) != 0) {  // how many there are of each length
                read(5);
                for (int64_t known = 0; known < entries;)
                    known += read(std::bit_width(static_cast<uint32_t>(entries - known)));
            } else {
                const bool marked = read(1) != 0;
                for (int64_t i = 0; i < entries; ++i)
                    if (!marked || read(1) != 0) read(5);
            }
            const int64_t mapping = read(4);
            if (mapping == 0) continue;
            skip(2 * 32);
            const int64_t size = count(4), numbers = mapping == 1 ? root(entries, dimensions) : entries * dimensions;
            skip(1 + numbers * size);
        }
    }
    void checkFloor() {
        if (read(16) != 1) throw Error("the sound has floors of the first kind, which take too long");
        std::vector<size_t> parts(static_cast<size_t>(read(5)));
        size_t kinds = 0;
        for (size_t& part : parts) {
            part = static_cast<size_t>(read(4));
            kinds = std::max(kinds, part + 1);
        }
        std::array<int64_t, 16> points{};
        for (size_t i = 0; i < kinds; ++i) {
            points[i] = count(3);
            const int64_t choices = read(2);
            skip(8 * ((choices > 0 ? 1 : 0) + (1 << choices)));
        }
        skip(2);
        const int64_t size = read(4);
        for (size_t part : parts) skip(points[part] * size);
    }
    void checkResidue() {
        skip(16 + 3 * 24);
        int books = 0;
        const int64_t kinds = count(6);
        // The decoder makes a table of this book's values for each residue that uses it.
        if (const auto book = static_cast<size_t>(read(8)); book < bookValues_.size()) addValues(bookValues_[book]);
        for (int64_t i = 0; i < kinds; ++i) {
            books += std::popcount(static_cast<uint32_t>(read(3)));
            if (read(1) != 0) books += std::popcount(static_cast<uint32_t>(read(5)));
        }
        skip(8 * books);
    }
    void checkMapping(int channels) {
        skip(16);
        const int64_t parts = read(1) != 0 ? count(4) : 1;
        if (read(1) != 0) {
            const int64_t pairs = count(8);
            if (pairs > channels) throw Error("the sound couples its channels too often");
            skip(pairs * 2 * std::bit_width(static_cast<uint32_t>(channels - 1)));
        }
        skip(2 + (parts > 1 ? 4 * channels : 0) + parts * 3 * 8);
    }

    oggpack_buffer bits_;
    int64_t values_ = 0;
    std::vector<int64_t> bookValues_;  // of each code book
};

// What a file may ask of the decoder, in values to compute. A byte can stand for a block of thousands in each channel,
// but where something is heard, encoders write one for less than a hundred. The rest is for silence: five minutes in
// stereo, as long as a sound may be.
class Effort {
public:
    explicit Effort(size_t fileSize) : left_(58'000'000 + 200 * static_cast<int64_t>(fileSize)) {}
    void spend(int64_t values) {
        left_ -= values;
        if (left_ < 0) throw Error("the sound takes too long for its size");
    }

private:
    int64_t left_;
};

class Stream {
public:
    Stream(const VorbisFile& heard, Effort& effort, int number) : heard_(heard), effort_(effort) {
        effort_.spend(mostValues);  // its code books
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
        if (headers_ + 1 == headers) Setup(packet).check(info_.channels);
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
        effort_.spend(std::max(vorbis_packet_blocksize(&info_, &packet), 0L) * info_.channels);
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
    Effort& effort_;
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

    Effort effort(file.size());
    std::optional<Stream> stream;
    ogg_page page;
    for (long found; (found = ogg_sync_pageseek(&pages, &page)) != 0;) {
        if (found < 0) {  // bytes between the pages; what looks like one is summed up before it is refused
            effort.spend(8192);
            continue;
        }
        // Streams of other kinds may be woven in.
        const bool begins =
            ogg_page_bos(&page) && textOf({page.body, static_cast<size_t>(page.body_len)}).starts_with("\1vorbis");
        if (begins && (!stream || stream->plays())) stream.emplace(*this, effort, ogg_page_serialno(&page));
        if (stream && !stream->read(page)) return;
    }
}

}  // namespace stage
