/*
 * Sets up a layer with its path grid and bottom layer, puts flat objects in their place, and
 * converts cells and pixels between this layer and the ground. Ground and sky share the same
 * cells; those of a floating scene are shifted by where it stands and by its grid's base point.
 * Pixel conversions outside the main layer read the world, so setWorld() must come before them.
 */
#include "game/world/Env.h"

#include "game/world/WorldBase.h"
#include "game/world/thing/FloatingSceneBase.h"

namespace game {

void Env::onMade() {
    setTakesPointer(false);
    pathInfo_ = make<PathInfo>();
    bottomLayer_ = make<Container>();
    bottomLayer_->setTakesPointer(false);
    bottomLayer_->setInsideTakesPointer(false);
    add(bottomLayer_);
}

bool Env::inSky() const {
    if (!isFloating()) return isSky();
    // A scene without a layer, or one carried by another floating scene, does not count as in the
    // sky.
    const Env* below = floatingScene_->env();
    return below && below->isSky();
}

bool Env::sameLevelWith(const Env* other) const { return other == this || (other && other->inSky() == inSky()); }

void Env::addToBottomLayer(const Ref<DisplayObject>& object, Bottom place) {
    switch (place) {
        case Bottom::BENEATH:
            return addAt(object, 0);
        case Bottom::UNDER_LAYER: {
            // An object that already lies below the bottom layer leaves a gap when it moves: with
            // the object at 1 and the layer at 3, the target is 2, because the layer slides down
            // to 2 first.
            int index = indexOf(bottomLayer_.get()), present = indexOf(object.get());
            return addAt(object, present >= 0 && present < index ? index - 1 : index);
        }
        case Bottom::LOWEST:
            return bottomLayer_->addAt(object, 0);
        case Bottom::TOP:
            return bottomLayer_->add(object);
    }
}

void Env::clearThings() {
    removeAll();
    bottomLayer_->removeAll();
    // removeAll() has taken out the bottom layer too.
    add(bottomLayer_);
}

Thing* Env::getHoveredThing(const Thing* except) {
    // Later children lie on top, so the search runs from the end. Things inside the bottom layer
    // are not direct children and are not found.
    for (int i = count(); i-- > 0;) {
        auto* thing = dynamic_cast<Thing*>(at(i));
        if (thing && thing != except && thing->hoverTest()) return thing;
    }
    return nullptr;
}

Cell Env::mainToLocalPathPosition(Cell cell) const {
    if (!isFloating()) return cell;
    // With the scene at (50, 40) and the base point (3, 2), ground cell (52, 41) is local cell (5,
    // 3).
    Cell ground = floatingScene_->pathPosition(), base = pathInfo_->basePoint();
    return {cell.x - ground.x + base.x, cell.y - ground.y + base.y};
}

Cell Env::localToMainPathPosition(Cell cell) const {
    if (!isFloating()) return cell;
    Cell ground = floatingScene_->pathPosition(), base = pathInfo_->basePoint();
    return {cell.x - base.x + ground.x, cell.y - base.y + ground.y};
}

Cell Env::cellFrom(const Env* layer, Cell cell) const {
    // The ground's cells are the common step between two layers; without a layer the cell is taken
    // as this one's own.
    return !layer || layer == this ? cell : mainToLocalPathPosition(layer->localToMainPathPosition(cell));
}

Point Env::mainToLocalRealPosition(Point pixel, bool lift) const {
    if (isMain()) return pixel;
    double scale = world_->groundScale();
    Point lifted{0, lift && inSky() ? static_cast<double>(world_->cfg_skyHeight) : 0};
    if (isSky()) return Point{pixel.x * scale, pixel.y * scale} + lifted;
    // Only what is in the sky is scaled. For a scene on the ground at (400, 250) with the offset
    // (20, 10), pixel (500, 300) becomes (120, 60).
    if (!inSky()) scale = 1;
    Point scene{floatingScene_->x() * scale, floatingScene_->y() * scale};
    return pixel - scene + floatingScene_->baseRealOffset() + lifted;
}

Point Env::localToMainRealPosition(Point pixel, bool lift) const {
    if (isMain()) return pixel;
    double scale = world_->groundScale();
    Point lifted{0, lift && inSky() ? static_cast<double>(world_->cfg_skyHeight) : 0};
    if (isSky()) return Point{pixel.x / scale, pixel.y / scale} - lifted;
    if (!inSky()) scale = 1;
    Point scene{floatingScene_->x() / scale, floatingScene_->y() / scale};
    return pixel + scene - floatingScene_->baseRealOffset() - lifted;
}

}  // namespace game
