#pragma once
#include <string>
#include <vector>

#include "game/jta/ActionData.h"

namespace game {

// One animation, shared by all that show it. Made empty by the cache, filled from its file and, where
// the file only announces pictures, from its frame libraries.
class AniDef : public Object {
public:
    enum Action { STAND, WALK, ATTACK, ATTACKED, DIE, RIDE_STAND, RIDE_WALK, PREPARE, SITTED };
    static constexpr int CUR_VERSION = 11;

    explicit AniDef(std::string id) : id(std::move(id)) {}
    ~AniDef() override { reset(); }

    // An Error leaves the animation as it was.
    void read(const Ref<Blob>& file);
    void appendLib(const Ref<Blob>& library);
    // The file and all of its libraries that there are have been read.
    void finishLoading();
    // Its pictures are decoded before all others, also those that wait for it already.
    void decodeFirst();
    // To be asked before a frame is decoded. False when its picture is broken, or the animation has too many pixels.
    bool takes(const FrameData& frame);
    // Frees the content, so that it can be read again.
    void reset();

    // Counts the bitmaps that show the animation.
    void addRef();
    void releaseRef();

    // Null for an action that the animation lacks.
    ActionData* getAction(int index) const;

    const std::string id;  // the path without ".jta"
    int version = CUR_VERSION;
    int frameDecodePriority = 0;  // 1 once the player's own character has worn it, see decodeFirst()
    int libCount = 0;             // one more than there are frame libraries; 0 without any
    bool loaded = false, loading = false;
    int ref = 0;
    int64_t releasedTime = 0;                 // seconds since 1970; 0 while held or never held
    std::vector<Ref<ActionData>> actionList;  // by index, null where there is none

private:
    void disposeActions();

    int64_t pixels_ = 0;  // of the pictures that were decoded
};

}  // namespace game
