/*
 * Checks the toolkit's buttons, checks, tabs and forms by tapping, holding and dragging on a test
 * stage and reading back state, events and places. Heard counts what a control sends, which
 * separates a change made by code from one made by a finger. The layout tests work out each
 * position from paddings and gaps, written as sums so that the parts stay visible. Times are
 * counted in frames, so the numbers passed to test.frames are part of what is checked.
 */
#include <gtest/gtest.h>

#include "coe/Form.h"
#include "coe/MobileRadioCtrl.h"
#include "coe/TabController.h"
#include "coe/TabPanel.h"
#include "coe/TypedNumber.h"
#include "core/EventConfig.h"
#include "support/Toolkit.h"
#include "ui/PressOnHandler.h"

using namespace coe;

namespace {

// Counts the events of one type that an object sends.
struct Heard {
    // The listener keeps a pointer to this object, so a Heard has to stay where it was made for as
    // long as events may still come. The index starts at -2, since -1 already means that no tab is
    // selected.
    Heard(EventDispatcher* on, Name type) {
        on->listen(type, {on, "heard", [this](Event& event) {
                              ++count;
                              if (auto* item = dynamic_cast<ItemEvent*>(&event)) index = item->index;
                          }});
    }
    int count = 0, index = -2;
};

Ref<DisplayObject> box(double width, double height) {
    auto made = make<Sprite>();
    made->graphics().fill(0x808080).rect(0, 0, width, height);
    return made;
}

// Gives the x of the visible clips in the order of the list, cut to whole numbers, each with a
// space after it. Hidden ones leave no gap in the text.
std::string placesOf(const std::vector<Ref<Clip>>& clips) {
    std::string places;
    for (const auto& clip : clips)
        if (clip->visible()) places += std::to_string(int(clip->x())) + " ";
    return places;
}

}  // namespace

TEST(Buttons, WidthsByCaption) {
    const struct {
        int width, height, small, large, buttonHeight;
    } screens[] = {{480, 320, 50, 134, 29}, {960, 540, 68, 188, 38}, {960, 640, 74, 206, 41}, {1280, 720, 80, 224, 44}};
    // The captions are measured on the 1280 by 720 screen, whose row gives 80 as the smallest and
    // 224 as the largest width.
    const auto& screen = screens[3];
    test::Toolkit test(screen.width, screen.height);
    auto button = make<AutoFitButton>();
    EXPECT_EQ(button->width(), 0);
    // The width grows by 48 for every two characters: 80 up to two, 128 up to four, 176 up to six,
    // and 224 from seven on, however long. Characters count, not bytes.
    for (auto [caption, width] : {std::pair("确", 80),
                                  {"确定", 80},
                                  {"确定吗", 128},
                                  {"四个字的", 128},
                                  {"五个字的了", 176},
                                  {"六个字的按钮", 176},
                                  {"七个字的按钮吧", 224},
                                  {"一二三四五六七八九十十一", 224}}) {
        button->setText(caption);
        EXPECT_EQ(button->width(), width) << caption;
        EXPECT_EQ(button->height(), 44);
    }
    for (const auto& other : screens) {
        test.stage.resize(other.width, other.height);
        // The sizes are worked out in init(), so it has to run again after the stage has changed.
        CoeConfig::init();
        EXPECT_EQ(AutoFitButton::widthFor(1), other.small);
        EXPECT_EQ(AutoFitButton::widthFor(8), other.large);
        EXPECT_EQ(AutoFitButton::getButtonHeight(), other.buttonHeight);
    }
}

