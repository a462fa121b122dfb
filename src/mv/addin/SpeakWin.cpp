/*
 * Shows a speech bubble over a creature for some seconds. speak finds the creature's bubble in its
 * record or takes one from the pool, play stores the text and sets the timers, and layOut, one
 * tick later, fills and sizes it. The end comes from the timer, the creature's disposal or a
 * direct call to dispose, which undoes the ties to the owner before the bubble returns to the
 * pool.
 */
#include "mv/addin/SpeakWin.h"

#include "coe/CoeConfig.h"
#include "coe/RichTextField.h"
#include "game/Timers.h"
#include "game/world/addin/Label.h"
#include "mv/ThingType.h"
#include "mv/addin/CommonArt.h"
#include "mv/thing/Critter.h"
#include "stage/base/Numbers.h"
#include "stage/loop/Frames.h"

namespace mv {

using coe::CoeConfig;
using game::StatusType;
using game::Timers;

namespace {
constexpr const char* inRecord = "speakwin_inst";
constexpr int margin = 5;
}  // namespace

SpeakWin::SpeakWin() = default;
SpeakWin::~SpeakWin() = default;

std::vector<Ref<coe::IHtmlObjectFactory>>& SpeakWin::factories() {
    // Made at first use and not deleted, so it can be used during start and shutdown of the
    // program.
    static auto& all = *new std::vector<Ref<coe::IHtmlObjectFactory>>;
    return all;
}

void SpeakWin::addObjectFactory(const Ref<coe::IHtmlObjectFactory>& factory) { factories().push_back(factory); }

void SpeakWin::speak(Critter& critter, const std::string& text, int seconds) {
    if (critter.disposed()) return;
    Ref<SpeakWin> bubble(critter.data()->get(inRecord).as<SpeakWin>());
    if (!bubble) {
        bubble = game::Pool::getInstance<SpeakWin>();
        critter.data()->set(inRecord, bubble);
    }
    bubble->play(critter, text, seconds);
}

void SpeakWin::onMade() {
    setName("speakWin");
    setTakesPointer(false);
    setInsideTakesPointer(false);
    background_ = commonArt("说话窗口", core::SwfLib::ui_common());
    background_->setCached(true);
    add(background_);
    text_ = make<coe::RichTextField>();
    // A factory registered after this point is not known to this bubble's field.
    for (const auto& factory : factories()) text_->addObjectFactory(factory);
    text_->setPosition(2, 2);
    text_->setAutoSize(true);
    text_->setMultiline(true);
    text_->setWordWrap(true);
    text_->setSelectable(false);
    text_->setDefaultTextFormat({.font = CoeConfig::DEFAULT_FONT,
                                 .size = CoeConfig::SMALL_FONT_SIZE,
                                 .color = 0xFFFFFF,
                                 .bold = true,
                                 .align = Align::left,
                                 .leading = 5});
    add(text_);
}

void SpeakWin::play(Critter& critter, const std::string& text, int seconds) {
    owner_ = &critter;
    words_ = text;
    owner_->addStatusListener(StatusType::DISPOSED, {this, &SpeakWin::dispose});
    Timers::inst().add(seconds * Frames::rate, 1, {this, &SpeakWin::dispose});
    // Layout waits a tick and reads words_ then, so a later text in the same tick simply replaces
    // this one.
    Timers::inst().add(1, 1, {this, &SpeakWin::layOut});
}

void SpeakWin::layOut() {
    constexpr int charactersWide = 15;
    owner_->addEffect(this, game::EffectPlace::front);
    // The text first wraps at this widest measure, then the field shrinks to what the lines really
    // take. A text 60 wide gives a field and background of 70, and x becomes -35 to centre it over
    // the creature.
    text_->setWidth(CoeConfig::SMALL_FONT_SIZE * charactersWide);
    owner_->iType == USER ? text_->setHtmlText(words_) : text_->setText(words_);
    text_->setWidth(text_->textWidth() + 2 * margin);
    background_->setWidth(text_->width());
    background_->setHeight(text_->height() + margin);
    setX(-whole(background_->width() / 2));
    placeOverOwner();
    owner_->addStatusListener(StatusType::OUTLINE_CHANGED, {this, &SpeakWin::placeOverOwner});
}

// The bubble's lower edge stays 5 above the label: with the label at -80 and a background 30 high,
// y is -115.
void SpeakWin::placeOverOwner() { setY(owner_->label()->y() - background_->height() - margin); }

void SpeakWin::dispose() {
    // Clearing the owner first makes a second call return at once.
    Critter* owner = std::exchange(owner_, nullptr);
    if (!owner) return;
    // The parent and the record may hold the last references, so this one keeps the bubble alive
    // until the pool has it.
    Ref<SpeakWin> alive(this);
    removeFromParent();
    owner->data()->remove(inRecord);
    owner->removeStatusListener(StatusType::OUTLINE_CHANGED, {this, &SpeakWin::placeOverOwner});
    owner->removeStatusListener(StatusType::DISPOSED, {this, &SpeakWin::dispose});
    // A timer or listener left behind would strike the bubble when it already serves another
    // creature.
    Timers::inst().remove({this, &SpeakWin::dispose});
    Timers::inst().remove({this, &SpeakWin::layOut});
    game::Pool::returns(this);
}

}  // namespace mv
