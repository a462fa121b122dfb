#pragma once
#include "coe/UILoader.h"
#include "ui/god/gods.h"
#include "ui/rows.h"

// The rows of the gods' windows.
namespace ui {

// Of the mouse wheel, in the lists of gods, their cards and their groups.
constexpr int godListStep = 105;

// A row with a picture in its "img".
class GodRow : public ArtRow {
protected:
    const char* library() const override { return "my_god"; }
    void build(coe::ListView&) override;

    Ref<coe::UILoader> icon_;
};

// One of the player's gods.
class MainListItem : public GodRow {
    const char* symbol() const override { return "mobile_mainListItem_new"; }
    void show(const Value& god) override;
};

// A group in which gods go home.
class GuiWeiListItem : public ArtRow {
public:
    void setOpenText(const std::string& text, uint32_t color = 0xFFFFFF);

private:
    const char* symbol() const override { return "mobile_guiWeiItem"; }
    const char* library() const override { return "my_god"; }
    void show(const Value& group) override;
};

// A god who may go home; under the pointer his stars and his level show.
class SelectGodListItem : public GodRow {
    const char* symbol() const override { return "天神选择项目"; }
    void build(coe::ListView& owner) override;
    void show(const Value& god) override;
};

// Cards that can be spent on stars, and how many there are.
class GodCardsListItem : public GodRow {
    const char* symbol() const override { return "冲星头像框"; }
    void show(const Value& card) override;
};

// A god who may teach.
class GodCardsListItem2 : public GodRow {
    const char* symbol() const override { return "mobile_cardsImg"; }
    void show(const Value& god) override;
};

}  // namespace ui
