#include "vl_loader/MobileLoader.h"

#include "game/Logger.h"
#include "stage/device/Device.h"
#include "stage/device/Extension.h"
#include "stage/files/Percent.h"
#include "vl_loader/ane/UNZIPANE.h"
#include "vl_loader/ane/VovodezANE.h"

namespace vl_loader {

void AndroidUtils::installAPK(const std::string& path) {
    Device::inst().openIntent("intent://" + percentEncode(path, "/") +
                              "#Intent;scheme=file;action=android.intent.action.VIEW;"
                              "type=application/vnd.android.package-archive;end");
}

Value MobileLoader::get(const std::string& name) {
    return name == "unzipProxy" ? Value(UNZIPANE::unZIPProxy()) : GameLoader::get(name);
}

// What the device does not tell stays empty, with all after it.
Ref<Record> MobileLoader::readPhoneInfo() {
    constexpr const char* toolkit = "com.oramo.android.Toolkit";
    auto info = makeRecord({{"buildInfo", {}}, {"hardwareInfo", {}}, {"telephony", {}}, {"connectivityInfo", {}}});
    try {
        Ref<Extension> device = Extension::create(toolkit);
        if (!device) return info;
        for (const char* fact : {"buildInfo", "telephony", "connectivityInfo"}) info->set(fact, device->call(fact));
    } catch (const std::exception& error) {
        game::Logger::print(error.what());
    }
    return info;
}

Value VelmorLoader::partnerProxy() { return VovodezANE::vovodezProxy(); }

}  // namespace vl_loader
