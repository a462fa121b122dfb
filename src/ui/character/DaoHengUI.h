#pragma once
#include "coe/ItemEvent.h"
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace coe {
class GridView;
}

namespace ui {

// What the player or a pet cultivates: four meridians, and the formulas that they strengthen.
class DaoHengUI : public Screen, public Single<DaoHengUI> {
public:
    enum Owner { PLAYER, PET };
    void open(Owner owner, const std::string& petId = {});

private:
    friend class Single<DaoHengUI>;
    DaoHengUI();
    ~DaoHengUI() override;
    void onMade() override;
    void build() override;
    void refresh() override;
    void renew() override { refresh(); }

    void onInfo(const Value& info);
    void fillTable();
    void showSelected();
    void onRowTapped(coe::ItemEvent& event);
    void onRaise(int track);
    // The formulas of the owner, in the order of the table.
    std::vector<std::string> formulas() const;
    Value progressOf(const std::string& formula) const;

    Owner owner_ = PLAYER;
    std::string petId_;
    Value info_;
    Ref<Container> panel_;
    Ref<coe::GridView> table_;
};

}  // namespace ui