TEST(Buttons, PressedAndDisabled) {
    test::Toolkit test;
    auto button = make<AutoFitButton>();
    button->setText("确定");
    button->setPosition(100, 100);
    test.game->add(button);
    Heard taps(button.get(), core::EventConfig::CLICK);
    // The pixel lies 10 inside the corner of the button, which stands at 100, 100.
    auto look = [&] { return test.picture()->pixel(110, 110); };
    const uint32_t released = look();
    test.press(button.get());
    EXPECT_NE(look(), released);
    // Let go elsewhere, it comes up again without a tap.
    test.moveTo(600, 600);
    test.release();
    test.moveTo(600, 601);
    EXPECT_EQ(look(), released);
    EXPECT_EQ(taps.count, 0);
    test.tap(button.get());
    EXPECT_EQ(taps.count, 1);

    button->setEnabled(false);
    const uint32_t gray = look();
    // In a gray picture the blue and the green part are equal; these are the lowest two bytes of
    // the pixel.
    EXPECT_EQ(gray & 0xFF, (gray >> 8) & 0xFF);
    test.tap(120, 120);
    EXPECT_EQ(taps.count, 1);
    EXPECT_EQ(look(), gray);
    button->setEnabled(true);
    EXPECT_EQ(look(), released);
}

TEST(Checks, TogglesTellOnlyOfTaps) {
    test::Toolkit test;
    auto check = make<CheckBox>();
    check->setText("记住密码");
    check->setPosition(100, 100);
    test.game->add(check);
    auto clip = make<Clip>(2), radio = make<Clip>(2);
    clip->graphics().fill(0).rect(0, 0, 20, 20);
    radio->graphics().fill(0).rect(0, 30, 20, 20);
    test.game->add(clip);
    test.game->add(radio);
    // The result is not kept here. The taps on the clip below still work, so the control lives on
    // with its clip.
    make<MobileCheckBoxCtrl>(clip.get());
    auto choice = make<MobileRadioCtrl>(radio.get());
    Heard checks(check.get(), Event::CHANGE), clips(clip.get(), Event::CHANGE), radios(radio.get(), Event::CHANGE);

    check->setChecked(true);
    choice->setChecked(true);
    // Setting a state from code sends no CHANGE; the counts below therefore come from taps alone.
    EXPECT_EQ(checks.count + clips.count + radios.count, 0);
    EXPECT_EQ(radio->currentFrame(), 2);
    // Also on the label. Who hears of the tap finds it done.
    bool seen = true;
    check->listen(PointerEvent::CLICK, {check.get(), "tap", [&](Event&) { seen = check->checked(); }});
    test.press(check->x() + check->width() - 5, 115);
    // The press changes nothing yet. The box was checked by code above and turns at the release,
    // before the CLICK listener reads it, so seen ends as false.
    EXPECT_TRUE(check->checked());
    test.release();
    EXPECT_FALSE(seen);
    EXPECT_EQ(checks.count, 1);
    test.tap(10, 10);
    EXPECT_EQ(clip->currentFrame(), 2);
    test.tap(10, 10);
    EXPECT_EQ(clip->currentFrame(), 1);
    // The choice is already made, and a tap on it does not take it back as it would with a check
    // box, yet it is still told as a CHANGE.
    test.tap(10, 40);
    EXPECT_TRUE(choice->checked());
    EXPECT_EQ(clips.count, 2);
    EXPECT_EQ(radios.count, 1);

    check->setEnabled(false);
    test.tap(110, 115);
    EXPECT_EQ(checks.count, 1);
}

TEST(Checks, HeldButtonsRepeat) {
    test::Toolkit test;
    auto button = make<AutoFitButton>();
    button->setText("强化");
    test.game->add(button);
    auto window = make<Window>();
    int calls = 0;
    // Replaced by the next handler for the same button. Had it stayed, each call would show as 100
    // more.
    ui::PressOnHandler::add(button.get(), {button.get(), "old", [&](Event&) { calls += 100; }});
    // The window given here is the one whose modal wait holds back the repeated calls.
    ui::PressOnHandler::add(button.get(), {button.get(), "new", [&](Event&) { ++calls; }}, window.get());
    test.tap(button.get());
    test.frames(60);
    EXPECT_EQ(calls, 1);

    // Held down, the button calls for the first time in frame 24 and then every 12 frames. A
    // shorter press makes its one call at the release.
    test.press(button.get());
    test.frames(23);
    EXPECT_EQ(calls, 1);
    test.frames(1);
    EXPECT_EQ(calls, 2);
    test.frames(12);
    EXPECT_EQ(calls, 3);
    window->showModalWait();
    // The beat runs on during the wait and its calls are lost. The wait begins at frame 36,
    // swallows those of 48 and 60 and ends at 66, so six more frames bring the call of frame 72.
    test.frames(30);
    EXPECT_EQ(calls, 3);
    window->closeModalWait();
    test.frames(6);
    EXPECT_EQ(calls, 4);
    // A release over it is a tap as well; one elsewhere is not.
    test.release();
    EXPECT_EQ(calls, 5);
    test.press(button.get());
    test.frames(24);
    EXPECT_EQ(calls, 6);
    // Moving away before letting go gives up the tap, so only the call from holding counts.
    test.moveTo(600, 600);
    test.release();
    test.frames(60);
    EXPECT_EQ(calls, 6);
    // Nor one while the last call is under way, which covers the button.
    window->contentPane()->add(button);
    button->setY(100);
    window->show();
    test.press(button.get());
    test.frames(24);
    EXPECT_EQ(calls, 7);
    // The wait now covers the button, so the release does not end as a tap on it and the count
    // stays at 7.
    window->showModalWait();
    test.release();
    EXPECT_EQ(calls, 7);
}

