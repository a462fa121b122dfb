#pragma once
#include <map>

#include "stage/art/ArtFile.h"
#include "stage/display/DisplayObject.h"
#include "stage/draw/KeptImage.h"
#include "stage/loop/Loop.h"

namespace stage {

// A library's data, shared by all that was made from it.
class ArtSource : public Object {
public:
    explicit ArtSource(ArtFile file) : file_(std::move(file)), pictures_(file_.pictures.size()) {}
    ~ArtSource() override;

    const ArtFile& file() const { return file_; }
    // A picture in any size, its corners unscaled where it has a grid. What has the same size shares
    // one image; without a grid the image always has its own size.
    Ref<Image> image(uint32_t picture, double width, double height);

    // Has a worker decode the picture if it is large, so that the frame that shows it need not.
    void prepare(uint32_t picture);

    Ref<DisplayObject> create(const ArtFile::Node& node);

protected:
    void onMade() override;

private:
    struct Decoding;
    struct Picture {
        KeptImage image;
        std::shared_ptr<Decoding> decoding;
        Loop::Ticket ticket;
    };
    Ref<Image> image(uint32_t picture);
    Ref<DisplayObject> createBitmap(const ArtFile::Node& node);
    Ref<DisplayObject> createText(const ArtFile::Node& node);
    Ref<DisplayObject> createUse(const ArtFile::Node& node);

    ArtFile file_;
    std::vector<Picture> pictures_;  // decoded when they are needed
    struct Size {
        uint32_t picture;
        int width, height;
        auto operator<=>(const Size&) const = default;
    };
    std::map<Size, KeptImage> stretched_;
};

}  // namespace stage
