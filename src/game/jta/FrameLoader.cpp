/*
 * Decodes the colours of a frame, then its separate transparency if there is one, and hands a
 * single image to DecodeSupport.
 */
#include "game/jta/FrameLoader.h"

#include "game/jta/DecodeSupport.h"

namespace game {

void FrameLoader::onMade() {
    listen(Event::COMPLETE, {this, &FrameLoader::onDecoded});
    listen(Event::ERROR, {this, &FrameLoader::onFailed});
}

void FrameLoader::load(const Ref<FrameData>& frame) {
    frame_ = frame;
    decode({frame->raw.begin(), frame->raw.end()});
}

void FrameLoader::onDecoded() {
    Ref<Image> picture = image();
    ByteView alpha = frame_->rawAlpha;
    // While colors_ is null, this is the first picture; once set, it marks the second pass.
    if (!colors_ && !alpha.empty()) {
        colors_ = picture;
        return decode({alpha.begin(), alpha.end()});
    }
    if (colors_) picture->copyColors(*colors_);
    finish(picture);
}

void FrameLoader::onFailed() { finish(nullptr); }

void FrameLoader::finish(const Ref<Image>& picture) {
    close();
    colors_ = nullptr;
    // Emptied before the call, as onLoaded() makes this loader available again.
    DecodeSupport::inst().onLoaded(this, std::exchange(frame_, nullptr), picture);
}

}  // namespace game
