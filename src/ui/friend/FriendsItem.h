#pragma once
#include "coe/UILoader.h"
#include "ui/rows.h"

namespace ui {

// A player in a list of the social window: his face, his name, green while he is online, and a line about him.
class FriendsItem : public ArtRow {
private:
    const char* symbol() const override { return "mobile好友item"; }
    const char* library() const override { return "snsui"; }
    void build(coe::ListView& owner) override;
    void show(const Value& user) override;

    Ref<coe::UILoader> portrait_;
};

}  // namespace ui
