/*
 * Puts the story window into a given rectangle and picks font and line height by screen type. The
 * rectangle is used as it comes, so the caller scales it first.
 */
#include "vl_loader/ui_v2/ScrollText.h"

#include "vl_loader/LoaderCore.h"

namespace vl_loader::ui_v2 {

void ScrollText::place(const Rect& place) {
    setPosition(place.x, place.y);
    setWindow(place.width, place.height, 0, place.width);
    const int screen = LoaderCore::inst().resType();
    if (screen == LoaderCore::RS_480)
        setFont(16, 20);
    else if (screen == LoaderCore::RS_800)
        setFont(24, 30);
    else
        setFont(26, 32);
}

}  // namespace vl_loader::ui_v2
