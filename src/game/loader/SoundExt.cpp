/*
 * Plays a sound that is loaded straight from its address or, for a pack address, made from bytes
 * that a FileReader fetches first. Until those bytes have come sound_ is null and a short play is
 * dropped, while a loop that was asked for begins from onRead(). A loop keeps itself going: the
 * end of each round leads to playNext(), at once or by a timer, until stopLoop().
 */
#include "game/loader/SoundExt.h"

#include "game/Timers.h"
#include "stage/loop/Frames.h"

namespace game {

void SoundExt::load() {
    sound_ = nullptr;
    if (PackAddress::is(url_)) {
        fileReader_ = make<FileReader>();
        fileReader_->listen(Event::COMPLETE, {this, &SoundExt::onRead});
        fileReader_->load(url_);
    } else {
        sound_ = make<Sound>();
        sound_->load(url_);
    }
}

bool SoundExt::ready() {
    // Loading anew from a pack leaves sound_ null again, so the answer is then false.
    if (sound_ && sound_->letGo()) load();
    return sound_ != nullptr;
}

void SoundExt::onRead() {
    sound_ = make<Sound>();
    sound_->load(std::move(fileReader_->content()));
    fileReader_ = nullptr;
    if (looping_) playNext();
}

void SoundExt::playShort(double offset, int repeats, double volume, double pan) {
    if (ready()) sound_->play({offset, repeats, volume, pan});
}

void SoundExt::playLoop(int delay, double volume, double pan) {
    looping_ = true;
    loopDelay_ = delay;
    loopPlay_ = {.volume = volume, .pan = pan};
    // A channel that is there means a round or a pause is under way, and the new settings count
    // from the next round.
    if (!loopChannel_) playNext();
}

void SoundExt::playNext() {
    if (!ready()) return;  // begins when it is read
    loopChannel_ = sound_->play(loopPlay_);
    loopChannel_->listen(Event::COMPLETE, {this, &SoundExt::onPlayed});
}

void SoundExt::onPlayed() {
    if (!looping_) return;
    if (loopDelay_ > 0)
        Timers::inst().add(Frames::rate * loopDelay_, 1, {this, &SoundExt::playNext});
    else
        playNext();
}

void SoundExt::stopLoop() {
    looping_ = false;
    // playNext() does not look at looping_, so a timer left over from a pause would start another
    // round.
    Timers::inst().remove({this, &SoundExt::playNext});
    if (loopChannel_) {
        loopChannel_->unlisten(Event::COMPLETE, {this, &SoundExt::onPlayed});
        loopChannel_->stop();
    }
    loopChannel_ = nullptr;
}

}  // namespace game
