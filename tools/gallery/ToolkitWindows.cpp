// The windows in which the controls are tried out.
#include <cmath>

#include "Toolkit.h"
#include "coe/CheckBoxListItem.h"
#include "coe/CoeConfig.h"
#include "coe/Form.h"
#include "coe/GridView.h"
#include "coe/ListItem.h"
#include "coe/ListView.h"
#include "coe/RichTextArea.h"
#include "coe/StarSprite.h"
#include "coe/TabPanel.h"
#include "coe/ValueBar.h"
#include "coe/ports/TooltipPort.h"
#include "core/EventConfig.h"
#include "core/ports/GamePort.h"
#include "game/Timers.h"
#include "game/utils/UtilsStr.h"
#include "ui/InputDialog.h"
#include "ui/PressOnHandler.h"
#include "ui/main/SmileyFactory.h"
#include "ui/main/VipIconFactory.h"
#include "ui/nation/RadioButton.h"

namespace gallery {

using namespace coe;

namespace {

// Widths and gaps in these windows are multiples of the small font size, so the layout grows with
// the type. It is an int: em() / 2 drops a half, and so the code divides by 2.0 where the fraction
// counts.
int em() { return CoeConfig::SMALL_FONT_SIZE; }

// The room for content, in the window's content pane.
Rect roomIn(const Window& window) {
    // The margins are one em at the sides and below and one and a half at the top; x is less by
    // the border, the width is not. With an em of 20 and a window of 400 by 300 the room is 360
    // wide and 250 high and starts at y 30.
    const double side = em(), top = 1.5 * em(), x = side - CoeConfig::WINDOW_BORDER_WIDTH;
    return {x, top, window.getWidth() - 2 * side, window.getHeight() - top - side};
}

// Cuts fractions off, so that 33.7 becomes 33 and the object lies on whole pixels. It sets the
// size as well as the place, and so overrides a width given earlier.
template <class T>
void put(Window& window, const Ref<T>& object, const Rect& place) {
    object->setPosition(std::trunc(place.x), std::trunc(place.y));
    object->setWidth(std::trunc(place.width));
    object->setHeight(std::trunc(place.height));
    window.contentPane()->add(object);
}

}  // namespace

// Besides returning the window it fills form_, through which form() lets a caller reach the
// buttons by their ids "btnMenu" and "btnAsk". A further call would replace form_ with the newer
// form.
Ref<Window> Toolkit::makeForm() {
    auto window = make<Window>();
    form_ = make<Form>();
    Form* form = form_.get();
    form->addCapAligned("名号")->addInput("name", 9 * em(), "云中鹤");
    form->newLine();
    form->addCapAligned("口令")->addInput("password", 9 * em(), "taohua", 0, Align::left, Form::INPUT_PASSWORD);
    form->newLine();
    form->addCapAligned("门派")->addComboBox("school", 6 * em(), {"蜀山", "昆仑", "蓬莱", "桃花源"}, 3);
    form->newLine();
    form->addCapAligned("数量")->addNumberInput("count", "12", 99);
    form->newLine();
    form->addCheckBox("sound", 5 * em(), "音效", true);
    form->addCheckBox("music", 5 * em(), "音乐");
    form->newLine();
    form->addText("hint", 13 * em(), "长句到了边上会自己换行，后面的各行随之下移。", {}, Align::left,
                  Form::MULTILINE_TEXT);
    // question_ is read at the click, not here, so the dialog may be made after this form but has
    // to exist before the button is first pressed. The form is reset before it is shown, so that
    // an earlier answer is not what the player meets.
    form->addActionButton("btnAsk", "改名")->listen(core::EventConfig::CLICK, {this, "ask", [this](Event&) {
                                                                                   question_->form()->reset();
                                                                                   question_->show();
                                                                               }});
    auto menu = make<PopupMenu>(true);
    for (const char* entry : {"查看资料", "加为好友", "邀请入队", "交易"}) menu->addItem(entry, entry);
    // These two have ids apart from their captions, because setItemChecked() finds an entry by its
    // id. The four above use the caption for both.
    menu->addItem("自动跟随", "follow");
    menu->setItemChecked("follow", true);
    menu->addItem("屏蔽此人", "block", {}, 0xFF9999);
    menu->setItemChecked("block", false);
    AutoFitButton* more = form->addActionButton("btnMenu", "菜单");
    // The listener below holds the menu by a bare pointer. The button therefore keeps a Ref to it;
    // the local one ends with this function, and a later click would reach a menu that is gone.
    more->keep(menu);
    more->listen(core::EventConfig::CLICK,
                 {more, "menu", [more, menu = menu.get()](Event&) { menu->showOnButton(more); }});
    // The layout is brought up to date before formWidth() is read for the centring. In a room 360
    // wide a form of 300 moves 30 to the right; one wider than the room would stick out equally on
    // both sides.
    form->updateLayout();
    const Rect room = roomIn(*window);
    form->setPosition(int(room.x + (room.width - form->formWidth()) / 2), int(room.y));
    window->contentPane()->add(form_);
    return window;
}

// Three lists share one rectangle, to the right of a strip of 3.4 em that is left for the tabs.
// They are put into the content pane first, and addTab() then ties each of them to its caption.
Ref<Window> Toolkit::makeLists() {
    auto window = make<Window>(true, Window::STYLE_RIGHT);
    const Rect room = roomIn(*window);
    const double side = 3.4 * em();
    const Rect place = {room.x + side, room.y, room.width - side, room.height};

    auto tabs = make<TabPanel>();
    tabs->setPosition(int(room.x), int(room.y));
    tabs->setWidth(room.width - CoeConfig::TAB_TEXT_GAP - 3);
    tabs->setHeight(room.height);
    window->contentPane()->add(tabs);

    auto people = make<ListView>();
    put(*window, people, place);
    for (int i = 1; i <= 1000; ++i) people->addItem<ListItem>()->setText("第 " + std::to_string(i) + " 位来客");
    // One refresh after the thousand rows are in, rather than one for each row.
    people->refresh();

    auto channels = make<ListView>(ListView::LVS_MULTI_COLUMN);
    // The row class is named here and again where the rows are added; change both together.
    channels->setItemClass<CheckBoxListItem>();
    channels->setColumnMargin(em());
    put(*window, channels, place);
    for (const char* name : {"世界", "门派", "帮派", "队伍", "私聊", "系统公告", "集市"}) {
        auto* row = channels->addItem<CheckBoxListItem>();
        row->setText(name);
        // The count goes up by one with each row, so its parity ticks every other channel.
        row->setChecked(channels->itemCount() % 2);
    }
    channels->refresh();

    auto none = make<ListView>();
    // This list stays without rows, so that the prompt is what its tab has to show.
    none->setEmptyPrompt("没有记录");
    put(*window, none, place);

    tabs->addTab("来客", people);
    tabs->addTab("频道", channels);
    tabs->addTab("记录", none);
    return window;
}

Ref<Window> Toolkit::makeTable() {
    auto window = make<Window>();
    window->setDefaultSize(1);
    window->setDefaultXY(2);
    window->setTitle("集市");
    window->setTitleVisible(true);
    const Rect room = roomIn(*window);
    auto table = make<GridView>();
    // One percent of the room. In a room 500 wide the name takes 120, the level 50 and the price
    // 90; the icon column follows the height of a row instead, and the -1 of the seller leaves it
    // the remainder.
    const double unit = room.width / 100;
    table->setWidth(room.width);  // which the last column fills
    table->addColumn("icon", "", CoeConfig::GRID_ITEM_HEIGHT + 8, Align::center, true);
    table->addColumn("name", "物品", 24 * unit, Align::left);
    table->addColumn("level", "等级", 10 * unit);
    table->addColumn("price", "价格", 18 * unit, Align::right, false, {.color = 0xFFCC00});
    table->addColumn("seller", "卖家", -1);
    put(*window, table, room);
    const char* names[] = {"青锋剑", "碧水剑", "弯月刀", "赤焰刀", "白羽扇"};
    const char* sellers[] = {"云中鹤", "小桃", "采药人", "铁匠老李"};
    // Five goods and four sellers go round at different speeds, so a pair comes back only after 20
    // rows. The icon's flag is set in rows 3, 10, 17 and so on up to 59.
    for (int i = 0; i < 60; ++i) {
        GridItem* row = table->addRow();
        row->setIcon("icon", "i" + std::to_string(i % 5 + 1), i % 7 == 3);
        row->setText("name", names[i % 5]);
        row->setText("level", std::to_string(10 + i));
        // Grows with the square of the row, from 120 in the first to 121955 in the last, so that
        // the right-aligned column holds numbers of three to six digits.
        row->setText("price", std::to_string(120 + i * i * 35));
        row->setHtmlText("seller", std::string("<a href='event:chat'><u>") + sellers[i % 4] + "</u></a>");
    }
    table->refresh();
    return window;
}

// A text area stands above a line with an input and a button. The sample lines and what the player
// sends go through the same say(), so both get the same badge, link and smileys.
Ref<Window> Toolkit::makeTexts() {
    auto window = make<Window>();
    const Rect room = roomIn(*window);
    const double line = coe::AutoFitButton::getButtonHeight();
    auto talk = make<RichTextArea>();
    // The factories are in place before the first text is appended, since that text already refers
    // to smileys and badges.
    talk->addObjectFactory(make<ui::SmileyFactory>());
    talk->addObjectFactory(make<ui::VipIconFactory>());
    // Leaves the height of a button and half an em below. With a room 400 high, a button of 30 and
    // an em of 20 the text gets 360, then come a gap of 10 and the input line.
    put(*window, talk, {room.x, room.y, room.width, room.height - line - em() / 2.0});
    talk->textField()->setDefaultTextFormat(
        {.font = CoeConfig::DEFAULT_FONT, .size = em(), .color = CoeConfig::FORM_TEXT_COLOR});
    talk->textField()->ALinkFormat = {{.color = 0x8FF0D3, .underline = true}};
    // Multiplied before it is divided, as both are whole numbers: an em of 15 gives 22, while 3 /
    // 2 taken first would give 15.
    const std::string icon = std::to_string(em() * 3 / 2);
    talk->appendHtmlText("<font color='#FFCC00' size='" + std::to_string(CoeConfig::LARGE_FONT_SIZE) +
                         "'><b>桃花节</b></font>\n"
                         "三月初三，去<a href='event:go 1'>桃花源</a>找<a href='event:npc 7'>采药人</a>，带上"
                         "<img src='icon:i1' width='" +
                         icon + "' height='" + icon + "' scale='true'/>和<img src='icon:i5' width='" + icon +
                         "' height='" + icon +
                         "' scale='true'/>。\n<font color='#FFFFFF' backgroundColor='#8A2F28'> 限时 </font> 奖励"
                         "<combo items='经验|银两|灵石' selected='1' width='" +
                         std::to_string(5 * em()) + "'/>\n");
    // The codes after a slash are smileys, which parseSmiley() replaces when say() appends the
    // line.
    const char* lines[] = {"今天的桃花开得真好/xin", "有人一起去后山吗？缺一个大夫/yun", "收青锋剑，价高者得/zan/zan",
                           "昨夜风大，铁匠铺的招牌掉下来了，差点砸到我/hanx"};
    // Both the name and the words go in as markup, so plain text from a player has to be encoded
    // by the caller. A vip of 0 leaves the badge out. The text area is held by a bare pointer, so
    // a copy of say() does not keep it alive.
    auto say = [talk = talk.get()](const std::string& who, int vip, const std::string& words) {
        const std::string badge =
            vip > 0 ? "<img " +
                          std::string(CoeConfig::RES_SUFFIX != "_480x320" ? "width='40' height='27'"
                                                                          : "width='30' height='20'") +
                          " src='vip:" + std::to_string(vip) + "'/>"
                    : "";
        talk->appendHtmlText(badge + "<a href='event:chat'>" + who + "</a>：" + ui::SmileyFactory::parseSmiley(words) +
                             "\n");
    };
    for (int i = 0; i < 24; ++i) say(i % 3 ? "小桃" : "云中鹤", i % 4 ? 0 : i / 4 + 1, lines[i % 4]);
    talk->refresh();

    auto form = make<Form>();
    // Without padding the input line starts flush with the text area above it.
    form->setPaddingH(0);
    form->setPaddingV(0);
    form->setLineBackground("");
    // What remains beside a button of two characters, the length of the caption below, and a gap
    // of half an em.
    form->addInput("words", room.width - AutoFitButton::widthFor(2) - em() / 2.0);
    AutoFitButton* send = form->addButton("send", "发送");
    // say() is copied into the listener, as the local one is gone when the button is pressed. The
    // field and the text area are bare pointers; the window's content pane holds both, along with
    // this button.
    send->listen(core::EventConfig::CLICK, {send, "send", [say, form = form.get(), talk = talk.get()](Event&) {
                                                const std::string words = form->getText("words");
                                                if (words.empty()) return;
                                                // Encoded first, so that a typed tag appears as
                                                // text. say() puts in the smiley tags afterwards;
                                                // encoding later would turn those into visible text
                                                // too.
                                                say("我", 1, game::UtilsStr::encodeHTML(words));
                                                // Follows the append, so that the new line is
                                                // counted when the area scrolls to its end.
                                                talk->scrollBottom();
                                                form->setText("words", "");
                                            }});
    form->updateLayout();
    form->setPosition(int(room.x), int(room.bottom() - line));
    window->contentPane()->add(form);
    return window;
}

// A table of eight rows: the captions stand in column 0 and the controls from column 4 on. The
// controls name their row by number, so the order of the captions has to match those numbers.
Ref<Window> Toolkit::makeControls() {
    auto window = make<Window>(true, Window::STYLE_RIGHT);
    const Rect room = roomIn(*window);
    // In a room 400 high a row takes 50, and an object 20 high in row 2 starts 115 below the top:
    // 100 for the rows above and 15 to centre it.
    const double step = room.height / 8;
    // Each thing stands in the middle of its row, in a column of so many characters.
    auto put = [&](const Ref<DisplayObject>& object, int row, double column = 4) {
        // Reads the height at once, so an object needs its text or size before it is put; a later
        // change would leave it off centre.
        object->setPosition(int(room.x + column * em()), int(room.y + row * step + (step - object->height()) / 2));
        window->contentPane()->add(object);
    };
    int row = 0;
    for (const char* name : {"体力", "法力", "经验", "星级", "阵营", "图标", "连按", "等待"}) {
        auto label = make<Label>(em(), CoeConfig::FORM_CAPTION_COLOR);
        label->setFitsText(true);
        label->show(name);
        put(label, row++, 0);
    }

    // The type serves as a number twice, for the row and for the value. A type of 0 stands in the
    // first row at 90 of 100, 1 has 65 and 2 has 40.
    for (ValueBar::Type type : {ValueBar::HP, ValueBar::MP, ValueBar::EXP}) {
        auto bar = make<ValueBar>(type);
        bar->setValue(90 - 25 * int(type), 100);
        bar->setWidth(8 * em());
        put(bar, type);
    }
    auto stars = make<StarSprite>();
    stars->setStarCount(7);
    put(stars, 3);
    // Its buttons, as high as those of check boxes, come a little later.
    const double top = -0.6 * em();
    // The two choices lie side by side, the second four characters further right.
    put(make<ui::RadioButton>(std::vector<ui::RadioButton::Row>{{"仙", 0, top}, {"侠", 4.0 * em(), top}}), 4);

    // Columns count in ems. Icons two wide at steps of 2.5 leave half an em between them: they
    // stand at 4, 6.5, 9 and 11.5.
    double column = 4;
    for (const char* id : {"i1", "i3", "i41", "missing"}) {
        auto icon = make<UILoader>();
        icon->setShowProgress(true);
        icon->setScaleContent(true);
        icon->setWidth(2 * em());
        icon->setHeight(2 * em());
        icon->setIconSrc(id);
        TooltipPort::inst().mountText(icon.get(), "点别处，提示就会收起。");
        put(icon, 5, column);
        column += 2.5;
    }

    auto press = make<AutoFitButton>();
    // The text is also the counter. The handler below reads it with std::stoi, which throws on a
    // text that does not start with a number.
    press->setText("0");
    ui::PressOnHandler::add(press.get(), {press.get(), "count", [press = press.get()](Event&) {
                                              press->setText(std::to_string(std::stoi(press->text()) + 1));
                                          }});
    put(press, 6);

    auto wait = make<AutoFitButton>();
    wait->setText("两秒");
    wait->listen(core::EventConfig::CLICK,
                 {wait.get(), "wait", [window = window.get()](Event&) {
                      window->showModalWait();
                      // The wait is taken away by this timer and by nothing else here. It has the
                      // window as a bare pointer, so the window must still exist when the timer
                      // fires.
                      game::Timers::inst().add(48, 1, {window, "answer", [window] { window->closeModalWait(); }});
                  }});
    put(wait, 7);
    auto off = make<AutoFitButton>();
    off->setText("禁用");
    off->setEnabled(false);
    // Shares the last row with the button before it, which is why it names a column of its own.
    put(off, 7, 8);
    return window;
}

}  // namespace gallery
