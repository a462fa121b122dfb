#include "ui/main/ChatMax.h"

namespace ui {

ChatMax::ChatMax(const Ref<Sprite>& panel) : panel_(panel) { panel_->setVisible(false); }

void ChatMax::show() { shown_ = true; }

void ChatMax::hide() { shown_ = false; }

void ChatMax::addMsg(const Ref<Record>&, const Ref<coe::HtmlText>&) {}

void ChatMax::addSimpleMsg(const std::string&) {}

void ChatMax::startPrivateChat(const std::string&) {}

void ChatMax::doSend(const std::string&, int) {}

}  // namespace ui
