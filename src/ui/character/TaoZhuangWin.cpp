/*
 * Builds and fills two tooltips that tell how many pieces of equipment sets a character has
 * together. A static mount ties a display object and a character value to the one shared window of
 * its kind through TooltipManager. The base class makes the background and the form, and its show
 * runs the subclass's fill before it measures and places the window. The subclasses lay out named
 * form lines once in onMade, and fill then only changes text and visibility by those names.
 */
#include "ui/character/TaoZhuangWin.h"

#include <algorithm>

#include "coe/Form.h"
#include "core/EventConfig.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "tooltip/ItemDetails.h"
#include "tooltip/TooltipManager.h"

namespace ui {

using coe::Form;
using core::SwfLib;
using core::Texts;
using tooltip::TooltipManager;

namespace {

constexpr uint32_t yellow = 0xFFFF00;
constexpr const char *reached = "#00FF00", *missed = "#999999";
// Keys of the character's counts in tier order; fill reads entry i - 1 for tier i, so there must
// be as many entries as tiers.
constexpr const char* starCounts[] = {"xjc10", "xjc15", "xjc20", "xjc25", "xjc30"};
constexpr int tiers = 5;

}  // namespace

TaoZhuangWin::TaoZhuangWin() = default;
TaoZhuangWin::~TaoZhuangWin() = default;

void TaoZhuangWin::onMade() {
    TipWindow::onMade();
    background_ = SwfLib::createObject("浮动框背景", "ui_common");
    add(background_);
    form_ = make<Form>();
    tooltip::makePlain(*form_);
    add(form_);
    listen(core::EventConfig::CLICK, {&TooltipManager::inst(), &TooltipManager::hide});
}

void TaoZhuangWin::addBlock(const std::string& name) {
    form_->newLine();
    form_->addText(name, lineWidth, {}, yellow, Align::left, Form::MULTILINE_TEXT | Form::HTML_TEXT);
}

// The fill comes first, since the layout, the background size and the position all follow from the
// text.
void TaoZhuangWin::show(const Value& character, Point at, int) {
    fill(character);
    form_->updateLayout();
    const double margin = coe::CoeConfig::RES_SUFFIX == coe::SCREEN_480x320 ? 0 : 10;
    background_->setWidth(form_->formWidth() + margin);
    background_->setHeight(form_->formHeight() + margin);
    TooltipManager::setTipWinPosition(this, at);
}

// ---- by quality

void PinZhiTaoZhuangWin::mount(DisplayObject* target, const Value& character) {
    TooltipManager::inst().mount(target, {.win = &inst(), .content = character});
}

void PinZhiTaoZhuangWin::onMade() {
    TaoZhuangWin::onMade();
    form_->addText({}, lineWidth, Texts::text("tz_text1"), yellow, Align::center);
    addBlock("tz");
}

// The steps that were reached, and the next one.
void PinZhiTaoZhuangWin::fill(const Value& character) {
    const int count = character["csc"].integer();
    std::string text = Texts::text("tz_text1") + "<br>";
    int pieces = 2;
    // With 5 pieces, the steps for 2 and 4 are coloured as reached, the step for 6 as missed, and
    // the loop stops before 8.
    for (const char* step : {"tz_text11", "tz_text12", "tz_text13", "tz_text14"}) {
        text += Texts::text(step, count >= pieces ? reached : missed) + "<br>";
        if (count < pieces) break;
        pieces += 2;
    }
    form_->setText("tz", text, true);
}

// ---- by stars

void StarTaoZhuangWin::mount(DisplayObject* target, const Value& character) {
    TooltipManager::inst().mount(target, {.win = &inst(), .content = character});
}

bool StarTaoZhuangWin::anyComplete(const Value& character) {
    return std::ranges::any_of(starCounts, [&](const char* key) { return character[key].integer() == complete; });
}

void StarTaoZhuangWin::onMade() {
    TaoZhuangWin::onMade();
    form_->addText({}, lineWidth, Texts::text("tz_text2"), yellow, Align::center);
    for (int i = 1; i <= tiers; ++i) {
        const std::string name = "t" + std::to_string(i);
        addBlock(name);
        // The last tier has no separator, so the names run t1, t1s up to t4s, t5; fill leaves out
        // t5s as well.
        if (i == tiers) break;
        form_->newLine();
        Ref<DisplayObject> line = SwfLib::createObject("分割线", "ui_common");
        line->setWidth(lineWidth);
        form_->addObject(name + "s", {}, line);
    }
}

// Each tier shows once the one before it is complete.
void StarTaoZhuangWin::fill(const Value& character) {
    bool shown = true;
    for (int i = 1; i <= tiers; ++i) {
        const std::string name = "t" + std::to_string(i);
        const int count = character[starCounts[i - 1]].integer();
        form_->setText(name, Texts::text("tz_text" + std::to_string(i + 2), count, count < complete ? missed : reached),
                       true);
        form_->setLineVisible(name, shown);
        // With counts 8 and 3, t1, t1s and t2 show, but t2s and the lines after it stay hidden.
        shown = shown && count >= complete;
        if (i < tiers) form_->setLineVisible(name + "s", shown);
    }
}

}  // namespace ui
