/*
 * Fills and changes three pages of auto-play settings, each tied to its own panel. The public
 * show() stores the scheme and the mana items, then calls the page's own show(), which writes the
 * scheme into the controls. A drag, tap, tick or menu choice goes the other way: it sets a key of
 * the scheme and calls show() again. The record is shared with the caller, who sees each change
 * without being told. Listeners are added once, in onMade(), and look at scheme_ when they fire,
 * so they follow a scheme that was replaced later.
 */
#include "ui/play/BotSettings.h"

#include <algorithm>

#include "coe/WindowManager.h"
#include "core/Defs.h"
#include "core/Texts.h"
#include "game/utils/UtilsStr.h"
#include "stage/display/Stage.h"
#include "ui/panels.h"

namespace ui {

using core::Texts;

namespace {

// Life and mana, of the player and of his pet, in the order of the sliders.
constexpr const char* healed[] = {"hp", "mp", "pet_hp", "pet_mp"};
std::string percentageOf(const std::string& key) { return "recover_" + key; }

// The handle of a slider: it starts here and goes two pixels for each percent, and a finger no further than to 95.
constexpr double firstX = 10, lastX = 200, perPercent = 2;

// One group of buttons of which one is chosen. The button's name is a prefix completed by an
// index, and the value at that index is what the button sets: index 2 of "radiolvl" writes 10
// under "pick_equip_lvl".
struct Filter {
    const char *button, *key;
    std::vector<int> values;
};
const Filter filters[] = {{"radiolvl", "pick_equip_lvl", {1, 5, 10, 15, 20, 30, 40, 50, 60}},
                          {"radioXing", "pick_equip_xj", {0, 1, 2, 3, 4}},
                          {"radioPinZhi", "pick_equip_pz", {0, 1, 2}}};

// The key serves twice: it is the flag in the scheme and, behind "txt_", the name of the label
// coloured with it.
struct Switch {
    const char *box, *key;
};
constexpr Switch switches[] = {{"checkRelive", "relive"},
                               {"checkRepair", "repair_equip"},
                               {"checkExpCard", "exp_card"},
                               {"checkAddZhongcheng", "add_zhongcheng"}};

// What the links of a text are for.
constexpr const char *toggles = "xx", *choosesPercentage = "1", *choosesItem = "2";
// The command comes back as the text of the link event, by which onLink() tells the three links of
// a line apart.
std::string link(const char* command, const std::string& text) {
    return game::UtilsStr::linked("<u>" + text + "</u>", command);
}

}  // namespace

void BotSettings::show(const Ref<Record>& scheme, const Value& manaItems) {
    scheme_ = scheme;
    manaItems_ = manaItems;
    show();
}

void BotProtection::onMade() {
    for (size_t i = 0; i < std::size(healed); ++i)
        panel_->need<DisplayObject>(numbered("roll", i))
            ->listen(PointerEvent::PRESS, {this, healed[i], [this, i](Event&) { grab(i); }});
}

void BotProtection::show() {
    for (size_t i = 0; i < std::size(healed); ++i) {
        const int percentage = scheme_->integer(percentageOf(healed[i]));
        fill(*panel_, {{std::string("txt_") + healed[i], std::to_string(percentage) + "%"}});
        // 30 percent puts the handle at 10 + 2 * 30 = 70. The clamp keeps odd values on the track,
        // while the text above shows the number as it is stored.
        panel_->need<DisplayObject>(numbered("roll", i) + ".item")
            ->setX(firstX + perPercent * std::clamp(percentage, 0, 100));
    }
}

void BotProtection::grab(size_t slider) {
    // onMove() and letGo() find their handle through held_, so it is set before they can be
    // called.
    held_ = slider;
    auto* handle = panel_->need<Sprite>(numbered("roll", slider) + ".item");
    // A rectangle of no height at the handle's own y lets it move sideways but not up or down.
    handle->startDrag(false, Rect{firstX, handle->y(), lastX - firstX, 0});
    // The stage is listened to, not the handle, because the finger may slide off it during the
    // drag. Both listeners stay until letGo(); left behind, they would keep changing the scheme
    // with every move.
    Stage::inst().listen(PointerEvent::MOVE, {this, &BotProtection::onMove});
    Stage::inst().listen(PointerEvent::RELEASE, {this, &BotProtection::letGo});
}

void BotProtection::onMove() {
    const auto* handle = panel_->need<Sprite>(numbered("roll", held_) + ".item");
    // The reverse of show(): x = 75 gives 32.5, cut to 32, and show() then puts the handle at 74,
    // so it stops at whole percents.
    scheme_->set(percentageOf(healed[held_]), static_cast<int>((handle->x() - firstX) / perPercent));
    show();
}

void BotProtection::letGo() {
    panel_->need<Sprite>(numbered("roll", held_) + ".item")->stopDrag();
    Stage::inst().unlisten(PointerEvent::MOVE, {this, &BotProtection::onMove});
    Stage::inst().unlisten(PointerEvent::RELEASE, {this, &BotProtection::letGo});
}

void BotPicking::onMade() {
    for (const Filter& filter : filters)
        for (size_t i = 0; i < filter.values.size(); ++i) {
            const std::string button = numbered(filter.button, i);
            // The filter is captured by reference, which holds because filters lives as long as
            // the program; the index is copied, as the loop variable is gone by the time of a tap.
            onTap(*panel_, button, {this, Name(button), [this, &filter, i](Event&) {
                                        scheme_->set(filter.key, filter.values[i]);
                                        show();
                                    }});
        }
}

void BotPicking::show() {
    // Frame 2 marks the chosen button. A missing key reads as -1, which no filter offers, so
    // nothing is marked; a default of 0 would mark a button wherever 0 is a real choice.
    for (const Filter& filter : filters)
        for (size_t i = 0; i < filter.values.size(); ++i)
            panel_->need<Clip>(numbered(filter.button, i))
                ->gotoAndStop(scheme_->integer(filter.key, -1) == filter.values[i] ? 2 : 1);
}

void BotOptions::onMade() {
    for (const Switch& each : switches) {
        auto* clip = panel_->need<Clip>(each.box);
        // The boxes are added in the order of switches, and show() relies on it when it uses one
        // index for both.
        boxes_.push_back(make<coe::MobileCheckBoxCtrl>(clip));
        clip->listen(Event::CHANGE, {this, each.key, [this, &each, box = boxes_.back().get()](Event&) {
                                         scheme_->set(each.key, int(box->checked()));
                                         show();
                                     }});
    }
    menu_ = make<coe::PopupMenu>();
    menu_->listen(coe::ItemEvent::CLICK, {this, &BotOptions::onChosen});
    panel_->listen(TextEvent::LINK, {this, &BotOptions::onLink});
}

void BotOptions::show() {
    constexpr uint32_t on = 0xFF9999, off = 0xCCCCCC;
    for (size_t i = 0; i < std::size(switches); ++i) {
        const bool set = scheme_->flag(switches[i].key);
        // The flag is written back as 0 or 1, so the scheme has a plain number for each switch
        // even if the key was missing.
        scheme_->set(switches[i].key, int(set));
        boxes_[i]->setChecked(set);
        panel_->need<TextField>(std::string("txt_") + switches[i].key)->setFormat({.color = set ? on : off});
    }
    // Each line gets three links: the percentage, the item to heal with, and the on or off state.
    // The percentage is the same key that the sliders of BotProtection set.
    for (const std::string key : healed) {
        const std::string below = std::to_string(scheme_->integer(percentageOf(key))) + "%";
        const std::string state = Texts::text(scheme_->integer(key) == 1 ? "gua_ji_heals" : "gua_ji_heals_not");
        panel_->need<TextField>("txt_" + key)
            ->setMarkup(link(choosesPercentage, below) + "　" + link(choosesItem, nameOf(scheme_->str(key + "_item"))) +
                        "　" + link(toggles, state));
    }
}

std::string BotOptions::nameOf(const std::string& item) const {
    if (item == "upper") return Texts::text("gua_ji_text3");
    if (item == "lower") return Texts::text("gua_ji_text4");
    // No item at all counts as "auto", so a scheme without the key still shows a name. What is
    // none of these words is looked up as an item's id.
    if (item.empty() || item == "auto") return Texts::text("gua_ji_text5");
    return core::Defs::getString("item", item, "name");
}

void BotOptions::onLink(TextEvent& event) {
    // The listener sits on the panel, so the field that was pressed tells which value is meant:
    // "txt_pet_hp" gives "pet_hp".
    const std::string key = event.targetAs<DisplayObject>()->name().substr(std::string_view("txt_").size());
    if (event.text == toggles) {
        // Anything but 1 counts as off, as in show(), so the first press turns on a key that was
        // missing.
        scheme_->set(key, scheme_->integer(key) == 1 ? 0 : 1);
        return show();
    }
    // One menu serves both lists, so the former entries go first. Its data keeps the key of the
    // scheme that onChosen() will set.
    menu_->clearItems();
    if (event.text == choosesPercentage) {
        menu_->data = percentageOf(key);
        for (int percentage = 0; percentage < 100; percentage += 10)
            menu_->addItem(std::to_string(percentage) + "%", std::to_string(percentage));
    } else {
        menu_->data = key + "_item";
        for (const char* item : {"upper", "lower", "auto"}) menu_->addItem(nameOf(item), item);
        // The check of the ending lets in "mp" and "pet_mp"; the two life lines get just the three
        // general choices.
        if (const List* more = key.ends_with("mp") ? manaItems_.list() : nullptr)
            for (const Value& item : *more) menu_->addItem(nameOf(item.str()), item.str());
    }
    const Point at = coe::WindowManager::inst().pointer();
    menu_->showAt(at.x, at.y);
}

void BotOptions::onChosen(coe::ItemEvent& event) {
    const std::string key = menu_->data.str();
    const bool isItem = key.ends_with("_item");
    // Item choices are stored as text and percentages as integers: "recover_hp" gets the number
    // 30, "hp_item" gets a word or an id. The ending of the key decides which.
    scheme_->set(key, isItem ? Value(*event.text) : Value(Value(*event.text).integer()));
    show();
}

}  // namespace ui
