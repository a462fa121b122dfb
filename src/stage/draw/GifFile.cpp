/*
 * Reads the first picture of a GIF with giflib. The constructor goes through the records up to
 * that picture's description, after which size() is known and paint() decodes the rows. The bytes
 * are read forward only, so paint() can serve just once.
 */
#include "stage/draw/GifFile.h"

#include <SDL.h>
#include <gif_lib.h>

#include <algorithm>
#include <array>
#include <string>
#include <vector>

#include "stage/base/Error.h"

namespace stage {

namespace {
// Up to the end of the first picture. Codes that give no pixels can keep the decoder busy for a second a megabyte.
constexpr size_t mostBytes = 4 << 20;

[[noreturn]] void fail(int code) {
    const char* reason = GifErrorString(code);
    throw Error(std::string("the GIF picture is broken: ") + (reason ? reason : "it can't be read"));
}

// Takes the bytes off the front of the view that UserData points to. At its end giflib gets fewer
// than it asked for, which it treats as a failed read.
int readBytes(GifFileType* file, GifByteType* to, int count) {
    ByteView& unread = *static_cast<ByteView*>(file->UserData);
    const size_t size = std::min(unread.size(), static_cast<size_t>(count));
    std::copy_n(unread.begin(), size, to);
    unread = unread.subspan(size);
    return static_cast<int>(size);
}

// For every byte that a pixel can be: black where the file has no colour for it.
std::array<uint32_t, 256> paletteOf(const ColorMapObject* colors, int transparent) {
    std::array<uint32_t, 256> palette;
    for (int i = 0; i < 256; ++i) {
        const GifColorType color = colors && i < colors->ColorCount ? colors->Colors[i] : GifColorType{};
        // An index beyond the file's colours still finds an entry. A transparent index of -1,
        // giflib's sign for none, matches no entry.
        palette[i] = i == transparent ? 0 : 0xFF000000 | color.Red << 16 | color.Green << 8 | color.Blue;
    }
    return palette;
}
}  // namespace

GifFile::GifFile(ByteView bytes) : unread_(bytes.first(std::min(bytes.size(), mostBytes))) {
    int error = 0;
    // giflib keeps the address of unread_, so this object must stay where it is while the file is
    // open, and the bytes must last as long.
    file_.reset(DGifOpen(&unread_, readBytes, &error));
    if (!file_) fail(error);
    GifRecordType type;
    do {
        check(DGifGetRecordType(file_.get(), &type));
        if (type == EXTENSION_RECORD_TYPE) readExtension();
    } while (type == EXTENSION_RECORD_TYPE);
    if (type == IMAGE_DESC_RECORD_TYPE) check(DGifGetImageDesc(file_.get()));
    // Also catches a file without a picture record: no description was read then, and the sizes
    // are still 0.
    if (file_->Image.Width == 0 || file_->Image.Height == 0) throw Error("the GIF holds no picture");
}

void GifFile::readExtension() {
    int kind = 0;
    GifByteType* block = nullptr;  // its size, then its bytes
    check(DGifGetExtension(file_.get(), &kind, &block));
    GraphicsControlBlock control;
    // The blocks that follow must be read to the end, whatever the kind, or the next record would
    // be looked for in the middle of this one.
    if (kind == GRAPHICS_EXT_FUNC_CODE && block && DGifExtensionToGCB(block[0], block + 1, &control) == GIF_OK)
        transparent_ = control.TransparentColor;
    while (block) check(DGifGetExtensionNext(file_.get(), &block));
}

// A picture may be larger than the screen the file names: 12 × 8 on a screen of 10 × 10 gives 12 ×
// 10.
PictureFile::Size GifFile::size() const {
    return {std::max(file_->SWidth, file_->Image.Width), std::max(file_->SHeight, file_->Image.Height)};
}

void GifFile::paint(SDL_Surface& canvas) {
    const GifImageDesc& frame = file_->Image;
    const auto palette = paletteOf(frame.ColorMap ? frame.ColorMap : file_->SColorMap, transparent_);
    // A frame that fills the canvas is shown whole, whatever place it names.
    const bool fills = frame.Width == canvas.w && frame.Height == canvas.h;
    const int left = fills ? 0 : frame.Left, top = fills ? 0 : frame.Top;
    std::vector<GifPixelType> line(frame.Width);
    const auto paintRows = [&](int first, int step) {
        for (int y = top + first; y < top + frame.Height; y += step) {
            // Rows below the canvas are decoded too, since the next row can only be reached
            // through them.
            check(DGifGetLine(file_.get(), line.data(), frame.Width));
            if (y >= canvas.h) continue;
            auto* row = reinterpret_cast<uint32_t*>(static_cast<uint8_t*>(canvas.pixels) + ptrdiff_t(y) * canvas.pitch);
            for (int x = left; x < std::min(left + frame.Width, canvas.w); ++x) row[x] = palette[line[x - left]];
        }
    };
    if (!frame.Interlace) return paintRows(0, 1);
    // Interlaced rows come in four passes; with 10 rows these are 0 8, then 4, then 2 6, then 1 3
    // 5 7 9.
    for (auto [first, step] : {std::pair(0, 8), {4, 8}, {2, 4}, {1, 2}}) paintRows(first, step);
}

void GifFile::check(int result) const {
    if (result != GIF_OK) fail(file_->Error);
}

void GifFile::Close::operator()(GifFileType* file) const { DGifCloseFile(file, nullptr); }

}  // namespace stage
