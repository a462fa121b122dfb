#pragma once
#include <functional>

#include "coe/RichTextField.h"
#include "ui/PromptWindow.h"

namespace ui {

// The message box behind alert() of the game's root. A new message takes the place of the one that is shown.
class MessageDialog : public PromptWindow {
public:
    // The text may hold UBB tags; its links are commands of the game. Without a caption the button says "ok".
    void open(const std::string& text, const std::string& caption = {}, std::function<void()> done = {});
    // As its button does.
    void close();

protected:
    void onMade() override;

private:
    void onLink(TextEvent& event);

    Ref<coe::RichTextField> iText;
    coe::AutoFitButton* iButton = nullptr;
    std::function<void()> done_;
};

}  // namespace ui
