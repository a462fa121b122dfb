#include "ui/guide/GuideUI.h"

namespace ui {

bool GuideUI::runOnceFlag(const std::string&) { return {}; }

void GuideUI::showOnSprite(Container*, DisplayObject*, const std::string&, const std::string&, Direction, bool, bool) {}

void GuideUI::hideOn(DisplayObject*) {}

void GuideUI::hide(const std::string&) {}

bool GuideUI::isShowingAny() { return {}; }

void GuideUI::reset() {}

}  // namespace ui
