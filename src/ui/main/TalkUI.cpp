#include "ui/main/TalkUI.h"

namespace ui {

void TalkUI::build() {}

void TalkUI::setContent(const Value&) {}

}  // namespace ui