TEST(Checks, ADragWorksNothing) {
    test::Toolkit test;
    auto page = make<Sprite>();
    page->graphics().fill(0x203040).rect(0, 0, 300, 900);
    auto check = make<CheckBox>();
    check->setText("记住密码");
    auto button = make<AutoFitButton>();
    button->setText("强化");
    button->setY(100);
    page->add(check);
    page->add(button);
    // The page is 900 high in a pane of 400, so there is something to scroll and a drag belongs to
    // the pane.
    auto pane = make<ScrollPane>(page);
    pane->setWidth(300);
    pane->setHeight(400);
    pane->refresh();
    test.game->add(pane);
    int calls = 0;
    ui::PressOnHandler::add(button.get(), {button.get(), "call", [&](Event&) { ++calls; }});
    for (DisplayObject* each : {static_cast<DisplayObject*>(check.get()), static_cast<DisplayObject*>(button.get())}) {
        test.press(each);
        test.moveTo(20, 300);
        // 60 frames are well beyond the 24 after which a held button would begin to repeat.
        test.frames(60);
        test.release();
        // Back at the top, and given time to come to rest, so that the next control is where the
        // press expects it.
        pane->scrollTop();
        test.advance(2000);
    }
    EXPECT_FALSE(check->checked());
    EXPECT_EQ(calls, 0);
}

TEST(Tabs, ControllerClosesRanks) {
    test::Toolkit test;
    auto tabs = make<TabController>();
    std::vector<Ref<Clip>> clips;
    std::vector<Ref<DisplayObject>> pages{box(5, 5), box(5, 5)};
    for (int i = 0; i < 4; ++i) {
        auto clip = make<Clip>(3);
        clip->graphics().fill(0x404040).rect(0, 0, 90, 30);
        clip->setX(100 * i);
        test.game->add(clip);
        clips.push_back(clip);
        // The last two share a page.
        tabs->add(clip.get(), i == 0 ? nullptr : pages[i > 1].get());
    }
    Heard taps(tabs.get(), ItemEvent::CLICK);
    EXPECT_EQ(tabs->selectedIndex(), 0);
    EXPECT_EQ(tabs->activeContent(), nullptr);
    test.tap(clips[2].get());
    EXPECT_EQ(taps.index, 2);
    EXPECT_TRUE(pages[1]->visible());
    test.tap(clips[3].get());
    // The tab that is left and the one that is chosen have the same page. It must not stay hidden
    // because the old tab puts it away.
    EXPECT_TRUE(pages[1]->visible());
    // Clip 2 is back at frame 1 and clip 3 stands at frame 3, the one for the selected tab: 1 * 10
    // + 3 = 13.
    EXPECT_EQ(clips[2]->currentFrame() * 10 + clips[3]->currentFrame(), 13);
    test.tap(clips[3].get());
    // A tap on the tab that is already selected is told as well.
    EXPECT_EQ(taps.count, 3);

    tabs->setTabVisible(1, false);
    // The tabs after the hidden one move up: those from 200 and 300 now stand at 100 and 200.
    // Aligned right, the same three end at 300, where the last tab stood at first.
    EXPECT_EQ(placesOf(clips), "0 100 200 ");
    tabs->setAlignRight(true);
    EXPECT_EQ(placesOf(clips), "100 200 300 ");
    tabs->setTabVisible(3, false);
    // The selected tab was hidden, so the selection falls back to a visible one. With none left it
    // becomes -1.
    EXPECT_EQ(tabs->selectedIndex(), 0);
    tabs->setTabVisible(2, false);
    tabs->setTabVisible(0, false);
    EXPECT_EQ(tabs->selectedIndex(), -1);
    tabs->setTabVisible(1, true);
    // A tab that comes back is not selected by itself here, unlike in the TabPanel of the next
    // test.
    EXPECT_EQ(tabs->selectedIndex(), -1);
    // Selections that change through hiding send no CLICK.
    EXPECT_EQ(taps.count, 3);
}

