#pragma once
#include "stage/display/DisplayObject.h"
#include "stage/draw/KeptImage.h"

namespace stage {

// Shows an image; many bitmaps may show the same one. A press on its rectangle is
// one on its parent.
class Bitmap : public DisplayObject, private Image::View {
public:
    explicit Bitmap(Ref<Image> image = {}, bool smoothing = false);
    ~Bitmap() override;

    const Ref<Image>& image() const { return image_; }
    void setImage(Ref<Image> image);
    bool smoothing() const { return smoothing_; }
    void setSmoothing(bool smoothing);

    // With a nine-slice grid (the middle part of the image, in its pixels) the bitmap has a size of
    // its own: width and height set that, and the corners keep theirs.
    void setGrid(std::optional<Rect> grid);
    void setWidth(double width) override;
    void setHeight(double height) override;

protected:
    Rect ownBounds() const override;
    void paintOwn(Painter& painter) override;
    bool partOfParent() const override { return true; }

private:
    void imageChanged() override;
    void startGrid();
    void resizeGrid(double& side, double size);

    Ref<Image> image_;
    bool smoothing_;
    std::optional<Rect> grid_;
    double gridWidth_ = 0, gridHeight_ = 0;
    KeptImage sliced_;  // what the grid makes of the image, for its version
    uint64_t slicedVersion_ = 0;
};

}  // namespace stage
