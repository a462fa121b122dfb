#pragma once
#include <queue>

#include "coe/Form.h"
#include "stage/base/Single.h"
#include "tooltip/CellSprite.h"
#include "ui/Screen.h"

namespace ui {

// What an NPC sells. One buys in the tip of an item.
class NPCShopUI : public Screen, public Single<NPCShopUI> {
public:
    // The goods by their definitions.
    void open(const std::string& npcId, const Value& definitions);
    void onBuy(const std::string& definition, int64_t count, double price);
    // The picture of an item, for pointers; null for none.
    DisplayObject* getGrid(const std::string& definition);

protected:
    void onMade() override;

private:
    friend class Single<NPCShopUI>;
    NPCShopUI() : Screen("beibao", false) {}
    void build() override;
    void refresh() override;
    void renew() override;
    void showMoney() { iForm->setText("money", money_); }

    std::string npcId_, money_;
    Value goods_;
    Ref<coe::Form> iForm;
    Ref<tooltip::CellSprite> cells_;
};

}  // namespace ui
