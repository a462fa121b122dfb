/*
 * Fills a tip with the name, attributes and description of a skill or trick, and can put four
 * hotkey buttons below them. The forms are built once in onMade() and filled anew by each show(),
 * which hides the rows that have nothing to say, stacks the parts, fits the background and places
 * the window last. The skill shown is kept, because the buttons need its id when they are tapped.
 */
#include "tooltip/SkillWin.h"

#include "core/Defs.h"
#include "core/EventConfig.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "game/utils/UtilsStr.h"
#include "tooltip/ItemDetails.h"
#include "tooltip/TooltipManager.h"
#include "tooltip/ports/ItemActionsPort.h"

namespace tooltip {

using coe::Form;
using core::EventConfig;
using core::Texts;
using game::UtilsStr;

void SkillWin::onMade() {
    TipWindow::onMade();
    const int width = tipWidth() - 20;
    background_ = core::SwfLib::createObject("浮动框背景", "ui_common");
    add(background_);

    auto addSeparator = [&](const std::string& name = {}) {
        form_->newLine();
        form_->addObject(name, width, core::SwfLib::createObject("分割线", "ui_common"));
        form_->newLine();
    };
    form_ = make<Form>();
    makePlain(*form_);
    form_->addText("name", width, {}, 0x00FF00);
    addSeparator();
    form_->addText("content", 300, {}, {}, Align::left, Form::MULTILINE_TEXT | Form::HTML_TEXT);
    addSeparator("desc_sep");
    form_->addText("desc", width, {}, 0xCCCCCC, Align::left, Form::MULTILINE_TEXT);
    add(form_);

    hotkeys_ = make<Form>();
    hotkeys_->setLineBackground({});
    hotkeys_->addText({}, width, Texts::text("set_hotkey"));
    for (int i = 0; i < 4; ++i) {
        const std::string name = Texts::g["hotkeys"][i].str();
        coe::AutoFitButton* button = hotkeys_->addActionButton(name, name);
        button->setKind(coe::AutoFitButton::Kind::plain);
        // Reads skill_ at the tap and not when the button is made, so the same four buttons serve
        // whichever skill was shown last.
        auto choose = [this, i](Event&) { ItemActionsPort::inst().setHotkey(i, skill_["id"].str()); };
        button->listen(EventConfig::CLICK, {this, Name(name), choose});
    }
    hotkeys_->updateLayout();
    // Goes through the manager rather than just leaving the screen, so that its record of the
    // shown tip is cleared as well.
    listen(EventConfig::CLICK, {&TooltipManager::inst(), &TooltipManager::hide});
}

void SkillWin::show(const Value& skill, Point at, int menu) {
    skill_ = skill;
    // The texts come from the definition, while skill_ keeps the outer record, whose id goes to
    // the hotkey.
    const Value& definition = skill["def"].record() ? skill["def"] : skill;
    const std::string name = definition["name"].str();
    form_->setText("name", name.empty() ? Texts::text("unknown_name") : name);
    const std::string description = definition["dsc"].str(), lines = attributes(definition);
    form_->setText("desc", description);
    form_->setText("content", lines, true);
    form_->setLineVisible("content", !lines.empty());
    for (const char* part : {"desc_sep", "desc"}) form_->setLineVisible(part, !description.empty());
    // Has to follow the changes of text and visibility: the height read below places the hotkeys
    // and sizes the background.
    form_->updateLayout();

    constexpr int passive = 4;
    double height = form_->formHeight();
    // The window is reused, so the hotkeys of the skill before may still be on it. With a form 120
    // high and hotkeys of 60, these stand at 120 and the background becomes 185 high.
    hotkeys_->removeFromParent();
    if (menu == 1 && definition["type"].integer() != passive) {
        hotkeys_->setY(height);
        add(hotkeys_);
        height += hotkeys_->formHeight();
    }
    background_->setWidth(tipWidth());
    background_->setHeight(height + 5);
    TooltipManager::setTipWinPosition(this, at);
}

std::string SkillWin::attributes(const Value& definition) {
    std::string lines;
    auto add = [&](const char* label, const std::string& value) {
        if (!lines.empty()) lines += '\n';
        // The lines are set as HTML, so the value is encoded to keep a "<" in it from being taken
        // for markup.
        lines += UtilsStr::colored(Texts::text(label), "#FF9900") + " " + UtilsStr::encodeHTML(value);
    };
    // Without a `tid` there is at most the one line for `bq`. An empty result makes show() hide
    // the whole row.
    if (!definition.record() || !definition.record()->has("tid")) {
        if (definition["bq"].truthy()) add("tips_text39", ItemFacts::typeName(definition["bq"].str()));
        return lines;
    }
    const Record& trick = *definition.record();
    if (trick.has("mod")) add("tips_text30", trick.str("mod"));
    if (trick.has("dep_attr")) add("tips_text31", attributeName(trick.str("dep_attr")));
    if (trick.has("dep_item")) add("tips_text32", core::Defs::getString("item", trick.str("dep_item"), "name"));
    if (trick.has("hurt_attr")) add("tips_text33", attributeName(trick.str("hurt_attr")));
    if (trick.has("hurt_radii")) add("tips_text34", trick.str("hurt_radii"));
    if (trick.has("hurt_angle")) add("tips_text35", trick.str("hurt_angle"));
    for (auto [key, label] :
         {std::pair("ready_time", "tips_text36"), {"cool_time", "tips_text37"}, {"range", "tips_text38"}})
        if (trick.flag(key)) add(label, trick.str(key));
    return lines;
}

}  // namespace tooltip
