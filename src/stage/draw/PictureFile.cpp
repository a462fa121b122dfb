/*
 * Turns the bytes of a file into an ARGB surface and that into an Image, and writes images as PNG.
 * The first bytes choose an entry of `types`, whose function reads the announced size; the
 * constructor checks that size against mostPixels before a surface is made or a picture decoded.
 * JPEG goes through SDL_image, while PNG and GIF are painted by their own classes into a surface
 * made here.
 */
#include "stage/draw/PictureFile.h"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <mutex>
#include <string>

#include "stage/base/Error.h"
#include "stage/draw/GifFile.h"
#include "stage/draw/Image.h"
#include "stage/draw/Pixels.h"
#include "stage/draw/PngFile.h"

namespace stage {

namespace {
using Size = PictureFile::Size;

// Pictures from files may not take more memory than this, however small the file is.
constexpr int64_t mostPixels = 4096 * 4096;

bool isOpaque(const SDL_Surface& surface) {
    for (int y = 0; y < surface.h; ++y) {
        auto* row =
            reinterpret_cast<const uint32_t*>(static_cast<uint8_t*>(surface.pixels) + ptrdiff_t(y) * surface.pitch);
        if (!std::all_of(row, row + surface.w, [](uint32_t pixel) { return pixels::alphaOf(pixel) == 255; }))
            return false;
    }
    return true;
}

uint32_t bigEndian(ByteView bytes, size_t at, size_t count) {
    uint32_t value = 0;
    for (size_t i = 0; i < count; ++i) value = value << 8 | bytes[at + i];
    return value;
}

bool startsWith(ByteView bytes, std::string_view start) { return textOf(bytes).starts_with(start); }

// Each goes over the whole picture, however few bytes it has.
constexpr int mostScans = 100;

int scansIn(std::string_view jpeg) {
    constexpr std::string_view mark = "\xFF\xDA";
    int scans = 0;
    for (size_t at = 0; (at = jpeg.find(mark, at)) != jpeg.npos; at += mark.size()) ++scans;
    return scans;
}

// The size stands in the frame header, somewhere behind the tables. The decoder would fill up a
// picture that was cut off with grey, so the end mark has to be there, too.
Size jpegSize(ByteView bytes) {
    // Starts behind the two bytes of the signature. The bound keeps at + 9, the last byte read for
    // a frame, inside the file.
    for (size_t at = 2; at + 10 <= bytes.size();) {
        if (bytes[at] != 0xFF) break;
        uint8_t mark = bytes[at + 1];
        if (mark == 0xFF) {
            ++at;
            continue;
        }
        // These stand alone. The decoder takes others below the frames' for no marks at all.
        if (mark == 0x01 || (mark >= 0xD0 && mark <= 0xD7)) {
            at += 2;
            continue;
        }
        if (mark < 0xC0) break;
        bool frame = mark >= 0xC0 && mark <= 0xCF && mark != 0xC4 && mark != 0xC8 && mark != 0xCC;
        if (frame) {
            const std::string_view picture = textOf(bytes.subspan(at));
            if (picture.rfind("\xFF\xD9") == std::string_view::npos) throw Error("the JPEG picture ends too early");
            if (mark > 0xC8) throw Error("the JPEG picture has arithmetic codes, which take seconds");
            const int scans = scansIn(picture);
            if (scans > mostScans) throw Error("the JPEG picture has too many scans");
            if (bytes[at + 9] == 4) throw Error("the JPEG picture has the colours of print (CMYK)");
            // Behind the two bytes of the mark come two of length and one of precision, then the
            // height at 5 and the width at 7, which is why the later one is read first.
            return {bigEndian(bytes, at + 7, 2), bigEndian(bytes, at + 5, 2), scans};
        }
        // The length counts its own two bytes but not the mark: with FF E0 00 10 at 2, the next
        // mark is at 2 + 2 + 16 = 20.
        at += 2 + bigEndian(bytes, at + 2, 2);
    }
    throw Error("the JPEG picture has no size");
}

Size pngSize(ByteView bytes) { return PngFile(bytes).size(); }
Size gifSize(ByteView bytes) { return GifFile(bytes).size(); }

struct Type {
    std::string_view start;
    Size (*size)(ByteView);
};
constexpr Type types[] = {{"\x89PNG\r\n\x1A\n", pngSize}, {"\xFF\xD8", jpegSize}, {"GIF8", gifSize}};

const Type& typeOf(ByteView bytes) {
    if (bytes.size() > PictureFile::mostBytes) throw Error("the picture file is too large");
    for (const Type& type : types)
        if (startsWith(bytes, type.start)) return type;
    throw Error(bytes.empty() ? "an empty file is no picture" : "the bytes are no JPEG, PNG or GIF picture");
}
}  // namespace

Size PictureFile::sizeOf(ByteView bytes) { return typeOf(bytes).size(bytes); }

PictureFile::PictureFile(ByteView bytes) {
    const Type& type = typeOf(bytes);
    Size size = type.size(bytes);
    Image::checkSize(size.width, size.height, mostPixels);
    // The size function also serves to tell the types apart. readJpeg() gets its surface from the
    // decoder, while the other two need one of the announced size to paint on.
    if (type.size == jpegSize) {
        surface_ = readJpeg(bytes);
    } else {
        surface_ = made(static_cast<int>(size.width), static_cast<int>(size.height));
        if (type.size == gifSize)
            GifFile(bytes).paint(*surface_);
        else
            PngFile(bytes).paint(*surface_);
    }
    opaque_ = isOpaque(*surface_);
}

PictureFile::Surface PictureFile::made(int width, int height) {
    Surface surface(SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888));
    if (!surface) throw Error("no memory for a picture");
    return surface;
}

