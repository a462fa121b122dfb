#pragma once
#include <string>

#include "coe/PopupMenu.h"
#include "coe/TabController.h"
#include "stage/base/Value.h"
#include "stage/input/KeyEvent.h"
#include "ui/main/ChatHandler.h"
#include "ui/main/ChatLines.h"
#include "ui/main/UserPopupMenu.h"

namespace ui {

using namespace stage;

// The big chat panel, which slides in from the right: the history of a channel, and what the player says. It is not
// seen before the chat button or a private chat makes it so.
class ChatMax : public Object {
public:
    explicit ChatMax(const Ref<Sprite>& panel) : panel_(panel) {}

    void show();
    // At once when it is hidden already.
    void hide();
    bool isShowing() const { return shown_; }

    // Of ChatHandler: what was said, and the same as a line of the chat.
    void addMsg(const Ref<Record>& message, const Ref<coe::HtmlText>& line);
    // Markup that belongs to no channel.
    void addSimpleMsg(const std::string& markup);
    void startPrivateChat(const std::string& name);
    void doSend(const std::string& text, int channel);
    // As at the start: without what was said, typed and chosen.
    void forget();

protected:
    void onMade() override;

private:
    static constexpr int all = -1;  // the view of all channels

    void makeMenus();
    void onTab();
    void chooseView(int channel);

    // The row in which the player writes.
    void toggleControls();
    void sendTo(int channel);
    void setTarget(const std::string& name);
    void focusInput();
    void submit();
    void onKey(KeyEvent& event);
    void onSmileys();

    void onLink(TextEvent& event);
    void onUserMenu(coe::ItemEvent& event);

    const Ref<Sprite> panel_;
    Ref<ChatLines> lines_;
    Ref<coe::TabController> tabs_;
    Ref<coe::PopupMenu> channelMenu_, requestMenu_;
    Ref<UserPopupMenu> userMenu_;
    Ref<Sprite> controls_;
    Ref<TextField> input_, target_;
    Ref<DisplayObject> background_, keyboard_;
    double fullHeight_ = 0, inputX_ = 0, inputWidth_ = 0;

    bool shown_ = false;
    Rect place_;  // on the stage, once it has slid in
    int view_ = all;
    int channel_ = ChatHandler::WORLD, lastPublic_ = ChatHandler::WORLD;
    std::string targetName_;
};

}  // namespace ui