TEST(Tabs, PanelAlwaysHasASelectedTab) {
    test::Toolkit test;
    auto panel = make<TabPanel>();
    test.game->add(panel);
    auto scene = box(5, 5), world = box(5, 5);
    auto second = make<Record>();
    second->set("title", "世界");
    second->set("content", world);
    panel->addTab("场景", scene);
    // The record holds the same title and content that addTab takes, and its tab is added behind
    // the one already there, as index 1.
    panel->create({second});
    Heard taps(panel.get(), ItemEvent::CLICK);
    EXPECT_TRUE(scene->visible());
    EXPECT_FALSE(world->visible());
    test.tap(20, 60);
    EXPECT_EQ(taps.index, 1);
    EXPECT_TRUE(world->visible());
    // Hiding the selected tab moves the selection to the one that is left, page included.
    panel->setTabVisible(1, false);
    EXPECT_EQ(panel->activeContent(), scene.get());
    panel->setTabVisible(0, false);
    EXPECT_EQ(panel->selectedIndex(), -1);
    panel->setTabVisible(1, true);
    // With nothing selected, the first tab to come back takes the selection at once.
    EXPECT_EQ(panel->selectedIndex(), 1);
}

TEST(Forms, TypedNumbers) {
    EXPECT_EQ(typedNumber(""), 0);
    EXPECT_EQ(typedNumber("-3"), 0);
    EXPECT_EQ(typedNumber("0012"), 12);
    // A number too large for an int stops at the largest int instead of overflowing. A second
    // argument sets a lower limit, so 300 with 255 gives 255.
    EXPECT_EQ(typedNumber("99999999999999999999999"), 2147483647);
    EXPECT_EQ(typedNumber("300", 255), 255);
}

TEST(Forms, NumberInputs) {
    test::Toolkit test;
    auto form = make<Form>();
    test.game->add(form);
    TextField* count = form->addNumberInput("count", "4", 5);
    form->updateLayout();
    Heard changes(count, Event::CHANGE);
    // A max of 0 means no limit of the form's own. A number typed above the max is left alone:
    // with a max of 5, plus keeps 9 and minus makes it 8. An empty field counts as 0, so plus
    // gives 1, while minus leaves it empty. The very long number is read as 2147483647, so minus
    // gives 2147483646 and plus changes nothing.
    const struct {
        const char *typed, *button, *result;
        int max, changes;
    } cases[] = {{"4", "+count", "5", 5, 1},
                 {"5", "+count", "5", 5, 0},
                 {"9", "+count", "9", 5, 0},
                 {"9", "-count", "8", 5, 1},
                 {"0", "-count", "0", 5, 0},
                 {"", "+count", "1", 0, 1},
                 {"5", "+count", "6", 0, 1},
                 {"", "-count", "", 0, 0},
                 {"99999999999", "+count", "99999999999", 0, 0},
                 {"7", "+count", "8", 8, 1},
                 {"99999999999", "-count", "2147483646", 0, 1}};
    for (const auto& c : cases) {
        form->setNumberInputMax("count", c.max);
        form->setText("count", c.typed);
        // Reset after the text is set, so that only a change made by the button is counted.
        changes.count = 0;
        test.tap(form->getItemDisplayObject(c.button));
        EXPECT_EQ(form->getText("count"), c.result) << c.typed << c.button;
        EXPECT_EQ(changes.count, c.changes) << c.typed << c.button;
    }
}

