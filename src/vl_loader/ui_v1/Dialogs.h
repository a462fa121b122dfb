#pragma once
#include "vl_loader/Dialogs.h"

namespace vl_loader::ui_v1 {

// Its quit box is the message box.
class Dialogs : public vl_loader::Dialogs {
public:
    void init();
};

}  // namespace vl_loader::ui_v1
