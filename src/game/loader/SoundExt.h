#pragma once
#include <string>

#include "game/loader/FileReader.h"
#include "stage/sound/Sound.h"

namespace game {

// A sound from an address, also from a range of a pack. Whatever fails, it is silent.
class SoundExt : public Object {
public:
    explicit SoundExt(std::string url) : url_(std::move(url)) {}
    ~SoundExt() override { stopLoop(); }

    // Once; nothing while the bytes of a pack are still being read.
    void playShort(double offset = 0, int repeats = 0, double volume = 1, double pan = 0);
    // Over and over, with a pause of so many seconds, until stopLoop(); starts when the sound is there.
    // While a loop runs this changes how it goes on.
    void playLoop(int delay = 0, double volume = 1, double pan = 0);
    void stopLoop();

protected:
    void onMade() override { load(); }
    void playNext();

private:
    void load();
    // Whether there is a sound to play, maybe still loading.
    bool ready();
    void onRead();
    void onPlayed();

    std::string url_;
    Ref<FileReader> fileReader_;
    Ref<Sound> sound_;
    Ref<SoundChannel> loopChannel_;  // stays during the pause
    bool looping_ = false;
    int loopDelay_ = 0;
    Sound::Play loopPlay_;
};

}  // namespace game
