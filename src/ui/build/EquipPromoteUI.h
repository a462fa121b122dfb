#pragma once
#include "coe/ListView.h"
#include "coe/MobileCheckBoxCtrl.h"
#include "coe/StarSprite.h"
#include "coe/TabController.h"
#include "stage/base/Single.h"
#include "tooltip/CellSprite.h"
#include "ui/Screen.h"

namespace ui {

// The forge: a piece of equipment gets stars, a better quality or other attributes; what it has is drawn out into a
// material, or such a material is melted into it. The server decides every outcome.
class EquipPromoteUI : public Screen, public Single<EquipPromoteUI> {
public:
    void open(const Value& equipment);

protected:
    void onMade() override;

private:
    friend class Single<EquipPromoteUI>;
    EquipPromoteUI() : Screen("build_equip") {}
    void build() override;
    void refresh() override;
    bool isMyAnswer(int, const Value& details) override { return !rid().empty() && details["rid"].view() == rid(); }

    enum Work { STARS, QUALITY, WASHING, REFINING, SMELTING, WORKS };
    std::string_view rid() const { return item_["rid"].view(); }
    void addPanel(Work work);
    void addButton(Work work);
    void showWork();
    void onDetails(const Value& details);
    void showDetails();
    void showPiece();
    void showStars();
    void showQuality();
    void showAttributes();
    void doWork(Work work);
    void onWorked(Work work, const Value& result);
    void lockAttribute(const std::string& key);
    void onLocked(const Value& result);
    void chooseMaterial();
    void setMaterial(const std::string& rid);

    Value item_ = makeRecord({});
    Ref<Record> details_ = make<Record>();  // what the server said last of the item
    std::string material_;
    Ref<coe::TabController> tabs_;
    Ref<Container> panels_[WORKS];
    Ref<tooltip::CellSprite> cells_[WORKS], materialCell_;
    Ref<coe::MobileCheckBoxCtrl> checks_[WORKS];
    Ref<coe::StarSprite> stars_;
    Ref<coe::ListView> attributes_;
};

}  // namespace ui
