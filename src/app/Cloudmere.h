#pragma once
#include "app/Game.h"

namespace app {

// The game started on its own: it prepares the stage, and gives itself the answers that otherwise come from the
// installed app around it.
class Cloudmere : public Game {
public:
    Value get(const std::string& name) override;

protected:
    void onMade() override;

private:
    void onAdded();
    void onResize();
};

}  // namespace app
