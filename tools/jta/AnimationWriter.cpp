/*
 * Turns an Animation into the bytes of one animation file and of its frame libraries. write()
 * works on a copy: it encodes drawn images to PNG, checks each action, then writes a header and
 * one block per action, with the block's size in front. Every number passes through Writer, which
 * throws when a value does not fit its field. Pictures of an action with a frame library go into
 * that library, and the animation file keeps only their place and a marker. The order of the
 * writing calls is the file format itself.
 */
#include "jta/AnimationWriter.h"

#include <algorithm>
#include <string>

#include "content/PngWriter.h"
#include "stage/base/Error.h"

namespace jta {

using namespace stage;

namespace {
constexpr std::string_view mark = "oramo";
constexpr int version = 11;
// They stand where a reader expects a length, so no picture may be 1 or 2 bytes long; check()
// refuses such a one.
constexpr int inLibrary = 1, twoPictures = 2;  // in place of a picture's length

class Writer {
public:
    // Writes a signed whole number, highest byte first: 300 in two bytes is 01 2C, -5 is FF FB. A
    // fraction or a value out of range throws, and `what` names it in the message. One byte holds
    // -128 to 127, which also limits all counts written with small().
    void number(double value, int size, const char* what) {
        auto whole = static_cast<int64_t>(value);
        int64_t limit = int64_t(1) << (size * 8 - 1);
        if (double(whole) != value || whole < -limit || whole >= limit)
            throw Error(std::string("an animation file cannot hold the ") + what + " " + std::to_string(value));
        for (int shift = (size - 1) * 8; shift >= 0; shift -= 8) bytes_.push_back(static_cast<uint8_t>(whole >> shift));
    }
    void small(double value, const char* what) { number(value, 1, what); }
    void point(Point point, const char* what) {
        number(point.x, 2, what);
        number(point.y, 2, what);
    }
    void rect(const Rect& rect, const char* what) {
        point({rect.x, rect.y}, what);
        point({rect.width, rect.height}, what);
    }
    void append(ByteView bytes) { bytes_.insert(bytes_.end(), bytes.begin(), bytes.end()); }
    void picture(ByteView bytes) {
        number(double(bytes.size()), 4, "picture's size");
        append(bytes);
    }
    // Without alpha this is a length and the picture, and a frame that shows nothing becomes a
    // length of 0. With alpha the marker comes first, then both pictures, each with its own
    // length.
    void pictures(const Frame& frame) {
        if (frame.alpha.empty()) return picture(frame.picture);
        number(twoPictures, 4, "");
        picture(frame.picture);
        picture(frame.alpha);
    }
    void start() {
        number(mark.size(), 2, "");
        append(bytesOf(mark));
    }
    // Moves the bytes out, so it is the last call on a Writer.
    Bytes take() { return std::move(bytes_); }

private:
    Bytes bytes_;
};

Rect boxOf(const Direction& direction) {
    Rect box;
    for (const Frame& frame : direction.frames)
        box = box.united({double(frame.x), double(frame.y), double(frame.width), double(frame.height)});
    return direction.bounds.value_or(box);
}

Rect boxOf(const Action& action) {
    Rect box;
    for (const Direction& direction : action.directions) box = box.united(boxOf(direction));
    return action.bounds.value_or(box);
}

bool empty(const Frame& frame) { return frame.picture.empty() && frame.alpha.empty(); }

// Has to run after encode(), since a drawn image has its bytes only then. block() relies on it
// when it takes the first direction without asking.
void check(const Action& action) {
    auto fail = [&](const std::string& text) {
        throw Error("action " + std::to_string(action.index) + " of the animation " + text);
    };
    if (action.index < 0) fail("has no index");
    if (action.directions.empty()) fail("has no direction");
    size_t frames = action.directions[0].frames.size();
    if (action.frameDelays.size() > frames) fail("has more delays than frames");
    for (const Direction& direction : action.directions) {
        if (direction.index < 1 || direction.index > 8) fail("has a direction that is not one of 1 to 8");
        // The file holds one frame count for the whole action, so a direction of another length
        // would shift everything read after it.
        if (direction.frames.size() != frames) fail("has directions of different lengths");
        for (const Frame& frame : direction.frames)
            if (frame.picture.size() == inLibrary || frame.picture.size() == twoPictures) fail("has a broken picture");
    }
}

void write(Writer& file, const Direction& direction, bool apart) {
    file.small(direction.index, "direction");
    file.rect(boxOf(direction), "bounds");
    file.point(direction.firePoint, "fire point");
    file.point(direction.ridingPoint, "riding point");
    for (const Frame& frame : direction.frames) {
        file.rect({double(frame.x), double(frame.y), double(frame.width), double(frame.height)}, "place of a frame");
        // An empty frame gets a length of 0 even when the pictures are apart, because library()
        // leaves it out and a marker would point to nothing.
        if (apart && !empty(frame))
            file.number(inLibrary, 4, "");
        else
            file.pictures(frame);
    }
}

Bytes block(const Action& action) {
    Writer file;
    size_t frames = action.directions[0].frames.size();
    file.small(double(frames), "number of frames");
    file.rect(boxOf(action), "bounds");
    file.small(action.speed, "speed");
    file.small(action.fireFrame, "fire frame");
    file.small(action.repeatDelay, "repeat delay");
    // The lowest bit is the swing, the rest the position: position 3 with swing gives 7.
    file.small(action.effectPosition * 2 + action.swing, "effect position");
    // A list of delays may be shorter than the frames; the rest get 0.
    for (size_t i = 0; i < frames; ++i)
        file.small(i < action.frameDelays.size() ? action.frameDelays[i] : 0, "frame delay");
    file.number(0, 4, "");
    file.small(double(action.directions.size()), "number of directions");
    for (const Direction& direction : action.directions) write(file, direction, action.frameLibrary >= 0);
    return file.take();
}

// The frames of an action look better with the same colours, and are smaller in packs.
void encode(Action& action) {
    // Both lists grow together, so that encoded[i] belongs to frames[i]. The result replaces a
    // picture that the frame already had.
    std::vector<const Image*> pictures;
    std::vector<Frame*> frames;
    for (Direction& direction : action.directions)
        for (Frame& frame : direction.frames)
            if (frame.drawn) {
                pictures.push_back(frame.drawn.get());
                frames.push_back(&frame);
            }
    std::vector<Bytes> encoded = content::encodePngs(pictures);
    for (size_t i = 0; i < frames.size(); ++i) frames[i]->picture = std::move(encoded[i]);
}

Bytes library(const Animation& animation, int number) {
    // The count stands before the entries but is known only after them, so they are collected in a
    // Writer of their own.
    Writer entries, file;
    int count = 0;
    for (const Action& action : animation.actions) {
        if (action.frameLibrary != number) continue;
        for (const Direction& direction : action.directions) {
            for (size_t i = 0; i < direction.frames.size(); ++i) {
                if (empty(direction.frames[i])) continue;
                ++count;
                // Action, direction and frame number tell which marker in the animation file the
                // picture belongs to. The frame number counts from 0 and includes the empty frames
                // that are skipped.
                entries.small(action.index, "action");
                entries.small(direction.index, "direction");
                entries.small(double(i), "frame");
                entries.pictures(direction.frames[i]);
            }
        }
    }
    file.start();
    file.number(0, 4, "");
    file.number(count, 4, "number of pictures");
    file.append(entries.take());
    return file.take();
}
}  // namespace

// Cuts the image down to what is visible and measures from the ground point: with the ground at
// (50, 90) and visible pixels from (40, 10), x is -10 and y is -80. An image with nothing visible
// gives an empty frame.
Frame frameOf(const Image& image, Point ground) {
    Rect seen = image.visibleBounds();
    if (seen.empty()) return {};
    return {.x = int(seen.x - ground.x),
            .y = int(seen.y - ground.y),
            .width = int(seen.width),
            .height = int(seen.height),
            .drawn = image.copy(seen)};
}

Files write(const Animation& source) {
    Files files;
    Animation animation = source;
    for (Action& action : animation.actions) encode(action);
    int libraries = 0;
    for (const Action& action : animation.actions) {
        check(action);
        // The highest library number counts, not how many are in use: numbers 0 and 2 make three
        // libraries, the middle one with no pictures.
        libraries = std::max(libraries, action.frameLibrary + 1);
    }

    Writer file;
    file.start();
    file.number(version, 4, "");
    // One more than there are, unless there are none: two libraries are written as 3.
    file.small(libraries ? libraries + 1 : 0, "number of libraries");
    file.number(0, 2, "");
    file.small(0, "");
    file.small(double(animation.actions.size()), "number of actions");
    for (const Action& action : animation.actions) {
        Bytes bytes = block(action);
        file.small(action.index, "action");
        file.number(double(bytes.size()), 4, "size of an action");
        file.append(bytes);
    }
    files.animation = file.take();
    for (int i = 0; i < libraries; ++i) files.libraries.push_back(library(animation, i));
    return files;
}

}  // namespace jta
