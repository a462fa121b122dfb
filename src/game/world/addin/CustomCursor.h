#pragma once
#include <map>

#include "stage/display/Container.h"

namespace game {

using namespace stage;

class WorldBase;

// A picture in place of the system's pointer, while that is over the scene.
class CustomCursor : public Container {
public:
    explicit CustomCursor(WorldBase* world) : world_(world) {}

    // Types are the game's; 0 is the system's pointer and has no picture.
    void add(int type, const Ref<DisplayObject>& picture);
    int type() const { return type_; }
    void setType(int type);

protected:
    void onMade() override;

private:
    void onEnter();
    void onLeave();
    void onMove();

    WorldBase* const world_;
    int type_ = 0;
    std::map<int, Ref<DisplayObject>> pictures_;
};

}  // namespace game