// Left to itself, SDL_image would try every decoder that it has.
PictureFile::Surface PictureFile::readJpeg(ByteView bytes) {
    static std::once_flag once;  // two threads must not load the library behind SDL_image at once
    std::call_once(once, [] { IMG_Init(IMG_INIT_JPG); });
    // The stream reads straight from `bytes`, without a copy, and the check against mostBytes in
    // typeOf() keeps the size within an int.
    SDL_RWops* file = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
    Surface surface(file ? IMG_LoadJPG_RW(file) : nullptr);
    if (file) SDL_RWclose(file);
    if (!surface) throw Error(std::string("the JPEG picture is broken: ") + SDL_GetError());
    // The conversion is finished before reset() frees the surface that it reads from.
    if (surface->format->format != SDL_PIXELFORMAT_ARGB8888)
        surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_ARGB8888, 0));
    if (!surface) throw Error("no memory for a picture");
    return surface;
}

Ref<Image> PictureFile::image() {
    // The image takes over the surface, so surface_ is empty afterwards and a second call would
    // have no pixels to hand on.
    auto made = make<Image>(surface_.release());
    made->setOpaque(opaque_);
    return made;
}

void PictureFile::Free::operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }

Ref<Image> Image::decode(ByteView bytes) { return PictureFile(bytes).image(); }

Bytes Image::encodePng() const {
    if (!surface_) throw Error("a picture without pixels cannot be written");
    // The memory stream cannot grow, so there is room for the raw pixels, a 64th of a byte per
    // pixel, a byte per row and 4096 more: 100 by 100 pixels get 40000 + 156 + 100 + 4096 = 44352
    // bytes.
    Bytes bytes(size_t(width_) * height_ * 4 + size_t(width_) * height_ / 64 + size_t(height_) + 4096);
    SDL_RWops* file = SDL_RWFromMem(bytes.data(), static_cast<int>(bytes.size()));
    if (!file) throw Error(SDL_GetError());
    bool written = IMG_SavePNG_RW(surface_, file, 0) == 0;
    // The position tells how much was written and has to be read before the stream is closed; a
    // negative one, which is an error, leaves no bytes.
    bytes.resize(static_cast<size_t>(std::max<Sint64>(0, SDL_RWtell(file))));
    SDL_RWclose(file);
    if (!written) throw Error(std::string("the picture could not be written: ") + SDL_GetError());
    return bytes;
}

}  // namespace stage
