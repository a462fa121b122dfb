#pragma once
#include "stage/display/Sprite.h"

namespace app {

using namespace stage;

// The letterbox of cut-scenes: two black bars that slide in over everything from above and below.
class WideScreen : public Object {
public:
    static constexpr int WIDE_SCREEN_BORDER_HEIGHT = 80;
    static constexpr int ANI_STEP = 15;  // pixels a tick

    bool on() const { return iOn; }
    void setOn(bool on);
    // Draws the bars for the screen.
    void onResize();

private:
    void step();
    void place();

    bool iOn = false;
    int iCounter = 0;  // how far the bars stand in
    const Ref<Sprite> iBorderTop = make<Sprite>(), iBorderBottom = make<Sprite>();
};

}  // namespace app
