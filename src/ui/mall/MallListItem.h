#pragma once
#include "coe/UILoader.h"
#include "ui/rows.h"

namespace ui {

// One of the goods. A tap on it opens the tip in which one buys.
class MallListItem : public ArtRow {
    const char* symbol() const override { return "商城物品项目"; }
    const char* library() const override { return "mall"; }
    void build(coe::ListView& owner) override;
    void show(const Value& goods) override;

    Ref<coe::UILoader> icon_;
};

}  // namespace ui
