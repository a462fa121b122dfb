#pragma once
#include <utility>
#include <vector>

#include "Vec.h"
#include "stage/draw/Image.h"

namespace drawing {

// A sheet of light. Strokes lie over each other as colours do. Places are pixels from its origin.
class Glow {
public:
    Glow(int width, int height, stage::Point origin)
        : width_(width),
          height_(height),
          origin_(origin),
          colors_(size_t(width * height)),
          alphas_(size_t(width * height)) {}

    // A soft spot: full inside `core` of its radius. `tall` makes an ellipse, turned by `angle`.
    void spot(Vec at, float radius, Vec color, float alpha, float core = 0, float tall = 1, float angle = 0);
    // An arc of light that is thickest in its middle, or a whole ring.
    void arc(Vec at, float radius, float from, float to, float thick, Vec color, float alpha, float flat = 1);

    // One pixel of the sheet, counted from its corner.
    void put(int x, int y, Vec color, float alpha);

    stage::Ref<stage::Image> image() const;
    stage::Point origin() const { return origin_; }
    int width() const { return width_; }
    int height() const { return height_; }

private:
    template <typename Paint>
    void each(Vec at, float reach, Paint paint);

    int width_, height_;
    stage::Point origin_;
    std::vector<Vec> colors_;  // times their alphas
    std::vector<float> alphas_;
};

// What flies about when something strikes.
enum class Bits { sparks, leaves, embers, stones, sand, bolts, shards, blades, petals };

struct Dye {
    Vec color, glow;
    Bits bits = Bits::sparks;
};

void star(Glow& sheet, Vec at, float size, const Dye& dye, float alpha);
void petal(Glow& sheet, Vec at, float size, float angle, const Dye& dye, float alpha);

// How a kind of effect is painted, and in which colours when its file names none.
struct Painter {
    void (*paint)(Glow&, float part, const Dye&);  // one moment of it, `part` from 0 to 1
    int frames, speed, fireFrame;
    int position;  // where on a body it belongs
    Vec color, glow;
    int width = 200, height = 240;
    stage::Point origin = {100, 140};
    Bits bits = Bits::sparks;
};

}  // namespace drawing
