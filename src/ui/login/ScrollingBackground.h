#pragma once
#include "stage/display/Bitmap.h"
#include "stage/display/Sprite.h"

namespace ui {

using namespace stage;

// The scene behind the entry screens, which passes by slowly and without end.
class ScrollingBackground : public Sprite {
public:
    // Its picture is decoded while other things are made.
    static void prepare();

    void start();
    // Gives the picture back, too: it is large.
    void stop();
    // Fills the screen, whatever its size is now.
    void place();

protected:
    void onMade() override { build(); }

private:
    void build();
    void scroll();
    void show(const Ref<Image>& picture);

    Ref<Sprite> container_, iStrip;
    Ref<Bitmap> iViews[2];
    double pictureWidth_ = 0, pictureHeight_ = 0;
};

}  // namespace ui
