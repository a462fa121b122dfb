/*
 * Lets the player choose an amount from a grid of buttons or type one. Both ways meet in choose(),
 * which refuses anything not above zero, hides the window and calls back. open() keeps the
 * callback and its parameter until then, and a further open() replaces them.
 */
#include "partner/EnterMoneyUI.h"

#include <charconv>
#include <cmath>

#include "core/EventConfig.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "stage/display/Stage.h"
#include "tooltip/TooltipManager.h"

namespace partner {

using core::EventConfig;
using core::Texts;

// What a person typed as an amount, as far as it is a number.
static double amountIn(std::string_view text) {
    // For blank text the search finds nothing and gives the largest size_t, so the smaller value,
    // the length, removes everything and the amount stays 0.
    text.remove_prefix(std::min(text.find_first_not_of(" \t\r\n"), text.size()));
    double amount = 0;
    // Reads as far as the number goes: "50 yuan" gives 50, and "abc" leaves 0.
    std::from_chars(text.data(), text.data() + text.size(), amount);
    // "inf" and "nan" are read as numbers too. They become 0 here, which choose() refuses.
    return std::isfinite(amount) ? amount : 0;
}

// open() places the window itself, beside the pointer.
EnterMoneyUI::EnterMoneyUI() : Window(false) { iSmartPositioning = false; }

void EnterMoneyUI::onMade() {
    Window::onMade();
    auto background = core::SwfLib::ui_common().createObject("浮动框背景");
    contentPane()->add(background);
    iForm = make<coe::Form>();
    iForm->setLineBackground("");
    contentPane()->add(iForm);
    // Each inner list makes one row of buttons.
    for (auto amounts : {std::initializer_list<int>{1, 5, 10, 50}, {100, 200, 500}, {1000, 2000, 5000}}) {
        addAmounts(amounts);
        iForm->newLine();
    }
    constexpr int inputWidth = 200;
    iForm->addInput("txtMoney", inputWidth, "100");
    iForm->addButton("0", Texts::text("ok"))->listen(EventConfig::CLICK, {this, &EnterMoneyUI::onTyped});
    iForm->addButton("cancel", Texts::text("cancel"))->listen(EventConfig::CLICK, {this, &EnterMoneyUI::close});
    // The form must be laid out before its size is read for the background and the window.
    iForm->updateLayout();
    background->setWidth(iForm->formWidth());
    background->setHeight(iForm->formHeight());
    setSize(iForm->formWidth(), iForm->formHeight());
}

void EnterMoneyUI::addAmounts(std::initializer_list<int> amounts) {
    for (int amount : amounts) {
        const std::string name = std::to_string(amount);
        // Each button's listener keeps its own copy of the amount and is named after it, so "50"
        // always chooses 50.
        iForm->addButton(name, Texts::text("n_yuan", amount))
            ->listen(EventConfig::CLICK, {this, Name(name), [this, amount](Event&) { choose(amount); }});
    }
}

void EnterMoneyUI::open(const Chosen& callback, const Value& parameter) {
    callback_ = callback;
    parameter_ = parameter;
    show();
    // Follows show(), so that the window is on the stage whose pointer is asked.
    tooltip::TooltipManager::setTipWinPosition(this, stage()->pointer());
}

void EnterMoneyUI::onTyped() { choose(amountIn(iForm->getText("txtMoney"))); }

void EnterMoneyUI::choose(double amount) {
    // The window stays open, so the player can correct what he typed.
    if (amount <= 0) return;
    // Hidden before the call, so that the window is out of the way of whatever the callback shows.
    hide();
    callback_(amount, parameter_);
}

}  // namespace partner
