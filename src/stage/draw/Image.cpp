/*
 * Holds the pixels of one image in a 32-bit ARGB SDL surface and does the work that needs no
 * painter: filling, copying, blending, hit tests and bounds. Rectangles and points come in as
 * doubles; edge() rounds them to whole pixels, and area() or the limits in copyFrom() cut them to
 * the image before rows are touched. Methods that change pixels also keep opaque_ honest and end
 * in touched(), which raises the version and tells the views. An image without a surface has width
 * and height 0, so the range checks alone keep it from being read.
 */
#include "stage/draw/Image.h"

#include <SDL.h>

#include <cmath>
#include <cstring>

#include "stage/base/Error.h"
#include "stage/base/Numbers.h"
#include "stage/draw/ImageTextures.h"
#include "stage/draw/Pixels.h"

namespace stage {

namespace {
// Edges are rounded, not sizes, so rectangles that share an edge neither overlap nor leave a gap.
// Halves go up: 2.5 becomes 3 and -0.5 becomes 0.
int edge(double value) { return whole(std::floor(value + 0.5)); }
}  // namespace

void Image::checkSize(int64_t width, int64_t height, int64_t mostPixels) {
    // The sides are tested first, so the 64-bit product can't overflow. With the default limit
    // 16384 × 4096 is just allowed, being exactly 64 << 20.
    if (width > maxSide || height > maxSide || width * height > mostPixels)
        throw Error("a picture of " + std::to_string(width) + " × " + std::to_string(height) + " pixels is too large");
}

Image::Image(int width, int height, uint32_t color) {
    // An empty or negative size is no error: the image is simply like a released one.
    if (width <= 0 || height <= 0) return;
    checkSize(width, height);
    surface_ = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888);
    if (!surface_) throw Error("no memory for a picture");
    width_ = width;
    height_ = height;
    // SDL hands out a new surface zeroed, so colour 0 needs no fill.
    if (color) SDL_FillRect(surface_, nullptr, color);
    opaque_ = pixels::alphaOf(color) == 255;
}

Image::Image(SDL_Surface* surface) : surface_(surface) {
    if (!surface_) return;
    if (surface_->format->format != SDL_PIXELFORMAT_ARGB8888) {
        // The given surface is freed whether or not the conversion worked, as it belongs to the
        // image from the call on. opaque_ stays false because nobody has looked at the alpha.
        surface_ = SDL_ConvertSurfaceFormat(surface, SDL_PIXELFORMAT_ARGB8888, 0);
        SDL_FreeSurface(surface);
        if (!surface_) throw Error("no memory for a picture");
    }
    width_ = surface_->w;
    height_ = surface_->h;
}

Image::~Image() { SDL_FreeSurface(surface_); }

void Image::release() {
    if (!surface_) return;
    SDL_FreeSurface(surface_);
    surface_ = nullptr;
    width_ = height_ = 0;
    opaque_ = false;
    textures_.reset();
    touched();
}

// The last view takes the freed slot, so the order of the views is not kept. An unknown view is
// ignored.
void Image::removeView(View* view) {
    auto found = std::find(views_.begin(), views_.end(), view);
    if (found == views_.end()) return;
    *found = views_.back();
    views_.pop_back();
}

void Image::touched() {
    ++version_;
    // The loop runs over views_ itself, so imageChanged() must not add or remove views of this
    // image.
    for (View* view : views_) view->imageChanged();
}

uint32_t* Image::row(int y) const {
    return reinterpret_cast<uint32_t*>(static_cast<uint8_t*>(surface_->pixels) + ptrdiff_t(y) * surface_->pitch);
}

uint32_t* Image::pixels() {
    // The caller may write any alpha through the pointer. One that knows better calls setOpaque()
    // afterwards.
    opaque_ = false;
    return surface_ ? row(0) : nullptr;
}

const uint32_t* Image::pixels() const { return surface_ ? row(0) : nullptr; }
int Image::stride() const { return surface_ ? surface_->pitch / 4 : 0; }

uint32_t Image::pixel(int x, int y) const { return x >= 0 && y >= 0 && x < width_ && y < height_ ? row(y)[x] : 0; }

void Image::setPixel(int x, int y, uint32_t color) {
    if (x < 0 || y < 0 || x >= width_ || y >= height_) return;
    row(y)[x] = color;
    // The flag can only be lost here: an opaque pixel doesn't prove anything about the others.
    opaque_ = opaque_ && pixels::alphaOf(color) == 255;
    touched();
}

