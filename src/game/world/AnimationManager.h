#pragma once
#include <string_view>

#include "game/jta/AniDef.h"
#include "stage/base/Delegate.h"
#include "stage/base/Single.h"
#include "stage/base/TextHash.h"

namespace game {

// Keeps one copy of each animation for all that show it, and frees it some time after the last of them
// has let go.
class AnimationManager : public Object, public Single<AnimationManager> {
public:
    using ContentHandler = Delegate<void(AniDef&)>;

    // By the path of the file or without ".jta". An unknown one is made, empty; nothing is fetched.
    Ref<AniDef> getAnimation(std::string_view path);
    // The same, and has the file fetched unless it is loaded or on its way.
    Ref<AniDef> loadAnimation(std::string_view path);

    // For the download manager. What cannot be read is logged and changes nothing in the animation;
    // after a broken file (false) that is empty.
    bool setAnimation(AniDef& animation, const Ref<Blob>& file);
    void setFrameLib(const Ref<Blob>& library, AniDef& animation);
    // Changes animations right after they were read.
    void setContentHandler(const ContentHandler& handler) { contentHandler_ = handler; }

    // Nothing happens while its file is being transferred.
    void freeAnimation(const Ref<AniDef>& animation);
    // How often, in seconds, animations that nobody shows are freed.
    void setGcInterval(int seconds);

private:
    friend class Single<AnimationManager>;
    AnimationManager() = default;
    void onMade() override;
    void sweep();
    static void complete(AniDef& animation);

    TextMap<Ref<AniDef>> animations_;
    ContentHandler contentHandler_;
};

}  // namespace game
