#pragma once
#include <vector>

#include "coe/TabController.h"
#include "stage/base/Single.h"
#include "ui/Screen.h"
#include "ui/play/BotSettings.h"
#include "ui/play/BotTargets.h"

namespace ui {

// Where auto-play is set up and started. The servers keep the scheme, and do what it says of healing, reviving,
// repairing and picking up; whom to fight and how is for mv::Bot.
class BotSetupUI : public Screen, public Single<BotSetupUI> {
private:
    friend class Single<BotSetupUI>;
    BotSetupUI() : Screen("guajiui") {}
    void onMade() override;
    void build() override;
    void refresh() override;
    Ref<Container> makePage(const char* symbol);

    void onScheme(const Value& answer);
    void showSettings();
    void onSceneLoaded();
    void start();

    Ref<coe::TabController> tabs_;
    Ref<BotTargets> targets_;
    std::vector<Ref<BotSettings>> settings_;
    // The settings change it in place; what this client does not know of goes back as it came.
    Ref<Record> scheme_ = make<Record>();
    Value manaItems_;
    bool upToDate_ = false;  // the scheme has come since the window was opened
};

}  // namespace ui
