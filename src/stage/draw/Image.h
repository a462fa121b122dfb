#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "stage/base/Bytes.h"
#include "stage/display/Geometry.h"
#include "stage/display/Look.h"
#include "stage/event/EventDispatcher.h"

struct SDL_Surface;

namespace stage {

class DisplayObject;
class ImageTextures;

// Pixels that views share: each is 0xAARRGGBB, not multiplied by its alpha. A change shows in every
// view. release() frees the pixels at once; the image then has no size and draws nothing.
class Image : public Object {
public:
    // Larger ones, from wherever they come, are an error.
    static constexpr int maxSide = 16384;
    static constexpr int64_t maxPixels = int64_t(64) << 20;
    static void checkSize(int64_t width, int64_t height, int64_t mostPixels = maxPixels);

    Image(int width, int height, uint32_t color = 0);
    // Takes the surface over, turning it into the format used here if it has another.
    explicit Image(SDL_Surface* surface);
    ~Image() override;

    // JPEG, PNG or GIF (its first picture); an Error says what is wrong with the bytes.
    static Ref<Image> decode(ByteView bytes);
    Bytes encodePng() const;

    int width() const { return width_; }
    int height() const { return height_; }
    Rect rect() const { return {0, 0, double(width_), double(height_)}; }
    bool released() const { return !surface_; }
    void release();

    // Outside of the image pixels read as 0 and are not written.
    uint32_t pixel(int x, int y) const;
    void setPixel(int x, int y, uint32_t color);
    void fill(const Rect& rect, uint32_t color);
    Ref<Image> copy(std::optional<Rect> part = {}) const;

    // Copies a part of another image here, replacing what was there or blending over it by alpha.
    void copyFrom(const Image& source, const Rect& part, Point to, bool blended = false);
    // Copies red, green and blue of another image and keeps the alpha here.
    void copyColors(const Image& source, Point to = {});

    struct Drawing {
        Matrix matrix = {};
        std::optional<Rect> clip = {};  // in this image
        bool smoothing = false;
        ColorTransform colors = {};
        Blend blend = Blend::normal;
    };
    void draw(const Image& source, const Drawing& how);
    // Draws what the object shows, without its own place in its parent.
    void draw(DisplayObject& object, const Drawing& how);
    void draw(const Image& source) { draw(source, Drawing()); }
    void draw(DisplayObject& object) { draw(object, Drawing()); }

    void filter(const Filters& filters);
    // A new image of that size, its corners unscaled. The grid is the middle part.
    Ref<Image> nineSlice(const Rect& grid, int width, int height, bool smoothing = false) const;
    Ref<Image> resized(int width, int height) const;  // bilinear

    // Whether a point lies on a pixel of at least this alpha (1 to 255).
    bool hits(int x, int y, int alphaThreshold = 1) const;
    // The box of the pixels that are not fully transparent.
    Rect visibleBounds() const;

    // What shows the image and draws it anew when its pixels have changed.
    struct View {
        virtual void imageChanged() = 0;

    protected:
        ~View() = default;
    };
    void addView(View* view) { views_.push_back(view); }
    void removeView(View* view);

    // Direct access for decoders and compositors; touched() tells the views afterwards.
    uint32_t* pixels();
    const uint32_t* pixels() const;
    int stride() const;  // in pixels
    void touched();
    uint64_t version() const { return version_; }
    // Known to have no transparent pixel.
    bool opaque() const { return opaque_; }
    void setOpaque(bool opaque) { opaque_ = opaque; }

private:
    friend class ScreenPainter;

    uint32_t* row(int y) const;
    // The whole pixels of a rectangle that lie in the image.
    struct Area {
        int left, top, right, bottom;
        bool empty() const { return left >= right || top >= bottom; }
    };
    Area area(const Rect& rect) const;

    SDL_Surface* surface_ = nullptr;
    int width_ = 0, height_ = 0;
    uint64_t version_ = 1;
    bool opaque_ = false;
    std::vector<View*> views_;
    mutable std::unique_ptr<ImageTextures> textures_;  // the copies that a screen keeps
};

// Decodes on a worker thread. Ends in exactly one COMPLETE or ERROR, and in none after close().
class ImageDecoder : public EventDispatcher {
public:
    ~ImageDecoder() override;
    void decode(Bytes bytes);
    void close();
    bool busy() const { return busy_; }
    const Ref<Image>& image() const { return image_; }

private:
    std::shared_ptr<bool> ticket_;
    Ref<ImageDecoder> keeper_;  // itself, while it is busy
    Ref<Image> image_;
    bool busy_ = false;
};

}  // namespace stage
