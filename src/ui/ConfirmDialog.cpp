#include "ui/ConfirmDialog.h"

#include "core/EventConfig.h"
#include "core/Texts.h"

namespace ui {

using coe::Form;
using core::Texts;

void ConfirmDialog::onMade() {
    PromptWindow::onMade();
    iForm->addText("text", textWidth(), "", 0xFFFFFF, Align::left, Form::MULTILINE_TEXT);
    for (auto [name, choice] : {std::pair("yes", YES), {"no", NO}})
        iForm->addActionButton(name, Texts::text(name))
            ->listen(core::EventConfig::CLICK, {this, name, [this, choice = choice](Event&) { choose(choice); }});
}

void ConfirmDialog::open(const std::string& text, Answer answer) {
    iForm->setText("text", text);
    answer_ = std::move(answer);
    ++asked_;
    fitToForm();
    setCenterPosition();
    show();
}

void ConfirmDialog::choose(int choice) {
    // Taken out while it runs, so that it can open another question.
    Answer answer = std::exchange(answer_, {});
    const int asked = asked_;
    const bool stays = answer && answer(choice);
    if (asked != asked_) return;
    if (stays)
        answer_ = std::move(answer);
    else
        hide();
}

}  // namespace ui
