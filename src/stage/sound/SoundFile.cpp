/*
 * Turns the bytes of an MP3, Ogg Vorbis or WAV file into the 16-bit stereo samples that the mixer
 * plays. readSound() picks a reader by the first bytes of the file; the reader announces a format
 * with Samples::setFormat() before it hands over decoded bytes with add(), and finish() gives the
 * result. Samples converts in two steps: an SDL stream changes sample type and channels at the
 * file's own rate, then join() changes the rate in long parts. What can't be read, is empty or
 * grows too long ends in an Error.
 */
#include "stage/sound/SoundFile.h"

#include <SDL.h>
#include <mpg123.h>

#include <algorithm>
#include <array>
#include <memory>
#include <string>
#include <utility>

#include "stage/base/Error.h"
#include "stage/sound/VorbisFile.h"

namespace stage {

namespace {
// Five minutes, or 50 megabytes.
constexpr size_t mostSamples = 5 * 60 * size_t(samples::rate) * samples::frameSize;
constexpr size_t pieceSize = 64 * 1024;
constexpr int64_t lowestRate = 1000, highestRate = 192000;
constexpr size_t partSeconds = 12;

using Piece = std::array<uint8_t, pieceSize>;

[[noreturn]] void damaged(const std::string& reason) { throw Error("the sound is damaged: " + reason); }

// Turns what a decoder gives into the mixer's samples, and ends it when it gives too much. What a file says about its
// length may be wrong.
class Samples {
public:
    // What comes from now on; it may change within a file.
    void setFormat(SDL_AudioFormat format, int64_t channels, int64_t rate) {
        // What is left of the earlier format must be converted at its own rate, so this comes
        // before `stream_` and `rate_` change. The first time there is no stream and nothing
        // happens.
        flush();
        if (channels < 1 || channels > 8 || rate < lowestRate || rate > highestRate) damaged("nobody can play it");
        // The rate is the same on both sides: the stream changes only the sample type and the
        // number of channels, and join() does the rest.
        stream_.reset(SDL_NewAudioStream(format, static_cast<uint8_t>(channels), static_cast<int>(rate), AUDIO_S16SYS,
                                         samples::channels, static_cast<int>(rate)));
        if (!stream_) damaged(SDL_GetError());
        rate_ = static_cast<int>(rate);
    }
    void add(ByteView decoded) {
        if (!stream_ || SDL_AudioStreamPut(stream_.get(), decoded.data(), static_cast<int>(decoded.size())) != 0)
            damaged(SDL_GetError());
        take();
    }
    Bytes finish() {
        flush();
        if (all_.size() < samples::frameSize) damaged("it is empty");
        all_.shrink_to_fit();
        return std::move(all_);
    }

private:
    // In bytes.
    static constexpr size_t second(int rate) { return static_cast<size_t>(rate) * samples::frameSize; }

    void flush() {
        if (!stream_) return;
        SDL_AudioStreamFlush(stream_.get());
        take();
        if (!waiting_.empty()) join(waiting_.size(), true);
    }
    void take() {
        const auto ready = static_cast<size_t>(SDL_AudioStreamAvailable(stream_.get()));
        const size_t before = waiting_.size();
        waiting_.resize(before + ready);
        // With 25 seconds waiting, the first part covers 0 to 12 and gives 0 to 11, the second
        // covers 10 to 22 and gives 11 to 21; 20 to 25 stays, of which flush() adds 21 to 25.
        SDL_AudioStreamGet(stream_.get(), waiting_.data() + before, static_cast<int>(ready));
        while (waiting_.size() > partSeconds * second(rate_)) join(partSeconds * second(rate_), false);
    }
    // SDL loses its place between two parts when it changes the rate. So they are long and overlap by two seconds; in
    // the middle of these, at a whole second, both rates have a sample, and there they are joined.
    void join(size_t size, bool last) {
        ByteView part = changed(size);
        if (!last) part = part.first((partSeconds - 1) * second(samples::rate));
        if (goesOn_) part = part.subspan(second(samples::rate));
        if (all_.size() + part.size() > mostSamples) throw Error("the sound is too long");
        all_.insert(all_.end(), part.begin(), part.end());
        const size_t done = last ? size : (partSeconds - 2) * second(rate_);
        waiting_.erase(waiting_.begin(), waiting_.begin() + static_cast<ptrdiff_t>(done));
        goesOn_ = !last;
    }
    // So much of what waits, at the mixer's rate.
    ByteView changed(size_t size) {
        SDL_AudioCVT change;
        if (SDL_BuildAudioCVT(&change, AUDIO_S16SYS, samples::channels, rate_, AUDIO_S16SYS, samples::channels,
                              samples::rate) < 0)
            damaged(SDL_GetError());
        // SDL converts in place and may need `len_mult` times the room on the way. The buffer
        // never shrinks, so later parts use it again, and the view returned is good only until the
        // next call.
        changed_.resize(std::max(changed_.size(), size * static_cast<size_t>(change.len_mult)));
        std::copy_n(waiting_.begin(), size, changed_.begin());
        change.buf = changed_.data();
        change.len = static_cast<int>(size);
        if (SDL_ConvertAudio(&change) != 0) damaged(SDL_GetError());
        return {changed_.data(), static_cast<size_t>(change.len_cvt)};
    }

