#pragma once
#include "vl_loader/Dialogs.h"

namespace vl_loader::ui_v1 {

// Its quit box is the message box.
class Dialogs : public vl_loader::Dialogs {
protected:
    void onMade() override;
};

}  // namespace vl_loader::ui_v1
