#pragma once
#include <memory>

#include "stage/draw/Image.h"

namespace stage {

// The picture in the bytes of a JPEG, PNG or GIF file. Decoding touches no shared object, so that
// worker threads can do it; the image is made of it on the loop's thread, once.
class PictureFile {
public:
    // Larger files are an error, and need not be fetched.
    static constexpr size_t mostBytes = 32 << 20;

    explicit PictureFile(ByteView bytes);
    Ref<Image> image();

    // As the file announces it.
    struct Size {
        int64_t width, height;
        int scans = 1;  // how often the decoder goes over the whole picture
    };
    static Size sizeOf(ByteView bytes);

private:
    struct Free {
        void operator()(SDL_Surface* surface) const;
    };
    using Surface = std::unique_ptr<SDL_Surface, Free>;
    static Surface made(int width, int height);
    static Surface readJpeg(ByteView bytes);

    Surface surface_;
    bool opaque_ = false;
};

}  // namespace stage
