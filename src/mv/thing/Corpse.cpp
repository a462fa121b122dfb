/*
 * Makes a corpse clickable and labels it as its record says; one that isn't clickable or has no
 * name gets an empty label.
 */
#include "mv/thing/Corpse.h"

#include "core/Texts.h"
#include "mv/addin/Colors.h"
#include "mv/addin/LabelImpl.h"

namespace mv {

Ref<game::Label> Corpse::createLabel() { return make<LabelImpl>(); }

void Corpse::processFlags() {
    const std::string name = data()->str("name");
    setClickable(data()->flag("viw"));
    iLabel->setColor(Colors::LABEL_NPC);
    iLabel->setText(clickable() && !name.empty() ? core::Texts::text("the_corpse", name) : "");
}

}  // namespace mv
