#include "game/jta/FrameLoader.h"

#include "game/jta/DecodeSupport.h"

namespace game {

void FrameLoader::onMade() {
    listen(Event::COMPLETE, {this, &FrameLoader::onDecoded});
    listen(Event::ERROR, {this, &FrameLoader::onFailed});
}

void FrameLoader::load(const Ref<FrameData>& frame) {
    frame_ = frame;
    decode(std::exchange(frame->raw, {}));
}

void FrameLoader::onDecoded() {
    Ref<Image> picture = image();
    if (frame_->owner && !colors_ && !frame_->rawAlpha.empty()) {
        colors_ = picture;
        return decode(std::exchange(frame_->rawAlpha, {}));
    }
    if (colors_) picture->copyColors(*colors_);
    finish(picture);
}

void FrameLoader::onFailed() { finish(nullptr); }

void FrameLoader::finish(const Ref<Image>& picture) {
    close();
    colors_ = nullptr;
    DecodeSupport::inst().onLoaded(this, std::exchange(frame_, nullptr), picture);
}

}  // namespace game
