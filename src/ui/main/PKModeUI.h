#pragma once
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

using namespace stage;

// Whom the player may attack.
class PKModeUI : public Screen, public Single<PKModeUI> {
public:
private:
    friend class Single<PKModeUI>;
    PKModeUI() : Screen("main") {}
    void build() override;
};

}  // namespace ui
