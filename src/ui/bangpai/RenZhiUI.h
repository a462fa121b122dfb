#pragma once
#include "coe/ComboBox.h"
#include "stage/base/Single.h"
#include "ui/PanelScreen.h"
#include "ui/bangpai/clan.h"

namespace ui {

// Gives a member of the clan a post.
class RenZhiUI : public PanelScreen, public Single<RenZhiUI> {
public:
    // The member has `id` and `na`; the post is that of the player, who can give the lower ones.
    void setData(const Value& member, ClanPost post);

private:
    friend class Single<RenZhiUI>;
    RenZhiUI() : PanelScreen("bang_pai", "ren_zhiUI") {}
    void build() override;
    void refresh() override;
    void appoint();

    Value member_;
    ClanPost post_ = CLAN_MEMBER;
    Ref<coe::ComboBox> posts_;
};

}  // namespace ui
