#pragma once
#include <optional>
#include <vector>

#include "stage/draw/Image.h"

// Writes the animation files that the client reads. All places are in pixels from the point on the
// ground where the figure stands.
//
//     jta::Animation monster;
//     monster.actions.push_back({.index = 0, .speed = 4, .directions = {{.index = 5, .frames = {...}}}});
//     jta::Files files = jta::write(monster);
//
// "npc/r4.jta" gets files.animation, "npc/r4-0.jtd" files.libraries[0], and so on.
namespace jta {

struct Frame {
    int x = 0, y = 0, width = 0, height = 0;
    stage::Bytes picture = {};            // a whole PNG, JPEG or GIF file; none: the frame shows nothing
    stage::Bytes alpha = {};              // another, whose transparency the picture takes on: a JPEG has none itself
    stage::Ref<stage::Image> drawn = {};  // or what becomes one when the animation is written
};

// What can be seen of the image. `ground` is the ground point in the image.
Frame frameOf(const stage::Image& image, stage::Point ground);

// Draw only what differs: the client mirrors 2, 3 and 4 to 8, 7 and 6 or back, and fills the rest with
// copies.
struct Direction {
    int index = 5;  // clockwise from 1, up; 3 is right, 5 down, 7 left
    std::vector<Frame> frames = {};
    std::optional<stage::Rect> bounds = {};  // else the box around the frames
    stage::Point firePoint = {}, ridingPoint = {};
};

struct Action {
    int index = 0;        // 0 stand, 1 walk, 2 attack, 3 attacked, 4 die, ...
    int speed = 1;        // ticks that a frame stays, 24 a second
    int fireFrame = 0;    // from 1, the frame in which an attack hits; 0: none
    int repeatDelay = 0;  // further ticks on the first frame between two passes
    bool swing = false;   // forward, then backward
    int effectPosition = 0;
    std::vector<int> frameDelays = {};       // further ticks for each frame; none where it ends
    std::vector<Direction> directions = {};  // with as many frames each
    std::optional<stage::Rect> bounds = {};  // else the box around the directions
    int frameLibrary = -1;                   // the frame library that holds the pictures; -1: the animation file itself
};

struct Animation {
    std::vector<Action> actions;
};

struct Files {
    stage::Bytes animation;
    std::vector<stage::Bytes> libraries;
};

// An Error names what does not fit into the format.
Files write(const Animation& animation);

}  // namespace jta
