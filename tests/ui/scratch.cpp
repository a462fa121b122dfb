/*
 * Lays out a form, a long chat text and a row of tabs on one screen and saves it twice, at five
 * screen sizes. There are no expectations, so a test shows its result only through what is saved.
 * One function builds everything, and the tests differ in the size and in the name of the saved
 * scenes. The layout of the form has to be updated before the window takes its size from it.
 */
#include <gtest/gtest.h>
#include "tests/coe/Toolkit.h"
#include "coe/Form.h"
#include "coe/RichTextArea.h"
#include "coe/TabPanel.h"
#include "coe/TabController.h"
#include "coe/Window.h"
#include "ui/main/SmileyFactory.h"
#include "ui/main/VipIconFactory.h"
#include "game/utils/UtilsStr.h"
using namespace coe;
// The name goes into both saved files, so each call needs one of its own.
static void scene(int w, int h, const char* name) {
    test::Toolkit test(w, h, {"smiley", "vip_icon"});
    auto win = make<Window>();
    win->setTitle("表单"); win->setTitleVisible(true);
    auto form = make<Form>();
    form->addCapAligned("名称")->addInput("name", 200, "青云子");
    form->newLine();
    form->addCapAligned("数量")->addNumberInput("count", "12", 99);
    form->newLine();
    form->addCapAligned("帮派职位")->addComboBox("job", 160, {"长老", "护法", "帮众"}, 1);
    form->br();
    form->addCapAligned("公告")->addInput("say", 200, "今晚八点帮派战，请大家准时参加。", 2);
    form->newLine(false);
    form->addCheckBox("keep", 100, "记住密码", true);
    form->addText("more", {}, "查看说明", 0xFFE080, Align::left, Form::URL_TEXT);
    form->newLine();
    form->addText("long", "*", "居中的文字", {}, Align::center);
    form->newLine();
    form->addButton("b1", "寄"); form->addButton("b2", "四字按钮"); form->addButton("b3", "关", Align::right);
    form->addActionButton("ok", "确定");
    form->addActionButton("no", "取消")->setEnabled(false);
    form->updateLayout();
    win->setSizeForContent(form->formWidth(), form->formHeight());
    win->contentPane()->add(form);
    win->setXY(5, 5);
    win->show();
    // Comes after show, when the form and its field are already on the stage.
    form->promptInput(form->getItemDisplayObject("say"));
    auto win2 = make<Window>(true, "right");
    auto area = make<RichTextArea>();
    area->addObjectFactory(make<ui::SmileyFactory>());
    area->addObjectFactory(make<ui::VipIconFactory>());
    // The chat takes half the width and 62% of the height, so it scales with the screen while its
    // text does not. At 1280 by 720 that is 640 by 446.4.
    double aw = w * 0.5, ah = h * 0.62;
    area->setWidth(aw); area->setHeight(ah);
    area->setBackground(true);
    area->textField()->ALinkFormat = {{.color = 0x7FE0FF, .underline = true}};
    area->textField()->setDefaultTextFormat({.font = CoeConfig::DEFAULT_FONT, .size = CoeConfig::SMALL_FONT_SIZE, .color = 0xFFFFFF, .leading = 2});
    const char* codes[] = {"kun","se","zj","kel","lh","jiong","fn","hanx","cy","shou","tp","shuai","dh","liang","ll","tx","xia","yiw","hx","zan","mg","xin","qiao","bs","niu","gz","yun","jk","wy","bq"};
    bool small = CoeConfig::RES_SUFFIX == "_480x320";
    std::string vs = small ? " width='30' height='20'" : " width='40' height='27'";
    for (int i = 0; i < 40; ++i) {
        // Every third message has an icon, numbered from 1: message 0 has 1, message 3 has 2 and
        // message 39 has 14.
        std::string vip = i % 3 == 0 ? "<img src='vip:" + std::to_string(i / 3 + 1) + "'" + vs + "/>" : "";
        // Three codes from the table of 30 go into each message. For message 5 they are the
        // entries 5, 8 and 16: jiong, cy and xia. With 40 messages the first place runs through
        // the whole table. No space ends a code: Chinese text, a slash or a question mark follows
        // at once.
        std::string say = ui::SmileyFactory::parseSmiley(std::string("大家好/") + codes[i % 30] + "今天去哪里打怪/" + codes[(i * 7 + 3) % 30] + "/" + codes[(i + 11) % 30] + "？一起来吧");
        area->appendHtmlText("<font color='#FFE080'>[世界]</font>" + vip + "<a href='event:menu " + std::to_string(i) + "'>玩家" + std::to_string(i) + "</a>：" + say + "\n");
    }
    // The link is long so that it has to break across lines, and it follows a stretch of text with
    // its own background.
    area->appendHtmlText("背景<font backgroundColor='#7A2A1A'>红底白字 background</font>完，<a href='https://a.b'>一个很长很长的链接会换行一个很长很长的链接会换行</a>。\n");
    // Boxes and fields stand in the middle of sentences here, so lines of differing height come
    // one after another.
    area->appendHtmlText("选择<combo id='c' items='低于10%|低于20%' width='130'/>时使用，数量<textfield width='60' value='128'/>个，图<img src='' width='40' height='40'/>后\n下一行文字<combo items='甲|乙'/>再来\n末行 gjpq");
    win2->setSizeForContent(aw, ah);
    win2->contentPane()->add(area);
    // Leaves 30 free at the right edge: at 1280 the window begins at 1280 - 640 - 30 = 610.
    win2->setXY(w - aw - 30, h*0.2);
    win2->show();
    auto tabs = make<TabPanel>();
    tabs->addTab("场景"); tabs->addTab("世界地图"); tabs->addTab("甲");
    tabs->setPosition(w * 0.62, 2); 
    test.game->add(tabs);
    // The first save shows the end of the chat, with the link and the boxes, and the second its
    // beginning. The frames after each scroll let the area settle before it is saved.
    area->scrollBottom();
    test.frames(20);
    test.save(std::string("forms_") + name);
    area->scrollTop();
    test.frames(20);
    test.save(std::string("chat_") + name);
}
TEST(Scratch, A1280) { scene(1280, 720, "1280"); }
TEST(Scratch, A960) { scene(960, 640, "960"); }
// The same width as the test before but less height, so the name has an n to keep the two apart.
TEST(Scratch, A960n) { scene(960, 540, "960n"); }
TEST(Scratch, A800) { scene(800, 480, "800"); }
TEST(Scratch, A480) { scene(480, 320, "480"); }
