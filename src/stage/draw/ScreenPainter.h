#pragma once
#include <list>

#include "stage/draw/Image.h"
#include "stage/draw/Painter.h"

struct SDL_Renderer;
struct SDL_Texture;

namespace stage {

// Draws on the window or memory behind an SDL renderer, which has to live longer. Upright things are
// placed on whole pixels, so that pictures stay sharp and neighbours meet without a gap.
class ScreenPainter : public Painter {
public:
    explicit ScreenPainter(SDL_Renderer* renderer);
    ~ScreenPainter() override;

    // Starts a frame; end() shows it.
    void begin(uint32_t color);
    void end();
    // What the frame holds so far.
    Ref<Image> picture() const;
    // To be called when the device has lost its textures.
    void forgetTextures();

    void image(const Image& image, const Rect& part, const Rect& to, bool smoothing) override;
    void rectangle(const Rect& rect, uint32_t color, double alpha) override;
    void pushMask(const Rect& rect) override;
    void popMask() override;
    Rect visible() const override { return masks_.back(); }

    // Textures go when nothing was drawn with them for a while; beyond this, as soon as the latest frame was without
    // them, oldest first.
    size_t textureRoom = size_t(256) << 20;
    // Images that are larger are cut up; the renderer's limit at first.
    int textureSide = Image::maxSide;
    size_t textureBytes() const { return textureBytes_; }

private:
    friend class ImageTextures;
    struct Pass;
    void copy(const Image& image, Rect part, const Matrix& matrix, bool smoothing, Pass pass);
    void copyPiece(SDL_Texture* texture, const Rect& place, const Rect& piece, const Matrix& matrix, const Pass& pass);
    void turned(const Image& image, const Rect& part, const Matrix& matrix);
    ImageTextures& texturesOf(const Image& image);
    void clip();

    SDL_Renderer* renderer_;
    uint64_t frame_ = 0;
    double time_ = 0;  // of the frame
    std::vector<Rect> masks_;
    std::list<const Image*> shown_;  // those with textures here, the longest unused first
    size_t textureBytes_ = 0;
};

}  // namespace stage
