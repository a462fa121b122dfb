#pragma once
#include <string>

#include "stage/base/Value.h"
#include "stage/display/Clip.h"
#include "ui/main/ChatLines.h"

namespace ui {

using namespace stage;

// The small chat panel: it rises from the lower edge when somebody says something, and sinks again soon after the
// last line. It takes no taps.
class ChatMicro : public Object {
public:
    explicit ChatMicro(const Ref<Sprite>& panel);

    // Where its lower edge stands when it is shown. The main screen moves the panel itself when that changes.
    double bottomY = 0;
    const double iOrgHeight;
    bool curShowStatus() const { return shown_; }

    // Of ChatHandler: what was said, and the same as a line of the chat.
    void addMsg(const Ref<Record>& message, const Ref<coe::HtmlText>& line);
    // Markup that belongs to no channel.
    void addSimpleMsg(const std::string& markup);
    void sink();

private:
    void rise();

    const Ref<Sprite> panel_;
    Ref<ChatLines> lines_;
    bool shown_ = false;
};

}  // namespace ui
