#include "support/Screens.h"
#include "ui/chengjiu/ChengJiuUI.h"

namespace {

void visit(test::Screens& player) {
    player.show("achievements", [] { ui::ChengJiuUI::inst().show(coe::Window::LEFT); });
}

const test::Screens::Family registered("chengjiu", &visit);

}  // namespace
