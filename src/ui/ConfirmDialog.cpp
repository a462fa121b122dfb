#include "ui/ConfirmDialog.h"

#include "core/EventConfig.h"
#include "core/Texts.h"
#include "game/Timers.h"
#include "stage/display/Stage.h"
#include "stage/input/PointerInput.h"
#include "stage/loop/Loop.h"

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
    constexpr size_t most = 10;  // a server may ask without end
    std::erase_if(waiting_, [&](const Question& other) { return other.text == text; });
    if (!isShowing() || !shown_ || shown_->text == text) return put({text, std::move(answer)});
    if (waiting_.size() == most) waiting_.pop_front();
    waiting_.push_back({text, std::move(answer)});
    // Under what has opened since, as the choice of the dead, nobody could answer either.
    if (!isTop()) put(*shown_);
}

void ConfirmDialog::put(Question question) {
    shown_ = std::move(question);
    iForm->setText("text", shown_->text);
    fitToForm();
    setCenterPosition();
    show();
    // A second tap on what came before is no answer.
    Stage::inst().pointerInput().loseTapped();
}

void ConfirmDialog::choose(int choice) {
    // Taken out while it runs, so that it can open another question.
    std::optional<Question> question = std::exchange(shown_, {});
    bool stays = false;
    Loop::inst().guard([&] { stays = question && question->answer && question->answer(choice); });
    if (shown_) return;  // it has
    if (stays)
        shown_ = std::move(question);
    else
        hide();
}

// However it was closed, the next question takes its place.
void ConfirmDialog::onHide() {
    if (!waiting_.empty()) game::Timers::inst().add(1, 1, {this, &ConfirmDialog::next});
}

void ConfirmDialog::next() {
    if (isShowing() || waiting_.empty()) return;
    Question question = std::move(waiting_.front());
    waiting_.pop_front();
    put(std::move(question));
}

}  // namespace ui
