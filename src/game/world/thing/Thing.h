#pragma once
#include <string>

#include "game/utils/Cell.h"
#include "game/world/thing/LiveObject.h"
#include "stage/display/Bitmap.h"

namespace game {

class CritterBase;
class Env;
class WorldBase;

// Everything that stands in a scene: creatures, corpses, items, exits, floating scenes, effects of the
// place. Its name is its name in the scene. It stands on a layer (`env`), on a cell of that layer's grid
// and at a pixel of the layer. While it is out of view it is not on the display at all.
//
// The world's registry owns it; layers hold it while it is seen. Every kind of thing unregisters itself in
// its onDispose() (see leaveWorld).
class Thing : public LiveObject {
public:
    static const Filters HOVER_FILTERS_NORMAL, HOVER_FILTERS_RED, HOVER_FILTERS_BLUE;

    std::string iDefId;     // its definition
    int iType = 0;          // its kind: a code of the game's, 0 for effects of the scene
    int iTypedIndex = 0;    // its number among the things of its kind
    int iDepth = 0;         // its band in the depth order: a negative one lies beneath the creatures
    int iDistToPlayer = 0;  // in pixels on the ground; kept while there is no player

    void create(const Ref<Record>& data) final;
    void dispose() final;

    // Set by the world before create(). The layer may change later.
    WorldBase* world() const { return world_; }
    void setWorld(WorldBase* world) { world_ = world; }
    Env* env() const { return env_; }
    virtual void setEnv(Env* env);
    // The thing as a creature, or null.
    virtual CritterBase* critter() { return nullptr; }

    // Whether it is shown while in view, in full or as the small substitute that creatures have.
    bool display() const { return display_; }
    void setDisplay(bool display);
    bool iconized() const { return iconized_; }
    void setIconized(bool iconized);
    // Whether it turns half transparent on cells that ask for it.
    bool autoAlpha() const { return autoAlpha_; }
    void setAutoAlpha(bool automatic) { autoAlpha_ = automatic; }
    // Whether the pointer may pick it.
    bool clickable() const { return clickable_; }
    void setClickable(bool clickable) { clickable_ = clickable; }

    virtual int direction() const { return direction_; }
    virtual void setDirection(int direction) { direction_ = direction; }

    // With `place` the thing also moves to the middle of the cell; walkers move the pixels themselves.
    Cell pathPosition() const { return pathPosition_; }
    virtual void setPathPosition(Cell cell, bool place = true);
    virtual void setXY(double x, double y);
    void refreshPosition() { setPathPosition(pathPosition_); }
    // The cell at which the server knows it.
    virtual Cell serverPosition() const { return pathPosition_; }

    // Positions in whole pixels: within the layer; on the ground of the main layer; the same as it looks,
    // without regard to the height of the sky; and in the world's own coordinates.
    virtual int envX() const;
    virtual int envY() const;
    int globalX() const;
    int globalY() const;
    int visualGlobalX() const;
    int visualGlobalY() const;
    int screenX() const;
    int screenY() const;

    // What it covers, relative to its position: what counts for being in view.
    const Rect& outline() const { return covered_; }
    bool inView() const { return inView_; }
    void updateInViewState();
    bool isCamera() const;
    // Whether the camera stands on it, as it can on a floating scene.
    virtual bool isCameraOnMe() const { return false; }

    // Higher ones are drawn over lower ones; 0 keeps its place.
    virtual double sortWeight() const;
    virtual void addToEnv();
    virtual void removeFromEnv();

    // Called by the world once the thing is created, placed and registered: what its record asks for.
    virtual void processFlags() {}
    // The server's changes of its attributes.
    virtual void setAttrValue(int /*code*/, int /*value*/) {}
    virtual void setStringAttrValue(int /*code*/, const std::string& /*text*/) {}

    // Whether the pointer is on its visible pixels.
    virtual bool hoverTest() { return false; }
    virtual void rollOverHandler() {}
    virtual void rollOutHandler() {}

protected:
    virtual void onEnterView() {}
    virtual void onLeaveView() {}

    void setOutline(const Rect& outline) { covered_ = outline; }
    // For onDispose(): leaves the world's registries, unless the whole scene is being cleared.
    void leaveWorld();
    // For onDispose(): the cell at which others will find that it has been. Nothing moves, nobody is told.
    void leaveCellAt(Cell cell) { pathPosition_ = cell; }

    // For the part of the thing that takes the pointer. The three handlers find the thing under the
    // pointer, which may be another one behind this one's transparent pixels.
    void listenForHover(DisplayObject& area);
    virtual void onMouseMove();
    virtual void onRollOver();
    virtual void onRollOut();
    // Whether the image shows a pixel that can be seen within 8 pixels of the pointer.
    static bool hoversPixels(const Bitmap& view);

private:
    void resolveHover();

    WorldBase* world_ = nullptr;
    Env* env_ = nullptr;
    Cell pathPosition_;
    Rect covered_;
    int direction_ = 1;
    bool inView_ = false, display_ = true, iconized_ = false, autoAlpha_ = true, clickable_ = true;
};

}  // namespace game
