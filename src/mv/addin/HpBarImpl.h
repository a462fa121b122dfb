#pragma once
#include "game/world/addin/HpBar.h"

namespace stage {
class Clip;
}

namespace mv {

// The health bar: a clip that is full on its first frame and empty on its last.
class HpBarImpl : public game::HpBar {
public:
    HpBarImpl();
    ~HpBarImpl() override;
    void update() override;

protected:
    void init() override;

private:
    stage::Ref<stage::Clip> clip_;
};

}  // namespace mv
