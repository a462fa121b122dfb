#include "vl_loader/ui_v1/Dialogs.h"

#include "vl_loader/LoaderCore.h"

namespace vl_loader::ui_v1 {

void Dialogs::onMade() {
    constexpr const char *message[] = {"", "", "_800x480", "_800x480"},
                         *confirm[] = {"_1280x720", "", "_800x480", "_800x480"};
    const int screen = LoaderCore::inst().resType();
    makeBoxes(std::string("mobileMsgBox") + message[screen], std::string("mobileConfirmBox") + confirm[screen], false);
}

}  // namespace vl_loader::ui_v1
