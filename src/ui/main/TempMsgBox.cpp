#include "ui/main/TempMsgBox.h"

#include "coe/CoeConfig.h"
#include "coe/SmartPositions.h"
#include "core/ports/GamePort.h"
#include "game/Timers.h"
#include "ui/main/ChatHandler.h"
#include "ui/main/TalkUI.h"

namespace ui {

using coe::CoeConfig;
using coe::SmartPositions;
using game::Constants;
using game::Timers;

namespace {
// On the smallest screens people speak where it rises, and it stays beneath their words.
constexpr double smallestY = 195, smallestTalkingY = 245;

bool isSmallest() { return CoeConfig::RES_SUFFIX == coe::SCREEN_480x320; }

// From where it rises to 0.
double start() { return isSmallest() ? 40 : 3 * Constants::SMALL_FONT_SIZE + 8; }
}  // namespace

void TempMsgBox::onMade() {
    struct Place {
        double x, y, width;
    };
    const std::string& screen = CoeConfig::RES_SUFFIX;
    const Place place = screen == coe::SCREEN_1280x720  ? Place{850, 320, 335}
                        : screen == coe::SCREEN_960x540 ? Place{580, 240, 300}
                        : screen == coe::SCREEN_800x480 ? Place{477, 214, 250}
                        : isSmallest()                  ? Place{60, smallestY, 290}
                                                        : Place{580, 335, 300};
    setPosition(place.x, place.y);
    SmartPositions::add(this, SmartPositions::HZ_STRETCH, SmartPositions::VT_STRETCH, place.width, start());
    setTakesPointer(false);
    setInsideTakesPointer(false);
    text_ = make<TextField>();
    text_->setDefaultFormat({.font = Constants::DEFAULT_FONT,
                             .size = Constants::SMALL_FONT_SIZE,
                             .bold = isSmallest(),
                             .align = isSmallest() ? Align::center : Align::left,
                             .leading = 5});
    text_->setWraps(true);
    text_->setMultiline(true);
    text_->setFitsText(true);
    text_->setWidth(place.width);
    // It rises over pale stone, over windows and over other text.
    text_->setFilters({Glow{.color = 0, .alpha = 1, .blurX = 4, .blurY = 4, .strength = 8}});
    add(text_);
}

void TempMsgBox::open(const std::string& text, bool red) {
    // There it stands in the chat, too, which windows cover.
    if (isSmallest()) ChatHandler::inst().addSimpleMsg(text);
    if (Container* root = core::GamePort::inst().root(); root && !parent()) root->add(this);
    TextFormat format = text_->defaultFormat();
    format.color = red ? 0xFF3300 : 0xFFFFFF;
    text_->setDefaultFormat(format);
    text_->setMarkup(text);
    text_->setAlpha(1);
    SmartPositions::apply(this);
    if (isSmallest()) setY(smallestY);
    text_->setY(start());
    Timers::inst().add(1, 0, {this, &TempMsgBox::rise});
}

void TempMsgBox::rise() {
    if (isSmallest() && TalkUI::exists() && TalkUI::inst().isShowing()) setY(smallestTalkingY);
    // Between what people say and the chat there is little way to go.
    const double step = isSmallest() ? 0.5 : 2;
    constexpr double fading = 0.01;
    text_->setY(text_->y() - step);
    if (text_->y() < Constants::SMALL_FONT_SIZE) text_->setAlpha(text_->alpha() - fading);
    if (text_->y() >= 0) return;
    Timers::inst().remove({this, &TempMsgBox::rise});
    removeFromParent();
}

}  // namespace ui
