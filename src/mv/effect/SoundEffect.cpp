/*
 * Starts short sounds and one looping ambient sound, each through a sound object made from the URL
 * of its resource path.
 */
#include "mv/effect/SoundEffect.h"

#include "game/loader/SoundExt.h"
#include "game/world/DownloadManager.h"

namespace mv {

using game::DownloadManager;
using game::SoundExt;

SoundEffect::SoundEffect() = default;
SoundEffect::~SoundEffect() = default;

void SoundEffect::play(const std::string& path) {
    Ref<SoundExt>& sound = sounds_[path];
    if (!sound) sound = make<SoundExt>(DownloadManager::inst().getURL(path));
    sound->playShort();
}

void SoundEffect::playEnvSound(const std::string& path, int pause) {
    // Compared before anything stops, so that a repeated request neither restarts the loop nor
    // changes its pause.
    if (path == envPath_) return;
    stopEnvSound();
    envPath_ = path;
    envSound_ = make<SoundExt>(DownloadManager::inst().getURL(path));
    envSound_->playLoop(pause);
}

void SoundEffect::stopEnvSound() {
    if (envSound_) envSound_->stopLoop();
    envSound_ = nullptr;
    envPath_.clear();
}

}  // namespace mv
