#pragma once
#include "stage/base/Single.h"
#include "ui/PanelScreen.h"

namespace ui {

// The king names a player, whom he mutes, imprisons or makes his queen.
class JinYanUI : public PanelScreen, public Single<JinYanUI> {
public:
    // What he does, see KingOrder, and how often he has done so and may.
    void setData(int type, int used, int allowed);

private:
    friend class Single<JinYanUI>;
    JinYanUI() : PanelScreen("zhenying", "禁言") {}
    void build() override;
    void refresh() override;
    void onConfirm();
    void act(int type, const std::string& name);

    int type_ = 0, used_ = 0, allowed_ = 0;
};

}  // namespace ui
