#pragma once
#include "stage/base/Single.h"
#include "stage/display/Sprite.h"

namespace ui {

using namespace stage;

// The first screens: account, server areas and roles, over a scrolling scene. The world takes them off the stage
// when the first scene has loaded; logout and lost lines bring them back. The rooms below call it through
// core::EntryPort.
class EntryUI : public Sprite, public Single<EntryUI> {
public:
    // Each brings the entry screens back if needed.
    void doLogin(bool slide = true);
    void doRegister(bool slide = true);
    void doChooseArea(bool slide = true);
    void doSelectRole();

private:
    friend class Single<EntryUI>;
    EntryUI() = default;
};

}  // namespace ui
