#pragma once
#include <string>

#include "game/world/JtBitmap.h"
#include "stage/display/Sprite.h"

namespace ui {

using namespace stage;

// A pet or a mount as it stands in the world, in the middle of a box. What is too wide or too high for it is made
// smaller that way.
class PetImage : public Sprite {
public:
    PetImage(int width, int height) : width_(width), height_(height) {}

    void setDefId(const std::string& id);
    void clear();
    void setSize(int width, int height);
    // As animations number them. Both begin with the first frame.
    void setAction(int action);
    void setDirection(int direction);

protected:
    void onMade() override;

private:
    void unfit();
    void fit();
    void tick();

    const Ref<game::PlaySettings> playing_ = make<game::PlaySettings>();
    Ref<Sprite> container_;
    Ref<game::JtBitmap> bitmap_;
    int width_, height_;
    bool fitted_ = false;
};

}  // namespace ui
