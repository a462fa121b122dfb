#include "game/zip/UnzipHelper.h"

#include "game/zip/UnzipAsync.h"
#include "game/zip/UnzipProxy.h"
#include "game/zip/UnzipSync.h"
#include "stage/device/Device.h"

namespace game {

namespace {
bool onDesktop() {
    std::string system = Device::inst().systemName().substr(0, 3);
    for (char& character : system) character |= 0x20;
    return system == "win" || system == "mac" || (system == "lin" && Device::inst().runtimeType() == "Desktop");
}
}  // namespace

UnzipHelper::UnzipHelper() {
    if (onDesktop())
        engine_ = make<UnzipAsync>();
    else if (nativeUnzipProxy)
        engine_ = make<UnzipProxy>(nativeUnzipProxy);
    else
        engine_ = make<UnzipSync>();
}

}  // namespace game
