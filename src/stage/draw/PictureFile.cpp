#include "stage/draw/PictureFile.h"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <mutex>
#include <string>

#include "stage/base/Error.h"
#include "stage/draw/Image.h"
#include "stage/draw/Pixels.h"

namespace stage {

namespace {
struct Size {
    int64_t width, height;
};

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

uint32_t little16(ByteView bytes, size_t at) { return bytes[at] | uint32_t(bytes[at + 1]) << 8; }

[[noreturn]] void tooShort(const char* type) { throw Error(std::string("the ") + type + " picture ends too early"); }

bool startsWith(ByteView bytes, std::string_view start) { return textOf(bytes).starts_with(start); }

// All chunks must be there up to the last: reading beyond the end the decoder might never stop.
Size pngSize(ByteView bytes) {
    constexpr size_t frame = 12;  // of a chunk: length, type, checksum
    size_t at = 8;
    while (at + frame <= bytes.size() && textOf(bytes.subspan(at + 4, 4)) != "IEND")
        at += frame + bigEndian(bytes, at, 4);
    if (at + frame > bytes.size() || at == 8) tooShort("PNG");
    return {bigEndian(bytes, 16, 4), bigEndian(bytes, 20, 4)};
}

// The size stands in the frame header, somewhere behind the tables. The decoder would fill up a
// picture that was cut off with grey, so the end mark has to be there, too.
Size jpegSize(ByteView bytes) {
    for (size_t at = 2; at + 9 <= bytes.size();) {
        if (bytes[at] != 0xFF) break;
        uint8_t mark = bytes[at + 1];
        if (mark == 0xFF) {
            ++at;
            continue;
        }
        bool frame = mark >= 0xC0 && mark <= 0xCF && mark != 0xC4 && mark != 0xC8 && mark != 0xCC;
        if (frame) {
            if (textOf(bytes.subspan(at)).rfind("\xFF\xD9") == std::string_view::npos) tooShort("JPEG");
            return {bigEndian(bytes, at + 7, 2), bigEndian(bytes, at + 5, 2)};
        }
        at += 2 + bigEndian(bytes, at + 2, 2);
    }
    throw Error("the JPEG picture has no size");
}

// Steps over blocks that begin with their size, up to the empty one.
size_t afterBlocks(ByteView bytes, size_t at) {
    while (at < bytes.size() && bytes[at]) at += bytes[at] + 1u;
    if (at >= bytes.size()) tooShort("GIF");
    return at + 1;
}

size_t colorTableSize(uint8_t flags) { return flags & 0x80 ? size_t(6) << (flags & 7) : 0; }

// The canvas and the first picture on it have sizes of their own; the larger of each counts.
Size gifSize(ByteView bytes) {
    if (bytes.size() < 13) tooShort("GIF");
    Size size{little16(bytes, 6), little16(bytes, 8)};
    size_t at = 13 + colorTableSize(bytes[10]);
    while (at + 10 <= bytes.size() && bytes[at] == 0x21) at = afterBlocks(bytes, at + 2);
    if (at + 10 > bytes.size()) tooShort("GIF");
    if (bytes[at] != 0x2C) throw Error("the GIF holds no picture");
    afterBlocks(bytes, at + 11 + colorTableSize(bytes[at + 9]));
    return {std::max<int64_t>(size.width, little16(bytes, at + 5)),
            std::max<int64_t>(size.height, little16(bytes, at + 7))};
}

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

PictureFile::PictureFile(ByteView bytes) {
    const Type& type = typeOf(bytes);
    Size size = type.size(bytes);
    Image::checkSize(size.width, size.height);

    static std::once_flag once;  // two threads must not load the libraries behind SDL_image at once
    std::call_once(once, [] { IMG_Init(IMG_INIT_JPG | IMG_INIT_PNG); });
    SDL_RWops* file = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
    surface_.reset(file ? IMG_LoadTyped_RW(file, 1, type.name) : nullptr);
    if (!surface_) throw Error(std::string("the ") + type.name + " picture is broken: " + SDL_GetError());
    if (surface_->format->format != SDL_PIXELFORMAT_ARGB8888)
        surface_.reset(SDL_ConvertSurfaceFormat(surface_.get(), SDL_PIXELFORMAT_ARGB8888, 0));
    if (!surface_) throw Error("no memory for a picture");
    opaque_ = isOpaque(*surface_);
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
