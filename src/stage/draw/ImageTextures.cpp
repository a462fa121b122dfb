/*
 * Keeps what a screen painter needs to draw an image: textures per look, cut into tiles, and
 * ready-made images of turned parts. get() and turned() first call use(), which moves the image to
 * the end of the painter's shown_ list, so its front is what was drawn longest ago. Copies are
 * compared with the image's version and made or renewed only when it differs. Texture memory is
 * counted in the painter's textureBytes_, added in make() and taken off in drop().
 */
#include "stage/draw/ImageTextures.h"

#include <SDL.h>

#include "stage/base/Error.h"
#include "stage/draw/MemoryPainter.h"
#include "stage/draw/Pixels.h"
#include "stage/draw/Placing.h"
#include "stage/draw/ScreenPainter.h"

namespace stage {

namespace {
// Looks and turns that change all the time would leave a trail.
constexpr size_t most = 4;

using Look = ImageTextures::Look;

// The colour of the neighbours that can be seen, on a pixel that can't.
uint32_t neighbours(const Image& image, int x, int y) {
    // At most nine pixels of 255 are added, so the sums can't overflow. A white and a black
    // neighbour give 127 for each channel, with alpha 0.
    uint32_t count = 0, red = 0, green = 0, blue = 0;
    for (int ny = std::max(0, y - 1); ny <= std::min(image.height() - 1, y + 1); ++ny) {
        for (int nx = std::max(0, x - 1); nx <= std::min(image.width() - 1, x + 1); ++nx) {
            uint32_t pixel = image.pixels()[ptrdiff_t(ny) * image.stride() + nx];
            if (!pixels::alphaOf(pixel)) continue;
            ++count;
            red += pixels::redOf(pixel);
            green += pixels::greenOf(pixel);
            blue += pixels::blueOf(pixel);
        }
    }
    return count ? pixels::pack(0, red / count, green / count, blue / count) : 0;
}

uint32_t prepared(uint32_t pixel, Look::Colors colors) {
    // Only the colour bits are flipped, and before the multiplication, which would otherwise leave
    // colours that don't fit their alpha. 0xFF102030 becomes 0xFFEFDFCF.
    if (colors == Look::Colors::inverted) pixel ^= 0xFFFFFF;
    return colors == Look::Colors::plain ? pixel : pixels::premultiplied(pixel);
}

std::vector<uint32_t> prepared(const Image& image, const Look& look, const ImageTextures::Tile& tile) {
    std::vector<uint32_t> result(size_t(tile.width) * tile.height);
    // An opaque image has no pixel that needs a neighbour's colour, so the search is spared.
    bool transforms = !look.transform.plain(), soft = look.soft && !image.opaque();
    uint32_t* out = result.data();
    for (int y = tile.y; y < tile.y + tile.height; ++y) {
        const uint32_t* in = image.pixels() + ptrdiff_t(y) * image.stride();
        for (int x = tile.x; x < tile.x + tile.width; ++x) {
            // Neighbours are looked up in the whole image, not in the tile, so that tiles match at
            // their seams. The colour is borrowed before the transform, which then treats it like
            // a visible one.
            uint32_t pixel = soft && !pixels::alphaOf(in[x]) ? neighbours(image, x, y) : in[x];
            if (transforms) pixel = pixels::transformed(pixel, look.transform);
            *out++ = prepared(pixel, look.colors);
        }
    }
    return result;
}
}  // namespace

ImageTextures::ImageTextures(ScreenPainter& painter, const Image& image)
    : painter_(painter), place_(painter.shown_.insert(painter.shown_.end(), &image)) {}

ImageTextures::~ImageTextures() {
    // The textures are given back through the painter, so it must still exist here.
    for (Kept& kept : kept_) drop(kept);
    painter_.shown_.erase(place_);
}

void ImageTextures::use() {
    if (frame_ == painter_.frame_) return;
    frame_ = painter_.frame_;
    time_ = painter_.time_;
    // Splicing moves the list node itself, so place_ stays valid.
    painter_.shown_.splice(painter_.shown_.end(), painter_.shown_, place_);
}

const std::vector<ImageTextures::Tile>& ImageTextures::get(const Image& image, const Look& look) {
    use();
    auto found = std::find_if(kept_.begin(), kept_.end(), [&](const Kept& kept) { return kept.look == look; });
    if (found == kept_.end()) {
        // The look that was added first goes, even if it was used just now. The tiles returned are
        // valid only until the next call, which may move or erase them.
        if (kept_.size() == most) {
            drop(kept_.front());
            kept_.erase(kept_.begin());
        }
        found = kept_.insert(kept_.end(), Kept{look});
    }
    // A new entry has version 0 and images start at 1, so it is always filled.
    if (found->version != image.version()) make(*found, image);
    return found->tiles;
}

const ImageTextures::Turned& ImageTextures::turned(const Image& image, const Rect& part, Matrix matrix,
                                                   const Rect& visible) {
    use();
    // The view is taken relative to the origin rounded to a whole pixel. With matrix.tx 100.4 and
    // visible.x 0, seen.x is -100. As the origin is then removed from the matrix, a picture that
    // only moves finds its copy again.
    Rect seen{visible.x - std::round(matrix.tx), visible.y - std::round(matrix.ty), visible.width, visible.height};
    matrix.tx = matrix.ty = 0;
    Rect place = around(matrix.apply(part).grown(1));
    // With 800 visible pixels a place of 1600 is kept whole and one of 1601 is cut. A cut place
    // depends on the position, so moving such a picture can need a new copy.
    if (place.width > 2 * seen.width || place.height > 2 * seen.height) place = place.intersection(around(seen));
    for (const Turned& kept : turned_)
        if (kept.matrix == matrix && kept.part == part && kept.place == place && kept.version == image.version())
            return kept;

    if (turned_.size() == most) turned_.erase(turned_.begin());
    auto made = stage::make<Image>(int(place.width), int(place.height));
    // The shift brings the corner of place to pixel 0, 0. The painter is a temporary: it writes
    // its pixels into the new image at the end of this statement.
    MemoryPainter(made).imageThrough(matrix.then({1, 0, 0, 1, -place.x, -place.y}), image, part, true);
    return turned_.emplace_back(Turned{matrix, part, place, image.version(), made});
}

void ImageTextures::make(Kept& kept, const Image& image) {
    // An image keeps its size as long as it has pixels, so tiles are made once and only refilled
    // later.
    if (kept.tiles.empty()) {
        int side = painter_.textureSide;
        for (int y = 0; y < image.height(); y += side) {
            for (int x = 0; x < image.width(); x += side) {
                // The last tile of a row or column takes the rest: 5000 pixels with a side of 2048
                // give 2048, 2048 and 904.
                Tile tile{nullptr, x, y, std::min(side, image.width() - x), std::min(side, image.height() - y)};
                tile.texture = SDL_CreateTexture(painter_.renderer_, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC,
                                                 tile.width, tile.height);
                if (!tile.texture) throw Error(std::string("no texture for a picture: ") + SDL_GetError());
                kept.tiles.push_back(tile);
                painter_.textureBytes_ += size_t(tile.width) * tile.height * 4;
            }
        }
    }
    for (const Tile& tile : kept.tiles) {
        // Untouched pixels go up straight from the image, using its stride to step over what lies
        // beside the tile.
        if (kept.look == Look()) {
            SDL_UpdateTexture(tile.texture, nullptr, image.pixels() + ptrdiff_t(tile.y) * image.stride() + tile.x,
                              image.stride() * 4);
        } else {
            SDL_UpdateTexture(tile.texture, nullptr, prepared(image, kept.look, tile).data(), tile.width * 4);
        }
    }
    kept.version = image.version();
}

void ImageTextures::drop(Kept& kept) {
    // The list is not cleared here, so the caller must discard the entry afterwards.
    for (const Tile& tile : kept.tiles) {
        painter_.textureBytes_ -= size_t(tile.width) * tile.height * 4;
        SDL_DestroyTexture(tile.texture);
    }
}

}  // namespace stage
