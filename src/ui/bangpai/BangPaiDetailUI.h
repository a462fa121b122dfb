#pragma once
#include "coe/TabController.h"
#include "stage/base/Single.h"
#include "ui/Screen.h"
#include "ui/bangpai/LogsPage.h"
#include "ui/bangpai/MembersPage.h"
#include "ui/bangpai/RequestsPage.h"
#include "ui/bangpai/WelfarePage.h"

namespace ui {

// What goes on in the player's clan. It opens beside the social window, whose clan page gives it each record of the
// clan.
class BangPaiDetailUI : public Screen, public Single<BangPaiDetailUI> {
public:
    void getData(const Value& clan);

protected:
    void onMade() override;

private:
    enum Tab { MEMBERS, WELFARE, LOGS, ACTIVITIES, REQUESTS };

    friend class Single<BangPaiDetailUI>;
    BangPaiDetailUI() : Screen("bang_pai", true, STYLE_RIGHT) {}
    void build() override;
    void refresh() override;
    void refreshTab();

    Value clan_;
    Ref<coe::TabController> tabs_;
    Ref<MembersPage> members_;
    Ref<WelfarePage> welfare_;
    Ref<LogsPage> logs_;
    Ref<RequestsPage> requests_;
};

}  // namespace ui
