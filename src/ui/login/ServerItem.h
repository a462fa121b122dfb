#pragma once
#include "coe/UILoader.h"
#include "ui/rows.h"

namespace ui {

// A server area in the list: its name, how it is doing, and the player's role there.
class ServerItem : public ArtRow {
private:
    const char* symbol() const override { return "mobile分区条目"; }
    const char* library() const override { return "account"; }
    void build(coe::ListView& owner) override;
    void show(const Value& area) override;

    Ref<coe::UILoader> icon_;
};

}  // namespace ui
