#pragma once
#include "game/world/thing/CorpseBase.h"

namespace mv {

using namespace stage;

// What a dead creature leaves, to be looked into when its record says so.
class Corpse : public game::CorpseBase {
public:
    void processFlags() override;

protected:
    Ref<game::Label> createLabel() override;
};

}  // namespace mv
