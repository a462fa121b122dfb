#pragma once
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

// The player's own character.
class MyInfoUI : public Screen, public Single<MyInfoUI> {
private:
    friend class Single<MyInfoUI>;
    MyInfoUI() : Screen("myinfoui") {}
    void build() override;
};

}  // namespace ui
