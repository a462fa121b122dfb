#include "ui/main/CorpseUI.h"

namespace ui {

void CorpseUI::build() {}

void CorpseUI::open(const std::string&) {}

}  // namespace ui
