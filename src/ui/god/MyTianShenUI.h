#pragma once
#include "coe/DragDropEvent.h"
#include "coe/TabController.h"
#include "coe/UILoader.h"
#include "stage/base/Single.h"
#include "ui/Screen.h"
#include "ui/god/GodSkills.h"

namespace ui {

// One of the player's gods, and all that can be done with him.
class MyTianShenUI : public Screen, public Single<MyTianShenUI> {
public:
    // Until one is chosen, the window shows whom the server names, and only looks.
    void setSelectGod(const Value& god);

protected:
    void onMade() override;

private:
    friend class Single<MyTianShenUI>;
    MyTianShenUI() : Screen("my_god", true, STYLE_RIGHT) {}
    void build() override;
    void refresh() override;
    void renew() override { refresh(); }
    bool isMyAnswer(int message, const Value& data) override;
    void prompt(int request, const Value& result) override;

    void forget();  // he is gone
    void onGod(const Value& god);
    void onGods(const Value& gods);
    void showGod();
    void onSkills(const Value& list);

    void onTapped(const char* button, void (MyTianShenUI::*act)());
    void changeStatus(int status);
    void onStatusChanged(const Value& result);
    void fight();
    void possess();
    void dismiss();
    void onDismissed(const std::string& god, const Value& result);
    void raiseLevel();
    void onItemsCounted(const Value& counts);
    void raiseStars();
    void spar();
    void onDropped(coe::DragDropEvent& event);

    std::string selected_;  // by its rid
    Value god_;
    std::string skilled_;   // whose skills are shown
    std::string learning_;  // for whom the player wants to use an item
    Ref<Container> info_, attributes_, skillsPage_;
    Ref<coe::TabController> tabs_;
    Ref<coe::UILoader> picture_;
    Ref<GodSkills> skills_;
};

}  // namespace ui
