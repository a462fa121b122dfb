/*
 * Walks through the chunks of a PNG file and feeds those that make pixels to libpng's progressive
 * reader. The constructor checks that the header chunk comes first and that the chunks are whole
 * up to IEND, which size() and paint() build on. In paint(), Reader::read() pushes a chunk in;
 * libpng calls begin() once the header is known and addRow() for rows. Its errors come back to
 * read() by a jump and leave as an Error.
 */
#include "stage/draw/PngFile.h"

#include <SDL.h>
#include <png.h>

#include <string>

#include "stage/base/Error.h"

namespace stage {

namespace {
constexpr size_t signatureSize = 8, chunkFrame = 12;  // length, type, checksum

// The first of them, whole; it must be there.
ByteView chunkOf(ByteView bytes) {
    // The length counts only the data, so a header of 13 bytes makes a chunk of 25. It is compared
    // with what remains instead of being added up first, so a huge one cannot overflow a sum.
    const size_t size = bytes.size() < chunkFrame ? 0 : png_get_uint_32(bytes.data());
    if (bytes.size() < chunkFrame || size > bytes.size() - chunkFrame) throw Error("the PNG picture ends too early");
    return bytes.first(chunkFrame + size);
}

std::string_view typeOf(ByteView chunk) { return textOf(chunk.subspan(4, 4)); }

bool makesPixels(std::string_view type) {
    return type == "IHDR" || type == "PLTE" || type == "tRNS" || type == "IDAT" || type == "IEND";
}

class Reader {
public:
    explicit Reader(SDL_Surface& canvas) : canvas_(canvas) {
        png_ = png_create_read_struct(PNG_LIBPNG_VER_STRING, this, fail, [](png_structp, png_const_charp) {});
        info_ = png_ ? png_create_info_struct(png_) : nullptr;
        if (info_) png_set_progressive_read_fn(png_, this, begin, addRow, nullptr);
    }
    Reader(const Reader&) = delete;
    ~Reader() { png_destroy_read_struct(&png_, &info_, nullptr); }

    void read(ByteView part) {
        if (!info_) throw Error("no memory for a picture");
        // libpng comes back here by a jump, over which nothing may need a destructor.
        if (setjmp(png_jmpbuf(png_))) throw Error("the PNG picture is broken: " + error_);
        png_process_data(png_, info_, const_cast<uint8_t*>(part.data()), part.size());
    }
    bool complete() const { return complete_; }

private:
    static Reader& of(png_structp png) { return *static_cast<Reader*>(png_get_progressive_ptr(png)); }

    // Exceptions must not pass through libpng's C code, so the reason is kept here and read()
    // throws it after the jump.
    static void fail(png_structp png, png_const_charp reason) {
        static_cast<Reader*>(png_get_error_ptr(png))->error_ = reason;
        png_longjmp(png, 1);
    }
    // Whatever the file holds becomes blue, green, red and alpha. Colours are shown as they are, without a gamma.
    static void begin(png_structp png, png_infop info) {
        png_set_expand(png);
        png_set_strip_16(png);
        png_set_gray_to_rgb(png);
        // Pictures that have no alpha after the expansion get an opaque one, so that each pixel
        // fills 4 bytes of the canvas.
        png_set_add_alpha(png, 0xFF, PNG_FILLER_AFTER);
        png_set_bgr(png);
        // Interlaced pictures come in 7 passes, others in 1; this has to be set before the info is
        // updated.
        of(png).passes_ = png_set_interlace_handling(png);
        png_read_update_info(png, info);
    }
    static void addRow(png_structp png, png_bytep row, png_uint_32 y, int pass) {
        Reader& self = of(png);
        auto* to = static_cast<uint8_t*>(self.canvas_.pixels) + ptrdiff_t(y) * self.canvas_.pitch;
        png_progressive_combine_row(png, to, row);
        self.complete_ = pass + 1 == self.passes_ && int(y) + 1 == self.canvas_.h;
    }

    SDL_Surface& canvas_;
    png_structp png_ = nullptr;
    png_infop info_ = nullptr;
    std::string error_;
    int passes_ = 1;
    bool complete_ = false;
};
}  // namespace

PngFile::PngFile(ByteView bytes) : bytes_(bytes) {
    ByteView chunk = chunkOf(bytes.subspan(signatureSize));
    // The decoder would find it behind others, too.
    if (typeOf(chunk) != "IHDR" || chunk.size() < chunkFrame + 8)
        throw Error("the PNG picture does not begin with its size");
    // Up to the end.
    for (ByteView rest = bytes.subspan(signatureSize); typeOf(chunk) != "IEND"; chunk = chunkOf(rest))
        rest = rest.subspan(chunk.size());
}

PictureFile::Size PngFile::size() const {
    // Width and height start the data of the first chunk, behind 8 bytes of signature, 4 of length
    // and 4 of type: at 16 and 20.
    constexpr size_t width = signatureSize + 8;
    return {png_get_uint_32(&bytes_[width]), png_get_uint_32(&bytes_[width + 4])};
}

void PngFile::paint(SDL_Surface& canvas) const {
    Reader reader(canvas);
    reader.read(bytes_.first(signatureSize));
    for (ByteView rest = bytes_.subspan(signatureSize); !rest.empty() && !reader.complete();) {
        const ByteView chunk = chunkOf(rest);
        if (makesPixels(typeOf(chunk))) reader.read(chunk);
        rest = rest.subspan(chunk.size());
    }
    if (!reader.complete()) throw Error("the PNG picture has too few rows");
}

}  // namespace stage
