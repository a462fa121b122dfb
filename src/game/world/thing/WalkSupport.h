#pragma once
#include <vector>

#include "game/utils/Cell.h"
#include "stage/base/Delegate.h"
#include "stage/display/Geometry.h"

namespace game {

using namespace stage;

class Thing;

// Walks a thing from cell to cell. It keeps two lists: the planned path, and the committed steps, which the
// thing walks for certain. A few planned cells at a time are committed and handed out to be reported to the
// server; what the server sends is committed at once. run() commits on the frame tick, a script of the
// faster walk timer moves the pixels by the milliseconds that have really passed.
//
// A thing is on a cell from the moment it sets out for it.
class WalkSupport : public Object {
public:
    explicit WalkSupport(Thing* owner) : owner_(owner) {}

    // Told of each newly committed cell; false stops committing for now.
    Delegate<bool(Cell)> stepCallback;
    // Told of a planned cell that is blocked; false, or no callback, drops the plan.
    Delegate<bool(Cell)> errorCallback;
    // Given each batch of cells to report. The list is only good during the call.
    Delegate<void(const std::vector<Cell>&)> sendPathCallback;
    // Whether a new path drops the committed steps, and steps of the server that branch off cut them.
    bool supportCancelWalkingSteps = false;

    // With each life of the owner.
    void create();
    void dispose();

    // Plans a path; false when there is none. Then committed steps still go on. It begins at the last
    // committed step when those are kept, else at `start`.
    bool moveTo(Cell start, Cell goal);
    // Once a frame tick; says whether the thing walks.
    bool run();
    void addWalkSteps(const std::vector<Cell>& cells);
    // With `commit` the thing is put on the last of them.
    void clearWalkSteps(bool commit = true);
    void clearPlan();
    void cancelWalking(bool keepSteps = false);
    // The thing stays where it is until run() lets it go on.
    void freeze() { iCanWalk = false; }
    // The thing has been put somewhere: the step that it was taking is over.
    void endStep() { iWalkingStepLeft = false; }

    const std::vector<Cell>& toWalkPath() const { return iToWalkPath; }
    const std::vector<Cell>& walkingPath() const { return iWalkingPath; }
    // Where the server has it walk to. Null when nothing is committed or planned.
    const Cell* lastWalkingPoint() const {
        const auto& steps = iWalkingPath.empty() ? iReplacedPath : iWalkingPath;
        return steps.empty() ? nullptr : &steps.back();
    }
    const Cell* lastToWalkPoint() const { return iToWalkPath.empty() ? nullptr : &iToWalkPath.back(); }

    double walkSpeedRatio() const { return iWalkSpeedRatio; }
    void setWalkSpeedRatio(double ratio);

private:
    void commit();
    void beginRequest();
    void takeUpReplaced();
    void shortenPlan();
    void stepScript();
    void enterCell(double carried);
    void jumpTo(Cell cell);
    bool continueByKeyboard(Cell from);

    Thing* const owner_;
    std::vector<Cell> iToWalkPath, iWalkingPath, iRequestPath;
    // Committed steps that a new plan has dropped, until the server is told of that. When nothing comes of the
    // plan they are walked after all.
    std::vector<Cell> iReplacedPath;
    bool iWalkingStepLeft = false;  // a step into the current cell is under way
    int iWalkingStepDirection = 1;  // of that step, wherever the thing looks meanwhile
    Point iWalkingStepTarget;
    double iXRemain = 0, iYRemain = 0;           // fractions of pixels that are still to go
    double iWalkSpeed = 0, iWalkSpeedRatio = 1;  // pixels a millisecond
    bool iCanWalk = false;
    int iOptimizePathIndex = 0;  // where the last shortening of the plan ended
    int iNumOfSendingPoints = 0;
};

}  // namespace game
