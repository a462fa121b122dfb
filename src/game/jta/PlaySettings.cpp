/*
 * Ticks are counted in curFrameDelay, and curFrame moves on when the shown frame has had its time.
 * It counts the steps of a pass in either direction; shownFrame() turns it into the index to draw.
 */
#include "game/jta/PlaySettings.h"

#include <cmath>

namespace game {

void PlaySettings::nextFrame(const AniDef* animation) {
    if (redrawFlag > 0) --redrawFlag;
    const ActionData* playing = animation ? animation->getAction(action) : nullptr;
    reachEnding = !playing;
    if (!playing) return;

    ++curFrameDelay;
    int shown = shownFrame(*playing);
    if (shown >= 0 && shown < playing->frameCount) {
        // Speed 5 at ratio 2 with a further delay of 1 gives ceil(2.5) + 1 = 4 ticks.
        double ticks = std::ceil(playing->speed / speedRatio) + playing->frameDelays[shown];
        if (shown == 0 && repeatedCount > 0) ticks += playing->repeatDelay;
        if (curFrameDelay < ticks) return;
    }
    curFrameDelay = 0;
    if (++curFrame < playing->frameCount) return;
    curFrame = 0;
    ++repeatedCount;
    reachEnding = true;
    if (playing->swing) {
        // Four frames run 0 1 2 3, then 2 1 0, then 1 2 3; each of these counts as a pass.
        reversed = !reversed;
        // The frame at the turn has been shown.
        if (playing->frameCount > 1) curFrame = 1;
    }
}

int PlaySettings::shownFrame(const ActionData& action) const {
    return reversed ? action.frameCount - curFrame - 1 : curFrame;
}

void PlaySettings::rewind() {
    curFrame = curFrameDelay = 0;
    reversed = false;
}

void PlaySettings::play(int next) {
    if (next == action) return;
    action = next;
    rewind();
}

void PlaySettings::reset() {
    rewind();
    speedRatio = 1;
    repeatedCount = 0;
    reachEnding = false;
    action = 0;
    drawOffset = {};
}

}  // namespace game
