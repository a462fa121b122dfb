#pragma once
#include <deque>

#include "game/loader/EasyLoader.h"
#include "stage/display/Sprite.h"

namespace vl_loader {

using namespace stage;

// The splash at the first start: the logos of the maker and of the store channel, each for a second and a half. The
// core is told when it has gone.
class FlashScreen : public Sprite {
public:
    // Above all else, once the screen is measured.
    void show(Stage& stage);

protected:
    void onMade() override;

private:
    void onLoaded(const game::EasyLoader::Loaders& loaders);
    void showNext();
    void fade();
    void end();

    std::deque<Ref<DisplayObject>> logos_;
    bool ready_ = false;
    int step_ = 0;  // ticks of the newest logo
};

}  // namespace vl_loader
