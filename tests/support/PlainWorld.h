#pragma once
#include "game/world/WorldBase.h"
#include "support/PathGrids.h"

namespace test {

using namespace game;

// A map without files or picture. It is there at once: 60 x 60 free cells under 1200 x 580 pixels, in which
// the cell (x, y) lies at ((x - y + 30) * 20, (x + y - 30) * 10). The path file "later" waits
// for arrive(), "broken" fails.
class PlainMap : public IMap {
public:
    Point displayOffset() const override { return offset; }
    const Ref<PathInfo>& pathInfo() const override { return grid_; }
    void setPathInfo(const Ref<PathInfo>& grid) override { grid_ = grid; }
    void create(bool) override {}
    void dispose() override {}
    void load(const std::string& datPath, const std::string& imagePath, int) override {
        loaded = datPath + ", " + imagePath;
        if (datPath == "broken") dispatch(make<MapEvent>(MapEvent::IO_ERROR, "broken: no such map"));
        if (datPath == "broken" || datPath == "later") return;
        arrive();
    }
    void arrive() {
        grid_->decode(gridFile(rows, basePoint));
        dispatch(make<MapEvent>(MapEvent::PATH_READY));
    }
    void setViewPos(double x, double y) override { viewPos = {x, y}; }
    void setSize(int, int) override {}
    void setScale(double scale) override { this->scale = scale; }
    Ref<Image> createThumbnail(double, Point&) override { return {}; }
    void switchImage(int) override {}

    GridRows rows = GridRows(60, std::string(60, '.'));
    Cell basePoint;
    Point offset, viewPos;
    double scale = 1;
    std::string loaded;

protected:
    // All of it takes the pointer.
    Rect ownBounds() const override { return {0, 0, 1200, 580}; }

private:
    Ref<PathInfo> grid_;
};

class PlainWorld : public WorldBase {
public:
    PlainMap& plainMap() { return static_cast<PlainMap&>(*map()); }

protected:
    Ref<IMap> createMap() override { return make<PlainMap>(); }
};

}  // namespace test
