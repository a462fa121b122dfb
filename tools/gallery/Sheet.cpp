/*
 * Lays the symbols of an asset library out on sheets and shows one sheet, or one symbol by itself.
 * arrange does the layout: it measures an instance of each frame, shrinks it to fit and places it
 * in rows, opening new sheets as they fill. countSheets and showSheet both run it afresh, so their
 * sheet numbers agree as long as the library is the same. The objects made for measuring are
 * dropped, and showSheet creates new ones.
 */
#include "Sheet.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "stage/display/Clip.h"

namespace gallery {
namespace {

constexpr double largestWidth = 380, largestHeight = 250, gap = 26, noteHeight = 26;
constexpr int mostFrames = 6;

// Frames count from 1. x and y are the top left corner on the page, and width and height are the
// size after shrinking.
struct Exhibit {
    std::string symbol;
    int frame;
    double x, y, width, height;
};

// True for a name whose last underscore is followed by a size: "login_480x320" is left out of the
// sheets, "btn_ok" is not. Text after the second number doesn't matter.
bool forOneClass(const std::string& symbol) {
    const size_t suffix = symbol.rfind('_');
    int width, height;
    return suffix != symbol.npos && std::sscanf(symbol.c_str() + suffix, "_%dx%d", &width, &height) == 2;
}

Ref<DisplayObject> instance(const AssetLibrary& library, const Exhibit& exhibit) {
    Ref<DisplayObject> object = library.create(exhibit.symbol);
    if (auto* clip = dynamic_cast<Clip*>(object.get())) clip->gotoAndStop(exhibit.frame);
    return object;
}

// Chinese characters are as wide as high.
double noteWidth(const std::string& text) {
    double width = 8;
    // Counts characters of UTF-8 by their bytes: below 0x80 is a plain letter, from 0xC0 up begins
    // a longer character, and the bytes between only continue one. Two letters and one Chinese
    // character make 8 + 19 + 16 = 43.
    for (unsigned char byte : text) width += byte < 0x80 ? 9.5 : byte >= 0xC0 ? 16 : 0;
    return width;
}

// Frames of a series are shown in steps.
std::vector<int> framesOf(const AssetLibrary& library, const std::string& symbol) {
    Ref<DisplayObject> object = library.create(symbol);
    auto* clip = dynamic_cast<Clip*>(object.get());
    int count = clip ? clip->frameCount() : 1;
    std::vector<int> frames;
    // Up to six frames are all shown. Beyond that six are spread from first to last: ten frames
    // give 1, 2, 4, 6, 8 and 10.
    for (int i = 0; i < std::min(count, mostFrames); ++i)
        frames.push_back(count <= mostFrames ? i + 1 : 1 + i * (count - 1) / (mostFrames - 1));
    return frames;
}

std::vector<std::vector<Exhibit>> arrange(const std::string& name) {
    Ref<AssetLibrary> art = library(name);
    // Starts with one sheet, so even a library with nothing to show counts as one.
    std::vector<std::vector<Exhibit>> sheets(1);
    double x = 40, y = 80, rowHeight = 0;
    for (const std::string& symbol : art->symbols()) {
        if (forOneClass(symbol)) continue;
        for (int frame : framesOf(*art, symbol)) {
            Exhibit exhibit{symbol, frame, 0, 0, 0, 0};
            Rect box = instance(*art, exhibit)->bounds();
            // Shrinks but doesn't enlarge: 760 by 250 gets a scale of 0.5 and becomes 380 by 125.
            double scale = std::min({1.0, largestWidth / box.width, largestHeight / box.height});
            exhibit.width = std::max(1.0, box.width * scale);
            exhibit.height = std::max(1.0, box.height * scale);
            // The first frame carries the symbol's name below it, which may be wider than the
            // picture; later ones carry just a number.
            double room = std::max(exhibit.width, frame == 1 ? noteWidth(symbol) : 30);
            if (x + room > 1250) {
                x = 40;
                y += rowHeight + noteHeight + gap;
                rowHeight = 0;
            }
            // This can also happen in the middle of a row, when a taller exhibit no longer fits.
            // The test for an empty sheet keeps blank ones from being added.
            if (y + exhibit.height + noteHeight > 710 && !sheets.back().empty()) {
                sheets.emplace_back();
                x = 40;
                y = 80;
                rowHeight = 0;
            }
            exhibit.x = x;
            exhibit.y = y;
            sheets.back().push_back(exhibit);
            x += room + gap;
            rowHeight = std::max(rowHeight, exhibit.height);
        }
    }
    return sheets;
}

}  // namespace

int countSheets(const std::string& library) { return int(arrange(library).size()); }

Ref<Sprite> showSheet(const std::string& name, int sheet) {
    Ref<Sprite> page = make<Sprite>();
    page->add(text(name, 40, 18, 30, 0xF3DDA0));
    // Copied out, since the arrangement itself is gone after this line. A sheet number out of
    // range, negative ones included, makes at throw.
    const std::vector<Exhibit> exhibits = arrange(name).at(size_t(sheet));
    for (const Exhibit& exhibit : exhibits) {
        Ref<DisplayObject> object = instance(*library(name), exhibit);
        Rect box = object->bounds();
        double scale = box.width > 0 ? exhibit.width / box.width : 1;
        // In a sprite of its own, since scaling the object itself would keep its corners.
        Ref<Sprite> frame = make<Sprite>();
        // Bounds need not begin at the object's origin: with box.x = -50 and a scale of 0.5 the
        // sprite moves 25 to the right, so that the visible edge lands on exhibit.x.
        frame->setPosition(exhibit.x - box.x * scale, exhibit.y - box.y * scale);
        frame->setScaleX(scale);
        frame->setScaleY(scale);
        frame->add(object);
        page->add(frame);
        note(*page, exhibit.frame == 1 ? exhibit.symbol : std::to_string(exhibit.frame), exhibit.x - 2,
             exhibit.y + exhibit.height + 1);
    }
    return page;
}

Ref<Sprite> showSymbol(const std::string& name, const std::string& symbol) {
    Ref<Sprite> page = make<Sprite>();
    Ref<DisplayObject> object = library(name)->create(symbol);
    Rect box = object->bounds();
    // Screens stand where they belong, all else in the middle.
    if (box.width < 1200)
        object->setPosition(std::round(640 - box.x - box.width / 2), std::round(360 - box.y - box.height / 2));
    page->add(object);
    return page;
}

}  // namespace gallery
