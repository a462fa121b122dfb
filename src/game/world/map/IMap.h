#pragma once
#include "game/mappath/PathInfo.h"
#include "game/world/map/MapEvent.h"
#include "stage/display/Container.h"
#include "stage/draw/Image.h"

namespace game {

// The picture that a scene stands on, with the file of its path grid. Sends MapEvents. Its own position is
// free for the owner, who shakes the screen with it.
class IMap : public Container {
public:
    // Where the scene's layers lie over the map: it stands in the middle of a canvas larger than itself.
    virtual Point displayOffset() const = 0;
    // The grid into which the path file is read, given by the owner before the first load.
    virtual const Ref<PathInfo>& pathInfo() const = 0;
    virtual void setPathInfo(const Ref<PathInfo>& grid) = 0;

    // Begins a new life. A floating map lies in a layer, any other fills the canvas behind them.
    virtual void create(bool floating) = 0;
    virtual void dispose() = 0;
    // Paths without extension. What is shown stays until the new map is there.
    virtual void load(const std::string& datPath, const std::string& imagePath, int flags = 0) = 0;

    // The top left corner of the view, in pixels of the unscaled map.
    virtual void setViewPos(double x, double y) = 0;
    // Of the canvas, in screen pixels.
    virtual void setSize(int width, int height) = 0;
    virtual void setScale(double scale) = 0;

    // The whole map as an image in that scale, 0 for the one it has, and where to draw it. The image may
    // be shared. Null for a map without one.
    virtual Ref<Image> createThumbnail(double scale, Point& offset) = 0;
    virtual void switchImage(int index) = 0;
};

}  // namespace game
