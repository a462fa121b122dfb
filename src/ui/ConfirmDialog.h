#pragma once
#include <deque>
#include <functional>
#include <optional>

#include "ui/PromptWindow.h"

namespace ui {

// The question behind confirm() of the game's root. One that comes while another is open waits behind it; the same one,
// by its text, is asked only once.
class ConfirmDialog : public PromptWindow {
public:
    static constexpr int YES = 0, NO = 1;
    // Gets the choice. True keeps the question open; a question that it opens takes the place of this one.
    using Answer = std::function<bool(int choice)>;

    void open(const std::string& text, Answer answer = {});
    // What waits is not asked any more.
    void forget() { waiting_.clear(); }

protected:
    void onMade() override;
    void onHide() override;

private:
    struct Question {
        std::string text;
        Answer answer;
    };
    void put(Question question);
    void choose(int choice);
    void next();

    std::optional<Question> shown_;  // until it is answered
    std::deque<Question> waiting_;
};

}  // namespace ui
