#pragma once
#include <map>
#include <optional>
#include <string>

#include "Ground.h"
#include "Ink.h"
#include "Light.h"
#include "Scenery.h"
#include "content/PathGrid.h"
#include "stage/base/Value.h"

namespace drawing {

// A scene as it is written in practice/content/scenes: paints it and finds out where one can walk.
class Landscape {
public:
    explicit Landscape(const stage::Value& source);

    stage::Ref<stage::Image> paint();
    // After paint(): the same place after dark; null where it always looks the same.
    stage::Ref<stage::Image> paintNight() const;
    bool isDark() const { return dusk_ > .5f; }
    // After paint(): people behind trees and houses are seen half, so it must be known what covers what.
    content::PathGrid grid() const;
    // Who and what the servers put there, by cells and with the keys of their messages: "arrive", the
    // exits "es" and the people "ns". An Error says who cannot be reached.
    stage::Value places(content::PathGrid& grid) const;

private:
    struct Thing {
        std::string kind;
        Vec at;
        bool turned = false;
        float size = 1;
        uint32_t look = 0;  // things of one kind have a few
        Footprint foot;
    };
    struct Drawn {
        Drawing picture;
        Cast shade;
        Footprint foot;
    };

    void add(const std::string& kind, Vec at, bool turned, float size);
    void addGrove(const stage::Value& grove);
    void addMeadow(int count);
    void addShores(int count);
    bool freeFor(Vec at, float room) const;
    bool inTheWay(Vec at, float room) const;
    bool hidesWays(const Thing& thing);
    const Drawn& drawn(const Thing& thing);
    void scatterLeaves(stage::Image& picture, const Thing& thing);
    void mirror(stage::Image& picture, const Drawing& drawing, const Thing& thing) const;
    stage::Ref<stage::Image> inAir(float late) const;
    void veil(stage::Image& picture, float late) const;
    bool onLightBridge(float x, float y) const;
    static bool stands(const Thing& thing, double x, double y);

    // Of a place in the picture; where nobody can stand it is an Error, unless that does not matter.
    static stage::Value cell(const stage::Value& place, content::PathGrid& grid, bool standing = true);

    stage::Value source_;
    Ground ground_;
    Ground::Path bridge_;    // that appears later; nothing of it is painted
    float haze_ = 0;         // how thick the mist is that drifts over the scene
    float dusk_ = 0;         // how late it is
    float night_ = 0;        // and after dark; 0 where that makes no difference
    std::vector<Vec> kept_;  // where people stand and come
    Chance chance_;
    std::vector<Thing> things_;
    std::map<std::string, Drawn> drawn_;
    stage::Ref<stage::Image> bare_;  // without the air and its light
    std::optional<Light> light_;
    stage::Ref<stage::Image> cover_;  // opaque where a tall thing was painted; its colour is where it stands
};

}  // namespace drawing
