/*
 * Draws a laid-out paragraph into an image through Cairo and Pango and keeps that image for as
 * long as it serves. picture() first asks whether the kept image still matches the scale,
 * alignment and part wanted; if not, it chooses an area in whole pixels, reuses or makes an image,
 * and has render() fill it. Both read lines_ and layout_, so the layout has to be current before
 * the call. A style change that leaves shapes alone sets the kept scale to 0, which forces a new
 * drawing without a new layout.
 */
#include <algorithm>
#include <cmath>

#include "stage/text/Paragraph.h"

namespace stage {

namespace {

// Larger pictures show only the part that is seen.
constexpr double largest = 2048;
// Pictures grow in steps, so that a text that changes a little keeps its image.
constexpr int widthStep = 16;

bool covers(const Rect& outer, const Rect& inner) {
    return inner.x >= outer.x && inner.y >= outer.y && inner.right() <= outer.right() &&
           inner.bottom() <= outer.bottom();
}

// Cairo leaves colours multiplied by their alpha, images keep them as they are.
void divideByAlpha(uint32_t* pixels, int count) {
    for (uint32_t* pixel = pixels; pixel < pixels + count; ++pixel) {
        uint32_t alpha = *pixel >> 24;
        if (alpha == 0 || alpha == 255) continue;
        // Half the alpha is added to round to the nearest value: a channel of 64 under alpha 128
        // gives (16320 + 64) / 128 = 128.
        auto channel = [&](int shift) { return std::min(255u, ((*pixel >> shift & 0xFF) * 255 + alpha / 2) / alpha); };
        *pixel = alpha << 24 | channel(16) << 16 | channel(8) << 8 | channel(0);
    }
}

// Sixteen at a time, which compilers turn into wide instructions.
void setColor(uint32_t* pixels, int count, uint32_t color) {
    // Writes whole blocks of sixteen, so the count must be a multiple of that, or the last block
    // would run past the end. picture() rounds its widths up for this.
    for (uint32_t* block = pixels; block < pixels + count; block += widthStep)
        for (int i = 0; i < widthStep; ++i) block[i] = (block[i] & 0xFF000000) | color;
}

}  // namespace

const Paragraph::Picture& Paragraph::picture(const Rect& part, double scaleX, double scaleY, double inner) {
    // Slanted and decorated glyphs reach beyond their lines.
    double from = 1e9, to = 0, beyond = 2;
    for (const Line& line : lines_) {
        from = std::min(from, left(line, inner));
        to = std::max(to, left(line, inner) + line.width);
        beyond = std::max(beyond, std::ceil(line.height / 5));
    }
    Rect whole{from - beyond, -beyond, to - from + 2 * beyond, height_ + 2 * beyond};
    Rect wanted = whole.intersection(part);
    // Lines aligned left stay where they are when the inner width changes, so their picture
    // remains good.
    bool alignedAlike = inner == picture_.inner || *first().format.align == Align::left;
    Ref<Image> image = picture_.image.get();
    if (image && picture_.scaleX == scaleX && picture_.scaleY == scaleY && alignedAlike &&
        covers(picture_.covers, wanted))
        return picture_;

    // The part is widened by a quarter on each side, so that a little scrolling needs no new
    // drawing: 400 wide at 1000 becomes 600 wide at 900.
    if (whole.width * scaleX > largest || whole.height * scaleY > largest)
        whole = whole.intersection(
            {part.x - part.width / 4, part.y - part.height / 4, part.width * 1.5, part.height * 1.5});
    const double x = std::floor(whole.x * scaleX), y = std::floor(whole.y * scaleY);
    const int height = std::max(1, int(std::ceil(whole.bottom() * scaleY) - y));
    int width = std::max(1, int(std::ceil(whole.right() * scaleX) - x));
    width = (width + widthStep - 1) / widthStep * widthStep;
    // An image up to twice as wide as needed is used again: for a width of 112, one of 224 stays
    // and one of 240 is replaced. It must be cleared, because Cairo draws over what is there.
    if (image && image->height() == height && image->width() >= width && image->width() <= 2 * width) {
        width = image->width();
        std::fill_n(image->pixels(), ptrdiff_t(image->stride()) * height, 0);
    } else {
        image = make<Image>(width, height);
        picture_.image.set(image);
    }
    // Worked out from the rounded pixels, spare width included, so that it tells exactly what the
    // image holds.
    picture_.covers = {x / scaleX, y / scaleY, width / scaleX, height / scaleY};
    picture_.scaleX = scaleX;
    picture_.scaleY = scaleY;
    picture_.inner = inner;
    render(picture_, *image);
    return picture_;
}

void Paragraph::render(const Picture& picture, Image& image) {
    const int stride = image.stride();
    cairo_surface_t* surface =
        cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(image.pixels()), CAIRO_FORMAT_ARGB32,
                                            image.width(), image.height(), stride * 4);
    cairo_t* context = cairo_create(surface);
    cairo_scale(context, picture.scaleX, picture.scaleY);
    cairo_translate(context, -picture.covers.x, -picture.covers.y);
    const uint32_t color = *first().format.color & 0xFFFFFF;
    cairo_set_source_rgb(context, (color >> 16) / 255., (color >> 8 & 0xFF) / 255., (color & 0xFF) / 255.);

    // Moves in step with Pango's lines, also past those not drawn; lines_ must therefore have an
    // entry for each of them.
    const Line* line = lines_.data();
    for (GSList* shape = layout_ ? pango_layout_get_lines_readonly(layout_) : nullptr; shape; shape = shape->next) {
        // Lines up to one line height outside the picture are drawn too, as their glyphs may reach
        // into it.
        if (line->top - line->height < picture.covers.bottom() && line->top + 2 * line->height > picture.covers.y) {
            cairo_move_to(context, left(*line, picture.inner), line->top + line->ascent);
            pango_cairo_show_layout_line(context, static_cast<PangoLayoutLine*>(shape->data));
        }
        ++line;
    }
    cairo_destroy(context);
    cairo_surface_destroy(surface);

    for (int y = 0; y < image.height(); ++y) {
        uint32_t* row = image.pixels() + ptrdiff_t(y) * stride;
        // With one style the colour is known, so only the alpha drawn by Cairo is kept and no
        // division is needed.
        if (runs_.size() <= 1)
            setColor(row, image.width(), color);
        else
            divideByAlpha(row, image.width());
    }
    image.touched();
}

}  // namespace stage
