#include "stage/draw/PictureFile.h"

#include <SDL.h>
#include <SDL_image.h>
#include <png.h>

#include <algorithm>
#include <mutex>
#include <string>

#include "stage/base/Error.h"
#include "stage/draw/GifFile.h"
#include "stage/draw/Image.h"
#include "stage/draw/Pixels.h"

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

[[noreturn]] void tooShort(const char* type) { throw Error(std::string("the ") + type + " picture ends too early"); }

bool startsWith(ByteView bytes, std::string_view start) { return textOf(bytes).starts_with(start); }

constexpr size_t chunkFrame = 12;  // length, type, checksum

// All chunks must be there up to the last: reading beyond the end the decoder might never stop. The size has to stand
// first, though the decoder would find it behind others, too.
Size pngSize(ByteView bytes) {
    size_t at = 8;
    if (bytes.size() >= at + chunkFrame && textOf(bytes.subspan(at + 4, 4)) != "IHDR")
        throw Error("the PNG picture does not begin with its size");
    while (at + chunkFrame <= bytes.size() && textOf(bytes.subspan(at + 4, 4)) != "IEND")
        at += chunkFrame + bigEndian(bytes, at, 4);
    if (at + chunkFrame > bytes.size() || at == 8) tooShort("PNG");
    return {bigEndian(bytes, 16, 4), bigEndian(bytes, 20, 4)};
}

// SDL_image takes the bytes of such pictures for something else when one shade is transparent.
bool isGrey(ByteView png) { return png[25] == PNG_COLOR_TYPE_GRAY; }

// The other reader would correct shades by it, while colours are shown as they are.
Bytes withoutGamma(ByteView png) {
    Bytes bytes(png.begin(), png.begin() + 8);
    for (size_t at = 8, size; at + chunkFrame <= png.size(); at += size) {
        size = std::min(png.size() - at, chunkFrame + bigEndian(png, at, 4));
        const ByteView chunk = png.subspan(at, size);
        if (textOf(chunk.subspan(4, 4)) != "gAMA") bytes.insert(bytes.end(), chunk.begin(), chunk.end());
    }
    return bytes;
}

// The size stands in the frame header, somewhere behind the tables. The decoder would fill up a
// picture that was cut off with grey, so the end mark has to be there, too.
Size jpegSize(ByteView bytes) {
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
            if (textOf(bytes.subspan(at)).rfind("\xFF\xD9") == std::string_view::npos) tooShort("JPEG");
            if (bytes[at + 9] == 4) throw Error("the JPEG picture has the colours of print (CMYK)");
            return {bigEndian(bytes, at + 7, 2), bigEndian(bytes, at + 5, 2)};
        }
        at += 2 + bigEndian(bytes, at + 2, 2);
    }
    throw Error("the JPEG picture has no size");
}

Size gifSize(ByteView bytes) { return GifFile(bytes).size(); }

struct Type {
    const char* name;
    std::string_view start;
    Size (*size)(ByteView);
};
constexpr Type types[] = {
    {"PNG", "\x89PNG\r\n\x1A\n", pngSize}, {"JPG", "\xFF\xD8", jpegSize}, {"GIF", "GIF8", gifSize}};

const Type& typeOf(ByteView bytes) {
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
    if (type.size == gifSize)
        surface_ = readGif(bytes);
    else if (type.size == pngSize)
        surface_ = isGrey(bytes) ? readGrey(bytes) : read(bytes, type.name, IMG_LoadPNG_RW);
    else
        surface_ = read(bytes, type.name, IMG_LoadJPG_RW);
    opaque_ = isOpaque(*surface_);
}

PictureFile::Surface PictureFile::made(int width, int height) {
    Surface surface(SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888));
    if (!surface) throw Error("no memory for a picture");
    return surface;
}

// Left to itself, SDL_image would try every decoder that it has.
PictureFile::Surface PictureFile::read(ByteView bytes, const char* type, Decoder decode) {
    static std::once_flag once;  // two threads must not load the libraries behind SDL_image at once
    std::call_once(once, [] { IMG_Init(IMG_INIT_JPG | IMG_INIT_PNG); });
    SDL_RWops* file = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
    Surface surface(file ? decode(file) : nullptr);
    if (file) SDL_RWclose(file);
    if (!surface) throw Error(std::string("the ") + type + " picture is broken: " + SDL_GetError());
    if (surface->format->format != SDL_PIXELFORMAT_ARGB8888)
        surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_ARGB8888, 0));
    if (!surface) throw Error("no memory for a picture");
    return surface;
}

PictureFile::Surface PictureFile::readGrey(ByteView file) {
    const Bytes png = withoutGamma(file);
    png_image picture{.version = PNG_IMAGE_VERSION};
    auto check = [&](bool done) {
        if (!done) throw Error(std::string("the PNG picture is broken: ") + picture.message);
    };
    std::unique_ptr<png_image, void (*)(png_image*)> ended(&picture, png_image_free);
    check(png_image_begin_read_from_memory(&picture, png.data(), png.size()));
    picture.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;
    picture.format = PNG_FORMAT_BGRA;
    Surface surface = made(static_cast<int>(picture.width), static_cast<int>(picture.height));
    check(png_image_finish_read(&picture, nullptr, surface->pixels, surface->pitch, nullptr));
    return surface;
}

PictureFile::Surface PictureFile::readGif(ByteView bytes) {
    GifFile gif(bytes);
    Surface canvas = made(static_cast<int>(gif.size().width), static_cast<int>(gif.size().height));
    gif.paint(*canvas);
    return canvas;
}

Ref<Image> PictureFile::image() {
    auto made = make<Image>(surface_.release());
    made->setOpaque(opaque_);
    return made;
}

void PictureFile::Free::operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }

Ref<Image> Image::decode(ByteView bytes) { return PictureFile(bytes).image(); }

Bytes Image::encodePng() const {
    if (!surface_) throw Error("a picture without pixels cannot be written");
    Bytes bytes(size_t(width_) * height_ * 4 + size_t(width_) * height_ / 64 + size_t(height_) + 4096);
    SDL_RWops* file = SDL_RWFromMem(bytes.data(), static_cast<int>(bytes.size()));
    if (!file) throw Error(SDL_GetError());
    bool written = IMG_SavePNG_RW(surface_, file, 0) == 0;
    bytes.resize(static_cast<size_t>(std::max<Sint64>(0, SDL_RWtell(file))));
    SDL_RWclose(file);
    if (!written) throw Error(std::string("the picture could not be written: ") + SDL_GetError());
    return bytes;
}

}  // namespace stage
