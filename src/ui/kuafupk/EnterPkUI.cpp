#include "ui/kuafupk/EnterPkUI.h"

#include "core/CsKeys.h"

namespace ui {

void EnterPkUI::refresh() {
    ask(core::CsKeys::QCMD_ENTER_IS_ARENA, {});
    hide();
}

// Who gets in sees it.
void EnterPkUI::prompt(int request, const Value& result) {
    if (result["code"].integer() != 0) PanelScreen::prompt(request, result);
}

}  // namespace ui
