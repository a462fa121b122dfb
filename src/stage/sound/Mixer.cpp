/*
 * Plays decoded samples through SDL_mixer on a fixed set of voices, whose index is also the
 * mixer's channel number. use() opens the device on demand and counts its holders; when the last
 * lets go, a timer closes it after a while. play() ties a voice to both its sound and the device
 * until release(), and samples that may still be read stay held until forgetEnded() or the voice's
 * next use.
 */
#include "stage/sound/Mixer.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>

namespace stage {

namespace {
using samples::frameSize, samples::rate;
constexpr double idleTime = 30000;

// A value that is not a number yields the lower bound, as the comparison fails.
double clamped(double value, double from, double to) { return value > from ? std::min(value, to) : from; }
}  // namespace

Mix_Chunk DecodedSound::from(double offset) const {
    const auto frames = static_cast<Uint32>(samples_.size() / frameSize);
    // Counts in whole frames, so the channels cannot swap; an offset past the end leaves an empty
    // part. The leading 0 in the chunk tells SDL_mixer that it does not own the memory.
    const auto skipped = static_cast<Uint32>(clamped(offset * rate / 1000, 0, frames)) * frameSize;
    // The mixer only reads them.
    return {0, const_cast<Uint8*>(samples_.data()) + skipped, frames * frameSize - skipped, MIX_MAX_VOLUME};
}

double DecodedSound::length(double offset) const { return from(offset).alen / frameSize * 1000.0 / rate; }

std::shared_ptr<void> Mixer::use() {
    if (!open_) open();
    ++users_;
    if (idle_) idle_->stop();
    // The pointer frees nothing: its deleter counts the user out, once for all copies together.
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
        if (Mix_OpenAudioDevice(rate, AUDIO_S16SYS, samples::channels, 1024, nullptr, 0) == 0) return true;
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return false;
    };
    // Without a working device the dummy driver steps in, so that the mixer can still open.
    open_ = tryToOpen() || (SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "dummy", SDL_HINT_OVERRIDE) && tryToOpen());
    Mix_AllocateChannels(static_cast<int>(voices_.size()));
}

void Mixer::close() {
    idle_->stop();
    if (!open_) return;
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    // Comes after the device has closed, when nothing reads the samples any more.
    for (Voice& voice : voices_) voice = {};
    open_ = false;
}

int Mixer::play(const std::shared_ptr<const DecodedSound>& sound, double offset, int repeats, double volume,
                double pan) {
    auto device = use();
    for (int i = 0; i < static_cast<int>(voices_.size()); ++i) {
        Voice& voice = voices_[i];
        // A voice is taken while its owner has not released it, even if it is silent, and while a
        // released one still sounds.
        if (voice.use || Mix_Playing(i)) continue;
        voice = {sound, std::move(device), sound->from(offset)};
        setVolume(i, volume, pan);
        // The mixer counts extra rounds, so 2 plays three times; a negative number would loop
        // without end.
        Mix_PlayChannel(i, &voice.part, std::max(repeats, 0));
        return i;
    }
    return -1;
}

void Mixer::setVolume(int voice, double volume, double pan) {
    if (voice < 0) return;
    Mix_Volume(voice, static_cast<int>(std::lround(clamped(volume, 0, 1) * MIX_MAX_VOLUME)));
    auto side = [](double part) { return static_cast<Uint8>(std::lround(clamped(part, 0, 1) * 255)); };
    // Panning lowers the far side alone: -0.5 gives 255 on the left and 128 on the right.
    Mix_SetPanning(voice, side(1 - pan), side(1 + pan));
}

void Mixer::release(int voice, bool silence) {
    if (voice < 0) return;
    if (silence) {
        Mix_HaltChannel(voice);
        // After the halt nothing reads the samples; without it they must stay until the channel
        // has ended.
        voices_[voice].sound = nullptr;
    }
    voices_[voice].use = nullptr;
}

void Mixer::forgetEnded() {
    for (int i = 0; i < static_cast<int>(voices_.size()); ++i)
        if (!voices_[i].use && !Mix_Playing(i)) voices_[i].sound = nullptr;
}

}  // namespace stage
