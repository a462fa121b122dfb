#pragma once
#include "coe/Form.h"
#include "coe/TabController.h"
#include "ui/Screen.h"
#include "ui/bag/ItemTypeTabs.h"
#include "ui/items.h"

namespace ui {

// A player's stall: what stands there for sale, by kinds and pages.
class StallUI : public Screen {
protected:
    StallUI(const std::string& style, tooltip::OpenType actions)
        : Screen("beibao", true, style), atTheRight_(style == STYLE_RIGHT), actions_(actions) {}
    void onMade() override;
    void build() override;
    void refresh() override;
    bool isMyAnswer(int message, const Value& list) override;

    virtual std::string ownerId() const = 0;
    // Puts what stands above the pages into the form.
    virtual void addHeading(coe::Form& form) = 0;
    virtual void onList(const Value& list);
    virtual void onTypeChosen() { update(); }
    // What the result of a refused list leads to.
    virtual void onRefused() {}
    void choosePage(int page);

    Ref<coe::Form> iForm;
    Ref<tooltip::CellSprite> cells_;
    Ref<ItemTypeTabs> types_;

private:
    const bool atTheRight_;
    const tooltip::OpenType actions_;
    Ref<coe::TabController> pages_;
};

}  // namespace ui
