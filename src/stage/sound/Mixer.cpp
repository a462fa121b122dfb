#include "stage/sound/Mixer.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <optional>

namespace stage {

namespace {
constexpr int rate = 44100, channels = 2, frameSize = channels * sizeof(int16_t);
constexpr double idleTime = 30000;
// Decoded sounds lie in memory whole, ten megabytes a minute.
constexpr double longest = 15 * 60;
constexpr size_t largest = 64 << 20;

Mix_MusicType typeOf(ByteView bytes) {
    std::string_view text = textOf(bytes);
    if (text.starts_with("RIFF")) return MUS_WAV;
    if (text.starts_with("OggS")) return MUS_OGG;
    bool frame = bytes.size() > 1 && bytes[0] == 0xff && (bytes[1] & 0xe0) == 0xe0;
    return frame || text.starts_with("ID3") ? MUS_MP3 : MUS_NONE;
}

// The seconds that a WAV file lasts at most; none when it does not say what its samples are. The libraries divide by
// that, wherever it stands, and do not agree on whether parts of odd length are followed by a byte that fills them up.
std::optional<double> mostSeconds(ByteView wav) {
    constexpr uint32_t mostChannels = 8;
    auto number = [&](size_t at, int size) {
        uint32_t value = 0;
        for (int i = size; i-- > 0;) value = value << 8 | wav[at + static_cast<size_t>(i)];
        return value;
    };
    std::optional<double> seconds;
    for (uint32_t filled : {0, 1})
        for (size_t at = 12; at + 24 <= wav.size();
             at += 8 + size_t(number(at + 4, 4)) + (number(at + 4, 1) & filled)) {
            if (textOf(wav.subspan(at, 4)) != "fmt ") continue;
            const uint32_t channels = number(at + 10, 2), rate = number(at + 12, 4), bits = number(at + 22, 2);
            if (channels == 0 || channels > mostChannels || rate == 0 || bits < 8) return {};
            seconds = std::max(seconds.value_or(0), static_cast<double>(wav.size()) * 8 / bits / channels / rate);
        }
    return seconds;
}

double clamped(double value, double from, double to) { return value > from ? std::min(value, to) : from; }
}  // namespace

std::shared_ptr<const DecodedSound> DecodedSound::decode(ByteView bytes, std::string& error) {
    auto source = [&] { return SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())); };
    const Mix_MusicType type = typeOf(bytes);
    if (type == MUS_NONE || bytes.size() > largest) {
        error = type == MUS_NONE ? "no sound of a known format" : "the sound is too large";
        return nullptr;
    }
    // A few bytes can announce hours, so the length is read before anything is decoded. Of WAV files it is read here:
    // the library believes them how many loops they have, and reads beyond their end.
    std::optional<double> seconds;
    if (type == MUS_WAV) {
        seconds = mostSeconds(bytes);
        if (!seconds) SDL_SetError("it does not say what its samples are");
    } else if (Mix_Music* probe = Mix_LoadMUSType_RW(source(), type, 1)) {
        seconds = Mix_MusicDuration(probe);
        Mix_FreeMusic(probe);
    }
    Mix_Chunk* chunk = seconds && *seconds <= longest ? Mix_LoadWAV_RW(source(), 1) : nullptr;
    if (chunk && chunk->alen >= frameSize) return std::shared_ptr<const DecodedSound>(new DecodedSound(chunk));
    error = seconds > longest ? "the sound is too long" : std::string("the sound is damaged: ") + SDL_GetError();
    if (chunk) Mix_FreeChunk(chunk);
    return nullptr;
}

DecodedSound::~DecodedSound() { Mix_FreeChunk(chunk_); }

Mix_Chunk DecodedSound::from(double offset) const {
    Uint32 frames = chunk_->alen / frameSize;
    auto skipped = static_cast<Uint32>(clamped(offset * rate / 1000, 0, frames)) * frameSize;
    return {0, chunk_->abuf + skipped, frames * frameSize - skipped, MIX_MAX_VOLUME};
}

double DecodedSound::length(double offset) const { return from(offset).alen / frameSize * 1000.0 / rate; }

std::shared_ptr<void> Mixer::use() {
    if (!open_) open();
    ++users_;
    if (idle_) idle_->stop();
    return std::shared_ptr<void>(this, [](void*) {
        Mixer& mixer = inst();
        if (--mixer.users_ > 0) return;
        if (!mixer.idle_) mixer.idle_ = make<SystemTimer>(idleTime, Delegate<void()>(&mixer, &Mixer::close));
        mixer.idle_->start();
    });
}

void Mixer::open() {
    auto tryToOpen = [] {
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
        if (Mix_OpenAudioDevice(rate, AUDIO_S16SYS, channels, 1024, nullptr, 0) == 0) return true;
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return false;
    };
    // The decoders want an open device, be it one that swallows everything.
    open_ = tryToOpen() || (SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "dummy", SDL_HINT_OVERRIDE) && tryToOpen());
    // Loaded here, since worker threads could load them at the same time.
    Mix_Init(MIX_INIT_MP3 | MIX_INIT_OGG);
    Mix_AllocateChannels(static_cast<int>(voices_.size()));
}

void Mixer::close() {
    idle_->stop();
    if (!open_) return;
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    for (Voice& voice : voices_) voice = {};
    open_ = false;
}

int Mixer::play(const std::shared_ptr<const DecodedSound>& sound, double offset, int repeats, double volume,
                double pan) {
    auto device = use();
    for (int i = 0; i < static_cast<int>(voices_.size()); ++i) {
        Voice& voice = voices_[i];
        if (voice.use || Mix_Playing(i)) continue;
        voice = {sound, std::move(device), sound->from(offset)};
        setVolume(i, volume, pan);
        Mix_PlayChannel(i, &voice.part, std::max(repeats, 0));
        return i;
    }
    return -1;
}

void Mixer::setVolume(int voice, double volume, double pan) {
    if (voice < 0) return;
    Mix_Volume(voice, static_cast<int>(std::lround(clamped(volume, 0, 1) * MIX_MAX_VOLUME)));
    auto side = [](double part) { return static_cast<Uint8>(std::lround(clamped(part, 0, 1) * 255)); };
    Mix_SetPanning(voice, side(1 - pan), side(1 + pan));
}

void Mixer::release(int voice, bool silence) {
    if (voice < 0) return;
    if (silence) {
        Mix_HaltChannel(voice);
        voices_[voice].sound = nullptr;
    }
    voices_[voice].use = nullptr;
}

}  // namespace stage
