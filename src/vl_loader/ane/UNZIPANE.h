#pragma once
#include "vl_loader/ane/ToolBase.h"

namespace vl_loader {

// Unpacks packs by the device's own means. Its answers are status events: "SUCCESS", "FAILURE" with the reason, and
// else how far it is, as "done:total".
class UNZIPProxy : public ToolBase {
public:
    using ToolBase::ToolBase;
    Value pushFile(const std::string& file) { return call("PUSHFILE", {file}); }
    Value unzip(const std::string& folder, bool inApp = false) { return call("UNZIP", {folder, inApp}); }
};

class UNZIPANE {
public:
    static constexpr const char* EXT_ID = "com.oramo.velmor.ane.unzip.UNZIPANE";
    // The same one for the whole run; an Error on devices without the extension.
    static const Ref<UNZIPProxy>& unZIPProxy() {
        static const auto& proxy = *new Ref<UNZIPProxy>(make<UNZIPProxy>(Extension::create(EXT_ID)));
        return proxy;
    }
};

}  // namespace vl_loader
