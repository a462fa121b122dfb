#pragma once
#include <deque>
#include <functional>

#include "coe/AutoFitButton.h"
#include "coe/RichTextArea.h"
#include "coe/Window.h"
#include "stage/base/Single.h"
#include "stage/base/Value.h"

namespace ui {

using namespace stage;

// Notices that wait for the player in the lower right corner, the newest first. A new one of a kind takes the place
// of the older ones. Each can have a button for what it is about.
class MessageBox : public coe::Window, public Single<MessageBox> {
public:
    using Callback = std::function<void(const Value& parameter)>;

    // The parameter "#" stands for the address of the first link in the text. With `runReplaced` the callbacks of
    // the notices that go are called.
    void add(const std::string& ubb, const std::string& button = {}, Callback callback = {},
             const Value& parameter = {}, const std::string& kind = {}, bool runReplaced = false);
    // For what other players have a hand in: it is not read for tags.
    void addPlain(const std::string& text, const std::string& button, Callback callback, const Value& parameter,
                  const std::string& kind);

private:
    struct Notice {
        std::string kind, markup, button;
        Callback callback;
        Value parameter;
    };

    friend class Single<MessageBox>;
    MessageBox() : Window(false) {}
    void onMade() override;
    void onHide() override;
    void put(Notice notice, bool runReplaced);
    void rise();
    void sink();
    void showFront();
    void onOperation();
    void onNext();
    void onClose();
    void onLink(TextEvent& event);

    std::deque<Notice> notices_;
    bool sinking_ = false;
    Ref<coe::RichTextArea> text_;
    Ref<coe::AutoFitButton> operation_, next_, close_;
};

}  // namespace ui
