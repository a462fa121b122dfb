#pragma once
#include "coe/IHtmlObjectFactory.h"

namespace ui {

using namespace stage;

// The badge before the name of a VIP in chat texts: "vip:" and the level. The badges come from the library
// "vip_icon", which has to be loaded. A level without a badge shows nothing.
class VipIconFactory : public coe::IHtmlObjectFactory {
public:
    Ref<DisplayObject> createObject(const coe::HtmlText::Image& info) override;
    void freeObject(const coe::HtmlText::Image&, const Ref<DisplayObject>&) override {}
};

}  // namespace ui
