/*
 * Keeps the quest tracker, a panel that shows either its expanded half with the list or its folded
 * half. The server's message goes through setData into tasks_, from which showRows builds one row
 * for each quest of the main kind and a last row for the quest log. A tap reaches onRow, which
 * tells that last row by its position alone, so nothing may be added after it. expan and fold
 * exchange the halves on the panel.
 */
#include "ui/main/TaskBox.h"

#include "coe/RichTextField.h"
#include "core/CsKeys.h"
#include "core/GameFunction.h"
#include "core/GameLine.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/utils/UtilsStr.h"
#include "stage/motion/Motion.h"
#include "stage/text/Link.h"
#include "ui/friend/SnsUI.h"
#include "ui/main/TalkUI.h"
#include "ui/panels.h"

namespace ui {

using coe::CoeConfig;
using core::GamePort;

namespace {

constexpr int mainQuest = 1;   // a kind of the server's
constexpr double slide = 0.8;  // seconds

// A text of the server's. Its links are the row's: a tap anywhere follows them.
class TaskRow : public coe::IListItem {
public:
    void create(coe::ListView&) override {
        const int size = GamePort::inst().screenHeight() >= 640 ? 24 : 16;
        back_ = core::SwfLib::createObject("Mobile任务跟踪栏条目背景", "main");
        line_ = core::SwfLib::createObject("任务分割线", "main");
        line_->setX(2);
        text_ = make<coe::RichTextField>();
        text_->setDefaultTextFormat({.font = CoeConfig::DEFAULT_FONT,
                                     .size = size,
                                     .color = 0x00FF00,
                                     .bold = true,
                                     .leftMargin = 10,
                                     .leading = 4});
        text_->ALinkFormat = {{.color = 0xFFFF00, .bold = true}};
        text_->setAutoSize(true);
        text_->setMultiline(true);
        text_->setWordWrap(true);
        // Text and links leave the pointer to the row, so a tap comes to TaskBox::onRow as a click
        // on the item, and the link is read there through target().
        text_->setTakesPointer(false);
        text_->setInsideTakesPointer(false);
        for (const Ref<DisplayObject>& part : {back_, Ref<DisplayObject>(text_), line_}) add(part);
        setInsideTakesPointer(false);
        // Room for one line, 30 at size 24 or 22 at size 16, until layOut measures the real text.
        back_->setHeight(size + 6);
    }
    // A new width wraps the text anew and so changes its height, hence the layout after it.
    void setWidth(double width) override {
        back_->setWidth(width);
        text_->setWidth(width);
        layOut();
    }
    void setText(const std::string& markup) override {
        text_->setHtmlText(markup);
        layOut();
    }
    void setSelected(bool) override {}
    double getWidth() const override { return back_->width(); }
    // Two more than the background, which leaves a gap between rows. For a text 40 high the line
    // lies at 41, the background is 42 high and the row takes 44.
    double getHeight() const override { return text_->textHeight() + 4; }

    // The second link goes before the first, which counts only when it is the sole one. Without
    // links the result is empty.
    std::string target() const {
        std::optional<std::string> link = text_->getLinkHref(1);
        if (!link) link = text_->getLinkHref(0);
        return link.value_or("");
    }

private:
    void layOut() {
        back_->setHeight(text_->textHeight() + 2);
        line_->setY(text_->textHeight() + 1);
    }

