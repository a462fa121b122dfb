#pragma once
#include "Model.h"
#include "stage/draw/Image.h"

namespace drawing {

// How a model is looked at. `turn` is the direction in which it faces on the ground, in degrees
// clockwise from away; `height` is how far from above, in degrees.
struct View {
    float turn = 180;
    float height = 24;
    float scale = 1;
};

struct Drawing {
    stage::Ref<stage::Image> image;
    stage::Point ground;  // where the model's origin is in the image
};

// Where a place of the model is in the picture, from its ground point.
stage::Point project(const Vec& place, const View& view);

// Draws models with soft ink lines, lit from the upper left. With a layer only that is drawn, less
// what the others hide of it.
Drawing ink(const Model& model, const View& view, int layer = -1);
// The shadow it casts on the ground.
Drawing shadow(const Model& model, const View& view, float strength = .3f);

}  // namespace drawing
