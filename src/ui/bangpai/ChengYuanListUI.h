#pragma once
#include <string>

#include "coe/AutoFitButton.h"
#include "coe/GridView.h"
#include "stage/base/Single.h"
#include "ui/Pager.h"
#include "ui/Screen.h"

namespace ui {

// The members of a clan of the directory, which the player can join or leave here.
class ChengYuanListUI : public Screen, public Single<ChengYuanListUI> {
public:
    void open(const std::string& clan, int members);

protected:
    void onMade() override;

private:
    friend class Single<ChengYuanListUI>;
    ChengYuanListUI() : Screen("bang_pai", false) {}
    void build() override;
    void refresh() override;
    void askPage();
    void onMembers(const Value& answer);
    void showButton();
    void joinOrLeave();

    std::string clan_;
    int count_ = 0;
    Ref<Container> panel_;
    Ref<coe::GridView> table_;
    Ref<Pager> pager_;
    Ref<coe::AutoFitButton> button_;
};

}  // namespace ui
