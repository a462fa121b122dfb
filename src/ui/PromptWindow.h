#pragma once
#include "coe/Form.h"
#include "coe/Window.h"

namespace ui {

using namespace stage;

// What the modal message dialogs have in common: a seal at the left, and a form beside it that gives the size.
class PromptWindow : public coe::Window {
public:
    PromptWindow() : Window(false) {}

protected:
    void onMade() override;
    // To be called when the form was filled or changed.
    void fitToForm();
    // Of the main text, in pixels.
    static int textWidth();

    Ref<coe::Form> iForm;

private:
    Ref<DisplayObject> background_, icon_;
};

}  // namespace ui
