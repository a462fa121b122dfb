#pragma once
#include "stage/base/Single.h"
#include "stage/display/Sprite.h"
#include "stage/text/TextField.h"

namespace ui {

using namespace stage;

// Text that rises and fades: what came of a request. A new one takes the place of the one that still rises.
class TempMsgBox : public Sprite, public Single<TempMsgBox> {
public:
    // With markup; red or white.
    void open(const std::string& text, bool red);

private:
    friend class Single<TempMsgBox>;
    TempMsgBox() = default;
    void onMade() override;
    void rise();

    Ref<TextField> text_;
};

}  // namespace ui
