#pragma once
#include <string>
#include <vector>

#include "coe/WindowManager.h"
#include "coe/ports/IconPort.h"
#include "core/ports/GamePort.h"
#include "ui/InputDialog.h"

namespace gallery {

using namespace stage;

// A screen of the game on which every control of the toolkit is in use. The class of the screen follows
// from the size of the stage and is chosen once, so each class takes a run of its own.
class Toolkit : public Sprite, core::GamePort, coe::IconPort {
public:
    // The sizes for which it is shown, such as "960x640".
    static const std::vector<std::string>& sizes();

    // Opens windows by the captions of the screen's buttons.
    void open(const std::string& caption);
    coe::Form* form() const { return form_.get(); }

protected:
    void onMade() override;

private:
    int screenWidth() override;
    int screenHeight() override;
    Container* root() override { return this; }
    std::string address(const std::string& id, bool big) override;

    void addOpener(const std::string& caption, int slot, Ref<coe::Window> window);
    Ref<coe::Window> makeForm();
    Ref<coe::Window> makeLists();
    Ref<coe::Window> makeTable();
    Ref<coe::Window> makeTexts();
    Ref<coe::Window> makeControls();
    void makeQuestion();

    struct Opener {
        std::string caption;
        int slot;
        Ref<coe::Window> window;
    };
    std::vector<Opener> openers_;
    Ref<coe::Form> form_;  // of the first window
    Ref<ui::InputDialog> question_;
};

}  // namespace gallery
