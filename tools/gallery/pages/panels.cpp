/*
 * Builds a page on which the same few symbols of the "gallery" library are stretched to different
 * sizes, so that one can compare how their borders and corners hold.
 */
#include "Page.h"

namespace gallery {

static Ref<Sprite> build() {
    Ref<Sprite> page = make<Sprite>();
    Ref<AssetLibrary> art = library("gallery");
    auto put = [&](const std::string& symbol, double x, double y, double width, double height) {
        Ref<DisplayObject> panel = art->create(symbol);
        panel->setPosition(x, y);
        panel->setWidth(width);
        panel->setHeight(height);
        page->add(panel);
    };
    put("panel", 40, 80, 420, 300);
    put("panel", 480, 80, 120, 300);
    put("panel", 620, 80, 260, 110);
    put("paper", 900, 80, 340, 200);
    put("paper", 620, 210, 260, 170);
    put("box", 900, 300, 340, 80);
    put("ribbon", 40, 400, 560, 52);
    put("ribbon", 620, 400, 240, 52);
    put("menu", 900, 400, 160, 260);
    put("slot", 1080, 400, 160, 160);
    // The gaps grow with the plates: x is 40, 196 and 404 for widths of 110, 154 and 198.
    for (int i = 0; i < 3; ++i) put("plate", 40 + i * (i + 5) * 26.0, 480, 110 + i * 44, 32 + i * 12);
    put("plate", 40, 590, 820, 60);
    return page;
}

static Page page("panels", "九宫格面板", build);

}  // namespace gallery
