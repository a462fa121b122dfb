#pragma once
#include "stage/display/Sprite.h"

namespace game {

using namespace stage;

class CritterBase;
class JtBitmap;

// The shadow of a creature on the ground: a plain one, or the shadow actions of an animation.
class Shadow : public Container {
public:
    static constexpr int STAND_ACTION = 15, WALK_ACTION = 16;

    Shadow();
    ~Shadow() override;

    CritterBase* iOwner = nullptr;

    virtual void create();
    virtual void dispose();
    // Follows the animation and its playback, whose frames it draws whenever the owner draws itself; null
    // brings the plain shadow back.
    virtual void setUseAnimation(const JtBitmap* animation);

    // The plain shadow of everything that has no other.
    static Ref<DisplayObject> ellipse();

protected:
    void onMade() override;  // takes no pointer, then init()
    virtual void init();
    virtual Ref<DisplayObject> createSimpleImage() { return ellipse(); }

private:
    void onOwnerDraw();

    Ref<DisplayObject> simpleImage_;
    Ref<JtBitmap> animation_;
    bool hasWalkShadow_ = false;
};

}  // namespace game
