#include "ui/guide/MyGuides.h"

namespace ui {

void MyGuides::enterScene() {}

void MyGuides::addNPC(game::Thing*) {}

void MyGuides::fubenCompleted() {}

}  // namespace ui
