#pragma once
#include <memory>
#include <string>

#include "stage/base/Bytes.h"
#include "stage/event/EventDispatcher.h"

namespace stage {

class SoundChannel;

// A sound from bytes or from an address. Without a sound device everything works but for the noise:
// channels end after the sound's length.
class Sound : public EventDispatcher {
public:
    struct Play {
        double offset = 0;   // start, in milliseconds; repeats start there too
        int repeats = 0;     // further passes after the first
        double volume = 1;   // 0 to 1
        double pan = 0;      // -1 left to 1 right
    };

    Sound();
    ~Sound() override;

    // COMPLETE or ERROR follows; a sound may be played at once and starts when it can.
    void load(const std::string& address);
    void load(Bytes bytes);
    void close();
    // In milliseconds; 0 while not known.
    double length() const;

    Ref<SoundChannel> play(const Play& how);
    Ref<SoundChannel> play() { return play(Play()); }

private:
    friend class SoundChannel;
    struct Inside;
    std::shared_ptr<Inside> inside_;
};

// One playing of a sound; keeps itself alive until it ends. COMPLETE after the last pass, not after stop().
class SoundChannel : public EventDispatcher {
public:
    ~SoundChannel() override;
    void stop();
    bool playing() const;
    void setVolume(double volume, double pan = 0);

private:
    friend class Sound;
    struct Inside;
    std::shared_ptr<Inside> inside_;
};

}  // namespace stage
