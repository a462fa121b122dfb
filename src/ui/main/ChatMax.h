#pragma once
#include <string>

#include "coe/HtmlText.h"
#include "stage/base/Value.h"
#include "stage/display/Clip.h"

namespace ui {

using namespace stage;

// The big chat panel, which slides in from the right: the history of a channel, and what the player says. It is not
// seen before the chat button or a private chat makes it so.
class ChatMax : public Object {
public:
    explicit ChatMax(const Ref<Sprite>& panel);

    void show();
    void hide();
    bool isShowing() const { return shown_; }

    // Of ChatHandler: what was said, and the same as a line of the chat.
    void addMsg(const Ref<Record>& message, const Ref<coe::HtmlText>& line);
    // Markup that belongs to no channel.
    void addSimpleMsg(const std::string& markup);
    void startPrivateChat(const std::string& name);
    void doSend(const std::string& text, int channel);

private:
    const Ref<Sprite> panel_;
    bool shown_ = false;
};

}  // namespace ui
