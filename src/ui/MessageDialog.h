#pragma once
#include <functional>
#include <string>
#include <vector>

#include "coe/RichTextField.h"
#include "ui/PromptWindow.h"

namespace ui {

// The message box behind alert() of the game's root. A new message takes the place of the one that is shown. One with
// something to do comes back after it, unless the new one's button offers the same.
class MessageDialog : public PromptWindow {
public:
    // The text may hold UBB tags; its links are commands of the game. Without a caption the button says "ok".
    void open(const std::string& text, const std::string& caption = {}, std::function<void()> done = {});
    // As its button does.
    void close();

protected:
    void onMade() override;

private:
    struct Message {
        std::string text, caption;
        std::function<void()> done;
    };
    void put(Message message);
    void onLink(TextEvent& event);

    Ref<coe::RichTextField> iText;
    coe::AutoFitButton* iButton = nullptr;
    Message shown_;
    std::vector<Message> waiting_;
};

}  // namespace ui
