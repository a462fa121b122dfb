/*
 * Puts the channel's logo on the main screen, centred between two controls, if the app's folder
 * has a picture for the current Partner::ID. Partner::init() must therefore have set the ID before
 * show() is called.
 */
#include "partner/OperatorLogo.h"

#include "coe/CoeConfig.h"
#include "coe/UILoader.h"
#include "core/EventConfig.h"
#include "core/ports/GamePort.h"
#include "partner/Partner.h"
#include "stage/files/Files.h"

namespace partner {

static int sideLength() {
    const std::string& screenClass = coe::CoeConfig::RES_SUFFIX;
    // Any screen class other than the two named gets 70.
    return screenClass == coe::SCREEN_1280x720 ? 80 : screenClass == coe::SCREEN_480x320 ? 30 : 70;
}

// This one channel opens its forum, the others their member pages.
static void openPages(Event&) { Partner::ID == Partner::$91 ? Partner::enterBBS() : Partner::memberCenter(); }

void OperatorLogo::show(Container& mainScreen, const DisplayObject& left, const DisplayObject& right) {
    const std::string file = files::appFolder() + "/icons/" + Partner::ID + "_main.png";
    if (!files::exists(file)) return;
    const int side = sideLength(), margin = 5;
    auto logo = make<coe::UILoader>();
    logo->setWidth(side);
    logo->setHeight(side);
    logo->setScaleContent(true);
    logo->setSrc(files::addressOf(file));
    logo->setHandCursor(true);
    logo->listen(core::EventConfig::CLICK, &openPages);
    // Centres the logo in the gap: with the left control ending at 200, the right one starting at
    // 400 and a side of 80, x is 260, which leaves 60 on either side.
    logo->setPosition((left.x() + left.width() + right.x() - side) / 2,
                      core::GamePort::inst().screenHeight() - side - margin);
    mainScreen.addAt(logo, 0);
}

}  // namespace partner