    Ref<DisplayObject> back_, line_;
    Ref<coe::RichTextField> text_;
};

// Position and size within "mcMaxz", chosen by the resource suffix. Any screen not named here gets
// the last rectangle.
Rect listPlace() {
    const std::string& screen = CoeConfig::RES_SUFFIX;
    if (screen == coe::SCREEN_1280x720) return {0, 5, 213, 130};
    if (screen == coe::SCREEN_800x480) return {0, 5, 210, 110};
    if (screen == coe::SCREEN_480x320) return {0, 40, 145, 70};
    return {0, 5, 216, 110};
}

}  // namespace

// Both halves are held by reference for the life of the box, so the one that is off the panel is
// kept for the next exchange.
TaskBox::TaskBox(const Ref<Sprite>& panel)
    : iListView(make<coe::ListView>(coe::ListView::LVS_NO_HOVER_EFFECT | coe::ListView::LVS_NO_SELECTION)),
      panel_(panel),
      expanded_(panel->need<DisplayObject>("mcMaxz")),
      folded_(panel->need<DisplayObject>("mcMinz")) {}

void TaskBox::onMade() {
    const Rect place = listPlace();
    iListView->setItemClass<TaskRow>();
    iListView->setBackground(false);
    iListView->setPosition(place.x, place.y);
    iListView->setWidth(place.width);
    iListView->setHeight(place.height);
    iListView->listen(coe::ItemEvent::CLICK, {this, &TaskBox::onRow});
    panel_->need<Container>("mcMaxz")->add(iListView);
    panel_->setCached(true);

    // What it leads to would cover whoever is talking.
    panel_->listen(PointerEvent::CLICK,
                   {this, "talk",
                    [](Event& event) {
                        if (TalkUI::inst().isShowing()) event.stop();
                    }},
                   true);
    onTap(*panel_, "mcMinz", {this, &TaskBox::expan});
    onTap(*panel_, "mcMaxz.btnMinz", {this, &TaskBox::fold});
    onTap(*panel_, "mcMaxz.btnTaskZhu", {this, &TaskBox::showRows});
    // Unlike the other buttons, this one may be missing from the art, so it is looked for before
    // it is bound.
    if (panel_->find("mcMaxz.btnTaskMi"))
        onTap(*panel_, "mcMaxz.btnTaskMi", {this, "team", [](Event&) { SnsUI::inst().openTeam(); }});
    // The box starts expanded. The folded half is taken off only after its tap has been bound,
    // which finds it by name in the panel.
    folded_->removeFromParent();
    core::GameLine::inst().client().addACmdListener(
        core::CsKeys::ACMD_TASKS_TRACK,
        {this, "tasks", [this](Event& event) { setData(static_cast<core::XDataEvent&>(event).data["ts"]); }});
    // Puts up the row for the quest log before the server has sent any quests.
    showRows();
}

void TaskBox::setData(const Value& tasks) {
    tasks_ = tasks;
    showRows();
}

// Rebuilds all rows, so the scroll position is read before they are removed and set again after
// the refresh. Quests of other kinds are skipped and appear only in the quest log's data, not
// here.
void TaskBox::showRows() {
    const double place = iListView->scrollPane()->yPos();
    iListView->removeAllItems();
    if (const List* tasks = tasks_.list())
        for (const Value& task : *tasks)
            if (task["tp"].integer() == mainQuest)
                iListView->addItem()->setText(game::UtilsStr::parseUBB(task["cmt"].str()));
    // Added even when there are no quests, since onRow takes the last row for this one. It is
    // plain text and is escaped, while the quests' texts are parsed as UBB.
    iListView->addItem()->setText(game::UtilsStr::encodeHTML(core::Texts::text("more_tasks")));
    iListView->refresh();
    // The player goes on reading where he was.
    iListView->scrollPane()->setYPos(place);
}

// With three quests there are four rows: index 3 opens the quest log, 0 to 2 follow the link of
// their text. A row that yields no command does nothing.
void TaskBox::onRow() {
    const int index = iListView->selectedIndex();
    if (index == iListView->itemCount() - 1) return GamePort::inst().doFunction(core::FN_QUESTS);
    const auto* row = iListView->getItem<TaskRow>(index);
    const std::string command = row ? commandOf(row->target()) : "";
    if (!command.empty()) GamePort::inst().handleCommand(command);
}

// The halves are exchanged only if the folded one is on the panel, but the slide runs in either
// case. A half 220 wide starts at x -220 and reaches 0 after 0.8 seconds.
void TaskBox::expan() {
    if (folded_->parent()) panel_->replace(folded_.get(), expanded_);
    expanded_->setX(-expanded_->width());
    Motion::start(expanded_.get(), slide, {{Property::x, 0}});
}

// Folds at once, without motion; does nothing if the box is folded already.
void TaskBox::fold() {
    if (expanded_->parent()) panel_->replace(expanded_.get(), folded_);
}

}  // namespace ui
