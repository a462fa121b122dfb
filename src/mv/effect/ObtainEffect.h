#pragma once
#include <string>

#include "game/Pool.h"
#include "stage/display/DisplayObject.h"

namespace coe {
class UILoader;
}

namespace mv {

using namespace stage;

// The icon of something obtained flies to a button of the main screen.
class ObtainEffect : public Object, public game::Pooled {
public:
    ObtainEffect();
    ~ObtainEffect() override;

    // From a point of the screen; without a target nothing happens.
    static void play(const std::string& icon, Point from, DisplayObject* target);

protected:
    void onMade() override;

private:
    void begin(const std::string& icon, Point from, Point to);
    void frameScript();

    Ref<coe::UILoader> view_;
    Point from_, to_;
    int ticks_ = 0;
};

}  // namespace mv