TEST(Forms, Layout) {
    test::Toolkit test(960, 640);
    auto empty = make<Form>();
    empty->addSpace(0);
    empty->updateLayout();
    // Nothing but padding: 8 on both sides and 6 above and below.
    EXPECT_EQ(empty->formWidth(), 16);
    EXPECT_EQ(empty->formHeight(), 12);

    // Padding 8 and 6, lines with 5 and 3, between items 2, between lines 5.
    auto form = make<Form>();
    auto place = [&](const char* name) {
        DisplayObject* object = form->getItemDisplayObject(name);
        return std::pair(object->x(), object->y());
    };
    using Place = std::pair<double, double>;
    form->addObject("a", {}, box(40, 20));
    form->addObject("b", {}, box(60, 30));
    // An object without a name gets one from its line and its place in it, here "0_2".
    form->addObject("", {}, box(10, 10));
    // Starts a new row within the same line, with 4 more above it; both rows share one background.
    form->br(4);
    form->addObject("c", {}, box(20, 10));
    form->addObject("right", {}, box(30, 10), Align::right);
    form->newLine(false);
    form->addObject("d", {}, box(50, 12));
    form->addObject("middle", {}, box(30, 10), Align::center);
    form->updateLayout();
    EXPECT_TRUE(form->layoutUpdated());
    // Widest: 40 + 2 + 60 + 2 + 10 = 114.
    EXPECT_EQ(form->formWidth(), 114 + 16);
    // Left is the padding of 8 and the 5 within a line. The row is 30 high because of b, so a,
    // being 20 high, is centred 5 lower.
    EXPECT_EQ(place("a"), Place(13, 6 + 5));
    EXPECT_EQ(place("b"), Place(13 + 42, 6));
    EXPECT_EQ(place("0_2"), Place(13 + 104, 6 + 10));
    EXPECT_EQ(place("c"), Place(13, 36 + 3 + 4));
    // Aligned to the right end of the widest row: 13 + 114 - 30 = 97.
    EXPECT_EQ(place("right"), Place(13 + 114 - 30, 43));
    // The background of the two lines begins and ends 3 beyond them.
    DisplayObject* background = form->find("__line0");
    // The rows run from 6 to 53, so the background goes from 3 to 56 and is 53 high; 114 + 2 * 5
    // makes it 124 wide.
    EXPECT_EQ(background->boundsIn(form.get()), (Rect{8, 3, 124, 53}));
    EXPECT_FALSE(form->find("__line1"));
    EXPECT_EQ(place("d"), Place(8, 53 + 3 + 5 + 1));
    EXPECT_EQ(place("middle"), Place(8 + (124 - 30) / 2, 62 + 1));
    EXPECT_EQ(form->formHeight(), 62 + 12 + 5 + 6);

    // A hidden line gives up its room.
    form->setLineVisible("d", false);
    EXPECT_FALSE(form->isVisible("middle"));
    form->updateLayout();
    EXPECT_EQ(form->formHeight(), 62 + 6);
}

TEST(Forms, WidthGroups) {
    test::Toolkit test;
    auto form = make<Form>();
    // Without a background the lines lose the extra 5 on each side, so a filling text is exactly
    // 16 narrower than the form.
    form->setLineBackground("");
    auto* wide = form->addObject("wide", "g", box(64.5, 10));
    TextField* text = form->addText("text", "g", "文");
    form->newLine();
    TextField* all = form->addText("all", "*", "短", {}, Align::center);
    form->newLine();
    form->addObject("longest", {}, box(300, 10));
    form->updateLayout();
    // A group is as wide as its widest member, with the fraction cut off: 64.5 becomes 64, and the
    // short text is stretched to it.
    EXPECT_EQ(wide->width(), 64);
    EXPECT_EQ(text->width(), 64);
    // The group "*" fills the line, whose length comes from the widest one, here 300.
    EXPECT_EQ(all->width(), 300);
    // Groups keep their width, but what fills the lines is as long as its text at the next layout.
    form->setText("text", "很长很长很长很长的文字");
    form->setText("all", "这一行文字比什么都长，而且还要长，比三百个像素长得多");
    form->updateLayout();
    EXPECT_EQ(text->width(), 64);
    EXPECT_GT(form->formWidth(), 500);
    EXPECT_EQ(all->width(), form->formWidth() - 16);

    // Without a width each kind has its own.
    EXPECT_EQ(form->addInput("input", {})->width(), 200);
    EXPECT_EQ(form->addComboBox("combo", {})->width(), 100);
    EXPECT_EQ(form->addCheckBox("check", {})->width(), 100);
}

