#pragma once
#include <vector>

#include "game/world/map/IMap.h"
#include "game/world/thing/Thing.h"

namespace game {

class WalkSupport;

// A piece of scenery that lies on the ground or in the sky and can move: a ship, an island, a bridge. It
// has a picture, a grid and a layer of its own, on which other things stand. Its grid is laid over that of
// the ground, so that one can walk from one to the other.
class FloatingSceneBase : public Thing {
public:
    FloatingSceneBase();
    ~FloatingSceneBase() override;

    Env* childEnv() const { return childEnv_.get(); }
    bool isCameraOnMe() const override;

    void processFlags() override;
    void setEnv(Env* env) override;
    void setPathPosition(Cell cell, bool place = true) override;
    void setXY(double x, double y) override;
    Cell serverPosition() const override;
    void shiftTo(Env* env, const std::optional<Cell>& cell = {});

    // The cell of its grid that lies on its own cell of the ground, and the pixel of that in its layer.
    Cell basePathOffset() const;
    Point baseRealOffset() const { return baseRealOffset_; }
    // What turns pixels of its layer into ones of the ground; as they are, and as they look.
    int globalOffsetX() const;
    int globalOffsetY() const;
    int visualGlobalOffsetX() const;
    int visualGlobalOffsetY() const;

    // Steps given before its grid has arrived are walked then.
    void addWalkSteps(const std::vector<Cell>& cells);
    void clearWalkSteps();
    void cancelWalking();

protected:
    void onMade() override;
    void onCreate() override;
    void onDispose() override;

    virtual Ref<IMap> createMap();
    virtual void setMapSource();
    virtual void frameScript();
    // The grid is there and everything on the scene has its place.
    virtual void onPathReady() {}
    virtual void onAirChanged(bool inAir);

    const Ref<IMap>& map() const { return map_; }

private:
    void onMapPathReady();
    void mergeGrid();
    void recoverGrid();
    CellRect groundBelow() const;

    Ref<Env> childEnv_;
    Ref<IMap> map_;
    Ref<WalkSupport> walkSupport_;
    Point baseRealOffset_;
};

}  // namespace game
