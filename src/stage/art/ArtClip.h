#pragma once
#include "stage/art/ArtSource.h"
#include "stage/display/Clip.h"

namespace stage {

// A clip made from a library: a panel, a button, a tab, a row, a place for something, a whole screen.
// It shows a picture for each frame beneath its children. Pictures with a grid keep their corners
// when the clip is scaled. Where the art has them, the frame's other looks show while the pointer is
// over it or presses it, without changing the frame.
class ArtClip : public Clip {
public:
    ArtClip(Ref<ArtSource> source, const ArtFile::Node& node);
    ~ArtClip() override;

protected:
    void onMade() override;
    void showFrame(int frame) override;
    Rect ownBounds() const override;
    void paintOwn(Painter& painter) override;
    bool ownHit(Point point) const override;

private:
    // What differs from frame to frame.
    struct Part {
        Ref<DisplayObject> object;
        const ArtFile::Node* node;
    };

    void setStage(Stage* stage) override;
    void addParts();
    void showParts(int frame);
    void showLook();
    void watchPointer();
    void onOver();
    void onOut();
    void onPress();
    void onRelease();
    void onGone();
    bool shows() const { return look_ != ArtFile::none; }
    Rect box() const { return {-node_.originX, -node_.originY, node_.width, node_.height}; }

    Ref<ArtSource> source_;
    const ArtFile::Node& node_;
    uint32_t look_ = ArtFile::none;  // the picture shown
    std::vector<Part> parts_;
    Weak<EventDispatcher> pressedOn_;
    bool over_ = false, down_ = false;
};

}  // namespace stage
