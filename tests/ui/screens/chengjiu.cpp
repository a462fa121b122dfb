/*
 * Shows the achievements window after a long description was put into the first entry of the
 * shared definitions, where it stays afterwards.
 */
#include "core/Defs.h"
#include "support/Screens.h"
#include "ui/chengjiu/ChengJiuUI.h"

using namespace stage;

namespace {

void visit(test::Screens& player) {
    const Value& first = core::Defs::globals()->get("cjs")["sjcj"][0];
    first.record()->set("desc", "在云竹海独自击败一百只竹林恶狼，并带回它们的牙");
    player.show("achievements", [] { ui::ChengJiuUI::inst().show(coe::Window::LEFT); });
}

const test::Screens::Family registered("chengjiu", &visit);

}  // namespace
