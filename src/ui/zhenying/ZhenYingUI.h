#pragma once
#include <array>
#include <string>

#include "coe/TabController.h"
#include "stage/base/Single.h"
#include "ui/PanelScreen.h"

namespace ui {

class KingWar;

// The player's own camp: who holds its nine offices, and on a second page the war for its crown.
class ZhenYingUI : public PanelScreen, public Single<ZhenYingUI> {
public:
    // Something about the camp has changed. What it says goes to the king's tools, too, so it asks even when hidden.
    void refreshGuanZhi();
    // What a king orders from other players' menus.
    void order(int operation, const std::string& userId);

private:
    friend class Single<ZhenYingUI>;
    struct Holder {
        std::string id, name;
    };
    static constexpr int offices = 9;

    ZhenYingUI();
    ~ZhenYingUI() override;
    void onMade() override;
    void build() override;
    void refresh() override;
    void buildOfficers();
    void askForNation(bool covered);
    void onNation(const Value& nation);
    void onRecall();
    void giveToKing() const;

    Container* officers_ = nullptr;  // the first page
    Ref<coe::TabController> pages_;
    Ref<KingWar> war_;
    Value iInfo;  // the camp as the server told it last
    std::array<Holder, offices> holders_;
};

}  // namespace ui
