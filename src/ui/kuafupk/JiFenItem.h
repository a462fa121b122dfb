#pragma once
#include "coe/UILoader.h"
#include "ui/rows.h"

namespace ui {

// A prize of the arena and what it costs. The window gives the list the function that takes one, as its user data
// "getPrize".
class JiFenItem : public ArtRow {
public:
    using GetPrize = Delegate<void(const std::string& id)>;

private:
    const char* symbol() const override { return "奖品item"; }
    const char* library() const override { return "kuafu"; }
    void build(coe::ListView& owner) override;
    void show(const Value& prize) override;
    void setSelected(bool) override {}

    Ref<coe::UILoader> icon_;
};

}  // namespace ui
