#pragma once
#include "stage/base/Single.h"
#include "ui/PanelScreen.h"

namespace ui {

// The way into the arena between the servers. Showing it is the request; nobody sees more of it than its art loading.
class EnterPkUI : public PanelScreen, public Single<EnterPkUI> {
private:
    friend class Single<EnterPkUI>;
    EnterPkUI() : PanelScreen("kuafu", "擂台") {}
    void refresh() override;
    void prompt(int request, const Value& result) override;
};

}  // namespace ui
