#pragma once
#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/world/Env.h"
#include "game/world/WorldEvent.h"
#include "game/world/map/IMap.h"
#include "game/world/thing/Thing.h"
#include "stage/input/KeyEvent.h"
#include "stage/input/PointerEvent.h"

namespace game {

class CritterBase;
class CustomCursor;
class SceneEffect;
class TerminalSign;

// The scene on the screen, one for the whole run: the map, the layers of ground and sky over it, and every
// thing that stands there. It loads one scene after another, moves the view with its camera, and turns taps
// and keys into what the player's creature does. The game's world derives from it.
//
// WorldBase.cpp has its life, the other files are named below.
class WorldBase : public Container {
public:
    // Settings. A subclass sets its own in init(), before it calls this one's.
    double cfg_walkSpeedBase = 0.18;   // pixels a millisecond
    int cfg_numOfSendingPoints = 3;    // cells in a move request
    int cfg_fightingDuration = 15;     // seconds
    int cfg_hpBarVisibleDuration = 5;  // seconds, 0 for always
    double cfg_skyModeGroundScale = 0.5;
    int cfg_skyHeight = 150;
    int cfg_skyPathHeight = 10;  // between ground and sky, in cells
    int cfg_viewActionDist = 7;  // how near one goes to look at something, in cells
    // How far from the centre of the view the camera may stray, and in how many steps the view follows.
    int cfg_MapMoveStartOffsetX = 80, cfg_MapMoveStartOffsetY = 50;
    int cfg_MapMoveSteps = 5;
    bool cfg_showTopBlankArea = false;
    bool cfg_rolloutOnMouseUp = false;
    bool cfg_clickThingOnMouseDown = true;
    int cfg_joystickStartDelay = 0;  // ticks until a press steers, 0 for never

    WorldBase();
    ~WorldBase() override;

    // Begins to tick and to listen. Once, before the first scene.
    virtual void create();
    // Clears the scene.
    virtual void reset();

    // Paths without extension; the image is that of the same name when none is given. Ends in one of the
    // WorldEvents; after an error the world waits for the next scene.
    void enterScene(const std::string& id, const std::string& datPath, const std::string& imagePath = {},
                    int mapFlags = 0);
    // The scene that is shown; while the next one loads, still the last.
    const std::string& sceneId() const { return sceneId_; }
    bool loadingScene() const { return !loadingSceneId_.empty(); }

    IMap* map() const { return map_.get(); }
    // Holds the layers, and is moved for the view.
    Container* envContainer() const { return envContainer_.get(); }
    Env* mainEnv() const { return mainEnv_.get(); }
    Env* skyEnv() const { return skyEnv_.get(); }
    // How much smaller the ground is drawn while the camera is in the sky.
    double groundScale() const { return groundScale_; }
    void setSkyMode(bool on);

    CritterBase* player() const { return player_.get(); }
    void setPlayer(CritterBase* player);
    bool isPlayer(const CritterBase* critter) const { return critter && player_.get() == critter; }

    void setTerminalSign(const Ref<TerminalSign>& sign);
    void showTerminalSign(Cell cell);
    void hideTerminalSign();
    void addCustomCursor(int type, const Ref<DisplayObject>& picture);
    int cursor() const;
    void setCursor(int type);

    // WorldBaseThings.cpp: all that stands in the scene.
    // Copies, by name and by number: things may come and go while one walks them. One that has gone meanwhile is
    // disposed().
    std::vector<Ref<Thing>> things() const;
    std::vector<Ref<Thing>> thingsByType(int type) const;
    // Null for none.
    Thing* findThing(std::string_view name) const;
    Thing* findThing(int type, int typedIndex) const;
    Thing* findThingByDefId(std::string_view defId) const;

    // Takes a thing of that class from the pool and puts it into the scene. Without a definition its name
    // tells that; a negative index is replaced by a running one; no layer is the main one. An older thing of that
    // name leaves. After an error nothing of the new one stays.
    template <class T>
    T* addThing(const std::string& name, const std::string& defId, int type, int typedIndex, Cell cell,
                const Ref<Record>& data, Env* env = nullptr, bool display = true, bool iconized = false) {
        disposeNamesake(name);
        Ref<T> thing = Pool::getInstance<T>();
        introduce(*thing, name, defId, type, typedIndex, env);
        return allOrNothing(*thing, [&] {
            thing->create(data);
            thing->setDisplay(display);
            thing->setIconized(iconized);
            place(*thing, cell);
            return thing.get();
        });
    }
    // The record may get an id; one whose id stands in the scene gives that effect. With a `count` there are
    // as many of it, and the first is returned.
    Thing* addSceneEffect(const Ref<Record>& record, Env* env = nullptr);
    void addSceneEffectList(const List& records, Env* env = nullptr);
    // Disposes it, whatever goes wrong with that.
    void removeThing(Thing* thing);
    void removeThingsOnEnv(const Env* env);
    // True while the whole scene is being cleared: things then leave the registries to the world.
    bool cleaningUp() const { return cleaningUp_; }

    // WorldBaseCamera.cpp: the view and what it follows.
    void resize(int width, int height);
    int getWidth() const { return viewWidth_; }
    int getHeight() const { return viewHeight_; }
    // In pixels of the ground, with some room on all sides.
    const Rect& viewRect() const { return viewRect_; }
    // In screen pixels, the top left corner or the centre.
    void setViewPos(double x, double y, bool animated = false, bool centred = false);
    // Null leaves the view where it is.
    Thing* camera() const { return camera_.get(); }
    void setCamera(Thing* thing);
    // The view follows the camera on the next tick. One request without animation counts for all.
    void adjustViewPos(bool animated = true);
    // All things look anew whether they are in view.
    void updateThingsViewState() { viewStateAsked_ = true; }
    void shake();

