#pragma once
#include "stage/art/ArtSource.h"
#include "stage/display/Clip.h"

namespace stage {

class Bitmap;
class TextField;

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

    void addParts();
    void showParts(int frame);
    void showLook();
    void watchPointer();
    void onOver();
    void onOut();
    void onPress();
    void onRelease();
    void onGone();
    Rect box() const { return {-node_.originX, -node_.originY, node_.width, node_.height}; }

    Ref<ArtSource> source_;
    const ArtFile::Node& node_;
    Ref<Bitmap> look_;  // not a child: children are what the layout lists
    uint32_t shown_ = ArtFile::none;
    std::vector<Part> parts_;
    Weak<EventDispatcher> pressedOn_;
    bool over_ = false, down_ = false;
};

}  // namespace stage
