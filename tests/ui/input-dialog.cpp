/*
 * Checks when an InputDialog calls its handler, where it takes its size from and what it keeps for
 * its caller. The fixture makes the dialog with nothing but a title; fill() adds the inputs and
 * actions, and show() lays the window out. The handler notes each name that it gets, so names
 * tells how often it ran and with what.
 */
#include "ui/InputDialog.h"

#include <gtest/gtest.h>

#include "core/Texts.h"
#include "support/Toolkit.h"

using namespace stage;
using coe::Form;

namespace {

struct Dialog : test::Toolkit {
    explicit Dialog(int width = 1280, int height = 720) : Toolkit(width, height) {
        core::Texts::init();
        dialog = make<ui::InputDialog>();
        dialog->setTitle("宠物改名");
    }
    void fill() {
        // Without INPUT_ALLOW_EMPTY the name is required, and OK does not reach the handler while
        // it is empty; the motto may stay empty.
        dialog->form()->addCapAligned("名称")->addInput("name", 240);
        dialog->form()->newLine();
        dialog->form()->addCapAligned("口号")->addInput("motto", 240, "", 0, Align::left, Form::INPUT_ALLOW_EMPTY);
        dialog->addDefaultActions({game.get(), "ok", [this] { names.push_back(dialog->form()->getText("name")); }});
    }
    void tap(const char* button) { TestStage::tap(dialog->form()->getItemDisplayObject(button)); }

    Ref<ui::InputDialog> dialog;
    std::vector<std::string> names;
};

}  // namespace

TEST(InputDialog, asksForWhatIsRequired) {
    Dialog test;
    test.fill();
    test.dialog->show();
    test.save("input-dialog");
    test.tap("btnOk");
    EXPECT_TRUE(test.names.empty()) << "the name is missing";
    test.save("input-dialog-prompt");
    test.tap("name");
    test.type("小白");
    test.tap("btnOk");
    test.tap("btnOk");
    EXPECT_EQ(test.names, (std::vector<std::string>{"小白", "小白"}));
    EXPECT_TRUE(test.dialog->isShowing()) << "the handler hides it";
    test.tap("btnCancel");
    EXPECT_FALSE(test.dialog->isShowing());
    EXPECT_EQ(test.names.size(), 2u);
}

TEST(InputDialog, takesItsSizeFromTheForm) {
    Dialog test;
    test.dialog->show();
    // The form has no items yet, so the dialog falls back on 200 by 80.
    EXPECT_EQ(test.dialog->getWidth(), 200);
    EXPECT_EQ(test.dialog->getHeight(), 80);
    test.fill();
    // The size is taken when the window is shown, so it is hidden and shown again after the form
    // has grown.
    test.dialog->hide();
    test.dialog->show();
    // The frame adds 8 to the width of the form and 35 to its height.
    EXPECT_EQ(test.dialog->getWidth(), test.dialog->form()->formWidth() + 8);
    EXPECT_EQ(test.dialog->getHeight(), test.dialog->form()->formHeight() + 35);
    EXPECT_NEAR(test.dialog->x(), (1280 - test.dialog->getWidth()) / 2, 1);
}

TEST(InputDialog, keepsWhatTheHandlerNeeds) {
    Dialog test;
    test.dialog->setUserData("role", 12);
    EXPECT_EQ(test.dialog->getUserData("role").integer(), 12);
    EXPECT_EQ(test.dialog->removeUserData("role").integer(), 12);
    EXPECT_FALSE(test.dialog->getUserData("role").truthy());
}

TEST(InputDialog, looksRightOnSmallScreens) {
    Dialog test(480, 320);
    test.fill();
    test.dialog->show();
    test.save("input-dialog_480x320");
    test.type("小白");  // the first input has the keyboard
    test.tap("btnOk");
    EXPECT_EQ(test.names.size(), 1u);
}