    // WorldBaseInput.cpp: taps, keys and steering.
    Thing* hoverThing() const { return hoverThing_; }
    void setHoverThing(Thing* thing) { hoverThing_ = thing; }
    bool keysEnabled() const { return keysEnabled_; }
    void setKeysEnabled(bool enabled);
    // The direction in which the player keeps walking by keys, joystick or a held press; 0 for none.
    int keyboardMoveRequest() const { return keyboardMoveRequest_; }
    void setKeyboardMoveRequest(int direction);
    // To be called when the player was put somewhere: he walks on while a key is held.
    void walkOnByKeys() { walkOnAsked_ = true; }

    // The path of the animation or picture of a definition.
    virtual std::string getResourcePath(const std::string& id) { return id; }
    virtual bool canAttack(const CritterBase* critter);
    virtual bool canCure(const CritterBase* /*critter*/) { return false; }
    // To be called when the player's cell has changed.
    virtual void onPlayerPositionChanged() {}
    // What went wrong where nobody could be told.
    virtual void onError(const std::string& /*kind*/, const std::string& /*text*/) {}
    // A tap on a thing or a cell; without an event it comes from keys or steering.
    virtual void clickObject(Thing* thing, const PointerEvent* event = nullptr);
    virtual void clickPoint(Cell cell, const PointerEvent* event = nullptr);

protected:
    void onMade() override { init(); }
    virtual void init();
    virtual Ref<IMap> createMap();
    virtual Thing* internalAddSceneEffect(const Ref<Record>& record, Env* env);
    virtual void disposeThings();
    virtual void onLoadSceneComplete();
    virtual bool acceptMouseEvent(const PointerEvent& /*event*/) { return true; }
    virtual void onResize();
    virtual void onMapMoved() {}

private:
    // WorldBase.cpp
    void listenForPointer(Container& target);
    void onPathReady();
    void onMapError(MapEvent& event);
    void onAddedToStage();
    void placeLayers();

    // WorldBaseThings.cpp
    void disposeNamesake(const std::string& name);
    void introduce(Thing& thing, const std::string& name, const std::string& defId, int type, int typedIndex, Env* env);
    void place(Thing& thing, Cell cell);
    template <class F>
    auto allOrNothing(Thing& thing, F&& build) {
        try {
            return build();
        } catch (...) {
            removeThing(&thing);
            throw;
        }
    }
    void disposeReporting(Thing& thing, const char* kind);

    // WorldBaseCamera.cpp
    Point viewPos() const { return {-envContainer_->x(), -envContainer_->y()}; }
    void frameScript();
    void walkScript();
    void moveLayers(double x, double y);
    void tellMapMoved();
    void followCamera();
    void refreshViewState();
    void scrollStep();
    void shakeStep();

    // WorldBaseInput.cpp
    void defineArrowKey(int key, int secondKey, int direction);
    void onPress(PointerEvent& event);
    void onClick(PointerEvent& event);
    void onRightClick(PointerEvent& event);
    void onReleaseAnywhere(PointerEvent& event);
    void onKeyDown(KeyEvent& event);
    void onKeyUp(KeyEvent& event);
    void findHoverThingAgain(PointerEvent& event);
    void tapHoverThing(const PointerEvent& event);
    Cell cellUnder(const PointerEvent& event) const;
    int directionOfKeys() const;
    void walkByKeys();
    void walkOn();
    void stepByKeys();
    void steer();

    Ref<IMap> map_;
    Ref<Container> envHolder_, envContainer_;
    Ref<Env> mainEnv_, skyEnv_;
    std::string sceneId_, loadingSceneId_;
    bool created_ = false, cleaningUp_ = false, skyMode_ = false;
    double groundScale_ = 1;
    // Player and camera may outlast their scene. They are held, or the pool would bring them back as somebody
    // else in the next one.
    Ref<CritterBase> player_;
    Ref<TerminalSign> terminalSign_;
    Ref<CustomCursor> cursor_;

    std::map<std::string, Ref<Thing>, std::less<>> things_;
    std::map<int, std::map<int, Ref<Thing>>> thingsByType_;
    int nextIndex_ = 0;

    int viewWidth_ = 0, viewHeight_ = 0;
    Rect viewRect_;
    Ref<Thing> camera_;
    bool followAsked_ = false, followAnimated_ = true;
    bool viewStateAsked_ = false;
    std::optional<Point> scrollTarget_;  // of the container, while the view scrolls
    int shakeStep_ = 0;                  // 0 while nothing shakes
    int ticks_ = 0;

    Thing* hoverThing_ = nullptr;         // a thing takes itself away when it is disposed
    std::map<int, int> arrowKeys_;        // key code to bit
    std::map<int, int> arrowDirections_;  // set of bits to direction
    int keysDown_ = 0;
    bool keysEnabled_ = true;
    int keyboardMoveRequest_ = 0;
    bool walkOnAsked_ = false;
    bool ignoreClick_ = false;
    int steeringDelay_ = 0;  // ticks until the held press steers
    bool steering_ = false;
};

}  // namespace game
