#include "game/world/thing/WalkSupport.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <optional>

#include "game/Timers.h"
#include "game/mappath/UtilsDir.h"
#include "game/world/WorldBase.h"

namespace game {

namespace {

constexpr int fewSteps = 2;  // as many are left when the next ones are committed

// How far ahead a plan is shortened, and up to where it is looked at.
constexpr int longestShortened = 50, shorteningReach = 100, shortestDetour = 3;

bool nearby(Cell a, Cell b) { return std::abs(int64_t{a.x} - b.x) <= 1 && std::abs(int64_t{a.y} - b.y) <= 1; }

Point cut(Point move) { return {std::trunc(move.x), std::trunc(move.y)}; }

// Whether a move that ends at `place` has come to the target along one axis; then only the way beyond the
// target is left of it.
bool arrives(double place, double target, double& move) {
    if (move == 0 || (place - target) * move < 0) return false;
    move = place - target;
    return true;
}

// One axis is enough.
bool arrives(Point place, Point target, Point& move) {
    bool across = arrives(place.x, target.x, move.x), down = arrives(place.y, target.y, move.y);
    return across || down;
}

}  // namespace

void WalkSupport::create() {
    dispose();
    iXRemain = iYRemain = 0;
    iOptimizePathIndex = 0;
    iNumOfSendingPoints = owner_->world()->cfg_numOfSendingPoints;
    setWalkSpeedRatio(1);
}

void WalkSupport::dispose() {
    Timers::walkSupport().remove({this, &WalkSupport::stepScript});
    iToWalkPath.clear();
    iWalkingPath.clear();
    iReplacedPath.clear();
    iWalkingStepLeft = iCanWalk = false;
}

void WalkSupport::setWalkSpeedRatio(double ratio) {
    iWalkSpeedRatio = ratio;
    iWalkSpeed = owner_->world()->cfg_walkSpeedBase * ratio;
}

bool WalkSupport::moveTo(Cell start, Cell goal) {
    iToWalkPath.clear();
    if (!supportCancelWalkingSteps && !iWalkingPath.empty()) {
        start = iWalkingPath.back();
        if (start == goal) return true;
    }
    if (!owner_->env()->pathInfo()->findPath(start, goal, iToWalkPath)) {
        takeUpReplaced();
        return false;
    }
    iOptimizePathIndex = 0;
    if (supportCancelWalkingSteps && !iWalkingPath.empty()) iReplacedPath = std::exchange(iWalkingPath, {});
    return true;
}

void WalkSupport::takeUpReplaced() {
    if (!iReplacedPath.empty()) iWalkingPath = std::exchange(iReplacedPath, {});
}

void WalkSupport::clearPlan() {
    iToWalkPath.clear();
    takeUpReplaced();
}

bool WalkSupport::run() {
    if (iWalkingPath.size() <= fewSteps && !iToWalkPath.empty()) commit();
    const bool stood = !iCanWalk;
    iCanWalk = iWalkingStepLeft || !iWalkingPath.empty();
    if (stood && iWalkingStepLeft) owner_->setDirection(iWalkingStepDirection);
    const Delegate<void()> script{this, &WalkSupport::stepScript};
    if (iCanWalk && !Timers::walkSupport().exists(script)) Timers::walkSupport().add(1, 0, script);
    return iCanWalk;
}

void WalkSupport::commit() {
    shortenPlan();
    const PathInfo& grid = *owner_->env()->pathInfo();
    std::optional<Cell> blocked;
    beginRequest();
    const size_t before = iRequestPath.size();
    for (int i = 0; i < iNumOfSendingPoints && !iToWalkPath.empty(); ++i) {
        Cell next = iToWalkPath.front();
        if (grid.isBlock(next)) {
            blocked = next;
            break;
        }
        iToWalkPath.erase(iToWalkPath.begin());
        --iOptimizePathIndex;
        iReplacedPath.clear();
        iRequestPath.push_back(next);
        iWalkingPath.push_back(next);
        if (stepCallback && !stepCallback(next)) break;
    }
    if (iRequestPath.size() > before) sendPathCallback(iRequestPath);
    if (blocked && !errorCallback(*blocked)) clearPlan();
}

// The server still has the steps that were dropped: it is told where the new ones begin.
void WalkSupport::beginRequest() {
    iRequestPath.clear();
    if (!iReplacedPath.empty()) iRequestPath.push_back(owner_->pathPosition());
}

// The search prefers diagonal steps, which makes walks crooked: what can be seen is walked to directly.
void WalkSupport::shortenPlan() {
    if (iOptimizePathIndex > longestShortened) return;
    PathInfo& grid = *owner_->env()->pathInfo();
    const Cell first = iToWalkPath.front();
    const int from = std::max(0, iOptimizePathIndex);
    for (int i = std::min(from + shorteningReach, static_cast<int>(iToWalkPath.size())) - 1; i >= from + shortestDetour;
         --i) {
        if (!grid.isReachable(first, iToWalkPath[i])) continue;
        std::vector<Cell> direct{first};
        if (!grid.findPath(first, iToWalkPath[i], direct)) return;
        iOptimizePathIndex = static_cast<int>(direct.size()) - 1;
        direct.insert(direct.end(), iToWalkPath.begin() + i + 1, iToWalkPath.end());
        iToWalkPath = std::move(direct);
        return;
    }
}

void WalkSupport::stepScript() {
    if (!iCanWalk) return;
    if (!iWalkingStepLeft) enterCell(0);
    if (!iWalkingStepLeft) return;

    double distance = iWalkSpeed * Timers::walkSupport().interval();
    if (owner_->env()->isSky()) distance *= owner_->world()->cfg_skyModeGroundScale;
    Point weight = owner_->env()->pathInfo()->cellXYWeight(iWalkingStepDirection);
    Point way{iXRemain + distance * weight.x, iYRemain + distance * weight.y};
    Point move = cut(way);
    iXRemain = way.x - move.x;
    iYRemain = way.y - move.y;

    Point place = Point{owner_->x(), owner_->y()} + move;
    if (!arrives(place, iWalkingStepTarget, move)) return owner_->setXY(place.x, place.y);
    owner_->setXY(iWalkingStepTarget.x, iWalkingStepTarget.y);
    if (iWalkingPath.empty()) {
        iWalkingStepLeft = false;
        if (!continueByKeyboard(owner_->pathPosition())) return;
    }
    enterCell(std::hypot(move.x, move.y));
}

// What is left of the last move carries the thing on into the next cell, and sometimes through it.
void WalkSupport::enterCell(double carried) {
    const PathInfo& grid = *owner_->env()->pathInfo();
    Cell cell = owner_->pathPosition();
    Point from{owner_->x(), owner_->y()};
    iXRemain = iYRemain = 0;
    while (!iWalkingPath.empty()) {
        const Cell next = iWalkingPath.front();
        iWalkingPath.erase(iWalkingPath.begin());
        if (!nearby(cell, next)) return jumpTo(next);

        const int direction = UtilsDir::getDirectionOfNearbyCells(cell, next);
        cell = next;
        iWalkingStepTarget = grid.getRealPosition(cell);
        Point weight = grid.cellXYWeight(direction), move = cut({carried * weight.x, carried * weight.y});
        const Point place = from + move;
        if (!arrives(place, iWalkingStepTarget, move)) {
            iWalkingStepLeft = true;
            iWalkingStepDirection = direction;
            owner_->setDirection(direction);
            owner_->setPathPosition(cell, false);
            // Whoever was told of the new cell may have put the thing elsewhere.
            if (iWalkingStepLeft && carried > 0) owner_->setXY(place.x, place.y);
            return;
        }
        carried = std::hypot(move.x, move.y);
        from = iWalkingStepTarget;
        if (iWalkingPath.empty() && !continueByKeyboard(cell)) {
            iWalkingStepLeft = false;
            owner_->setDirection(direction);
            return owner_->setPathPosition(cell);
        }
    }
}

// The path began elsewhere.
void WalkSupport::jumpTo(Cell cell) {
    iWalkingStepLeft = false;
    owner_->setPathPosition(cell);
    if (owner_->isCameraOnMe()) owner_->world()->adjustViewPos(false);
}

// Without a stop between two cells.
bool WalkSupport::continueByKeyboard(Cell from) {
    const int direction = owner_->world()->keyboardMoveRequest();
    if (direction == 0 || !owner_->isCamera()) return false;
    std::optional<Cell> next = owner_->env()->pathInfo()->getForwardPoint(from, direction);
    // At the edge of the grid the next cell can be the same one: there would be no end to it.
    if (!next || *next == from) return false;
    // A plan that stands is for the same key, from a cell earlier.
    iToWalkPath.clear();
    beginRequest();
    iReplacedPath.clear();
    iRequestPath.push_back(*next);
    iWalkingPath.push_back(*next);
    sendPathCallback(iRequestPath);
    return true;
}

void WalkSupport::addWalkSteps(const std::vector<Cell>& cells) {
    if (cells.empty()) return;
    if (supportCancelWalkingSteps && !iWalkingPath.empty() && !nearby(iWalkingPath.back(), cells.front())) {
        auto same = std::find(iWalkingPath.rbegin(), iWalkingPath.rend(), cells.front());
        iWalkingPath.erase(same == iWalkingPath.rend() ? iWalkingPath.begin() : same.base() - 1, iWalkingPath.end());
    }
    iWalkingPath.insert(iWalkingPath.end(), cells.begin(), cells.end());
}

void WalkSupport::clearWalkSteps(bool commit) {
    takeUpReplaced();
    if (!iWalkingPath.empty()) {
        const Cell last = iWalkingPath.back();
        if (commit) owner_->setPathPosition(last);
        iWalkingPath.clear();
    } else if (iWalkingStepLeft) {
        owner_->setXY(iWalkingStepTarget.x, iWalkingStepTarget.y);
    }
    iWalkingStepLeft = iCanWalk = false;
}

void WalkSupport::cancelWalking(bool keepSteps) {
    clearPlan();
    if (!keepSteps) clearWalkSteps();
}

}  // namespace game
