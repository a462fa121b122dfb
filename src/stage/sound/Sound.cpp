/*
 * Loads a sound, decodes it off the loop's thread and plays it on channels. Both load() calls go
 * through begin() to decode(), whose outcome is either COMPLETE or fail(). Channels asked for
 * meanwhile wait and start once the samples are there. Sounds that hold samples stand in a shared
 * list by last use, from which makeRoom() drops idle ones when memory runs short. While loading,
 * keeper_ keeps the sound alive.
 */
#include "stage/sound/Sound.h"

#include <algorithm>

#include "stage/net/HttpRequest.h"
#include "stage/sound/Mixer.h"

namespace stage {

namespace {
// Those that hold samples, the longest unused first.
std::vector<Sound*>& holders() {
    static auto& all = *new std::vector<Sound*>;
    return all;
}
}  // namespace

Sound::Sound() = default;
// The list holds plain pointers, so a sound has to leave it before it goes.
Sound::~Sound() { std::erase(holders(), this); }

void Sound::load(const std::string& address) {
    begin();
    request_ = make<HttpRequest>();
    request_->listen(Event::COMPLETE, {this, &Sound::onLoaded});
    request_->listen(Event::ERROR, {this, &Sound::onLoadFailed});
    request_->load(address, {.sizeLimit = mostSoundBytes});
}

void Sound::load(Bytes bytes) {
    begin();
    decode(std::move(bytes));
}

void Sound::begin() {
    close();
    decoded_ = nullptr;
    letGo_ = false;
    // Having left the list, the sound cannot be chosen by makeRoom() while its own new samples are
    // being counted.
    std::erase(holders(), this);
    keeper_ = this;
}

void Sound::onLoaded() {
    Bytes bytes = std::move(request_->bytes());
    request_ = nullptr;
    decode(std::move(bytes));
}

void Sound::onLoadFailed(ErrorEvent& event) { fail(event.text, event.code); }

void Sound::decode(Bytes bytes) {
    struct Work {
        Bytes bytes;
        std::shared_ptr<void> mixer;  // open by the time it is to be heard
        std::shared_ptr<const DecodedSound> sound;
        std::string error;
    };
    // Shared by both steps, so it lasts until the later one is done. An error travels as text, to
    // be told back on the loop.
    auto work = std::make_shared<Work>(Work{std::move(bytes), Mixer::inst().use(), nullptr, {}});
    auto read = [work] {
        try {
            work->sound = std::make_shared<DecodedSound>(readSound(work->bytes));
        } catch (const std::exception& error) {
            work->error = error.what();
        }
    };
    decoding_ = Loop::inst().work(read, [this, work] {
        if (!work->sound) return fail(work->error);
        // The new samples count already at this point; if what is being heard leaves too little
        // room, they are given up.
        if (!makeRoom()) return fail("too many long sounds are played at once");
        decoded_ = work->sound;
        noteUse();
        // Taken out before close(), which would stop the waiting channels.
        auto waiting = std::move(waiting_);
        Ref<Object> alive = keeper_;
        close();
        for (const auto& channel : waiting) channel->start(decoded_);
        dispatch(Event::COMPLETE);
    });
}

// What is heard stays.
bool Sound::makeRoom() {
    Mixer::inst().forgetEnded();
    std::erase_if(holders(), [](Sound* sound) {
        // A second owner, such as a voice, means the samples are in use, and dropping them here
        // would free nothing. Memory is asked anew for each sound, so the dropping ends as soon as
        // enough is free.
        if (DecodedSound::memory() <= mostMemory || sound->decoded_.use_count() > 1) return false;
        sound->decoded_ = nullptr;
        return sound->letGo_ = true;
    });
    return DecodedSound::memory() <= mostMemory;
}

void Sound::noteUse() {
    std::erase(holders(), this);
    holders().push_back(this);
}

void Sound::fail(const std::string& text, int code) {
    // close() gives up keeper_, which may be the last Ref, and the event is still to be sent.
    Ref<Object> alive = keeper_;
    close();
    dispatch(make<ErrorEvent>(text, code));
}

// Ends the loading but keeps samples that are already decoded. Waiting channels stop without a
// COMPLETE.
void Sound::close() {
    Ref<Object> alive = std::move(keeper_);
    decoding_ = nullptr;
    if (request_) request_->close();
    request_ = nullptr;
    for (const auto& channel : std::exchange(waiting_, {})) channel->stop();
}

double Sound::length() const { return decoded_ ? decoded_->length() : 0; }

// Starts at once with samples, waits while loading, and otherwise returns a channel that does not
// play.
Ref<SoundChannel> Sound::play(const Play& how) {
    auto channel = make<SoundChannel>(how);
    if (decoded_) {
        noteUse();
        channel->playing_ = true;
        channel->start(decoded_);
    } else if (keeper_) {
        channel->playing_ = true;
        waiting_.push_back(channel);
    }
    return channel;
}

void SoundChannel::start(const std::shared_ptr<const DecodedSound>& sound) {
    // The channel may have been stopped while it waited.
    if (!playing_) return;
    voice_ = Mixer::inst().play(sound, how_.offset, how_.repeats, how_.volume, how_.pan);
    // Each repeat starts at the offset again: with 2000 ms left after it and 2 repeats the end
    // comes after 6000 ms. The timer runs even if no voice was free, so COMPLETE still comes.
    double length = sound->length(how_.offset) * (1.0 + std::max(how_.repeats, 0));
    end_ = make<SystemTimer>(length, Delegate<void()>(this, &SoundChannel::onEnd));
    end_->start();
}

void SoundChannel::stop() { finish(true); }

void SoundChannel::onEnd() {
    finish(false);
    dispatch(Event::COMPLETE);
}

void SoundChannel::finish(bool silence) {
    Ref<SoundChannel> alive(this);
    playing_ = false;
    // The voice becomes -1, which the mixer ignores, so finishing twice cannot release a voice
    // that belongs to another by now.
    Mixer::inst().release(std::exchange(voice_, -1), silence);
    if (end_) end_->stop();
    end_ = nullptr;
}

void SoundChannel::setVolume(double volume, double pan) {
    // Kept for start(), as a waiting channel has no voice yet.
    how_.volume = volume;
    how_.pan = pan;
    Mixer::inst().setVolume(voice_, volume, pan);
}

}  // namespace stage
