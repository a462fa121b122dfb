#pragma once
#include <vector>

#include "game/mappath/PathInfo.h"
#include "stage/display/Container.h"

namespace game {

class FloatingSceneBase;
class Thing;
class WorldBase;

// A layer of the scene, with a path grid of its own: the ground, the sky above it, or what a floating
// scene carries. Its children are the things in view, kept in depth order; flat ones that everything else
// covers lie in its bottom layer.
class Env : public Container {
public:
    enum Type { MAIN, SKY, FLOATING };
    // Where flat objects go: beneath all, the bottom layer included; right under the bottom layer; or
    // inside it, lowest or on top.
    enum class Bottom { BENEATH, UNDER_LAYER, LOWEST, TOP };

    // In ticks of the layer: the things near the player are sorted this often, and all of them.
    static inline int cfg_sortIntervalByFrame = 6, cfg_sortAllIntervalByFrame = 120;

    explicit Env(Type type, FloatingSceneBase* floatingScene = nullptr) : type_(type), floatingScene_(floatingScene) {}

    bool isMain() const { return type_ == MAIN; }
    bool isSky() const { return type_ == SKY; }
    bool isFloating() const { return type_ == FLOATING; }
    // Also true for a floating scene that stands in the sky.
    bool inSky() const;
    bool sameLevelWith(const Env* other) const;

    WorldBase* world() const { return world_; }
    void setWorld(WorldBase* world) { world_ = world; }
    FloatingSceneBase* floatingScene() const { return floatingScene_; }
    const Ref<PathInfo>& pathInfo() const { return pathInfo_; }
    void setPathInfo(const Ref<PathInfo>& grid) { pathInfo_ = grid; }

    void addToBottomLayer(const Ref<DisplayObject>& object, Bottom place);
    void clearThings();
    // The topmost thing under the pointer.
    Thing* getHoveredThing(const Thing* except);

    // Between this layer's cells and pixels and those of the ground. With `lift`, pixels keep their place
    // on the screen although the sky is drawn higher.
    Cell mainToLocalPathPosition(Cell cell) const;
    Cell localToMainPathPosition(Cell cell) const;
    // Where a cell of another layer lies on this one's grid.
    Cell cellFrom(const Env* layer, Cell cell) const;
    Point mainToLocalRealPosition(Point pixel, bool lift = false) const;
    Point localToMainRealPosition(Point pixel, bool lift = false) const;

    // One tick of the layer's owner: the depth order (EnvSorting.cpp).
    void frameScript();
    bool iDepthChanged = false;  // asks for the next sorting

protected:
    void onMade() override;

private:
    struct Sorted {
        double weight;
        int index;
    };
    void sort(bool all);

    const Type type_;
    FloatingSceneBase* const floatingScene_;
    WorldBase* world_ = nullptr;
    Ref<PathInfo> pathInfo_;
    Ref<Container> bottomLayer_;
    int ticks_ = 0;
    std::vector<Sorted> sorted_;  // used again by every sorting
    std::vector<int> places_, order_;
};

}  // namespace game
