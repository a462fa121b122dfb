#pragma once
#include <functional>

#include "coe/RichTextArea.h"
#include "ui/rows.h"

namespace ui {

// A ring quest: what it asks for, how far it is, and what can be done with it.
class PaoHuanItem : public ArtRow {
public:
    // What its buttons do; the list has it under this key.
    using Act = std::function<void(const std::string& quest, const std::string& label)>;
    static constexpr const char* ACT = "getPaoHuan";
    // The label of the button that isn't the main one.
    static constexpr const char* OVER = "1";

private:
    const char* symbol() const override { return "跑环元件"; }
    const char* library() const override { return "paohuan"; }
    void build(coe::ListView& owner) override;
    void show(const Value& quest) override;

    Ref<coe::RichTextArea> text_;
};

}  // namespace ui
