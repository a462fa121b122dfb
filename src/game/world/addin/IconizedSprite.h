#pragma once
#include "stage/display/Bitmap.h"
#include "stage/display/Container.h"

namespace game {

using namespace stage;

class CritterBase;

// What stands in the scene for a creature that is not to be shown in full: its shadow and its name.
class IconizedSprite : public Container {
public:
    CritterBase* iOwner = nullptr;

    virtual void create();
    virtual void dispose();

protected:
    void onMade() override;  // takes no pointer, then init()
    virtual void init();
    // Either may give none.
    virtual Ref<DisplayObject> createShadow();
    virtual Ref<Bitmap> createLabel();

private:
    Ref<Bitmap> label_;  // shows the very image of the owner's label
};

}  // namespace game
