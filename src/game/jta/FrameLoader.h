#pragma once
#include "game/jta/FrameData.h"

namespace game {

// Decodes the picture of one frame after another; a frame with a picture for its transparency takes
// two decodings.
class FrameLoader : public ImageDecoder {
public:
    void load(const Ref<FrameData>& frame);

protected:
    void onMade() override;

private:
    void onDecoded();
    void onFailed();
    void finish(const Ref<Image>& picture);

    Ref<FrameData> frame_;
    Ref<Image> colors_;  // while the transparency is being decoded
};

}  // namespace game
