#pragma once
#include <memory>
#include <string>
#include <vector>

#include "stage/base/Bytes.h"
#include "stage/event/EventDispatcher.h"
#include "stage/loop/Loop.h"
#include "stage/loop/SystemTimer.h"

namespace stage {

class DecodedSound;
class HttpRequest;
class SoundChannel;

// A sound (MP3, Ogg Vorbis or WAV) from bytes or from an address. Without a sound device everything
// works but for the noise: channels end after the sound's length.
class Sound : public EventDispatcher {
public:
    struct Play {
        double offset = 0;  // start, in milliseconds; repeats start there too
        int repeats = 0;    // further passes after the first
        double volume = 1;  // 0 to 1
        double pan = 0;     // -1 left to 1 right
    };

    Sound();
    ~Sound() override;

    // COMPLETE or ERROR follows; a sound may be played at once and starts when it can.
    void load(const std::string& address);
    void load(Bytes bytes);
    // Ends a load in flight silently, and with it the channels that wait for it.
    void close();
    // In milliseconds; 0 while not known.
    double length() const;
    // All sounds together take no more bytes than this. When one has no room, those are let go that were played longest
    // ago and aren't heard; they have to be loaded again.
    static inline size_t mostMemory = 128 << 20;
    bool letGo() const { return letGo_; }

    Ref<SoundChannel> play(const Play& how);
    Ref<SoundChannel> play() { return play(Play()); }

private:
    void begin();
    void decode(Bytes bytes);
    void onLoaded();
    void onLoadFailed(ErrorEvent& event);
    void fail(const std::string& text, int code = 0);
    static bool makeRoom();
    void noteUse();

    std::shared_ptr<const DecodedSound> decoded_;
    Ref<HttpRequest> request_;
    Loop::Ticket decoding_;
    std::vector<Ref<SoundChannel>> waiting_;
    Ref<Object> keeper_;  // while loading
    bool letGo_ = false;
};

// One playing of a sound; keeps itself alive until it ends. COMPLETE after the last pass, but not
// after stop() nor when the sound could not be loaded.
class SoundChannel : public EventDispatcher {
public:
    // Made by Sound::play().
    explicit SoundChannel(const Sound::Play& how) : how_(how) {}

    void stop();
    bool playing() const { return playing_; }
    void setVolume(double volume, double pan = 0);

private:
    friend class Sound;
    void start(const std::shared_ptr<const DecodedSound>& sound);
    void onEnd();
    void finish(bool silence);

    Sound::Play how_;
    Ref<SystemTimer> end_;
    int voice_ = -1;
    bool playing_ = false;
};

}  // namespace stage
