#pragma once
#include "game/world/addin/TerminalSign.h"

namespace mv {

// The marker of the player's walk: one for men, one for women.
class TerminalSignImpl : public game::TerminalSign {
public:
    void update() override;

protected:
    void init() override {}

private:
    int iType = 0;  // the sex for which it is drawn
};

}  // namespace mv
