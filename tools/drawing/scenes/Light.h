#pragma once
#include <vector>

#include "Model.h"
#include "stage/draw/Image.h"

namespace drawing {

// The shade that a thing throws on the ground, softer the higher it comes from, and the darkness at its foot.
struct Cast {
    int left = 0, top = 0, width = 0, height = 0;  // from the thing's place
    std::vector<uint8_t> sun, foot;
};
Cast castBy(const Model& model);

// All light in a scene: shade lies on the ground only once, however many things throw it.
class Light {
public:
    Light(int width, int height)
        : width_(width), sun_(size_t(width * height)), foot_(sun_.size()), lamps_(sun_.size()) {}

    void shade(const Cast& cast, Vec at);
    // A pool of warm light on the ground.
    void lamp(Vec at, float radius);

    // On the bare ground, before anything stands on it.
    void fall(stage::Image& ground) const;
    // Over everything: the colours of the evening, from 0 to 1, save where lamps shine.
    void dusk(stage::Image& picture, float late) const;

private:
    template <typename Use>
    void each(int left, int top, int width, int height, Use use);

    int width_;
    std::vector<uint8_t> sun_, foot_, lamps_;
};

}  // namespace drawing