TEST(Forms, ActionRow) {
    test::Toolkit test;
    // Buttons of 80 each with 15 between them; beside lines of 100 and of 400.
    for (auto [line, formWidth, x] : {std::tuple(100, 175 + 24, 0), {400, 416 + 24, (416 - 175) / 2}}) {
        auto form = make<Form>();
        form->newLine(false);
        form->addObject("o", {}, box(line, 40));
        auto* ok = form->addActionButton("ok", "确定");
        auto* unnamed = form->addActionButton("", "取消");
        form->updateLayout();
        EXPECT_EQ(form->formWidth(), formWidth);
        EXPECT_EQ(ok->x(), x);
        EXPECT_EQ(unnamed->x(), x + 95);
        EXPECT_EQ(ok->y(), 12 + 40 + 5 + 3);
        EXPECT_EQ(form->formHeight(), 12 + 40 + 5 + 12 + 44 + 3);
        EXPECT_EQ(form->getItemDisplayObject("ok"), ok);
        // An action button without a name cannot be asked for, not even with the empty name.
        EXPECT_EQ(form->getItemDisplayObject(""), nullptr);
    }
}

TEST(Forms, ValuesAndValidation) {
    test::Toolkit test;
    auto form = make<Form>();
    test.game->add(form);
    form->addCapAligned("名称")->addInput("name", 200, "甲", 0, Align::left);
    // This input may stay empty, so only "name" can make the validation fail.
    form->addInput("note", 200, "", 0, Align::left, Form::INPUT_ALLOW_EMPTY);
    form->newLine();
    form->addComboBox("job", 100, {"一", "二"}, 1);
    form->addCheckBox("keep", 100, "保留", true);
    form->addText("plain", {}, "文");
    form->updateLayout();
    form->focus();
    EXPECT_EQ(test.stage.focus(), form->getItemDisplayObject("name"));
    // Focus has marked the whole text, so the first character typed replaces it.
    test.type("丙");
    EXPECT_EQ(form->getText("name"), "丙") << "in place of what was there";

    form->setText("name", "");
    form->setSelectedIndex("job", 0);
    form->setChecked("keep", false);
    form->setText("plain", "字");
    EXPECT_FALSE(form->validate());
    // Counted with the message that the failed validation has added to the form. Typing takes it
    // away again, and so does a press somewhere else.
    const int shown = form->count();
    test.type("乙");
    EXPECT_EQ(form->count(), shown - 1);
    EXPECT_TRUE(form->validate());
    form->setText("name", "");
    EXPECT_FALSE(form->validate());
    test.press(900, 600);
    test.release();
    EXPECT_EQ(form->count(), shown - 1);

    // Brings back the values the fields were made with, for the input, the combo box and the check
    // box. A plain text is no field and keeps what was set last.
    form->reset();
    EXPECT_EQ(form->getText("name"), "甲");
    EXPECT_EQ(form->getSelectedIndex("job"), 1);
    EXPECT_TRUE(form->isChecked("keep"));
    EXPECT_EQ(form->getText("plain"), "字");

    for (const char* name : {"name", "job", "keep", "plain"}) {
        form->setEnabled(name, false);
        EXPECT_FALSE(form->isEnabled(name)) << name;
        form->setEnabled(name, true);
        EXPECT_TRUE(form->isEnabled(name)) << name;
    }
    // Reading a value is strict: an unknown name, or one of another kind, throws. Changing the
    // look of an unknown name does nothing, and such a name counts as not visible.
    EXPECT_THROW(form->getText("none"), Error);
    EXPECT_THROW(form->isChecked("job"), Error);
    form->setTextColor("none", 0);
    form->setVisible("none", true);
    EXPECT_FALSE(form->isVisible("none"));
}
