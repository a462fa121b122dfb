#include "ui/main/VipIconFactory.h"

#include "core/SwfLib.h"
#include "stage/display/Bitmap.h"

namespace ui {

Ref<DisplayObject> VipIconFactory::createObject(const coe::HtmlText::Image& info) {
    constexpr std::string_view source = "vip:", library = "vip_icon";
    if (!info.src.starts_with(source)) return {};
    const std::string symbol = "vip_" + info.src.substr(source.size());
    // A bitmap is little more than a reference to the picture that all of them share.
    if (core::SwfLib::getClass(symbol, library).empty()) return make<Bitmap>();
    return make<Bitmap>(core::SwfLib::createImage(symbol, library), true);
}

}  // namespace ui
