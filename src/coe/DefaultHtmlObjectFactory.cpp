/*
 * Turns an image tag of a text into a loader view that ignores the pointer. A source that is
 * neither an icon nor an address of ours is not loaded, but the view is still returned with its
 * size.
 */
#include "coe/DefaultHtmlObjectFactory.h"

#include "coe/ports/IconPort.h"

namespace coe {

Ref<DisplayObject> DefaultHtmlObjectFactory::createObject(const HtmlText::Image& info) {
    auto view = make<UILoader>();
    view->setTakesPointer(false);
    view->setInsideTakesPointer(false);
    // A size of 0 means none was given and leaves the loader's own.
    if (info.width != 0) view->setWidth(info.width);
    if (info.height != 0) view->setHeight(info.height);
    view->setScaleContent(info.scale);
    view->setHorizontalAlign(info.halign == 1 ? Align::center : info.halign == 2 ? Align::right : Align::left);
    view->setVerticalAlign(info.valign == 1   ? UILoader::VerticalAlign::middle
                           : info.valign == 2 ? UILoader::VerticalAlign::bottom
                                              : UILoader::VerticalAlign::top);
    constexpr std::string_view icon = "icon:";
    // The prefix is cut off: "icon:12" asks for icon "12".
    if (info.src.starts_with(icon))
        view->setIconSrc(info.src.substr(icon.size()));
    else if (IconPort::inst().isOurs(info.src))
        view->setSrc(info.src);
    return view;
}

void DefaultHtmlObjectFactory::freeObject(const HtmlText::Image&, const Ref<DisplayObject>& object) {
    // The cast is unchecked and relies on createObject() having made the object.
    static_cast<UILoader&>(*object).clear();
}

}  // namespace coe
