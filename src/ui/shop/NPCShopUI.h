#pragma once
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

// What an NPC sells.
class NPCShopUI : public Screen, public Single<NPCShopUI> {
public:
    void open(const std::string& npcId, const Value& definitions);
    void onBuy(const std::string& definition, int64_t count, double price);

private:
    friend class Single<NPCShopUI>;
    NPCShopUI() : Screen("beibao") {}
    void build() override;
};

}  // namespace ui
