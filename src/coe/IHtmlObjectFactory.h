#pragma once
#include "coe/HtmlText.h"
#include "stage/display/DisplayObject.h"

namespace coe {

// Makes the pictures of "img" tags. A rich text field asks its factories, the last added first, until
// one makes an object, and gives the object back to it when the text is gone.
class IHtmlObjectFactory : public Object {
public:
    // Null for pictures of another kind.
    virtual Ref<DisplayObject> createObject(const HtmlText::Image& info) = 0;
    virtual void freeObject(const HtmlText::Image& info, const Ref<DisplayObject>& object) = 0;
    // The object came into view, or left it.
    virtual void statusChanged(DisplayObject&, bool /*inView*/) {}
};

}  // namespace coe
