#pragma once
#include "stage/display/Clip.h"

namespace coe {

using namespace stage;

// Covers a window with a turning circle and takes every press on it.
class LoadingWait : public Sprite {
public:
    LoadingWait(double width, double height) : width_(width), height_(height) {}

    // Darkens what it covers from then on.
    void resizeWH(double width, double height);

protected:
    void onMade() override;

private:
    void draw(double alpha);
    void onAdded() { spinner_->play(); }
    void onRemoved() { spinner_->stop(); }

    double width_, height_;
    Ref<Clip> spinner_;
};

}  // namespace coe
