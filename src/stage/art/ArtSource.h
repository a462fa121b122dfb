#pragma once
#include <unordered_map>

#include "stage/art/ArtFile.h"
#include "stage/display/DisplayObject.h"
#include "stage/draw/Image.h"

namespace stage {

// A library's data, shared by all that was made from it.
class ArtSource : public Object {
public:
    explicit ArtSource(ArtFile file) : file_(std::move(file)), images_(file_.pictures.size()) {}

    const ArtFile& file() const { return file_; }
    // Decoded when it is first needed.
    const Ref<Image>& image(uint32_t picture);
    // The part that is stretched; none for pictures without corners to keep.
    std::optional<Rect> grid(uint32_t picture) const;
    // The image of a picture symbol in the symbol's size; null for symbols of other kinds.
    Ref<Image> imageOf(uint32_t root);

    Ref<DisplayObject> create(const ArtFile::Node& node);

private:
    Ref<DisplayObject> createBitmap(const ArtFile::Node& node);
    Ref<DisplayObject> createText(const ArtFile::Node& node);
    Ref<DisplayObject> createUse(const ArtFile::Node& node);

    ArtFile file_;
    std::vector<Ref<Image>> images_;
    std::unordered_map<uint32_t, Ref<Image>> stretched_;
};

}  // namespace stage
