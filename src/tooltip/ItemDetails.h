#pragma once
#include "coe/Form.h"
#include "coe/Label.h"
#include "coe/StarSprite.h"
#include "coe/UISprite.h"
#include "tooltip/CellSprite.h"
#include "tooltip/ItemFacts.h"

namespace tooltip {

// How wide tips are on the present class of screens.
int tipWidth();
int itemPanelWidth();
// A form without boxes around its lines.
void makePlain(coe::Form& form);

// The texts about an item, line by line: EquipDetails for weapons and armour, ThingDetails for all else.
class ItemDetails : public coe::Form {
public:
    // Replaces all that is shown.
    virtual void fill(const ItemFacts& item) = 0;
    // Where the line under the name ends, below which the icon stands.
    double top() const;

protected:
    void onMade() override;
    void addName();
    void addDescription();
    void addSeparator(const std::string& name, Align align = Align::center);
    void addBlock(const std::string& name, uint32_t color);
    // A block of lines, and the lines that belong to it, which are hidden when it is empty.
    void fillBlock(const std::string& name, const std::string& text, std::initializer_list<const char*> others,
                   bool markup = false);

    const int width_ = itemPanelWidth() - 20;
};

class EquipDetails : public ItemDetails {
public:
    void fill(const ItemFacts& item) override;

protected:
    void onMade() override;

private:
    void addValue(const char* caption, const std::string& name,
                  uint32_t captionColor = coe::CoeConfig::FORM_CAPTION_COLOR);
    void fillNeeds(const ItemFacts& item);
    void fillSockets(const ItemFacts& item);

    Ref<coe::StarSprite> stars_;
    Ref<Clip> sockets_;
    Ref<DisplayObject> wornSign_;
};

class ThingDetails : public ItemDetails {
public:
    void fill(const ItemFacts& item) override;

protected:
    void onMade() override;

private:
    Ref<coe::UISprite> room_;
};

// Icon, price and whether one can trade it: at the right, over the texts.
class ItemCorner : public Sprite {
public:
    static int cornerHeight();
    void fill(const ItemFacts& item);

protected:
    void onMade() override;

private:
    Ref<CellSprite> icon_;
    Ref<coe::Label> price_, bound_;
};

}  // namespace tooltip
