#pragma once
#include <string>

#include "coe/Form.h"
#include "ui/Screen.h"

namespace ui::nation {

constexpr int64_t mostMoney = int64_t(1) << 53;  // what a Value holds to the last digit

// The base of the dialogs that do one thing for the nation: a message or a field, OK, and a button that closes. With a
// title it has the toolkit's frame, else its art brings the ground.
class NationDialog : public Screen {
protected:
    NationDialog(std::string symbol, std::string title = {})
        : Screen("nation", !title.empty()), symbol_(std::move(symbol)), title_(std::move(title)) {}

    void build() override;
    void refresh() override { ++shown_; }
    virtual void onOk() = 0;
    // In place of a message.
    void placeForm(const Ref<coe::Form>& form);

    // Whatever the answer is, the dialog closes, unless it shows something else by then. A granted request changes what
    // the nation's page says.
    template <class... A>
    void act(int request, const A&... arguments) {
        ask(request, {this, "acted", [this, shown = shown_](const Value& result) { onActed(result, shown); }},
            arguments...);
    }

    Ref<Container> panel_;

private:
    void onActed(const Value& result, int shown);

    const std::string symbol_, title_;
    int shown_ = 0;  // how often it was opened
};

}  // namespace ui::nation
