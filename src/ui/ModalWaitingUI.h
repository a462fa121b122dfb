#pragma once
#include "core/ports/GamePort.h"
#include "stage/display/Clip.h"

namespace ui {

using namespace stage;

// Covers the whole screen while the game waits, and takes every tap.
class ModalWaitingUI : public Sprite {
public:
    ModalWaitingUI(double width, double height) : width_(width), height_(height) {}
    void resize(double width, double height);

    // On top of everything; with the title of its kind, or a plain circle.
    void show(core::WaitKind kind = core::WaitKind::none);

protected:
    void onMade() override;

private:
    double width_, height_;
    Ref<DisplayObject> spinner_;
    Ref<Container> titled_;
};

}  // namespace ui
