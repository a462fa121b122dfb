#pragma once
#include "vl_loader/GameLoader.h"

namespace vl_loader {

class AndroidUtils {
public:
    // Has the device offer to install the app package.
    static void installAPK(const std::string& path);
};

// The shell on phones: it knows the device, unpacks by its means and installs apps.
class MobileLoader : public GameLoader {
public:
    Value get(const std::string& name) override;

protected:
    Ref<Record> readPhoneInfo() override;
    void installAPK(const std::string& path) override { AndroidUtils::installAPK(path); }
};

// The main class of this app.
class VelmorLoader : public MobileLoader {
public:
    Value get(const std::string& name) override {
        return name == "flashScreenBgColor" ? Value(0xFFFFFF) : MobileLoader::get(name);
    }

protected:
    Value partnerProxy() override;
};

}  // namespace vl_loader
