#include "ui/main/MessageBox.h"

namespace ui {

void MessageBox::add(const std::string&, const std::string&, std::function<void(const Value&)>, const Value&,
                     const std::string&, bool) {}

}  // namespace ui
