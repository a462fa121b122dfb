#pragma once
#include <map>

#include "stage/art/ArtFile.h"
#include "stage/display/DisplayObject.h"
#include "stage/draw/Image.h"

namespace stage {

// A library's data, shared by all that was made from it.
class ArtSource : public Object {
public:
    explicit ArtSource(ArtFile file) : file_(std::move(file)), images_(file_.pictures.size()) {}

    const ArtFile& file() const { return file_; }
    // A picture in any size, its corners unscaled where it has a grid. What has the same size shares
    // one image; without a grid the image always has its own size.
    Ref<Image> image(uint32_t picture, double width, double height);

    Ref<DisplayObject> create(const ArtFile::Node& node);

private:
    const Ref<Image>& image(uint32_t picture);
    Ref<DisplayObject> createBitmap(const ArtFile::Node& node);
    Ref<DisplayObject> createText(const ArtFile::Node& node);
    Ref<DisplayObject> createUse(const ArtFile::Node& node);

    ArtFile file_;
    std::vector<Ref<Image>> images_;  // decoded when they are first needed
    struct Size {
        uint32_t picture;
        int width, height;
        auto operator<=>(const Size&) const = default;
    };
    std::map<Size, Weak<Image>> stretched_;
};

}  // namespace stage
