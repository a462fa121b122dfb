#pragma once
#include <array>

#include "stage/display/Bitmap.h"
#include "stage/display/Sprite.h"

namespace vl_loader {

using namespace stage;

// Pictures behind everything, in a circle. One fades into the next when next() is called.
class SlideBackground : public Sprite {
public:
    static constexpr int pictures = 3;

    void next();
    void dispose();

protected:
    void show(int first);
    // By its number, from 1.
    virtual Ref<Image> picture(int number) = 0;

private:
    void fade();

    const Ref<Bitmap> back_ = make<Bitmap>(), front_ = make<Bitmap>();
    int number_ = 1;
    int step_ = 0;  // tenths of the front picture's opacity
};

}  // namespace vl_loader
