/*
 * Chooses the message and confirm boxes by a name suffix that fits the screen type.
 */
#include "vl_loader/ui_v2/Dialogs.h"

#include "vl_loader/LoaderCore.h"

namespace vl_loader::ui_v2 {

void Dialogs::onMade() {
    // Indexed by resType(), so the order must follow its values; the last two types share one
    // suffix.
    constexpr const char* suffixes[] = {"_1280x720", "", "_800x480", "_800x480"};
    const std::string suffix = suffixes[LoaderCore::inst().resType()];
    makeBoxes("mobileMsgBox" + suffix, "mobileConfirmBox" + suffix, true);
}

}  // namespace vl_loader::ui_v2
