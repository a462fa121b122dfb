#include "ui/main/ChatHandler.h"

namespace ui {

void ChatHandler::addChatMsg(const Ref<Record>&, bool) {}

void ChatHandler::addSysMsg(const std::string&, bool, bool) {}

void ChatHandler::addSimpleMsg(const std::string&) {}

void ChatHandler::startPrivateTalking(const std::string&, const std::string&) {}

}  // namespace ui
