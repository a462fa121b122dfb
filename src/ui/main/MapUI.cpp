#include "ui/main/MapUI.h"

namespace ui {

void MapUI::build() {}

void MapUI::onMapMoved() {}

void MapUI::notifyNPCListUpdated() {}

}  // namespace ui
