/*
 * Walks through the auto-play window page by page without closing it in between. The registered
 * object hands visit over when it is constructed, during static initialization.
 */
#include "support/Screens.h"
#include "ui/play/BotSetupUI.h"

namespace {

void visit(test::Screens& player) {
    ui::BotSetupUI::inst().toggleStatus();
    player.showing("auto-play");
    player.press("mcType1");
    player.showing("auto-play-fishing");
    for (const char* page : {"baohu", "shiqu", "qita"}) {
        player.press(page);
        player.showing(std::string("auto-play-") + page);
    }
    player.closeAll();
}

const test::Screens::Family registered("auto-play", &visit);

}  // namespace
