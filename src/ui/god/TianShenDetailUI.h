#pragma once
#include "coe/ListView.h"
#include "coe/TabController.h"
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

// The player's gods in three groups. The one that is chosen shows in the window beside it.
class TianShenDetailUI : public Screen, public Single<TianShenDetailUI> {
public:
    // Both windows come, or both go.
    void toggle();

protected:
    void onMade() override;

private:
    friend class Single<TianShenDetailUI>;
    TianShenDetailUI() : Screen("my_god") {}
    void build() override;
    void refresh() override;
    void renew() override;
    void onHide() override { hideGod(); }
    static void hideGod();
    void onGods(const Value& gods);
    void choose();

    bool chooses_ = false;  // the first one of the next answer
    Ref<coe::TabController> tabs_;
    Ref<coe::ListView> list_;
};

}  // namespace ui
