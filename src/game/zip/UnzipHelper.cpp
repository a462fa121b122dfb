/*
 * Picks the engine once, on construction: worker threads on a desktop, elsewhere the extension if
 * there is one and the caller allows it, else slices on the frames.
 */
#include "game/zip/UnzipHelper.h"

#include "game/zip/UnzipAsync.h"
#include "game/zip/UnzipProxy.h"
#include "game/zip/UnzipSync.h"
#include "stage/device/Device.h"

namespace game {

UnzipHelper::UnzipHelper(bool mayUseProxy) : byDevice_(mayUseProxy && !Device::inst().desktop() && nativeUnzipProxy) {
    if (Device::inst().desktop())
        engine_ = make<UnzipAsync>();
    else if (byDevice_)
        engine_ = make<UnzipProxy>(nativeUnzipProxy);
    else
        engine_ = make<UnzipSync>();
}

}  // namespace game
