#include "ui/SelectItemDialog.h"

namespace ui {

void SelectItemDialog::open(const std::string&, const std::string&, std::vector<std::string>, Chosen) {}
void SelectItemDialog::onSelected(const std::string&) {}
void SelectItemDialog::onSelected2(const std::string&) {}
void SelectItemDialog::updateUI(const std::string&, int) {}

}  // namespace ui
