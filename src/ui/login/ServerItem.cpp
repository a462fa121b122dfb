#include "ui/login/ServerItem.h"

#include "core/SwfLib.h"
#include "core/Texts.h"
#include "ui/panels.h"

namespace ui {

void ServerItem::create(coe::ListView&) {
    iArt = core::SwfLib::createObject<Clip>("mobile分区条目", "account");
    add(iArt);
    auto* place = iArt->need<Container>("mcIcon");
    iIcon = make<coe::UILoader>();
    iIcon->setWidth(place->width());
    iIcon->setHeight(place->height());
    iIcon->setScaleContent(true);
    place->add(iIcon);
}

void ServerItem::setData(const Value& area) {
    data_ = area;
    std::string role;
    if (area["rna"].truthy())
        role = area["rna"].str() + "(" + core::Texts::text("level_n", area["rlv"].integer()) + ")";
    fill(*iArt, {{"txtName", area["name"]}, {"txtDesc", role}});
    if (area["rfc"].truthy())
        iIcon->setIconSrc("u" + area["rfc"].str() + area["rse"].str());
    else
        iIcon->clear();
    constexpr int normal = 1, preferred = 2, marked = 3;
    iArt->need<Clip>("mcStatus")
        ->gotoAndStop(area["pri"].truthy()         ? preferred
                      : area["sta"].integer() == 2 ? marked
                                                   : normal);
}

void ServerItem::setSelected(bool selected) { iArt->gotoAndStop(selected ? 2 : 1); }

}  // namespace ui
