/*
 * Looks up a kind by name, lets its builder draw into the model and returns the ground it blocks,
 * fitted to turn and size. The closed loops that other builders need are drawn here too.
 */
#include "Scenery.h"

#include <algorithm>

#include "Making.h"
#include "stage/base/Error.h"

namespace drawing {

namespace {

const Kind& kindOf(const std::string& name) {
    for (const Kinds* kinds :
         {&trees(), &plants(), &stones(), &houses(), &walls(), &street(), &waterside(), &belongings()})
        if (auto found = kinds->find(name); found != kinds->end()) return found->second;
    throw stage::Error("there is no scenery of the kind " + name);
}

}  // namespace

Footprint addScenery(Model& model, const std::string& kind, uint32_t seed, bool turned, float size) {
    const Kind& made = kindOf(kind);
    // Scale and turn come first, because the builder draws into this model as it runs.
    model.scale = size;
    if (made.built) model.turn = turned ? pi / 4 : -pi / 4;
    Making making{model, Chance(seed)};
    Footprint foot = made.make(making);
    // Turned to the lower right, the width of a thing lies along the other axis.
    if (made.built && !turned) std::swap(foot.alongX, foot.alongY);
    // Builders give their sides for size 1; shines is passed on unscaled.
    foot.alongX *= size;
    foot.alongY *= size;
    return foot;
}

void ring(Model& model, Vec center, Vec a, Vec b, float thick, Vec color) {
    std::vector<Knot> path;
    // A loop of radius 7.4 would get 6 steps and is raised to 8. The last step repeats the first
    // point, which closes the loop.
    const int steps = std::clamp(int(std::max(a.length(), b.length()) * .9f), 8, 30);
    for (int i = 0; i <= steps; ++i) {
        const float turn = 2 * pi * float(i) / float(steps);
        path.push_back({center + a * std::cos(turn) + b * std::sin(turn), thick});
    }
    model.limb(path, color);
}

}  // namespace drawing
