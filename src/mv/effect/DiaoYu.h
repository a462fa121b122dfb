#pragma once
#include <string>

#include "game/Pool.h"
#include "stage/base/Object.h"

namespace game {
class SkillEffect;
}

namespace mv {

using namespace stage;

class Critter;

// Fishing: the creature sits and faces the nearest fishing spot. `diao_yu_inst` in its record while it lasts.
class DiaoYu : public Object, public game::Pooled {
public:
    static void play(Critter& critter);
    // After a catch or a loss a moment later, so that one sees it.
    static void terminate(Critter& critter);
    // What the server says of the player's own fishing.
    static void playText(const std::string& text);

private:
    bool begin(Critter& critter);
    void show(int text);
    void end();

    Critter* owner_ = nullptr;
    game::SkillEffect* rod_ = nullptr;  // the owner's; null once that has ended
    bool endsLater_ = false;
};

}  // namespace mv
