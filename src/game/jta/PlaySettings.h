#pragma once
#include "game/jta/AniDef.h"

namespace game {

// Where the playback of a figure stands. The layers of a figure share one: all are drawn, then one of
// them advances it.
class PlaySettings : public Object {
public:
    // The next two draws happen in the middle of a frame, too.
    void setRedrawFlag() { redrawFlag = 2; }
    // One tick of playback.
    void nextFrame(const AniDef* animation);
    void rewind();
    // Another action begins with its first frame; the one that plays goes on.
    void play(int next);
    void reset();
    // The index of the frame that the action shows now.
    int shownFrame(const ActionData& action) const;

    int curFrame = 0, curFrameDelay = 0;
    int direction = 1;
    double speedRatio = 1;
    int action = 0;
    Point drawOffset;
    int repeatedCount = 0;     // passes that have ended
    bool reachEnding = false;  // the latest tick ended a pass
    bool reversed = false;
    int redrawFlag = 0;
};

}  // namespace game
