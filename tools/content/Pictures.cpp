/*
 * Reads pictures and packs them as JPEG or PNG. SVG text is drawn by librsvg through cairo
 * straight into the pixels of an image, while other formats go to Image::decode(). On the way out,
 * encodeStill() makes a PNG first and tries a JPEG only for large opaque pictures.
 */
#include "content/Pictures.h"

#include <SDL_image.h>
#include <librsvg/rsvg.h>

#include <cmath>
#include <memory>

#include "content/PngWriter.h"
#include "stage/draw/Pixels.h"
#include "stage/files/Files.h"

namespace content {

using namespace stage;

namespace {

template <auto release>
struct Releasing {
    template <class T>
    void operator()(T* thing) const {
        release(thing);
    }
};
// A unique_ptr releases nothing when it is null, so a failed creation can be held and tested.
template <class T, auto release>
using Held = std::unique_ptr<T, Releasing<release>>;

}  // namespace

Ref<Image> drawSvg(std::string_view text, double scale) {
    auto* bytes = reinterpret_cast<const guint8*>(text.data());
    Held<RsvgHandle, g_object_unref> svg(rsvg_handle_new_from_data(bytes, text.size(), nullptr));
    double width = 0, height = 0;
    if (!svg || !rsvg_handle_get_intrinsic_size_in_pixels(svg.get(), &width, &height))
        throw Error("this is no SVG with a width and a height in pixels");
    auto image =
        make<Image>(static_cast<int>(std::lround(width * scale)), static_cast<int>(std::lround(height * scale)));
    // The surface borrows the image's pixels, so they have to outlive it. The image counts its
    // stride in pixels, cairo in bytes, hence the 4.
    Held<cairo_surface_t, cairo_surface_destroy> surface(
        cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(image->pixels()), CAIRO_FORMAT_ARGB32,
                                            image->width(), image->height(), image->stride() * 4));
    Held<cairo_t, cairo_destroy> cairo(cairo_create(surface.get()));
    RsvgRectangle all{0, 0, double(image->width()), double(image->height())};
    GError* failure = nullptr;
    if (!rsvg_handle_render_document(svg.get(), cairo.get(), &all, &failure)) {
        const std::string reason = failure ? failure->message : "";
        g_clear_error(&failure);
        throw Error("the SVG cannot be drawn: " + reason);
    }
    cairo_surface_flush(surface.get());
    // Cairo stores colours multiplied by their alpha, so each pixel is converted before others use
    // the image.
    for (int y = 0; y < image->height(); ++y) {
        uint32_t* row = image->pixels() + y * image->stride();
        std::transform(row, row + image->width(), row, pixels::straight);
    }
    return image;
}

Ref<Image> readPicture(const std::string& path, double scale) {
    Bytes file = files::read(path);
    try {
        // The ending decides, and in lower case only: "a.SVG" goes to Image::decode().
        return path.ends_with(".svg") ? drawSvg(textOf(file), scale) : Image::decode(file);
    } catch (const Error& error) {
        throw Error(path + ": " + error.what());
    }
}

Bytes encodeJpeg(const Image& image, int quality) {
    // This format ignores alpha, so a transparent pixel shows whatever colour it stores.
    Held<SDL_Surface, SDL_FreeSurface> surface(
        SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint32_t*>(image.pixels()), image.width(), image.height(), 32,
                                           image.stride() * 4, SDL_PIXELFORMAT_XRGB8888));
    // The library writes to a place of fixed size; no picture becomes larger than its pixels.
    Bytes jpeg(static_cast<size_t>(image.width()) * static_cast<size_t>(image.height()) * 4 + 4096);
    SDL_RWops* file = SDL_RWFromMem(jpeg.data(), static_cast<int>(jpeg.size()));
    // The 0 keeps the stream open, so that its position can still tell the length of the JPEG
    // below.
    bool written = surface && file && IMG_SaveJPG_RW(surface.get(), file, 0, quality) == 0;
    Sint64 size = file ? SDL_RWtell(file) : 0;
    if (file) SDL_RWclose(file);
    if (!written) throw Error(std::string("a JPEG cannot be written: ") + SDL_GetError());
    jpeg.resize(static_cast<size_t>(size));
    return jpeg;
}

Bytes encodeStill(const Image& image) {
    constexpr int painting = 400 * 300, quality = 92;
    Bytes png = encodePng(image);
    // A JPEG is tried from 120000 pixels on: 400 by 300 qualifies, 399 by 300 does not.
    if (image.width() * image.height() < painting) return png;
    // One pixel that is not fully opaque settles it, as JPEG has no alpha.
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            if (pixels::alphaOf(image.pixel(x, y)) < 255) return png;
    Bytes jpeg = encodeJpeg(image, quality);
    return jpeg.size() < png.size() ? jpeg : png;
}

}  // namespace content
