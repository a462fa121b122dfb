/*
 * Plays a named animation once on top of the root and returns to the pool afterwards. The
 * animation's own ending calls end(); a timer set beside it covers the case that no picture ever
 * came, and then endUnseen() calls end() instead.
 */
#include "mv/effect/PassionTextEffect.h"

#include <algorithm>

#include "core/ports/GamePort.h"
#include "game/Timers.h"
#include "game/world/JtSprite.h"
#include "mv/ports/MainPort.h"

namespace mv {

using core::GamePort;
using game::Timers;

PassionTextEffect::PassionTextEffect() = default;
PassionTextEffect::~PassionTextEffect() = default;

void PassionTextEffect::show(const std::string& name) {
    if (GamePort::inst().root()) game::Pool::getInstance<PassionTextEffect>()->play(name);
}

void PassionTextEffect::onMade() {
    setTakesPointer(false);
    setInsideTakesPointer(false);
    animation_ = make<game::JtSprite>();
    add(animation_);
}

void PassionTextEffect::play(const std::string& name) {
    constexpr int patience = 240;
    // Not over what somebody says, in the box at the lower edge.
    constexpr double dialogue = 200, below = 50;
    // On a screen 600 high the limit is 350: a sign at 400 gives 350, one at 300 gives 300.
    setPosition(GamePort::inst().screenWidth() / 2,
                std::min(MainPort::inst().guaJiSignY(), GamePort::inst().screenHeight() - dialogue - below));
    animation_->create("effect/show/" + name);
    animation_->setRandom(false);
    animation_->setDirection(1);
    animation_->setPlayEndingCallback({this, &PassionTextEffect::end});
    animation_->setPlaying(true);
    GamePort::inst().root()->add(this);
    Timers::inst().add(patience, 1, {this, &PassionTextEffect::endUnseen});
}

// What could not be fetched never ends by itself.
void PassionTextEffect::endUnseen() {
    if (!animation_->iBitmap->image()) end();
}

void PassionTextEffect::end() {
    Ref<PassionTextEffect> alive(this);
    // Without this the check set for this showing could fall into the next use of the pooled
    // object and cut it short.
    Timers::inst().remove({this, &PassionTextEffect::endUnseen});
    animation_->dispose();
    removeFromParent();
    game::Pool::returns(this);
}

}  // namespace mv
