#pragma once
#include "coe/Form.h"
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

// Gives money to a player, or with TO_NPC to an NPC.
class GiveMoneyUI : public Screen, public Single<GiveMoneyUI> {
public:
    static constexpr int TO_USER = 0, TO_NPC = 1;

    void open(const std::string& id, const std::string& name, int kind = TO_USER);

private:
    friend class Single<GiveMoneyUI>;
    GiveMoneyUI() : Screen("ui_common", true, STYLE_RIGHT) {}
    void build() override;
    void refresh() override;
    void renew() override;
    void give();

    std::string receiverId_, receiverName_;
    int kind_ = TO_USER;
    Ref<coe::Form> iForm;
};

}  // namespace ui
