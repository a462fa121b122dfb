/*
 * Shows the name, description and level of a skill in the plain details window, and offers to take
 * a talisman out of a slot.
 */
#include "ui/skill/SkillDetailUI2.h"

#include <algorithm>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "core/Texts.h"
#include "ui/panels.h"

namespace ui {

using core::Defs;

void SkillDetailUI2::refresh() {
    const Ref<Record> definition = Defs::getDef("skill", id());
    const List* tricks = definition->list("tricks");
    const bool learnt = skill().integer("lvl") != 0, hasTricks = tricks && tricks->size() > 0;
    const std::string level = skill().str("lvl", "0") + "/" + skill().str("mlvl", "0");
    // The level reads like 3/10, but stays empty for a skill that is not learnt and has no tricks.
    fill(*panel_, {{"txtName", definition->get("name")},
                   {"txtDesc", definition->get("dsc")},
                   {"txtLvl", learnt || hasTricks ? level : ""}});
    SkillDetails::refresh();
}

bool SkillDetailUI2::attacks() const {
    const Ref<Record> definition = Defs::getDef("skill", id());
    const List* tricks = definition->list("tricks");
    return tricks &&
           std::any_of(tricks->begin(), tricks->end(), [](const Value& trick) { return trick["attack"].truthy(); });
}

void SkillDetailUI2::onTalismanTapped(int slot, Point at) {
    // Kept in a member because the menu is made once: its action reads id() and talisman_ at the
    // time of the choice, so this must be set before the menu shows.
    talisman_ = slots_->getCellId(slot);
    if (!menu_) {
        menu_ = make<coe::PopupMenu>();
        const auto takeOut = [this](coe::ItemEvent&) { changeTalisman(core::CsKeys::QCMD_SIGN_OFF, id(), talisman_); };
        menu_->addItem(core::Texts::text("embed_text2"), "takeOut", {this, "takeOut", takeOut});
    }
    menu_->showAt(at.x, at.y);
}

}  // namespace ui
