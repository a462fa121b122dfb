#pragma once
#include <map>
#include <string>

#include "stage/base/Single.h"

namespace game {
class SoundExt;
}

namespace mv {

using namespace stage;

// Plays short sounds, and the one ambient sound of a scene. Paths are those of resources.
class SoundEffect : public Object, public Single<SoundEffect> {
public:
    ~SoundEffect() override;

    void play(const std::string& path);
    // Loops, with a pause in seconds; the sound that plays already just goes on.
    void playEnvSound(const std::string& path, int pause = 0);
    void stopEnvSound();

private:
    friend class Single<SoundEffect>;
    SoundEffect();

    std::map<std::string, Ref<game::SoundExt>> sounds_;  // kept for the run
    Ref<game::SoundExt> envSound_;
    std::string envPath_;
};

}  // namespace mv
