#pragma once
#include "stage/base/Single.h"
#include "stage/display/Sprite.h"

namespace ui {

using namespace stage;

// Text that rises and fades.
class TempMsgBox : public Sprite, public Single<TempMsgBox> {
public:
    // With markup; red or white.
    void open(const std::string& text, bool red);

private:
    friend class Single<TempMsgBox>;
    TempMsgBox() = default;
};

}  // namespace ui
