#pragma once
#include "stage/display/Clip.h"

namespace ui {

using namespace stage;

// The joystick: while its knob is held, the player walks where it points.
class ThumbStick : public Object {
public:
    explicit ThumbStick(const Ref<Sprite>& panel);

protected:
    void onMade() override;

private:
    void onPress();
    void onRelease();
    void onTick();

    const Ref<Sprite> panel_;
    Sprite* const thumb_;
    DisplayObject* const surround_;
    // How far the knob goes from the middle of its ring: 75 pixels on the largest screens.
    const double radius_;
};

}  // namespace ui
