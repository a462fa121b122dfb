#pragma once
#include "stage/draw/Screen.h"
#include "stage/draw/ScreenPainter.h"

struct SDL_Surface;

namespace stage {

// A screen in memory, drawn by the same means as a window: for tests and machines without a display.
class MemoryScreen : public Screen {
public:
    MemoryScreen(int width, int height);
    ~MemoryScreen() override;

    int width() const override;
    int height() const override;
    Painter& begin(uint32_t color) override;
    void end() override { painter_->end(); }
    Ref<Image> picture() override;

    SDL_Renderer* renderer() const { return renderer_; }

private:
    SDL_Surface* surface_ = nullptr;
    SDL_Renderer* renderer_ = nullptr;
    std::unique_ptr<ScreenPainter> painter_;
};

}  // namespace stage
