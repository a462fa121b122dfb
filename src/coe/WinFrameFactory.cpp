/*
 * Chooses the library symbol of a window frame from a style and a layout ending, and offers the
 * same choice to core through a port.
 */
#include "coe/WinFrameFactory.h"

#include "coe/CoeConfig.h"
#include "core/ports/WinFrameFactoryPort.h"

namespace coe {

void WinFrameFactory::init() {
    struct Frames : core::WinFrameFactoryPort {
        Ref<DisplayObject> create(const std::string& style, const std::string& suffix) override {
            return WinFrameFactory::create(style, suffix);
        }
    };
    // Static, so that the pointer given to the port stays valid after init() returns.
    static Frames frames;
    core::WinFrameFactoryPort::set(&frames);
}

Ref<DisplayObject> WinFrameFactory::create(const std::string& style, const std::optional<std::string>& suffix) {
    bool full = style == "full";
    std::string symbol = full ? "对话框全面板" : style == "right" ? "对话框右面板" : "对话框左面板";
    // The port passes an ending each time, so the screen class decides only for direct callers
    // that give none.
    const std::string& ending = suffix ? *suffix : CoeConfig::RES_SUFFIX;
    // The half panels without an ending are those of SCREEN_960x640.
    if (full || ending != SCREEN_960x640) symbol += ending;
    return core::SwfLib::createObject(symbol, "win_frame");
}

}  // namespace coe
