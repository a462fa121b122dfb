#pragma once
#include "stage/display/Container.h"

namespace game {

using namespace stage;

// The row of signs over a creature's head, one for each name.
class SignContainer : public Container {
public:
    // Replaces the sign of the same name; the new one stands at the end of the row.
    void add(const Ref<DisplayObject>& sign);
    // The sign that was removed, or none.
    Ref<DisplayObject> remove(const std::string& name);
    void clear();

protected:
    void onMade() override;
    virtual void adjustLayout();
};

}  // namespace game
