/*
 * Sets up an SDL software renderer over a surface in memory and hands it to a ScreenPainter, which
 * does the drawing; begin() passes the colour on and picture() reads the result back.
 */
#include "stage/draw/MemoryScreen.h"

#include <SDL.h>

#include "stage/base/Error.h"

namespace stage {

MemoryScreen::MemoryScreen(int width, int height) {
    surface_ = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGB888);
    renderer_ = surface_ ? SDL_CreateSoftwareRenderer(surface_) : nullptr;
    if (!renderer_) {
        SDL_FreeSurface(surface_);
        throw Error(std::string("no screen in memory: ") + SDL_GetError());
    }
    painter_ = std::make_unique<ScreenPainter>(renderer_);
}

MemoryScreen::~MemoryScreen() {
    // The painter goes first because its textures belong to the renderer, which in turn draws on
    // the surface.
    painter_.reset();
    SDL_DestroyRenderer(renderer_);
    SDL_FreeSurface(surface_);
}

int MemoryScreen::width() const { return surface_->w; }
int MemoryScreen::height() const { return surface_->h; }

Painter& MemoryScreen::begin(uint32_t color) {
    painter_->begin(color);
    return *painter_;
}

Ref<Image> MemoryScreen::picture() { return painter_->picture(); }

}  // namespace stage
