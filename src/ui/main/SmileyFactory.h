#pragma once
#include "coe/IHtmlObjectFactory.h"
#include "coe/UILoader.h"

namespace ui {

using namespace stage;

// Animated smileys in chat texts: "smiley:" and a code such as "/xin". Their clips come from the library
// "smiley", which has to be loaded, and are used again by all fields.
class SmileyFactory : public coe::IHtmlObjectFactory {
public:
    // Puts a picture in the place of every code in a text that is escaped already. What stands within tags
    // is left alone.
    static std::string parseSmiley(const std::string& text);

    Ref<DisplayObject> createObject(const coe::HtmlText::Image& info) override;
    void freeObject(const coe::HtmlText::Image& info, const Ref<DisplayObject>& object) override;
    void statusChanged(DisplayObject& object, bool inView) override;
};

}  // namespace ui
