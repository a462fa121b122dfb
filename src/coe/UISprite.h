#pragma once
#include "stage/display/Sprite.h"

namespace coe {

using namespace stage;

// A sprite with a declared box: its width and height are those of an invisible background, whatever
// its children measure. Setting them never scales the children. A new one is 10 × 10.
class UISprite : public Sprite {
public:
    UISprite();

    double width() const override { return iBackground->width(); }
    double height() const override { return iBackground->height(); }
    void setWidth(double width) override { iBackground->setWidth(width); }
    void setHeight(double height) override { iBackground->setHeight(height); }

protected:
    void onMade() override;

    // The lowest child. Presses on it are presses on the sprite.
    const Ref<Shape> iBackground;
};

}  // namespace coe
