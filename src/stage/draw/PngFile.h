#pragma once
#include "stage/draw/PictureFile.h"

namespace stage {

// A PNG file, read by libpng. It gets only the parts that make the pixels and reads up to the last row: what else is
// there can unpack to any size.
class PngFile {
public:
    // An Error if the file doesn't begin with its size, or is cut off.
    explicit PngFile(ByteView bytes);

    PictureFile::Size size() const;
    // Into an ARGB surface of that size.
    void paint(SDL_Surface& canvas) const;

private:
    ByteView bytes_;
};

}  // namespace stage
