/*
 * Builds three pages that put one picture or shape through filters, blending, transparency and
 * masks, with a caption under each sample. The helper lanternAt() places the picture and returns
 * it, so that the effect under test can be set on it. The static Page objects at the end give each
 * builder a name by which the gallery finds it; a builder runs when its page is shown.
 */
#include "Page.h"
#include "stage/display/Bitmap.h"

namespace gallery {

static Ref<Bitmap> lanternAt(Sprite& page, double x, double y, const std::string& what) {
    Ref<Bitmap> bitmap = make<Bitmap>(lantern(), true);
    bitmap->setPosition(x, y);
    page.add(bitmap);
    // An empty caption leaves out the note, which the masks page uses for lanterns inside a scene.
    if (!what.empty()) note(page, what, x, y + 126);
    return bitmap;
}

static Ref<Sprite> buildFilters() {
    Ref<Sprite> page = make<Sprite>();
    ColorMatrix gray;
    // Four rows of five: the shares of red, green, blue and alpha, then an offset. The three
    // colours get the same weighted sum, so 200, 100, 50 becomes 124.5 in each. The weights add up
    // to 1, which keeps white white, and the last row passes alpha on.
    gray.values = {.3, .59, .11, 0, 0, .3, .59, .11, 0, 0, .3, .59, .11, 0, 0, 0, 0, 0, 1, 0};
    const std::pair<const char*, Filters> filters[] = {
        {"原样", {}},
        {"变灰", {gray}},
        {"色相 +120", {ColorMatrix().hue(120)}},
        {"亮度 +40", {ColorMatrix().brightness(40)}},
        {"对比 +50", {ColorMatrix().contrast(50)}},
        {"饱和 -70", {ColorMatrix().saturation(-70)}},
        {"外发光", {Glow{.color = 0xFFE28A, .blurX = 14, .blurY = 14, .strength = 3}}},
        {"内发光", {Glow{.color = 0x5DFFD0, .blurX = 12, .blurY = 12, .strength = 3, .inner = true}}},
        {"镂空发光", {Glow{.color = 0xFFE28A, .blurX = 8, .blurY = 8, .strength = 4, .knockout = true}}},
        {"投影", {DropShadow{.distance = 10, .alpha = .7, .blurX = 8, .blurY = 8}}},
        {"描边", {Glow{.color = 0xFFFFFF, .blurX = 3, .blurY = 3, .strength = 10}}},
        {"发光加投影", {Glow{.color = 0xFF6A3D}, DropShadow{.distance = 12, .blurX = 10, .blurY = 10}}},
    };
    int i = 0;
    for (const auto& [what, list] : filters) {
        // Six to a row: sample 7 stands at 270 and 310.
        lanternAt(*page, 70 + i % 6 * 200, 100 + i / 6 * 210, what)->setFilters(list);
        ++i;
    }
    Ref<TextField> title = text("文字也可以发光", 70, 540, 44, 0xFFF3CF);
    title->setFilters({Glow{.color = 0x1E7A68, .blurX = 10, .blurY = 10, .strength = 4}, DropShadow{.distance = 5}});
    page->add(title);
    return page;
}

static Ref<Sprite> buildBlends() {
    Ref<Sprite> page = make<Sprite>();
    const std::pair<const char*, Blend> blends[] = {
        {"正常", Blend::normal}, {"相加", Blend::add}, {"相乘", Blend::multiply}, {"滤色", Blend::screen}};
    for (int i = 0; i < 4; ++i) {
        double x = 50 + i * 300;
        // Three stripes, dark to light, 90 wide each. The ellipse above them reaches from x + 15
        // to x + 255 and so crosses all three. The stripes are added first because a blend works
        // on what already lies below.
        Ref<Sprite> ground = make<Sprite>();
        ground->graphics()
            .fill(0x1C3033)
            .rect(x, 90, 90, 170)
            .fill(0x2E8B7A)
            .rect(x + 90, 90, 90, 170)
            .fill(0xF1E3C2)
            .rect(x + 180, 90, 90, 170)
            .endFill();
        page->add(ground);
        Ref<Sprite> moon = make<Sprite>();
        moon->graphics().fill(0xD9A34A, .85).ellipse(x + 135, 175, 120, 45).endFill();
        moon->setBlend(blends[i].second);
        page->add(moon);
        note(*page, blends[i].first, x, 266);
    }
    for (int i = 0; i < 5; ++i) {
        Ref<Bitmap> bitmap = lanternAt(*page, 60 + i * 130, 340, std::to_string(100 - i * 20) + "%");
        // From 1 down to 0.2, matching the captions from 100% to 20%.
        bitmap->setAlpha(1 - i * .2);
    }
    lanternAt(*page, 760, 340, "乘以蓝")->setColorTransform({.red = .3, .green = .6, .blue = 1.6});
    // Factors apply before offsets: a channel of 200 becomes 230 and one of 100 becomes 190, so
    // the picture turns pale and loses contrast.
    lanternAt(*page, 900, 340, "加白")
        ->setColorTransform(
            {.red = .4, .green = .4, .blue = .4, .redOffset = 150, .greenOffset = 150, .blueOffset = 150});
    Ref<Sprite> pair = make<Sprite>();
    pair->graphics().fill(0xF3DDA0).rect(0, 0, 90, 90).fill(0x2E8B7A).rect(40, 30, 90, 90).endFill();
    pair->setPosition(1060, 345);
    // Set on the sprite rather than on its fills, with two squares that overlap by 50 by 60, so
    // that one can see how the overlap comes out.
    pair->setAlpha(.5);
    page->add(pair);
    note(*page, "半透明的形状", 1060, 466);
    return page;
}

static Ref<Sprite> buildMasks() {
    Ref<Sprite> page = make<Sprite>();
    auto scene = [&](double x, double y, const std::string& what) {
        Ref<Sprite> scene = make<Sprite>();
        scene->graphics().fill(0x1C3033).rect(0, 0, 260, 180).fill(0x2E8B7A).circle(130, 90, 80).endFill();
        // The first lantern starts 20 left of the ground, so without a mask it sticks out.
        for (int i = 0; i < 3; ++i) lanternAt(*scene, -20 + i * 95, 30, "");
        scene->setPosition(x, y);
        page->add(scene);
        note(*page, what, x, y + 200);
        return scene;
    };
    scene(70, 110, "没有遮罩");
    // A mask counts in the scene's own coordinates: here x from 30 to 230 remains.
    scene(400, 110, "矩形遮罩")->setMask(Rect{30, 20, 200, 120});
    Ref<Sprite> scrolled = scene(720, 110, "滚动的内容");
    scrolled->setMask(Rect{60, 40, 140, 140});
    // Moved back by the corner of the mask, so that the visible part starts at 720 and 110, where
    // the scene would have stood.
    scrolled->setPosition(720 - 60, 110 - 40);
    Ref<Sprite> turned = scene(250, 440, "旋转后的遮罩");
    turned->setMask(Rect{30, 20, 200, 120});
    turned->setRotation(-12);
    Ref<Sprite> outer = scene(700, 430, "遮罩中的遮罩");
    outer->setMask(Rect{0, 0, 180, 180});
    // Child 1 is the middle lantern, at 75 and 30. Its mask counts from there and shows 75 to 175
    // across and 50 to 110 down, inside the mask of the scene.
    outer->at(1)->setMask(Rect{0, 20, 100, 60});
    return page;
}

static Page filters("filters", "滤镜", buildFilters);
static Page blends("blends", "混合与透明", buildBlends);
static Page masks("masks", "遮罩", buildMasks);

}  // namespace gallery
