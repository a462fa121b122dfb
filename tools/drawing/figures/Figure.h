#pragma once
#include <memory>
#include <string>
#include <vector>

#include "Model.h"
#include "jta/AnimationWriter.h"
#include "stage/base/Value.h"

namespace drawing {

// What animations call their actions.
namespace action {
enum {
    stand,
    walk,
    attack,
    attacked,
    die,
    rideStand,
    rideWalk,
    prepare,
    sit,
    rideAttack = 10,
    standShadow = 15,
    walkShadow
};
}

// One action of a figure: so many poses, each shown for `speed` ticks.
struct Motion {
    int action = 0, frames = 1, speed = 4;
    int fireFrame = 0;
    std::vector<int> delays = {};
    // The client drops these frames of some animations to save memory; they are drawn in between.
    int spareAt = 0, spares = 0;
};

// Somebody or something that moves: a kind of figure with its looks.
class Figure {
public:
    virtual ~Figure() = default;
    virtual std::vector<Motion> motions() const = 0;
    // `part` goes from 0 to 1 over the action.
    virtual void pose(Model& model, int action, float part) const = 0;
    // As one sees it in windows, and the middle of what is shown then and its half height; 0: all of it.
    virtual void sitForPortrait(Model& model) const { pose(model, action::stand, 0); }
    struct Frame {
        Vec middle;
        float reach = 0;
    };
    virtual Frame face() const { return {}; }
    virtual Vec firePoint() const { return {0, 10, 40}; }
    virtual Vec seat() const { return {}; }  // for its rider
};

// What a player looks like in these clothes and with this weapon; without one they are as they begin.
stage::Ref<stage::Record> dressed(const stage::Record& player, const char* clothes, const char* weapon);

// A figure as written in practice/content/figures, for this folder of resources; players in their best.
std::unique_ptr<Figure> makeFigure(const stage::Record& source, const std::string& folder);

// Everything that the file describes, as animations in the category's folder of the resources: for players
// also their clothes and weapons, in the same poses. And their icons.
void drawFigure(const stage::Record& source, const std::string& resources, const std::string& category,
                const std::string& name);

// Without shadows and icons, for what is an effect on others.
void drawMotions(const Figure& figure, int effectPosition, const std::string& path);

}  // namespace drawing
