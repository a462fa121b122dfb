#pragma once
#include "coe/MobileCheckBoxCtrl.h"

namespace coe {

// Makes one of several choices of a clip in a layout: like a check box, but a tap always chooses it.
// Its window unsets the others.
class MobileRadioCtrl : public MobileCheckBoxCtrl {
public:
    using MobileCheckBoxCtrl::MobileCheckBoxCtrl;

protected:
    bool tapped() const override { return true; }
};

}  // namespace coe
