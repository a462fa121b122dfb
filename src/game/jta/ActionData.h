#pragma once
#include <array>

#include "game/jta/DirData.h"

namespace game {

class AniDef;
class JtaReader;

// One action of an animation, such as walking, in eight directions. It keeps count of what its frames
// still wait for.
class ActionData : public Object {
public:
    ActionData(AniDef* owner, int index);
    ~ActionData() override { dispose(); }

    // Reads the block of the action, in the form of that version of the file.
    void read(JtaReader& file, int length, int version);
    // Lets the directions that were not drawn mirror or copy others.
    void completeDir();
    // The direction in which a preview shows the action.
    int getSuggestedDir() const;
    void removeFrame(int index);
    void dispose();

    // Null for what the action does not have.
    const DirData* getDir(int direction) const;
    FrameData* getFrame(int direction, int frame) const;

    // The frame that a library names by its direction and its index in the animation file; null when it
    // was removed since, an Error when it never existed.
    FrameData* storedFrame(int direction, int index) const;
    void setState(FrameData& frame, FrameData::State state);
    // No library will come any more: what still waits for one has no picture.
    void endLoading();

    AniDef* owner;  // null once the action is disposed
    const int index;
    Rect boundsRect;
    int speed = 0;        // ticks that each frame stays
    int fireFrame = 0;    // from 1, the frame in which an attack or effect takes effect; 0: none
    int repeatDelay = 0;  // further ticks on the first frame, from the second pass on
    bool swing = false;   // forward, then backward
    int effectPosition = 0;
    std::vector<int> frameDelays;  // further ticks for each frame
    int frameCount = 0;
    int originDirCount = 0;     // directions in the file
    bool ready = false;         // all pictures are decoded
    bool queued = false;        // given to the decoder
    bool renderFailed = false;  // the decoder came before the frame libraries
    int frameToDecode = 0, frameToLoad = 0;
    std::array<DirData, 9> dirList;  // by direction; 0 stays unused

private:
    void readDir(JtaReader& file, int version);
    void readFrame(JtaReader& file, FrameData& frame);

    int storedFrames_ = 0;  // frames in each direction of the file
};

}  // namespace game
