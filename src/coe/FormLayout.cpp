/*
 * Gives the items of a form their sizes and places. updateLayout() runs its passes in a fixed
 * order: groups get a common width, lines are laid out from left to right to find the widest,
 * backgrounds and centred items are fitted to that, and then the lines are stacked downwards.
 * Heights come late because a new width can change how a text wraps. Action buttons go below and
 * add to the size found so far.
 */
#include <cmath>

#include "coe/Form.h"
#include "stage/base/Numbers.h"

// Where everything on a form goes.
namespace coe {

namespace {

constexpr const char* widestLine = "*";
constexpr int actionSpace = 15, actionMargin = 3;
// So high at least is a line with a text, also while that is empty.
constexpr double leastText = 18, emptyText = 32;

double orEmptyText(const DisplayObject& object, double height) {
    return height < leastText && dynamic_cast<const TextField*>(&object) ? emptyText : height;
}

// A text that fits itself would not take a width.
void fix(DisplayObject& object, int width) {
    if (auto* field = dynamic_cast<TextField*>(&object)) field->setFitsText(false);
    object.setWidth(width);
}

}  // namespace

void Form::updateLayout() {
    iLayoutUpdated = true;
    fitGroups();
    const Widest widest = placeAcross();
    iFormWidth = widest.line + 2 * iPaddingH;
    fillLines(widest);
    const int y = placeDown();
    iFormHeight = y + iPaddingV;
    if (!iActionButtons.empty()) placeActions(widest, y);
}

void Form::fitGroups() {
    for (auto& [name, members] : iWidths) {
        // fillLines() gave these texts a fixed width in the last layout. Measured like that, they
        // would hold the form at its old width, and it could not get narrower.
        if (name == widestLine) {
            // As long as their texts are, until it is known how long the lines are.
            for (Member& member : members)
                if (member.fitsText) static_cast<TextField&>(*member.obj).setFitsText(true);
            continue;
        }
        double width = 0;
        for (const Member& member : members) width = std::max(width, member.obj->width());
        for (Member& member : members) fix(*member.obj, whole(width));
    }
}

Form::Widest Form::placeAcross() {
    Widest widest;
    for (Line& line : iLines) {
        if (line.hidden) continue;
        const int padding = line.bg ? iLinePaddingH : 0;
        int x = line.left = iPaddingH + padding;
        for (const Item* item : line.items) {
            x += item->space;
            if (!item->obj) continue;
            item->obj->setX(x + item->org_x);
            if (item->as_backgroud) continue;
            // With iPaddingH 10, a line padding of 5 and an item space of 4, items 50 and 30 wide
            // go to 15 and 69. The line then ends at 99, is 84 wide and asks for an edge of 114.
            x = whole(x + item->org_x + item->obj->width());
            if (item != line.items.back()) x += iItemSpace;
        }
        line.right = x;
        line.width = line.right - line.left;
        widest.edge = std::max(widest.edge, line.right + padding + iPaddingH);
        if (line.width > widest.line) {
            widest.line = line.width;
            widest.plain = !line.bg;
        }
    }
    return widest;
}

// Makes backgrounds, and what is to fill its line, as wide as the widest line; places what is centred or
// to the right.
void Form::fillLines(const Widest& widest) {
    for (Member& member : iWidths[widestLine]) {
        const bool inset = iLines[member.line].bg != nullptr;
        fix(*member.obj, widest.line - (inset ? 2 * iLinePaddingH : 0));
    }
    // A background reaches iLinePaddingH beyond its content on both sides. With a padding of 5 and
    // a widest line of 200, a plain one gives inner 190 and full 200, one with a background inner
    // 200 and full 210.
    const int inner = widest.plain ? widest.line - 2 * iLinePaddingH : widest.line;
    const int full = widest.plain ? widest.line : widest.line + 2 * iLinePaddingH;
    for (Line& line : iLines) {
        if (line.hidden) continue;
        if (line.bg) {
            line.bg->setX(iPaddingH);
            line.bg->setWidth(full);
        }
        alignItems(line, line.bg ? inner : full);
    }
}

void Form::alignItems(Line& line, int room) {
    for (const Item* item : line.items) {
        if (!item->obj || item->align == Align::left) continue;
        const double rest = room - item->obj->width();
        // This replaces the x from placeAcross(). In a room of 200 an item 50 wide goes 75 from
        // the line's left when centred, 150 when to the right.
        item->obj->setX(line.left + (item->align == Align::center ? rest / 2 : rest));
    }
}

int Form::placeDown() {
    int y = iPaddingV, backgroundTop = 0;
    const DisplayObject* open = nullptr;  // the background that goes on from the line above
    for (size_t i = 0; i < iLines.size(); ++i) {
        Line& line = iLines[i];
        if (line.hidden) continue;
        // Lines joined by br() share one background object. Its top is set at the first of them,
        // its height at the last.
        if (line.bg && line.bg != open) {
            backgroundTop = y - iLinePaddingV;
            line.bg->setY(backgroundTop);
        }
        open = line.bg.get();
        y += placeItemsDown(line, y);

        const DisplayObject* next = i + 1 < iLines.size() ? iLines[i + 1].bg.get() : nullptr;
        if (line.bg && line.bg == next) {
            y += iLinePaddingV + line.deltaMargin;
        } else if (line.bg) {
            line.bg->setHeight(y + iLinePaddingV - backgroundTop);
            y += iLinePaddingV + iLineMargin + line.deltaMargin + (next ? iLinePaddingV : 1);
        } else {
            y += iLineMargin + line.deltaMargin + (next ? iLinePaddingV : 0);
        }
    }
    return y;
}

// Gives the line's height. Items without an offset of their own are centred in it.
int Form::placeItemsDown(Line& line, int y) {
    double height = 0;
    for (const Item* item : line.items)
        if (item->obj) height = std::max(height, orEmptyText(*item->obj, std::ceil(item->org_y + item->obj->height())));
    for (const Item* item : line.items) {
        if (!item->obj) continue;
        const double lower =
            item->org_y != 0 ? item->org_y : std::ceil((height - orEmptyText(*item->obj, item->obj->height())) / 2);
        item->obj->setY(y + lower);
    }
    return whole(height);
}

void Form::placeActions(const Widest& widest, int y) {
    // Starting at minus one gap gives n buttons n - 1 gaps: two of 60 make -15 + 75 + 75 = 135.
    double width = -actionSpace;
    for (const auto& button : iActionButtons) width += button->width() + actionSpace;
    const int row = whole(width);
    iFormWidth = std::max(iFormWidth, row) + 2 * iPaddingV;

    // An edge of 300 and a row of 135 give 82. For a row wider than the edge the half is negative,
    // and the least place is taken instead.
    double x = std::max(widest.plain ? 0 : iLinePaddingH, (widest.edge - row) / 2);
    for (const auto& button : iActionButtons) {
        button->setPosition(x, y + actionMargin);
        x += button->width() + actionSpace;
    }
    iFormHeight += whole(iActionButtons.back()->height()) + actionMargin;
}

}  // namespace coe
