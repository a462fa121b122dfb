#pragma once
#include "coe/MobileCheckBoxCtrl.h"

namespace coe {

// Makes one of several choices of a clip in a layout: like a check box, but a press always chooses it.
// Its window unsets the others.
class MobileRadioCtrl : public MobileCheckBoxCtrl {
public:
    using MobileCheckBoxCtrl::MobileCheckBoxCtrl;

protected:
    bool pressed() const override { return true; }
};

}  // namespace coe
