#include <gtest/gtest.h>
#include "tests/coe/Toolkit.h"
#include "coe/Form.h"
#include "coe/TabPanel.h"
#include "ui/nation/RadioButton.h"
using namespace coe;
static void scene(int w, int h, const char* name) {
    test::Toolkit test(w, h, {"nation"});
    auto form = make<Form>();
    for (const char* t : {"寄", "确定", "三个字", "四个字的", "六个字的按钮", "八个字的长长按钮"}) form->addButton("", t);
    form->newLine();
    for (const char* t : {"寄", "四个字的", "八个字的长长按钮"}) form->addButton("", t, Align::left, Form::LARGE_FONT);
    form->addButton("off", "不可用")->setEnabled(false);
    form->addButton("down", "按下");
    form->newLine();
    form->addCheckBox("a", 100, "未选"); form->addCheckBox("b", 100, "已选", true); form->addCheckBox("c", 100, "禁用", true)->setEnabled(false);
    form->addComboBox("d", 120, {"禁用"}); form->setEnabled("d", false);
    form->addInput("e", 120, "禁用"); form->setEnabled("e", false);
    form->newLine();
    form->addCapAligned("密码")->addInput("p", 160, "secret", 0, Align::left, Form::INPUT_PASSWORD);
    form->addInput("e2", 120, "只读gjy", 0, Align::center, Form::INPUT_READONLY);
    form->newLine();
    form->addText("m", w / 2, "多行文字会在这里换行，并且向下增长；这是一个比较长的说明，用来看行距是否合适。", 0xFFE0A0, Align::left, Form::MULTILINE_TEXT);
    form->updateLayout();
    test.game->add(form);
    auto tabs = make<TabPanel>();
    for (const char* t : {"场景", "世界地图"}) tabs->addTab(t);
    tabs->setSelectedIndex(1);
    tabs->setPosition(10, form->formHeight() + 5);
    test.game->add(tabs);
    auto radio = make<ui::RadioButton>(std::vector<ui::RadioButton::Row>{{"天宫", w * .3, form->formHeight() + 10.}, {"地府", w * .5, form->formHeight() + 10.}});
    test.game->add(radio);
    test.frames(3);
    test.press(form->getItemDisplayObject("down"));
    test.frames(2);
    test.save(std::string("states_") + name);
}
TEST(Scratch, A1280) { scene(1280, 720, "1280"); }
TEST(Scratch, A480) { scene(480, 320, "480"); }
