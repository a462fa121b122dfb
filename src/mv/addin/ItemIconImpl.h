#pragma once
#include "game/world/addin/ItemIcon.h"

namespace coe {
class UILoader;
}

namespace mv {

// The icon of an item on the ground.
class ItemIconImpl : public game::ItemIcon {
public:
    ItemIconImpl();
    ~ItemIconImpl() override;
    void setSrc(const std::string& icon) override;

protected:
    void onMade() override;

private:
    stage::Ref<coe::UILoader> view_;
};

}  // namespace mv
