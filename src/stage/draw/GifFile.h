#pragma once
#include <memory>

#include "stage/draw/PictureFile.h"

struct GifFileType;

namespace stage {

// The first picture of a GIF file, read by giflib. What is wrong with the bytes is an Error.
class GifFile {
public:
    // Reads up to the pixels.
    explicit GifFile(ByteView bytes);
    GifFile(const GifFile&) = delete;

    // The canvas and the first frame have sizes of their own; the larger of each counts.
    PictureFile::Size size() const;
    // Once, into a transparent ARGB surface of that size.
    void paint(SDL_Surface& canvas);

private:
    void readExtension();
    void check(int result) const;

    struct Close {
        void operator()(GifFileType* file) const;
    };
    ByteView unread_;
    std::unique_ptr<GifFileType, Close> file_;
    int transparent_ = -1;  // one of the colours
};

}  // namespace stage
