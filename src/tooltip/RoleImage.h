#pragma once
#include <string_view>

#include "game/world/JtBitmap.h"
#include "stage/display/Sprite.h"

namespace tooltip {

using namespace stage;

// A character as a whole figure, outside of the world: body, clothing and weapon, playing together.
class RoleImage : public Sprite {
public:
    // First the body; 0 for either takes the whole figure away.
    void setBody(int faction, int gender);
    // Definition ids of what is worn, empty for none. They are drawn for the body that was set last.
    void setClothing(std::string_view item);
    void setWeapon(std::string_view item);
    // The same by the tier of the drawing.
    void setClothingByOrd(int tier);
    void setWeaponByOrd(int tier);

    // Larger bodies are made smaller, each way by itself; 0 is no limit. For the next body.
    void setSize(int width, int height);
    // As animations number them: 0 stands; 5 looks down.
    void setAction(int action);
    void setDirection(int direction);

protected:
    void onMade() override;

private:
    static int tierOf(std::string_view item);
    void wear(game::JtBitmap& layer, const char* kind, int tier);
    void updatePlaying();
    void fit();
    void tick();

    const Ref<game::PlaySettings> playing_ = make<game::PlaySettings>();
    Ref<Sprite> container_;
    Ref<game::JtBitmap> body_, clothing_, weapon_;
    int faction_ = 0, gender_ = 0, widest_ = 0, tallest_ = 0;
    bool ready_ = false;  // the body has been fitted
};

}  // namespace tooltip
