#pragma once
#include "game/loader/SoundExt.h"
#include "stage/base/Single.h"
#include "stage/display/Clip.h"
#include "stage/files/SharedStore.h"

namespace core {

using namespace stage;

// The song of the entry screens. The device remembers whether it is switched off.
class ThemeSong : public Object, public Single<ThemeSong> {
public:
    bool soundOn() const;
    void play();
    void stop();
    // A switch on the entry screens, with a frame for on and one for off.
    void attachSwitch(const Ref<Clip>& clip);

private:
    friend class Single<ThemeSong>;
    ThemeSong() = default;
    void onTap(Event& event);

    const Ref<SharedStore> store_ = make<SharedStore>("mistvale2");
    Ref<game::SoundExt> iSong;
};

}  // namespace core
