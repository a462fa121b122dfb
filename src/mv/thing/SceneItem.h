#pragma once
#include "game/world/thing/SceneItemBase.h"

namespace mv {

using namespace stage;

// An item on the ground, or the marker of a treasure that somebody has buried (`is_tanbao` in its record).
class SceneItem : public game::SceneItemBase {
public:
    // Of a marker it says when the treasure can be had.
    void pick() override;

protected:
    void onMade() override;
    void onCreate() override;
    Ref<game::Label> createLabel() override;
    Ref<game::ItemIcon> createItemIcon() override;

private:
    bool isMarker() const { return data()->flag("is_tanbao"); }
    std::string markerState() const;
};

}  // namespace mv
