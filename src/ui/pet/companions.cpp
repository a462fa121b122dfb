/*
 * Helps the windows of pets and mounts to fill in missing names, colour names by quality and
 * choose the frame of a progress bar.
 */
#include "ui/pet/companions.h"

#include <algorithm>

#include "core/Defs.h"
#include "core/Texts.h"
#include "game/utils/Utils.h"
#include "game/utils/UtilsStr.h"
#include "stage/text/TextField.h"

namespace ui {

using namespace stage;
using game::UtilsStr;

void completeName(const CompanionKind& kind, const Value& companion) {
    Record* record = companion.record();
    // A value that holds no record, or a record that already has a name, stays as it is.
    if (!record || !record->str("name").empty()) return;
    const std::string id = game::Utils::getIdFromRid(record->str("rid"));
    record->set("name", core::Defs::getString(kind.table, id, "name"));
}

void showPetName(const Container& panel, const Value& pet) {
    // The name ends up in markup, so it is encoded first; a "<" in it would otherwise be read as a
    // tag.
    const std::string name = UtilsStr::encodeHTML(pet["name"].str());
    const std::string format = core::Texts::g["pet_info_text5"][pet["pz"].integer()].str();
    panel.need<TextField>("txtName")->setMarkup(format.empty() ? name : UtilsStr::formatString(format, name));
}

int progressState(const Value& value, const Value& most) {
    constexpr int states = 25;
    const double all = double(most.integer64());
    // 30 of 100 gives 7.5 and so frame 7. A maximum of zero or less gives frame 1 instead of a
    // division by zero.
    return all > 0 ? static_cast<int>(std::clamp(double(value.integer64()) / all * states, 1., double(states))) : 1;
}

}  // namespace ui
