/*
 * Shows an item's icon shrunk into a 32 by 32 box; onMade has to run before setSrc, which clears
 * the box for an empty name.
 */
#include "mv/addin/ItemIconImpl.h"

#include "coe/UILoader.h"

namespace mv {

ItemIconImpl::ItemIconImpl() = default;
ItemIconImpl::~ItemIconImpl() = default;

void ItemIconImpl::onMade() {
    constexpr int side = 32;
    view_ = stage::make<coe::UILoader>();
    view_->setWidth(side);
    view_->setHeight(side);
    view_->setShrinkContent(true);
    add(view_);
}

void ItemIconImpl::setSrc(const std::string& icon) { icon.empty() ? view_->clear() : view_->setIconSrc(icon); }

}  // namespace mv
