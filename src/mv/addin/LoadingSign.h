#pragma once
#include <string>

#include "game/Pool.h"
#include "stage/display/Container.h"

namespace game {
class Thing;
}

namespace mv {

using namespace stage;

// The silhouette of a creature whose animation is on its way.
class LoadingSign : public Container, public game::Pooled {
public:
    static Ref<LoadingSign> getFor(const game::Thing& thing);
    // The name of the silhouette in the common library.
    explicit LoadingSign(std::string symbol) : symbol_(std::move(symbol)) {}
    void dispose();

protected:
    void onMade() override;

private:
    const std::string symbol_;
};

}  // namespace mv
