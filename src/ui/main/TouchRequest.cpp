#include "ui/main/TouchRequest.h"

namespace ui {

void TouchRequest::send(const std::string&) {}

}  // namespace ui
