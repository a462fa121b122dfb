#include "ui/main/FlashText.h"

namespace ui {

void FlashText::addItem(const std::string&, const std::string&, const Ref<DisplayObject>&, double, double) {}

void FlashText::play(const std::string&, const std::string&) {}

}  // namespace ui
