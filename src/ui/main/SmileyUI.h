#pragma once
#include "coe/PopupWindow.h"
#include "stage/base/Single.h"

namespace ui {

using namespace stage;

// The smileys to choose from. A tap on one writes its code into the text input.
class SmileyUI : public coe::PopupWindow, public Single<SmileyUI> {
public:
    Ref<TextField> input;

private:
    friend class Single<SmileyUI>;
    SmileyUI() = default;
    void onMade() override;
    void onPress(PointerEvent& event);
    void onRelease();
    void insert(const std::string& code);

    Ref<DisplayObject> highlight_;
    Ref<Clip> pressed_;
};

}  // namespace ui
