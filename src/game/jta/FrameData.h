#pragma once
#include "stage/base/Bytes.h"
#include "stage/draw/Image.h"

namespace game {

using namespace stage;

class DirData;

// One frame of one direction. Directions that copy or mirror another share its frames.
class FrameData : public Object {
public:
    // The way of its picture. From `awaited` (its bytes come with a frame library) to `decoding` it is
    // one that the action still has to decode.
    enum class State { none, awaited, stored, decoding, decoded };

    FrameData(DirData* owner, int index) : owner(owner), index(index) {}

    DirData* owner;  // null once the frame is no longer part of its animation
    int index;       // in the animation file, which frame libraries go by
    Rect rect;       // its place around the drawing origin, when not mirrored
    // The encoded picture, and one whose transparency it takes on. They lie in the file that was read,
    // which stays until its last picture is decoded.
    ByteView raw, rawAlpha;
    Ref<Blob> file;
    Ref<Image> img;
    State state = State::none;  // changed by ActionData, which counts
};

}  // namespace game
