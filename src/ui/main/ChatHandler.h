#pragma once
#include "stage/base/Single.h"
#include "stage/base/Value.h"

namespace ui {

using namespace stage;

// The chat as a model: histories of parsed lines, one for each channel and a mixed one, which both panels show.
class ChatHandler : public Object, public Single<ChatHandler> {
public:
    std::string iLastPmUser;

    void addChatMsg(const Ref<Record>& message, bool onlyLarge = false);
    void addSysMsg(const std::string& text, bool silent = true, bool onlyLarge = false);
    // Shown, but kept in no history.
    void addSimpleMsg(const std::string& text);
    void startPrivateTalking(const std::string& id, const std::string& name);

private:
    friend class Single<ChatHandler>;
    ChatHandler() = default;
};

}  // namespace ui
