#include "ui/main/ChatMicro.h"

namespace ui {

ChatMicro::ChatMicro(const Ref<Sprite>& panel) : iOrgHeight(panel->height()), panel_(panel) {}

void ChatMicro::addMsg(const Ref<Record>&, const Ref<coe::HtmlText>&) {}

void ChatMicro::addSimpleMsg(const std::string&) {}

}  // namespace ui
