#pragma once
#include "game/zip/UnzipEngine.h"
#include "stage/device/Extension.h"

namespace game {

// Leaves the work to the device's own unzip extension.
class UnzipProxy : public UnzipEngine {
public:
    explicit UnzipProxy(Ref<Extension> extension) : extension_(std::move(extension)) {}

protected:
    void begin() override;
    void end() override;

private:
    void onStatus(StatusEvent& status);

    Ref<Extension> extension_;
};

}  // namespace game
