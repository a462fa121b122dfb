#pragma once
#include "stage/display/Clip.h"

namespace coe {

using namespace stage;

// Covers a window with a turning circle and takes every press on it. One that began before may still end as a tap on
// what lies beneath.
class LoadingWait : public Sprite {
public:
    LoadingWait(double width, double height) : width_(width), height_(height) {}

    // Darkens what it covers from then on.
    void resizeWH(double width, double height);
    // What can still be pressed.
    void leaveFree(const Rect& place);

protected:
    void onMade() override;

private:
    void draw();
    void onAdded();
    void onRemoved();
    void onReleased() { takePresses(true); }
    void takePresses(bool takes);

    double width_, height_, alpha_ = 0;
    Rect free_;
    Ref<Clip> spinner_;
};

}  // namespace coe
