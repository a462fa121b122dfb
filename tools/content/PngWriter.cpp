/*
 * Encodes pictures as PNG, with a colour table where Palette finds that good enough and in full
 * colour otherwise. A single picture gets a palette of its own; several share one or, if that is
 * not good, are encoded one by one.
 */
#include "content/PngWriter.h"

#include <png.h>

#include <algorithm>

#include "content/Palette.h"
#include "stage/base/Error.h"

namespace content {

using namespace stage;

namespace {

Bytes write(png_image& header, const void* pixels, int stride, const void* colors) {
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(header);
    Bytes file(size);
    // The size goes in as the room in the buffer and comes back as the length written.
    if (!png_image_write_to_memory(&header, file.data(), &size, 0, pixels, stride, colors))
        throw Error(std::string("the picture could not be written: ") + header.message);
    file.resize(size);
    return file;
}

png_image headerOf(const Image& picture, png_uint_32 format) {
    return {.version = PNG_IMAGE_VERSION,
            .width = png_uint_32(picture.width()),
            .height = png_uint_32(picture.height()),
            .format = format,
            .flags = PNG_IMAGE_FLAG_COLORSPACE_NOT_sRGB};
}

Bytes withPalette(const Image& picture, const Palette& palette) {
    const Bytes indexes = palette.indexesOf(picture);
    png_image header = headerOf(picture, PNG_FORMAT_BGRA_COLORMAP);
    header.colormap_entries = png_uint_32(palette.colors().size());
    return write(header, indexes.data(), picture.width(), palette.colors().data());
}

}  // namespace

Bytes encodePng(const Image& picture) {
    // Kept for comparison: for a small picture the table can cost more than the indexes save.
    Bytes plain = picture.encodePng();
    const Palette palette({&picture});
    if (!palette.good()) return plain;
    Bytes small = withPalette(picture, palette);
    return small.size() < plain.size() ? small : plain;
}

std::vector<Bytes> encodePngs(const std::vector<const Image*>& pictures) {
    if (pictures.size() == 1) return {encodePng(*pictures[0])};
    const Palette common(pictures);
    std::vector<Bytes> files;
    // With a shared palette the sizes are not compared, so the pictures keep the same table.
    for (const Image* picture : pictures)
        files.push_back(common.good() ? withPalette(*picture, common) : encodePng(*picture));
    return files;
}

}  // namespace content
