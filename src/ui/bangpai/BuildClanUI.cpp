/*
 * Takes a name and a tenet for a new clan and asks the server to found it; each refresh empties
 * both fields, and success leads on to the clan page.
 */
#include "ui/bangpai/BuildClanUI.h"

#include "coe/CoeConfig.h"
#include "coe/placeOnReference.h"
#include "ui/bangpai/BangPaiListUI.h"
#include "ui/friend/SnsUI.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;

void BuildClanUI::build() {
    PanelScreen::build();
    const std::string& screen = coe::CoeConfig::RES_SUFFIX;
    const Point corner = screen == coe::SCREEN_480x320   ? Point{150, 50}
                         : screen == coe::SCREEN_800x480 ? Point{270, 50}
                                                         : Point{350, 180};
    coe::placeOnReference(*this, corner.x, corner.y);
    panel_->need<TextField>("name_txt")->listen(Event::CHANGE, {this, &BuildClanUI::onTyped});
    onTap(*panel_, "btn", {this, "found", [this](Event&) {
                               ask(CsKeys::QCMD_CREATE_CLAN, {this, &BuildClanUI::onFounded},
                                   textIn(*panel_, "name_txt"), textIn(*panel_, "zong_zhi_txt"));
                           }});
}

void BuildClanUI::refresh() {
    fill(*panel_, {{"name_txt", ""}, {"zong_zhi_txt", ""}});
    onTyped();
}

void BuildClanUI::onTyped() {
    // The button needs one character other than a space: "  " leaves it off, " a" turns it on. The
    // tenet isn't checked.
    enable(*panel_, "btn", textIn(*panel_, "name_txt").find_first_not_of(' ') != std::string::npos);
}

void BuildClanUI::onFounded(const Value& result) {
    // After a refusal the window stays with what was typed, ready for another try.
    if (result["code"].integer() != 0) return;
    hide();
    BangPaiListUI::inst().hide();
    SnsUI::inst().openBangPai();
}

}  // namespace ui
