#pragma once
#include <string>
#include <vector>

#include "game/world/JtBitmap.h"
#include "stage/display/Sprite.h"

namespace tooltip {

using namespace stage;

// A figure outside of the world: animations that lie on each other and play together while it is on the stage.
class FigureImage : public Sprite {
public:
    // A larger figure is made smaller, each way by itself; 0 is no limit.
    void setSize(int width, int height);
    // As animations number them. Both begin with the first frame.
    void setAction(int action);
    void setDirection(int direction);

protected:
    FigureImage(int layers, int direction) : layers_(layers) { playing_->direction = direction; }
    void onMade() override;

    // Puts an animation on a layer, none for an empty path. The lowest one is measured and leads the others.
    void wear(int layer, const std::string& path);
    // The scale at which a figure of this size fits, across and down.
    virtual Point scaleFor(const Rect& frames) const;
    // Once it has been measured and scaled.
    virtual void place(const Rect& /*frames*/) {}

    int width_ = 0, height_ = 0;
    const Ref<game::PlaySettings> playing_ = make<game::PlaySettings>();
    Ref<Sprite> container_;

private:
    void updatePlaying();
    void fit();
    void tick();

    std::vector<Ref<game::JtBitmap>> layers_;
    bool fitted_ = false;
};

}  // namespace tooltip
