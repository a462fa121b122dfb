/*
 * Sets up enough of the game's interface to try its windows: ports, texts, configuration and asset
 * libraries first, then the layers of the screen, then the windows. Each sample window is stored
 * with a caption and a slot and gets a button; a click looks the caption up and shows the window
 * in its slot. The rename dialog is made separately and kept in question_.
 */
#include "Toolkit.h"

#include "Page.h"
#include "coe/CoeConfig.h"
#include "coe/Form.h"
#include "coe/WindowManager.h"
#include "core/EventConfig.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "stage/display/Stage.h"
#include "support/Folders.h"
#include "tooltip/TooltipManager.h"
#include "ui/InputDialog.h"

namespace gallery {

using coe::CoeConfig, coe::Window;

const std::vector<std::string>& Toolkit::sizes() {
    static const std::vector<std::string> all = {"480x320", "800x480", "960x540", "960x640", "1080x720", "1280x720"};
    return all;
}

int Toolkit::screenWidth() { return Stage::inst().stageWidth(); }
int Toolkit::screenHeight() { return Stage::inst().stageHeight(); }

// Gives the icon's file in the build folder; the second argument makes no difference here.
std::string Toolkit::address(const std::string& id, bool) {
    return "file:" + test::built() + "/res/icon/item/" + id + ".art";
}

void Toolkit::onMade() {
    Sprite::onMade();
    GamePort::set(this);
    IconPort::set(this);
    core::Texts::init();
    CoeConfig::init();
    // The libraries are registered before the first window is made below.
    for (const char* name : {"coe", "win_frame", "qie_tu", "ui_common", "smiley", "vip_icon", "nation"})
        core::SwfLib::onLibLoaded(name, library(name));
    auto ground = make<Sprite>();
    // Painted once at the stage's present size; it isn't redrawn here if the stage changes later.
    ground->graphics().fill(0x2B4A45).rect(0, 0, screenWidth(), screenHeight()).endFill();
    add(ground);
    add(&coe::WindowManager::inst());
    tooltip::TooltipManager::inst();

    makeQuestion();
    addOpener("表单", Window::LEFT, makeForm());
    addOpener("文字", Window::LEFT, makeTexts());
    addOpener("列表", Window::RIGHT, makeLists());
    addOpener("控件", Window::RIGHT, makeControls());
    addOpener("表格", Window::AT_ONCE, makeTable());
}

// A column of buttons in the middle of the screen.
void Toolkit::addOpener(const std::string& caption, int slot, Ref<Window> window) {
    auto button = make<coe::AutoFitButton>();
    button->setText(caption);
    const double step = coe::AutoFitButton::getButtonHeight() * 1.3;
    // Uses the number of openers already stored, so the new one must be added after this. With a
    // step of 39 the first button stands at 39 and the second at 78.
    button->setPosition(int(screenWidth() - button->width()) / 2, int(step * (double(openers_.size()) + 1)));
    // Only the caption is captured and the window is looked up at the click, so the listener can
    // be set before the opener is stored.
    button->listen(core::EventConfig::CLICK, {button.get(), "open", [this, caption](Event&) { open(caption); }});
    // Index 1 is just above the ground and below the window manager, so windows cover the buttons.
    addAt(button, 1);
    if (slot != Window::AT_ONCE) window->setDefaultXY(slot - 1);
    // Moves the window away, so it must come after its last use above.
    openers_.push_back({caption, slot, std::move(window)});
}

void Toolkit::open(const std::string& caption) {
    // The caption is the key: an unknown one does nothing, and two openers with the same caption
    // would both show.
    for (const Opener& opener : openers_)
        if (opener.caption == caption) opener.window->show(opener.slot);
}

void Toolkit::makeQuestion() {
    question_ = make<ui::InputDialog>();
    question_->setTitle("给宠物改名");
    question_->setModal(true);
    coe::Form* form = question_->form();
    form->addCapAligned("新名")->addInput("name", 9 * CoeConfig::SMALL_FONT_SIZE);
    form->newLine();
    form->addCapAligned("花费")->addText("", {}, "20 元宝", 0xFFCC00);
    // The callback holds a plain pointer and doesn't own the dialog; question_ is what keeps it
    // alive.
    question_->addDefaultActions({question_.get(), "ok", [dialog = question_.get()] { dialog->hide(); }});
}

}  // namespace gallery
