/*
 * Plays the login song in a loop and ties it to a stored setting and an on/off clip. play() obeys
 * the setting, while onTap() changes it, the clip's frame and the sound together.
 */
#include "core/ThemeSong.h"

#include "core/EventConfig.h"
#include "game/world/DownloadManager.h"

namespace core {

namespace {
constexpr const char* setting = "play_theme_song";
constexpr int onFrame = 1, offFrame = 2;
}  // namespace

bool ThemeSong::soundOn() const {
    const Value& stored = store_->data().get(setting);
    // A device with no stored choice counts as switched on.
    return stored.isNothing() || stored.truthy();
}

void ThemeSong::play() {
    if (!soundOn()) return;
    if (!iSong) iSong = make<game::SoundExt>(game::DownloadManager::inst().getURL("sound/login.mp3"));
    iSong->playLoop();
}

void ThemeSong::stop() {
    if (iSong) iSong->stopLoop();
    iSong = nullptr;  // decoded it is large
}

void ThemeSong::attachSwitch(const Ref<Clip>& clip) {
    clip->gotoAndStop(soundOn() ? onFrame : offFrame);
    clip->setHandCursor(true);
    clip->listen(EventConfig::CLICK, {this, &ThemeSong::onTap});
}

void ThemeSong::onTap(Event& event) {
    auto& clip = dynamic_cast<Clip&>(*event.currentTarget());
    // The frame shown decides: a tap on frame 1 means off, on any other frame on.
    const bool on = clip.currentFrame() != onFrame;
    // Stored before play() is called, since play() reads the setting again.
    store_->data().set(setting, on ? 1 : 0);
    clip.gotoAndStop(on ? onFrame : offFrame);
    on ? play() : stop();
    store_->flush();
}

}  // namespace core