    std::unique_ptr<SDL_AudioStream, void (*)(SDL_AudioStream*)> stream_{nullptr, SDL_FreeAudioStream};
    int rate_ = 0;
    Bytes waiting_;        // in the mixer's format, but at this rate
    Bytes changed_;        // room for a part
    bool goesOn_ = false;  // the first second of what waits is in `all_`
    Bytes all_;
};

void readMp3(ByteView file, Samples& samples) {
    std::unique_ptr<mpg123_handle, void (*)(mpg123_handle*)> decoder(mpg123_new(nullptr, nullptr), mpg123_delete);
    auto check = [&](int status) {
        if (status != MPG123_OK) damaged(decoder ? mpg123_strerror(decoder.get()) : "no memory");
    };
    check(decoder ? MPG123_OK : MPG123_ERR);
    // It would compare each note about the sound with all others.
    check(mpg123_param(decoder.get(), MPG123_ADD_FLAGS, MPG123_QUIET | MPG123_SKIP_ID3V2, 0));
    // The output formats are cleared and then only 16-bit ones allowed, at the rates the library
    // lists, so that the AUDIO_S16SYS given to setFormat() holds.
    check(mpg123_format_none(decoder.get()));
    const long* rates;
    size_t count;
    mpg123_rates(&rates, &count);
    for (size_t i = 0; i < count; ++i)
        check(mpg123_format(decoder.get(), rates[i], MPG123_MONO | MPG123_STEREO, MPG123_ENC_SIGNED_16));
    check(mpg123_open_feed(decoder.get()));
    check(mpg123_feed(decoder.get(), file.data(), file.size()));

    auto piece = std::make_unique<Piece>();
    // The whole file was fed at once, so another status than these two means its end or a broken
    // place. Neither throws here: what was decoded so far is kept, and finish() refuses it if that
    // is nothing.
    for (int status = MPG123_OK; status == MPG123_OK || status == MPG123_NEW_FORMAT;) {
        size_t size = 0;
        status = mpg123_read(decoder.get(), piece->data(), piece->size(), &size);
        if (size > 0) samples.add(ByteView(*piece).first(size));
        if (status != MPG123_NEW_FORMAT) continue;
        long rate;
        int channels, encoding;
        check(mpg123_getformat(decoder.get(), &rate, &channels, &encoding));
        samples.setFormat(AUDIO_S16SYS, channels, rate);
    }
}

void readOgg(ByteView file, Samples& samples) {
    VorbisFile({.onFormat = [&](int channels, long rate) { samples.setFormat(AUDIO_S16SYS, channels, rate); },
                .onSamples = [&](ByteView part) { samples.add(part); }})
        .read(file);
}

void readWav(ByteView file, Samples& samples) {
    SDL_AudioSpec about;
    uint8_t* decoded = nullptr;
    uint32_t size = 0;
    SDL_RWops* source = SDL_RWFromConstMem(file.data(), static_cast<int>(file.size()));
    if (!SDL_LoadWAV_RW(source, 1, &about, &decoded, &size)) damaged(SDL_GetError());
    std::unique_ptr<uint8_t, void (*)(uint8_t*)> freed(decoded, SDL_FreeWAV);
    // This has to come before the division below: it refuses 0 channels, which would make `frame`
    // 0.
    samples.setFormat(about.format, about.channels, about.freq);
    // Pieces hold whole frames. With six channels of 16 bits a frame has 12 bytes, and 65536 is
    // cut to 65532; bytes behind the last whole frame are dropped.
    const size_t frame = SDL_AUDIO_BITSIZE(about.format) / 8 * about.channels, whole = pieceSize / frame * frame;
    for (ByteView rest(decoded, size / frame * frame); !rest.empty(); rest = rest.subspan(std::min(whole, rest.size())))
        samples.add(rest.first(std::min(whole, rest.size())));
}

auto readerFor(ByteView file) {
    const std::string_view text = textOf(file);
    if (text.starts_with("RIFF")) return readWav;
    if (text.starts_with("OggS")) return readOgg;
    // An MP3 frame begins with eleven set bits: 0xff 0xfb passes, as 0xfb & 0xe0 is 0xe0. The size
    // is asked first, since a file may have one byte or none.
    const bool frame = file.size() > 1 && file[0] == 0xff && (file[1] & 0xe0) == 0xe0;
    return frame || text.starts_with("ID3") ? readMp3 : nullptr;
}
}  // namespace

Bytes readSound(ByteView file) {
    const auto read = readerFor(file);
    if (!read) throw Error("no sound of a known format");
    if (file.size() > mostSoundBytes) throw Error("the sound is too large");
    Samples samples;
    read(file, samples);
    return samples.finish();
}

}  // namespace stage
