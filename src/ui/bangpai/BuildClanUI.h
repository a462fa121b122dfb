/*
 * One shared window for a name and a tenet: typing switches its button, and a granted request
 * closes it.
 */
#pragma once
#include "stage/base/Single.h"
#include "ui/PanelScreen.h"

namespace ui {

// Founds a clan.
class BuildClanUI : public PanelScreen, public Single<BuildClanUI> {
private:
    friend class Single<BuildClanUI>;
    BuildClanUI() : PanelScreen("bang_pai", "build_clanUI") {}
    void build() override;
    void refresh() override;
    void onTyped();
    void onFounded(const Value& result);
};

}  // namespace ui
