#pragma once
#include "game/world/thing/Thing.h"

namespace game {

class ItemIcon;
class JtSprite;
class Label;

// Something that lies on the ground to be picked up.
class SceneItemBase : public Thing {
public:
    static constexpr int DEFAULT_DEPTH = -3;

    SceneItemBase();
    ~SceneItemBase() override;

    bool hoverTest() override;
    void rollOverHandler() override;
    void rollOutHandler() override;

    const Ref<Label>& label() const { return iLabel; }
    virtual void pick() {}

protected:
    void onMade() override;
    void onCreate() override;
    void onDispose() override;
    void onEnterView() override;
    void onLeaveView() override;

    virtual Ref<Label> createLabel();
    virtual Ref<ItemIcon> createItemIcon();

    Ref<ItemIcon> iIcon;
    Ref<JtSprite> iAnimation;  // for items that have one in place of the icon; not shown at first
    Ref<Label> iLabel;
};

}  // namespace game
