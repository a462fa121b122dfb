/*
 * Reads one action of an animation file and tracks how many of its frames still wait for loading
 * or decoding. read takes the header and goes through readDir and readFrame for the stored
 * directions; completeDir fills directions without frames from the others. State changes go
 * through setState, which keeps frameToDecode and frameToLoad right, raises ready and puts the
 * action back in the queue. Writing a frame's state directly would break these counts.
 */
#include "game/jta/ActionData.h"

#include <string>

#include "game/jta/DecodeSupport.h"
#include "game/jta/JtaReader.h"

namespace game {

namespace {
// Directions are 1 to 8 and index dirList directly, so slot 0 is none of them. The halves are 1 to
// 4 and 5 to 8.
constexpr int lastDirection = 8, firstOfOtherHalf = 5;

Rect readRect(JtaReader& file) {
    // Each read moves the file on, so the order x, y, width, height has to stay.
    double x = file.int16(), y = file.int16(), width = file.int16();
    return {x, y, width, double(file.int16())};
}

Point readPoint(JtaReader& file) {
    double x = file.int16();
    return {x, double(file.int16())};
}

bool toDecode(FrameData::State state) {
    // Relies on the order of the states: whatever lies between these two counts as still to
    // decode.
    return state >= FrameData::State::awaited && state <= FrameData::State::decoding;
}
}  // namespace

ActionData::ActionData(AniDef* owner, int index) : owner(owner), index(index) {
    for (int direction = 1; direction <= lastDirection; ++direction) {
        dirList[direction].owner = this;
        dirList[direction].index = direction;
    }
}

void ActionData::read(JtaReader& file, int length, int version) {
    size_t start = file.position();
    // A negative length becomes huge by the cast and is refused too.
    if (static_cast<size_t>(length) > file.left()) throw Error("an action is longer than the animation file");
    // removeFrame lowers frameCount, while storedFrames_ keeps the number in the file for
    // storedFrame.
    frameCount = storedFrames_ = file.count8();
    boundsRect = readRect(file);
    speed = file.int8();
    fireFrame = file.int8();
    if (version == 5 || version == 6) file.skip(3);
    repeatDelay = file.int8();
    if (version == 2 || version == 3) file.skip(1);
    if (version >= 6) {
        int flags = file.int8();
        // The lowest bit is swing and the rest effectPosition: 5 gives 1 and 2.
        swing = flags & 1;
        effectPosition = flags >> 1;
    }
    frameDelays.assign(frameCount, 0);
    // Before version 7 no count is read, so directions are taken until the action's length is used
    // up.
    int dirCount = INT32_MAX;
    if (version >= 7) {
        for (int& delay : frameDelays) delay = file.int8();
        file.skip(4);
        dirCount = file.count8();
    }
    for (; originDirCount < dirCount && file.position() < start + length; ++originDirCount) readDir(file, version);
}

void ActionData::readDir(JtaReader& file, int version) {
    int direction = file.int8();
    if (direction < 1 || direction > lastDirection)
        throw Error("an animation has no direction " + std::to_string(direction));
    DirData& dir = dirList[direction];
    // A direction that comes twice replaces the earlier one, whose frames must first leave the
    // counters.
    for (const auto& frame : dir.frameList) setState(*frame, FrameData::State::none);
    dir.frameList.clear();
    dir.boundsRect = readRect(file);
    dir.firePoint = readPoint(file);
    if (version >= 7) dir.ridingPoint = readPoint(file);
    dir.frameList.reserve(frameCount);
    for (int i = 0; i < frameCount; ++i) {
        dir.frameList.push_back(make<FrameData>(&dir, i));
        readFrame(file, *dir.frameList.back());
    }
}

void ActionData::readFrame(JtaReader& file, FrameData& frame) {
    constexpr int inLibrary = 1, twoPictures = 2;
    frame.rect = readRect(file);
    // The size is also a code: 0 is no picture, 1 means that it comes from a library, 2 that two
    // blocks with their own sizes follow. Other values are the byte count of a single block.
    int size = file.count32();
    if (size == 0) return;
    if (size != inLibrary) frame.file = file.file();
    if (size == twoPictures) {
        frame.raw = file.take(file.count32());
        frame.rawAlpha = file.take(file.count32());
    } else if (size != inLibrary) {
        frame.raw = file.take(size);
    }
    setState(frame, size == inLibrary ? FrameData::State::awaited : FrameData::State::stored);
}

void ActionData::completeDir() {
    int low = 0, high = 0;  // the last direction with frames in each half
    auto markOf = [&](int direction) -> int& { return direction < firstOfOtherHalf ? low : high; };
    for (int direction = 1; direction <= lastDirection; ++direction) {
        DirData& dir = dirList[direction];
        // Pairs 2 with 8, 3 with 7 and 4 with 6; 5 meets itself and 1 has no partner. If only 3
        // has frames, 7 is flipped from it, then 1, 2 and 4 copy 3, and 5, 6 and 8 copy 7.
        int mirror = 10 - direction;
        if (dir.empty() && mirror <= lastDirection && !dirList[mirror].empty()) dir.flipFrom(dirList[mirror]);
        if (!dir.empty()) markOf(direction) = direction;
    }
    if (!low && !high) return;
    // A half without frames borrows from the other.
    if (!low) low = high;
    if (!high) high = low;
    for (int direction = 1; direction <= lastDirection; ++direction)
        if (dirList[direction].empty()) dirList[direction].copyFrom(dirList[markOf(direction)]);
}

int ActionData::getSuggestedDir() const {
    // Directions with frames of their own come first, in this order of preference; then copies
    // will do, and 1 is the answer when there are no frames.
    for (int direction : {4, 5, 1, 2, 3, 6, 7, 8})
        if (!dirList[direction].empty() && !dirList[direction].copy) return direction;
    for (int direction = 1; direction <= lastDirection; ++direction)
        if (!dirList[direction].empty()) return direction;
    return 1;
}

void ActionData::removeFrame(int frame) {
    if (frame < 0 || frame >= frameCount) return;
    --frameCount;
    frameDelays.erase(frameDelays.begin() + frame);
    for (DirData& dir : dirList) {
        if (static_cast<size_t>(frame) >= dir.frameList.size()) continue;
        // Held here because the list may have the last reference. The remaining frames keep their
        // index: without frame 2 of 5 they are 0, 1, 3 and 4.
        Ref<FrameData> removed = dir.frameList[frame];
        dir.frameList.erase(dir.frameList.begin() + frame);
        if (dir.copy) continue;
        setState(*removed, FrameData::State::none);
        removed->owner = nullptr;
    }
}

// Cuts the back pointers and drops bytes and pictures, but leaves the frames listed and their
// states and counters as they are.
void ActionData::dispose() {
    owner = nullptr;
    for (DirData& dir : dirList) {
        if (dir.copy) continue;
        for (const auto& frame : dir.frameList) {
            frame->owner = nullptr;
            frame->raw = frame->rawAlpha = {};
            frame->file = nullptr;
            if (frame->img) frame->img->release();
            frame->img = nullptr;
        }
    }
}

const DirData* ActionData::getDir(int direction) const {
    return direction >= 1 && direction <= lastDirection ? &dirList[direction] : nullptr;
}

// Goes by the present position in the list, unlike storedFrame, which goes by the index in the
// file; after a removal the two differ.
FrameData* ActionData::getFrame(int direction, int frame) const {
    const DirData* dir = getDir(direction);
    return dir && frame >= 0 && frame < int(dir->frameList.size()) ? dir->frameList[frame].get() : nullptr;
}

FrameData* ActionData::storedFrame(int direction, int index) const {
    const DirData* dir = getDir(direction);
    // A direction whose frames were all removed still counts as drawn. A removed frame gives null,
    // while one that the file never had throws.
    bool drawn = dir && !dir->copy && (!dir->empty() || frameCount == 0);
    if (!drawn || index < 0 || index >= storedFrames_)
        throw Error("a frame library has a picture for frame " + std::to_string(index) + " of direction " +
                    std::to_string(direction) + ", which action " + std::to_string(this->index) + " does not have");
    for (const auto& frame : dir->frameList)
        if (frame->index == index) return frame.get();
    return nullptr;
}

void ActionData::setState(FrameData& frame, FrameData::State state) {
    // The differences of truth values are -1, 0 or 1, and need the old state, so they come before
    // the assignment. From awaited to stored, frameToLoad falls by one and frameToDecode stays.
    frameToDecode += toDecode(state) - toDecode(frame.state);
    bool loaded = frame.state == FrameData::State::awaited && state != frame.state;
    frameToLoad += (state == FrameData::State::awaited) - (frame.state == FrameData::State::awaited);
    frame.state = state;
    if (queued && frameToDecode == 0) ready = true;
    if (loaded && frameToLoad == 0 && renderFailed) {
        // Cleared first, so that one failed rendering queues the action again only once.
        renderFailed = false;
        DecodeSupport::putQueue(this, 1);
    }
}

void ActionData::endLoading() {
    // Frames whose picture did not arrive become stored without bytes; the last of them can put
    // the action back in the queue through setState.
    if (frameToLoad == 0) return;
    for (DirData& dir : dirList)
        for (const auto& frame : dir.frameList)
            if (frame->state == FrameData::State::awaited) setState(*frame, FrameData::State::stored);
}

}  // namespace game
