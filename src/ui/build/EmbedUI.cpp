#include "ui/build/EmbedUI.h"

namespace ui {

void EmbedUI::build() {}

void EmbedUI::open(const Value&, const std::string&) {}

}  // namespace ui
