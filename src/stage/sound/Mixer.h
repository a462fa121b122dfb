#pragma once
#include <SDL_mixer.h>

#include <array>
#include <atomic>
#include <memory>
#include <string>

#include "stage/base/Single.h"
#include "stage/loop/SystemTimer.h"
#include "stage/sound/SoundFile.h"

namespace stage {

// A sound in the mixer's own format, ready to be played.
class DecodedSound {
public:
    explicit DecodedSound(Bytes samples) : samples_(std::move(samples)) { memory_ += samples_.size(); }
    DecodedSound(const DecodedSound&) = delete;
    ~DecodedSound() { memory_ -= samples_.size(); }

    // What all of them take, in bytes.
    static size_t memory() { return memory_; }

    // What remains after so many milliseconds, and how long that lasts.
    Mix_Chunk from(double offset) const;
    double length(double offset = 0) const;

private:
    static inline std::atomic<size_t> memory_ = 0;
    const Bytes samples_;
};

// The sound device. It is open only while sounds are decoded or played and a little longer, since an
// open one keeps the processor awake. Its thread reads samples and nothing else: when a sound ends is
// told by our own clock, which also runs where there is no device.
class Mixer : public Object, public Single<Mixer> {
public:
    // The device stays open for as long as somebody holds this.
    std::shared_ptr<void> use();

    // Gives a voice, to be handed back with release(); -1 when too many sound already.
    int play(const std::shared_ptr<const DecodedSound>& sound, double offset, int repeats, double volume, double pan);
    void setVolume(int voice, double volume, double pan);
    // With `silence` at once, otherwise the last samples on their way to the device are still heard.
    void release(int voice, bool silence);
    // Holds no sound any more that has ended.
    void forgetEnded();

private:
    friend class Single<Mixer>;
    Mixer() = default;
    void open();
    void close();

    struct Voice {
        std::shared_ptr<const DecodedSound> sound;
        std::shared_ptr<void> use;  // until released
        Mix_Chunk part;
    };
    std::array<Voice, 32> voices_;
    int users_ = 0;
    bool open_ = false;
    Ref<SystemTimer> idle_;
};

}  // namespace stage
