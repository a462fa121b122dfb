/*
 * Draws still pictures of figures and saves them: a whole body and a head for a dressed person, a
 * small and a large icon for any figure. The model is posed, inked at a scale that fits the
 * picture, and warmed before saving. Where no face frame tells the scale, a first inking is made
 * just to measure the figure. The warming works on finished pixels, and its edge widens with the
 * height of the picture it is given.
 */
#include "Portraits.h"

#include <algorithm>

#include "IconFile.h"
#include "Ink.h"
#include "Person.h"
#include "Skin.h"

namespace drawing {

using namespace stage;

namespace {

// What is drawn of the model, in a picture with room for all that moves there.
Ref<Image> placed(const Image& drawn, int width, int height, double top) {
    const Rect seen = drawn.visibleBounds();
    Ref<Image> picture = make<Image>(width, height);
    picture->copyFrom(drawn, seen, {std::floor((width - seen.width) / 2), std::floor(top)});
    return picture;
}

// Evening light: warm from the upper left, with a bright edge there, and cool from below.
void warm(Image& picture) {
    const float size = float(picture.height());
    const Ref<Image> before = picture.copy();
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x) {
            uint32_t& pixel = picture.pixels()[y * picture.stride() + x];
            if (pixel < 0x01000000) continue;
            Vec color = rgb(pixel);
            // The share of emptiness at four points to the upper left. In a picture 520 high they
            // lie 4, 7, 10 and 13 pixels away, so the edge fades inward.
            float open = 0;
            for (float step : {.008f, .014f, .02f, .026f})
                open += 1 - float(before->pixel(x - int(step * size), y - int(step * size)) >> 24) / 255;
            // Ink stays ink.
            float edge = open / 4 * smooth(.25f, .5f, color.x * .5f + color.y * .5f);
            float low = float(y) / size;
            color = color * mix(Vec{1.05f, 1.01f, .96f}, Vec{.9f, .88f, .97f}, low * low);
            color = mix(color, {1, .95f, .8f}, edge * .55f);
            // Warming can lift white to 1.05, or 267 of 255; unclamped, it would spill into the
            // next channel.
            auto byte = [](float part) { return uint32_t(std::clamp(part, 0.f, 1.f) * 255); };
            pixel = (pixel & 0xff000000) | byte(color.x) << 16 | byte(color.y) << 8 | byte(color.z);
        }
    picture.touched();
}

void fadeOut(Image& picture, float part) {
    const float height = float(picture.height());
    for (int y = int(height * (1 - part)); y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x) {
            uint32_t& pixel = picture.pixels()[y * picture.stride() + x];
            // With 260 rows and a part of .12, fading starts at row 228; the +1 makes the last row
            // wholly clear. Only alpha changes.
            float left = 1 - smooth(1 - part, 1, float(y + 1) / height);
            pixel = uint32_t(float(pixel >> 24) * left) << 24 | (pixel & 0xffffff);
        }
    picture.touched();
}

}  // namespace

void drawSkins(const Record& person, const std::string& path) {
    Ref<Record> look = dressed(person, "2", "2");
    constexpr int width = 400, height = 520, face = 160;
    Model model;
    model.detail = 6;
    Person(*look, true).sitForPortrait(model);
    View view{.turn = 155, .height = 10};
    const Rect small = ink(model, view).image->visibleBounds();
    view.scale = float(std::min((height - 4) / small.height, (width - 4) / small.width));
    Ref<Image> drawn = ink(model, view).image;
    warm(*drawn);
    // Leaves two pixels free below the lowest point drawn.
    saveSkin(*placed(*drawn, width, height, height - 2 - drawn->visibleBounds().height), path);

    look->set("weapon", "");
    look->set("hat", "");
    look->set("cape", false);
    // Without this the second person would be added on top of the first.
    model.clear();
    Person(*look, true).sitForPortrait(model);
    // The square spans about 52 hundredths of the first figure's height, which was measured with
    // hat and weapon still on.
    view.scale = float(face / (small.height * .52));
    drawn = ink(model, view).image;
    warm(*drawn);
    saveSkin(*placed(*drawn, face, face, 4), path + "_head");
}

void drawPortraits(const Figure& figure, const std::string& path) {
    const Figure::Frame face = figure.face();
    for (auto [size, ending] : {std::pair(96, ""), std::pair(260, "_b")}) {
        Model model;
        // Detail grows with the picture: 2 for the small icon, about 5.4 for the large one.
        model.detail = float(size) / 48;
        figure.sitForPortrait(model);
        View view{.turn = 157, .height = 10};
        Ref<Image> icon = make<Image>(size, size);
        if (face.reach > 0) {
            // Small ones come closer.
            view.scale = float(size) / (face.reach * (size < 100 ? 1.5f : 2));
            Drawing drawing = ink(model, view);
            Point middle = project(face.middle, view);
            icon->copyFrom(*drawing.image, drawing.image->rect(),
                           {size / 2 - drawing.ground.x - middle.x, size / 2 - drawing.ground.y - middle.y});
        } else {
            // No face to frame, so the whole figure is measured, scaled by its longer side with
            // four pixels to spare, and centered.
            Rect seen = ink(model, view).image->visibleBounds();
            view.scale = float((size - 4) / std::max(seen.width, seen.height));
            Drawing drawing = ink(model, view);
            seen = drawing.image->visibleBounds();
            icon->copyFrom(*drawing.image, seen,
                           {std::floor((size - seen.width) / 2), std::floor((size - seen.height) / 2)});
        }
        warm(*icon);
        // Large ones stand free in windows, where a straight cut would look like a mistake.
        if (face.reach > 0 && size > 100) fadeOut(*icon, .12f);
        saveIcon(*icon, path + ending);
    }
}

}  // namespace drawing
