#pragma once
#include "stage/display/Clip.h"

namespace coe {

using namespace stage;

// Makes a check box of a clip in a layout: frame 1 is off, frame 2 is on. A tap toggles it and has
// the clip send Event::CHANGE, before others hear of the tap; changes by code send nothing. Lives as long as its clip.
class MobileCheckBoxCtrl : public Object {
public:
    explicit MobileCheckBoxCtrl(Clip* clip) : iClip(clip) {}

    bool checked() const { return iChecked; }
    void setChecked(bool checked);

protected:
    void onMade() override;
    // What a tap makes of it.
    virtual bool tapped() const { return !iChecked; }

private:
    void onTap();

    const Weak<Clip> iClip;
    bool iChecked = false;
};

}  // namespace coe
