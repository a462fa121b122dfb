#pragma once
#include "coe/ListView.h"
#include "coe/UILoader.h"
#include "stage/base/Single.h"
#include "ui/PanelScreen.h"

namespace ui {

// Gods go home in twelve groups, which strengthen the player when they are complete.
class TianShenGuiWei : public PanelScreen, public Single<TianShenGuiWei> {
protected:
    void onMade() override;

private:
    friend class Single<TianShenGuiWei>;
    TianShenGuiWei() : PanelScreen("my_god", "mobile_guiWeiPanel") {}
    void build() override;
    void refresh() override;
    void onHide() override;
    void onLineLost() override { coverGod(false); }

    void view();
    void onGroups(const Value& homed);
    void showGroup(const Value& homed);
    void chooseGod(const std::string& kind);
    void onGods(const Value& gods);
    void goHome(const std::string& god);
    // The god's window waits along while this one is new.
    void coverGod(bool cover);

    struct Slot {
        Container* clip;
        Ref<coe::UILoader> picture;
        std::string kind = {};
    };
    std::vector<Slot> slots_;
    Ref<coe::ListView> list_;
    std::string shown_;          // the group in view
    std::string home_, chosen_;  // where the player wants a god, and of which kind
    bool covers_ = false;
};

}  // namespace ui
