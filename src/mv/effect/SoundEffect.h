#pragma once
#include <string>

#include "stage/base/Single.h"

namespace mv {

using namespace stage;

// Plays short sounds, and the one ambient sound of a scene.
class SoundEffect : public Object, public Single<SoundEffect> {
public:
    void play(const std::string& path);
    // Loops, with a pause in seconds; the sound that plays already just goes on.
    void playEnvSound(const std::string& path, int pause = 0);
    void stopEnvSound();

private:
    friend class Single<SoundEffect>;
    SoundEffect() = default;
};

}  // namespace mv
