#pragma once
#include <functional>

#include "ui/PromptWindow.h"

namespace ui {

// The question behind confirm() of the game's root.
class ConfirmDialog : public PromptWindow {
public:
    static constexpr int YES = 0, NO = 1;
    // Gets the choice. True keeps the question open; a question that it opens takes the place of this one.
    using Answer = std::function<bool(int choice)>;

    void open(const std::string& text, Answer answer = {});

protected:
    void onMade() override;

private:
    void choose(int choice);

    Answer answer_;
    int asked_ = 0;  // questions so far
};

}  // namespace ui
