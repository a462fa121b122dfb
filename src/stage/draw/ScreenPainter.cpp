/*
 * Draws images and rectangles on an SDL renderer. A frame runs from begin(), which resets the
 * state and the masks, to end(), which presents it and drops textures that are no longer wanted.
 * image() sends slanted pictures through turned(), which composes them in memory and calls it
 * again with an upright matrix; upright ones become one or two passes that copy() splits over the
 * tiles of the image's textures. Textures hang on the image itself and belong to one painter at a
 * time, which finds them again through shown_.
 */
#include "stage/draw/ScreenPainter.h"

#include <SDL.h>

#include <cmath>
#include <utility>

#include "stage/base/Error.h"
#include "stage/draw/ImageTextures.h"
#include "stage/draw/KeptImage.h"
#include "stage/draw/Pixels.h"
#include "stage/draw/Placing.h"
#include "stage/loop/Clock.h"

namespace stage {

namespace {
using Look = ImageTextures::Look;

uint8_t channel(double value) { return static_cast<uint8_t>(pixels::toChannel(value)); }
bool isOne(double scale) { return std::abs(std::abs(scale) - 1) < 1e-9; }
SDL_Rect sdl(const Rect& rect) { return {int(rect.x), int(rect.y), int(rect.width), int(rect.height)}; }

bool within01(double factor) { return factor >= 0 && factor <= 1; }

// What a texture's modulation can do by itself.
bool modulates(const ColorTransform& colors) {
    return within01(colors.red) && within01(colors.green) && within01(colors.blue) && within01(colors.alpha) &&
           colors.redOffset == 0 && colors.greenOffset == 0 && colors.blueOffset == 0 && colors.alphaOffset == 0;
}
}  // namespace

// One way over the pixels; the blend modes "multiply" and "screen" are made of those that every
// renderer has.
struct ScreenPainter::Pass {
    Look look;
    SDL_BlendMode blend;
    SDL_Color tint;
};

ScreenPainter::ScreenPainter(SDL_Renderer* renderer) : renderer_(renderer) {
    SDL_RendererInfo info;
    if (SDL_GetRendererInfo(renderer, &info) != 0) throw Error(std::string("no renderer: ") + SDL_GetError());
    if (info.max_texture_width > 0 && info.max_texture_height > 0)
        textureSide = std::min({textureSide, info.max_texture_width, info.max_texture_height});
    // There has to be an entry before the first begin(), as clip() takes the last one and
    // picture() the first.
    masks_.push_back({});
}

ScreenPainter::~ScreenPainter() { forgetTextures(); }

// Relies on each reset taking its image out of shown_; otherwise the loop would not end.
void ScreenPainter::forgetTextures() {
    while (!shown_.empty()) shown_.front()->textures_.reset();
}

void ScreenPainter::begin(uint32_t color) {
    ++frame_;
    time_ = Clock::running();
    int width = 0, height = 0;
    SDL_GetRendererOutputSize(renderer_, &width, &height);
    state = {};
    masks_ = {{0, 0, double(width), double(height)}};
    clip();
    SDL_SetRenderDrawColor(renderer_, pixels::redOf(color), pixels::greenOf(color), pixels::blueOf(color), 255);
    SDL_RenderClear(renderer_);
}

void ScreenPainter::end() {
    SDL_RenderPresent(renderer_);
    while (!shown_.empty()) {
        const ImageTextures& unused = *shown_.front()->textures_;
        // Beyond textureRoom, textures go unless this frame used them; within it, only those
        // unused for longer than keptFor. Just the front is looked at, so the first one to stay
        // ends the clearing.
        const bool dispensable = textureBytes_ > textureRoom && unused.frame() != frame_;
        if (!dispensable && unused.time() >= time_ - KeptImage::keptFor) break;
        shown_.front()->textures_.reset();
    }
}

Ref<Image> ScreenPainter::picture() const {
    auto made = make<Image>(int(masks_.front().width), int(masks_.front().height));
    if (made->released()) return made;
    SDL_RenderReadPixels(renderer_, nullptr, SDL_PIXELFORMAT_ARGB8888, made->pixels(), made->stride() * 4);
    made->setOpaque(true);
    return made;
}

void ScreenPainter::image(const Image& image, const Rect& part, const Rect& to, bool smoothing) {
    Rect shown = part.intersection(image.rect());
    if (shown.empty() || state.alpha <= 0) return;
    // Made from the uncropped part, so that cutting it to the image doesn't stretch what is left:
    // 20 pixels of an image 10 wide, drawn 100 wide, fill 50.
    Matrix matrix = fitting(part, to).then(state.matrix);
    if (matrix.flat() || matrix.apply(shown).intersection(visible()).empty()) return;
    if (!isUpright(matrix)) return turned(image, shown, matrix);

    // Colours that a texture can't take on by itself are put into its pixels.
    ColorTransform tint = state.colors, baked;
    // For screen, the tint has to be in the pixels before they are inverted, as a factor on
    // inverted colours gives something else: 1 - 0.5 * 0.4 is 0.8, but 0.5 * (1 - 0.4) is 0.3. The
    // swap leaves tint neutral, so nothing is applied twice.
    if (!modulates(tint) || (state.blend == Blend::screen && !tint.plain())) std::swap(tint, baked);
    double alpha = tint.alpha * state.alpha;
    auto pass = [&](Look::Colors colors, SDL_BlendMode blend) {
        // SDL_BLENDMODE_MUL gives target * (colour + 1 - alpha), so its colours have to be
        // multiplied by the alpha here; blending and adding multiply by it themselves.
        double factor = colors == Look::Colors::plain ? 255 : 255 * alpha;
        copy(image, shown, matrix, smoothing,
             {{colors, false, baked},
              blend,
              {channel(tint.red * factor), channel(tint.green * factor), channel(tint.blue * factor),
               channel(255 * alpha)}});
    };
    switch (state.blend) {
        case Blend::normal: {
            // Without blending the alpha is ignored, so neither the image, the tint nor the baked
            // colours may make anything transparent.
            bool covers = image.opaque() && alpha >= 1 && baked.plain();
            return pass(Look::Colors::plain, covers ? SDL_BLENDMODE_NONE : SDL_BLENDMODE_BLEND);
        }
        case Blend::add:
            return pass(Look::Colors::plain, SDL_BLENDMODE_ADD);
        case Blend::multiply:
            return pass(Look::Colors::multiplied, SDL_BLENDMODE_MUL);
        case Blend::screen:
            // The first pass leaves target * (1 - colour), the second adds the colour: an opaque
            // 100 on 200 gives 200 * 155 / 255 = 122, then 222.
            pass(Look::Colors::inverted, SDL_BLENDMODE_MUL);
            return pass(Look::Colors::plain, SDL_BLENDMODE_ADD);
    }
}

// Renderers leave slanted edges jagged, so these are composed in memory.
void ScreenPainter::turned(const Image& image, const Rect& part, const Matrix& matrix) {
    const ImageTextures::Turned& picture = texturesOf(image).turned(image, part, matrix, visible());
    // Scale and slant are in the composed pixels already, so only an offset of whole pixels
    // remains. Alpha, colours and blend stay in the state and are applied by the call below, whose
    // matrix is upright.
    const Matrix before = std::exchange(state.matrix, {1, 0, 0, 1, std::round(matrix.tx), std::round(matrix.ty)});
    this->image(*picture.image, picture.image->rect(), picture.place, false);
    state.matrix = before;
}

ImageTextures& ScreenPainter::texturesOf(const Image& image) {
    if (image.textures_ && &image.textures_->painter() != this) image.textures_.reset();
    if (!image.textures_) image.textures_ = std::make_unique<ImageTextures>(*this, image);
    return *image.textures_;
}

void ScreenPainter::copy(const Image& image, Rect part, const Matrix& matrix, bool smoothing, Pass pass) {
    smoothing = smoothing && !(isOne(matrix.a) && isOne(matrix.d));
    pass.look.soft = smoothing && !image.opaque();

    Rect all = matrix.apply(part);
    if (all.width > 2 * visible().width || all.height > 2 * visible().height)
        part = part.intersection(around(matrix.inverse().apply(visible()).grown(1)));

    for (const ImageTextures::Tile& tile : texturesOf(image).get(image, pass.look)) {
        Rect place{double(tile.x), double(tile.y), double(tile.width), double(tile.height)};
        Rect piece = part.intersection(place);
        if (piece.empty()) continue;
        SDL_SetTextureBlendMode(tile.texture, pass.blend);
        SDL_SetTextureScaleMode(tile.texture, smoothing ? SDL_ScaleModeLinear : SDL_ScaleModeNearest);
        copyPiece(tile.texture, place, piece, matrix, pass);
    }
}

void ScreenPainter::copyPiece(SDL_Texture* texture, const Rect& place, const Rect& piece, const Matrix& matrix,
                              const Pass& pass) {
    Rect to = onPixels(matrix.apply(piece));
    if (to.intersection(visible()).empty()) return;
    Rect from = onPixels(piece);
    from.x -= place.x;
    from.y -= place.y;
    SDL_Rect source = sdl(from), target = sdl(to);
    SDL_SetTextureColorMod(texture, pass.tint.r, pass.tint.g, pass.tint.b);
    SDL_SetTextureAlphaMod(texture, pass.tint.a);
    int flip = (matrix.a < 0 ? SDL_FLIP_HORIZONTAL : 0) | (matrix.d < 0 ? SDL_FLIP_VERTICAL : 0);
    if (flip)
        SDL_RenderCopyEx(renderer_, texture, &source, &target, 0, nullptr, static_cast<SDL_RendererFlip>(flip));
    else
        SDL_RenderCopy(renderer_, texture, &source, &target);
}

void ScreenPainter::rectangle(const Rect& rect, uint32_t color, double alpha) {
    Rect box = state.matrix.apply(rect).intersection(visible());
    if (!box.empty() && !isUpright(state.matrix)) {
        // The colour goes in untransformed because image() applies state.colors and state.alpha.
        auto pixel = make<Image>(1, 1, pixels::toChannel(alpha * 255) << 24 | (color & 0xFFFFFF));
        return image(*pixel, pixel->rect(), rect, false);
    }
    // Starts from full alpha, so that the alpha left in `shown` is the transform's own: a factor
    // of 0.5 gives 128, and `alpha` is multiplied by 128 / 255.
    uint32_t shown = pixels::transformed(color | 0xFF000000, state.colors);
    alpha *= state.alpha * pixels::alphaOf(shown) / 255;
    if (box.empty() || alpha <= 0) return;
    auto pass = [&](SDL_BlendMode blend, uint32_t rgb, double factor) {
        SDL_Color tint{channel(pixels::redOf(rgb) * factor), channel(pixels::greenOf(rgb) * factor),
                       channel(pixels::blueOf(rgb) * factor), channel(255 * alpha)};
        SDL_SetRenderDrawBlendMode(renderer_, blend);
        SDL_Rect target = sdl(onPixels(state.matrix.apply(rect)).intersection(visible()));
        SDL_SetRenderDrawColor(renderer_, tint.r, tint.g, tint.b, tint.a);
        SDL_RenderFillRect(renderer_, &target);
    };
    switch (state.blend) {
        case Blend::normal:
            return pass(alpha < 1 ? SDL_BLENDMODE_BLEND : SDL_BLENDMODE_NONE, shown, 1);
        case Blend::add:
            return pass(SDL_BLENDMODE_ADD, shown, 1);
        case Blend::multiply:
            return pass(SDL_BLENDMODE_MUL, shown, alpha);
        case Blend::screen:
            pass(SDL_BLENDMODE_MUL, ~shown, alpha);
            return pass(SDL_BLENDMODE_ADD, shown, 1);
    }
}

void ScreenPainter::pushMask(const Rect& rect) {
    // Cut to the mask before it, so nested masks can only shrink.
    masks_.push_back(onPixels(state.matrix.apply(rect)).intersection(visible()));
    clip();
}

void ScreenPainter::popMask() {
    // Needs a pushMask() before it: the first entry is the whole target, and clip() reads the last
    // one.
    masks_.pop_back();
    clip();
}

void ScreenPainter::clip() {
    SDL_Rect rect = sdl(masks_.back());
    // With only the first entry left there is no mask, and null turns clipping off.
    SDL_RenderSetClipRect(renderer_, masks_.size() > 1 ? &rect : nullptr);
}

}  // namespace stage
