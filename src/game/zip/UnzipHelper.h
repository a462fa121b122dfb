#pragma once
#include "game/zip/UnzipEngine.h"
#include "stage/device/Extension.h"

namespace game {

// Unpacks archives into a folder while the screen goes on, in the way that suits the device.
class UnzipHelper : public Object {
public:
    // The device's unzip extension, for helpers made later; null without one.
    static inline Ref<Extension> nativeUnzipProxy;

    explicit UnzipHelper(bool mayUseProxy = true);

    // Writes every file of the packs below the target path, which ends in "/"; of equal names the
    // last pack's. Packs that cannot be read, or that hold a name leading elsewhere, end the run
    // before anything is written. One of onCompleted and onError comes in the end.
    void start(const UnzipEngine::Packs& packs, const std::string& target,
               const UnzipEngine::OnCompleted& onCompleted = {}, const UnzipEngine::OnProgress& onProgress = {},
               const UnzipEngine::OnError& onError = {}) {
        engine_->start(packs, target, onCompleted, onProgress, onError);
    }
    // Nothing is called any more.
    void cancel() { engine_->cancel(); }

    // By its own extension, whose care nobody knows.
    bool byDevice() const { return byDevice_; }

private:
    bool byDevice_ = false;
    Ref<UnzipEngine> engine_;
};

}  // namespace game
