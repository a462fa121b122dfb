#pragma once
#include "coe/IHtmlObjectFactory.h"
#include "coe/UILoader.h"

namespace coe {

// Game icons ("icon:" and an id), and pictures from an address that is ours. Never declines: the place of others stays
// empty.
class DefaultHtmlObjectFactory : public IHtmlObjectFactory {
public:
    Ref<DisplayObject> createObject(const HtmlText::Image& info) override;
    void freeObject(const HtmlText::Image& info, const Ref<DisplayObject>& object) override;
};

}  // namespace coe
