#pragma once
#include "game/world/map/IMap.h"

namespace game {

// A map that is drawn as a single object: it keeps that in its place, and is empty itself.
class MapBase : public IMap {
public:
    Point displayOffset() const override { return displayOffset_; }
    const Ref<PathInfo>& pathInfo() const override { return pathInfo_; }
    void setPathInfo(const Ref<PathInfo>& grid) override { pathInfo_ = grid; }
    void create(bool floating) override;
    void dispose() override {}
    void load(const std::string& /*datPath*/, const std::string& /*imagePath*/, int /*flags*/ = 0) override {}
    void setViewPos(double x, double y) override;
    void setSize(int width, int height) override;
    void setScale(double scale) override;
    Ref<Image> createThumbnail(double /*scale*/, Point& /*offset*/) override { return {}; }
    void switchImage(int /*index*/) override {}

protected:
    void onMade() override;

    // To be called when the canvas or the size of the map has changed.
    void updateDisplayOffset();

    Ref<Container> iContainer;  // holds the picture, and is moved for the view
    Point iBaseOffset;          // the pixel of the grid's base point
    bool iFloating = false;

private:
    Ref<PathInfo> pathInfo_;
    Point displayOffset_;
    int givenWidth_ = 0, givenHeight_ = 0;    // in screen pixels
    int canvasWidth_ = 0, canvasHeight_ = 0;  // in pixels of the map
    double scale_ = 1;
};

}  // namespace game
