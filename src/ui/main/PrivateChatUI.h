#pragma once
#include "stage/input/KeyEvent.h"
#include "ui/Screen.h"
#include "ui/main/ChatLines.h"

namespace ui {

// A talk with one partner: a player, or an NPC who understands free text. What was said is kept until another role
// enters and is there again when a window opens for the same partner.
class PrivateChatUI : public Screen {
public:
    PrivateChatUI() : Screen("snsui", true, STYLE_RIGHT) {}

    void open(const std::string& id, const std::string& name, bool npc = false);
    // Shows a line of chat, as ChatHandler has them, if it was said in this talk.
    void addMsg(const Value& message);
    static void forgetTalks();

private:
    void build() override;
    void refresh() override;
    void onHide() override;
    void onRightClick(PointerEvent&) override {}  // a slip must not end a talk

    void send();
    void onKey(KeyEvent& event);
    void onLink(TextEvent& event);
    void add(const std::string& markup);

    std::string partnerId_, partnerName_;
    bool npc_ = false;
    Ref<Container> panel_;
    Ref<TextField> title_, input_;
    Ref<ChatLines> lines_;
};

}  // namespace ui
