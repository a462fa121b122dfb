#pragma once
#include "coe/ListView.h"
#include "coe/TabController.h"
#include "ui/Page.h"

namespace ui {

// What the player's VIP level brings and what the next one would, or what each of the ten levels does.
class VipPanel : public Page {
public:
    void refresh() override;

private:
    void onMade() override;
    void onVip(const Value& vip);
    void onPrivileges(const Value& message);
    void askLevel();

    Ref<Container> panel_, head_, own_, table_;
    Ref<coe::TabController> levels_;
    Ref<coe::ListView> current_, next_, all_;
};

}  // namespace ui