Image::Area Image::area(const Rect& rect) const {
    // A rectangle wholly outside gives left >= right or top >= bottom, which Area::empty()
    // catches.
    return {std::max(0, edge(rect.x)), std::max(0, edge(rect.y)), std::min(width_, edge(rect.right())),
            std::min(height_, edge(rect.bottom()))};
}

void Image::fill(const Rect& rect, uint32_t color) {
    Area to = area(rect);
    if (to.empty()) return;
    for (int y = to.top; y < to.bottom; ++y) std::fill(row(y) + to.left, row(y) + to.right, color);
    opaque_ = opaque_ && pixels::alphaOf(color) == 255;
    touched();
}

Ref<Image> Image::copy(std::optional<Rect> part) const {
    Rect from = part.value_or(rect());
    // The size comes from the rounded edges: x 2.4 with width 3.2 gives columns 2 to 6, so 4
    // pixels. What lies outside this image stays transparent, hence the test on the opaque flag
    // below.
    auto made = make<Image>(edge(from.right()) - edge(from.x), edge(from.bottom()) - edge(from.y));
    made->copyFrom(*this, from, {});
    made->opaque_ = opaque_ && rect().intersection(from) == from;
    return made;
}

void Image::copyFrom(const Image& source, const Rect& part, Point to, bool blended) {
    int shiftX = edge(to.x) - edge(part.x), shiftY = edge(to.y) - edge(part.y);
    Area from = source.area(part);
    // The limits of this image are moved into the source's coordinates. With part.x 10 and to.x 4
    // the shift is -6, so source columns below 6 would land left of column 0 and are cut.
    from.left = std::max(from.left, -shiftX);
    from.top = std::max(from.top, -shiftY);
    from.right = std::min(from.right, width_ - shiftX);
    from.bottom = std::min(from.bottom, height_ - shiftY);
    if (from.empty()) return;
    // Within one image the rows are read from a copy: the two places may overlap.
    Ref<Image> before = &source == this ? copy() : nullptr;
    const Image& read = before ? *before : source;
    for (int y = from.top; y < from.bottom; ++y) {
        const uint32_t* in = read.row(y) + from.left;
        uint32_t* out = row(y + shiftY) + from.left + shiftX;
        int count = from.right - from.left;
        // Blending opaque pixels is the same as replacing, so they take the fast way.
        if (!blended || source.opaque_)
            std::memcpy(out, in, size_t(count) * 4);
        else
            std::transform(out, out + count, in, out, pixels::blended);
    }
    opaque_ = opaque_ && (blended || source.opaque_);
    touched();
}

void Image::copyColors(const Image& source, Point to) {
    int left = edge(to.x), top = edge(to.y);
    Area area = this->area({double(left), double(top), double(source.width_), double(source.height_)});
    if (area.empty()) return;
    for (int y = area.top; y < area.bottom; ++y) {
        // The pointer is moved back by left so that x of this image indexes both rows. With left
        // -3, x 0 reads source column 3.
        const uint32_t* in = source.row(y - top) - left;
        uint32_t* out = row(y);
        for (int x = area.left; x < area.right; ++x) out[x] = (out[x] & 0xFF000000) | (in[x] & 0xFFFFFF);
    }
    touched();
}

bool Image::hits(int x, int y, int alphaThreshold) const {
    // A threshold of 0 or less counts as 1; otherwise transparent pixels and points outside would
    // be hit.
    return int(pixels::alphaOf(pixel(x, y))) >= std::max(1, alphaThreshold);
}

Rect Image::visibleBounds() const {
    int left = width_, top = height_, right = 0, bottom = 0;
    for (int y = 0; y < height_; ++y) {
        const uint32_t* in = row(y);
        const uint32_t* end = in + width_;
        const uint32_t* first = std::find_if(in, end, pixels::alphaOf);
        // Past this line the row has a visible pixel, so the search from the right end stops there
        // at the latest.
        if (first == end) continue;
        while (!pixels::alphaOf(end[-1])) --end;
        left = std::min(left, int(first - in));
        right = std::max(right, int(end - in));
        top = std::min(top, y);
        bottom = y + 1;
    }
    // Each row with a visible pixel makes right at least 1, so 0 means that there was none.
    if (right == 0) return {};
    return {double(left), double(top), double(right - left), double(bottom - top)};
}

}  // namespace stage
