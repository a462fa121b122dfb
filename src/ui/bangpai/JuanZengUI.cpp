/*
 * Takes a typed amount and sends it as a donation, then closes without waiting for the answer.
 */
#include "ui/bangpai/JuanZengUI.h"

#include "coe/TypedNumber.h"
#include "stage/display/Stage.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;

void JuanZengUI::build() {
    PanelScreen::build();
    onTap(*panel_, "btn", {this, &JuanZengUI::donate});
}

void JuanZengUI::refresh() {
    fill(*panel_, {{"txt", ""}});
    stage()->setFocus(panel_->need<DisplayObject>("txt"));
}

void JuanZengUI::donate() {
    constexpr int64_t unit = 10000, most = (int64_t(1) << 53) / unit;  // what a number can hold to the last digit
    // Typing 3 gives 30000. The bound, 900719925474, stays below 2^53 after it is multiplied.
    askUncovered(CsKeys::QCMD_DONATE_CLAN_MONEY, {}, coe::typedNumber(textIn(*panel_, "txt"), most) * unit);
    hide();
}

}  // namespace ui
