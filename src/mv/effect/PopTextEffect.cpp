/*
 * Lets numbers and words rise over a creature, several of them stacked by slots. The static
 * methods build the words and start a pooled instance, which takes the next slot from the
 * creature's record, works out its start height and joins the timer. frameScript() follows the
 * creature and lifts the text, and end() clears up before the object goes back to the pool.
 */
#include "mv/effect/PopTextEffect.h"

#include "core/ports/GamePort.h"
#include "game/Timers.h"
#include "game/utils/UtilsEase.h"
#include "game/world/WorldBase.h"
#include "game/world/addin/Label.h"
#include "mv/effect/GraphicsText.h"
#include "mv/thing/Critter.h"

namespace mv {

using game::Timers;

namespace {
constexpr const char* nextSlot = "popText";
constexpr int lastSlot = 10, rise = 30, gap = 5;

// 5 becomes "#+5", -5 becomes "#-5" and 0 becomes "#0".
std::string signedNumber(int number) { return (number > 0 ? "#+" : "#") + std::to_string(number); }
}  // namespace

PopTextEffect::PopTextEffect() = default;
PopTextEffect::~PopTextEffect() = default;

void PopTextEffect::onMade() {
    setTakesPointer(false);
    setInsideTakesPointer(false);
    text_ = make<GraphicsText>();
    add(text_);
}

void PopTextEffect::showNumber(Critter& critter, int number, const std::string& glyphs) {
    game::Pool::getInstance<PopTextEffect>()->play(critter, {signedNumber(number)}, glyphs, false);
}

void PopTextEffect::showText(Critter& critter, const std::string& word, int number, const std::string& glyphs,
                             bool important) {
    if (!critter.isPlayer()) return;
    std::vector<std::string> words{"N" + word};
    if (number != 0) words.push_back(signedNumber(number));
    game::Pool::getInstance<PopTextEffect>()->play(critter, words, glyphs, important);
}

void PopTextEffect::play(Critter& critter, const std::vector<std::string>& words, const std::string& glyphs,
                         bool important) {
    constexpr int usual = 24;
    text_->setWord(words, glyphs.empty() ? "Y" : glyphs);
    critter_.setCritter(&critter);
    slot_ = critter.data()->integer(nextSlot);
    critter.data()->set(nextSlot, slot_ >= lastSlot ? 0 : slot_ + 1);
    // With the creature on the ground and its label at y -100, slot 0 starts at -135 and slot 1 at
    // -165.
    start_ = -critter.distFromGround() + int(critter.label()->y()) - gap - (slot_ + 1) * rise;
    // Where they would leave the screen, they stand below one another instead.
    if (const int top = 4 + rise - critter.screenY(); important && start_ < top) start_ = top + slot_ * rise;
    duration_ = important ? 2 * usual : usual;
    ticks_ = 0;
    Container* top = important ? core::GamePort::inst().root() : nullptr;
    (top ? top : critter.world())->add(this);
    Timers::inst().add(1, 0, {this, &PopTextEffect::frameScript});
    // Places the text before the first tick and renews place_, which may still hold a point from
    // the last use.
    frameScript();
}

void PopTextEffect::frameScript() {
    // Once the creature is gone, place_ keeps its last point and the text finishes its rise there.
    if (const game::CritterBase* critter = critter_.critter())
        place_ = {double(critter->screenX()), double(critter->screenY())};
    setPosition(place_.x - GraphicsText::WIDTH / 2,
                place_.y + start_ - rise * game::UtilsEase::expoOut(ticks_, duration_));
    if (ticks_++ >= duration_) end();
}

void PopTextEffect::end() {
    Ref<PopTextEffect> alive(this);
    Timers::inst().remove({this, &PopTextEffect::frameScript});
    // When the text in the lowest slot goes, the next one starts at the bottom again. This needs
    // the creature, so it stands before the reference is cleared.
    if (game::CritterBase* critter = critter_.critter(); critter && slot_ == 0) critter->data()->set(nextSlot, 0);
    critter_.setCritter(nullptr);
    removeFromParent();
    game::Pool::returns(this);
}

}  // namespace mv
