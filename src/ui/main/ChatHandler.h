#pragma once
#include <array>
#include <deque>
#include <string>

#include "coe/HtmlText.h"
#include "coe/RichTextFormat.h"
#include "core/XDataEvent.h"
#include "stage/base/Single.h"

namespace ui {

using namespace stage;

// The chat as a model: histories of parsed lines, one for each channel and a mixed one, which both panels show.
class ChatHandler : public Object, public Single<ChatHandler> {
public:
    // As the server numbers them; `speech` also shows over the head of who speaks.
    enum Channel { PRIVATE, WORLD, HORN, TEAM, NATION, SYSTEM, SPEECH, CLAN, CHANNELS };
    using History = std::deque<Ref<coe::HtmlText>>;

    std::array<History, CHANNELS> iChatMsgs;
    History iAllChatMsgs;
    // Whom a private line is for, unless the player names somebody.
    std::string iLastPmUser;

    // What the panels' texts, their links and pressed links look like.
    coe::RichTextFormat TF_CHATMSG, TF_LINK, TF_HOVER;

    // The record gets `self` and `is_gm`. An unknown channel is an Error.
    void addChatMsg(const Ref<Record>& message, bool onlyLarge = false);
    // Silent lines stay out of the mixed history.
    void addSysMsg(const std::string& text, bool silent = true, bool onlyLarge = false);
    // Shown, but kept in no history.
    void addSimpleMsg(const std::string& text);
    // The server sends the line back, or the chat tells why not.
    void say(int channel, const std::string& to, const std::string& text);
    void startPrivateTalking(const std::string& id, const std::string& name);

private:
    friend class Single<ChatHandler>;
    ChatHandler() = default;
    void onMade() override;
    void onChatResult(core::XDataEvent& event);
    std::string senderPart(const Record& message);

    std::string saying_;  // what was sent last, until it is answered
    double saidAt_ = 0;
};

}  // namespace ui
