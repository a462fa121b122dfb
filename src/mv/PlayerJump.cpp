/*
 * Finds where a leap can land and asks the server for it, on the creature's own layer or between
 * the ground and a floating scene. leapAcross takes one tapped cell on another layer, tryJump
 * searches the way ahead, and both end in sendJump. Cells are converted with cellFrom before
 * another layer's grid is asked.
 */
#include <algorithm>
#include <optional>

#include "core/GameLine.h"
#include "game/world/thing/FloatingSceneBase.h"
#include "mv/Player.h"
#include "mv/SkillCD.h"
#include "mv/World.h"
#include "mv/thing/Critter.h"

namespace mv {

using game::Cell;
using game::Env;

namespace {

// The layer to which a cell really belongs, if that is another one: what floats over the ground, or the ground
// beside a floating scene.
Env* otherLayerAt(const Env& env, Cell cell) {
    const game::PathInfo& grid = *env.pathInfo();
    // From a floating scene, a blocked cell counts as ground below; from the main layer, a path
    // value with a nonzero env names the floating scene. Null means no change of layer.
    if (env.isFloating()) return grid.isBlock(cell) ? World::inst().mainEnv() : nullptr;
    const game::PathValue* value = env.isMain() ? grid.getPathValue(cell) : nullptr;
    if (!value || value->env == 0) return nullptr;
    auto* scene = dynamic_cast<game::FloatingSceneBase*>(World::inst().findThing(SCENE, value->env));
    return scene ? scene->childEnv() : nullptr;
}

std::string sceneOf(const Env& env) { return env.isFloating() ? env.floatingScene()->name() : std::string(); }

}  // namespace

bool Player::leapAcross(Cell cell) {
    const Env& env = *iUser->env();
    const Env* other = otherLayerAt(env, cell);
    if (!other) return false;
    const Cell there = other->cellFrom(&env, cell);
    if (other->pathInfo()->isBlock(there)) return false;
    sendJump(there, sceneOf(*other));
    return true;
}

bool Player::tryJump(bool nearest) {
    constexpr int reach = 20;  // in cells, and along the way
    const std::vector<Cell>& way = iUser->toWalkPath();
    const int ahead = std::min(reach, static_cast<int>(way.size()));
    if (ahead == 0) return false;
    const Env& env = *iUser->env();
    const Env* other = otherLayerAt(env, way[ahead - 1]);

    struct Landing {
        Cell cell;
        const Env* env;
    };
    std::optional<Landing> landing;
    // Goes from far to near: a way of 30 cells is tried from index 19 down to 1. The farthest
    // landing ends the search at once, while for the nearest each later find replaces the one
    // before.
    for (int i = ahead - 1; i > 0 && (nearest || !landing); --i) {
        const Env* belongs = otherLayerAt(env, way[i]);
        // Cells of a layer other than the creature's own or that of the farthest cell are passed
        // over.
        if (belongs && belongs != other) continue;
        const Env& onto = belongs ? *belongs : env;
        const Cell from = onto.cellFrom(&env, iUser->serverPosition()), there = onto.cellFrom(&env, way[i]);
        const game::PathInfo& grid = *onto.pathInfo();
        if (!grid.isBlock(there) && grid.isSkillReachable(from, there, reach)) landing = {there, &onto};
    }
    if (landing) sendJump(landing->cell, sceneOf(*landing->env));
    return landing.has_value();
}

void Player::sendJump(Cell to, const std::string& scene) {
    if (!iUser) return;
    iUser->saveWalkTarget();
    // Booked when the leap is sent, not when it is answered, so a second one can't follow at once.
    SkillCD::inst().coolDown(JUMP);
    core::GameLine::inst().client().sendJump(to, scene);
    iJumpSkill = nullptr;
}

}  // namespace mv
