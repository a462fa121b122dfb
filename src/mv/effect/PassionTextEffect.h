#pragma once
#include <string>

#include "game/Pool.h"
#include "stage/display/Container.h"

namespace game {
class JtSprite;
}

namespace mv {

using namespace stage;

// An animation that plays once over the middle of the screen: "got_task", "complete_task", "pet_upgrade"...
class PassionTextEffect : public Container, public game::Pooled {
public:
    PassionTextEffect();
    ~PassionTextEffect() override;

    static void show(const std::string& name);

protected:
    void onMade() override;

private:
    void play(const std::string& name);
    void endUnseen();
    void end();

    Ref<game::JtSprite> animation_;
};

}  // namespace mv
