/*
 * Checks the tools that turn authored content into files for the client: YAML into compressed AMF3
 * tables, drawings into map pieces and path grids, folders into zip packs, and images into palette
 * PNGs or JPEGs. Some expected output is spelled out byte by byte; the rest is read back through
 * readers such as Amf3Reader, ZipBuffer and Image, so that writer and reader are held to one form.
 * The compiler itself runs as a separate program on a temporary folder, where the pack step takes
 * in what the earlier steps wrote. Random pixels come from fixed seeds, so a failure repeats.
 */
#include <gtest/gtest.h>

#include <random>

#include "content/PathGrid.h"
#include "content/Pictures.h"
#include "content/PngWriter.h"
#include "content/Scene.h"
#include "content/Tables.h"
#include "content/ZipWriter.h"
#include "core/Amf3Reader.h"
#include "game/zip/ZipBuffer.h"
#include "game/zip/Zlib.h"
#include "stage/files/Files.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"
#include "support/describe.h"

using namespace content;
using namespace stage;
using test::bytes;
using test::hex;

namespace {

// Goes through the shell and returns the raw status of std::system, so callers compare it with 0
// and nothing else. Arguments are not quoted, so paths in them must hold no spaces.
int run(const std::string& arguments) {
    return std::system((test::built() + "/tools/content/content_compiler " + arguments + " 2>/dev/null").c_str());
}

}  // namespace

TEST(Tables, AreWrittenInTheirForm) {
    // The scalars test typing: 007 must stay a string with its zeros, the quoted "5" must not
    // become a number, and "no" and on must survive as keys rather than turn into booleans.
    Value tables = readYaml(R"(
item:
  k1: {name: 剑, price: 128, rate: 1.5, "no": -1, code: 007, id: "5", on: true, none: ~, name2: 剑, list: [a, {}]}
)");
    // Strings already written are sent as references: 剑 is the fourth string after item, k1 and
    // name, so name2 holds index 3, shifted left by one to 06. Lengths are shifted too, with the
    // low bit set: four letters give 09. In the same way 0A 01 reuses the traits of the first
    // object. The number 128 needs two bytes of seven bits, 81 00, and -1 fills all 29 bits. Each
    // closing 01 is the empty key that ends an object.
    EXPECT_EQ(hex(writeAmf3(tables)),
              hex(bytes("0A 0B 01 09 'item' 0A 01 05 'k1' 0A 01"
                        "09 'name' 06 07 E5 89 91  0B 'price' 04 81 00  09 'rate' 05 3F F8 00 00 00 00 00 00"
                        "05 'no' 04 FF FF FF FF  09 'code' 06 07 '007'  05 'id' 06 03 '5'  05 'on' 03  09 'none' 01"
                        "0B 'name2' 06 06  09 'list' 09 05 01 06 03 'a' 0A 01 01  01 01 01")));
    EXPECT_EQ(hex(game::inflated(writeTables(tables), 1000)), hex(writeAmf3(tables)));

    // The edges are the largest integers that fit into one, two, three and four bytes. 268435455
    // is also the largest signed 29-bit integer, so one more must travel as a double, and so must
    // -268435457, which lies just below the smallest.
    Ref<List> numbers = make<List>();
    for (double edge : {0.0, 127.0, 16383.0, 2097151.0, 268435455.0, 1e300})
        for (double number : {edge - 1, edge, edge + 1, -edge, -edge - 2}) numbers->add(number);
    EXPECT_EQ(test::describe(core::Amf3Reader::read(writeAmf3(numbers))), test::describe(numbers));

    // Broken syntax, a repeated key and an empty key must all be refused, so that no entry
    // silently replaces another.
    for (const char* wrong : {"a: [", "a: 1\na: 2", "'': 1"}) EXPECT_THROW(readYaml(wrong), Error) << wrong;
    // A list is valid YAML, but tables need named entries at the top.
    EXPECT_THROW(writeTables(readYaml("[1]")), Error);
}

TEST(PathGrids, AreWrittenInTheirForm) {
    // 3 and 2 cells of 40 x 20: one whole cell at (40, 20) in the picture, and others around it.
    PathGrid grid(80, 40);
    // Columns and rows run along the diagonals of the picture. One more column moves the centre by
    // (20, 10), so two steps from (0, 2) lead to (40, 20).
    ASSERT_EQ(grid.columns(), 5);
    EXPECT_EQ(grid.centre(0, 2), (Point{0, 0}));
    EXPECT_EQ(grid.centre(2, 2), (Point{40, 20}));
    EXPECT_EQ(grid.at(0, 2).value, GridCell::OUTSIDE);
    EXPECT_EQ(grid.at(2, 2).value, GridCell::FREE);
    grid.at(2, 2) = {.area = 1, .tag = 20, .value = 3, .projectionTag = 1, .projectionValue = 2};
    grid.baseColumn = 2;
    // A negative base must survive the 16-bit field: -1 is expected as FFFF in the header below.
    grid.baseRow = -1;

    Bytes file = game::inflated(grid.write(), 1000);
    // A header of 60 bytes, then two layers of 5 x 5 cells with two bytes for each cell.
    ASSERT_EQ(file.size(), 60u + 2 * 2 * 25);
    EXPECT_EQ(hex(ByteView(file).first(60)),
              hex(bytes("00000005 00000005 00000050 00000028 00000002 00000003 0002 FFFF 28 14"
                        "00000000 00000000 00000000 00000000 00000000 00000000 00000000 0000")));
    // Byte offset of cell (2, 2) within a layer: 12 cells come before it, which makes 24 bytes.
    size_t cell = 2 * (2 * 5 + 2);
    // The first byte is the area; the second packs the tag above three bits of value: 20 * 8 + 3 =
    // 163, or A3. The second layer does the same with the projection: 1 * 8 + 2 = 0A.
    EXPECT_EQ(hex(ByteView(file).subspan(60 + cell, 2)), "01 A3");
    EXPECT_EQ(hex(ByteView(file).subspan(60 + 50 + cell, 2)), "01 0A");
    EXPECT_EQ(hex(ByteView(file).subspan(60, 2)), "00 FF");
    EXPECT_EQ(hex(ByteView(file).subspan(60 + 50, 2)), "00 FF");
}

TEST(PathGrids, AreDrawnAsPlans) {
    // A wall from top to bottom with a place to leap over; the plan has a quarter of the scale.
    PathGrid grid(800, 400);
    // Plan pixels count four times in the grid, so the wall at 100 to 120 covers 400 to 480 in the
    // picture.
    auto plan = make<Image>(200, 100);
    plan->fill({100, 0, 20, 100}, 0xFFFF0000);
    plan->fill({0, 0, 30, 100}, 0xFF00FF00);
    plan->fill({180, 0, 20, 100}, 0xFF0000FF);
    grid.draw(*plan.get());
    // Areas follow from the cell values, so they are numbered anew after each drawing.
    grid.numberAreas();
    // Finds the cell centred on a picture point. Both halves are exact only if across and down are
    // both even or both odd: (440, 200) gives 22 and 20, hence column 21 and row 19.
    auto at = [&](int x, int y) {
        int across = x / 20, down = y / 10;  // half cells
        return grid.at((across + down) / 2, (down - across) / 2 + 20);
    };
    EXPECT_EQ(at(40, 200).value, GridCell::HIDES);
    EXPECT_EQ(at(200, 200).value, GridCell::FREE);
    EXPECT_EQ(at(440, 200).value, GridCell::BLOCKS_ALL);
    EXPECT_EQ(at(760, 200).value, GridCell::BLOCKS_WALKING);
    EXPECT_EQ(at(440, 200).area, 0);
    EXPECT_GT(at(200, 200).area, 0);
    // Cells that hide a figure can still be walked on, so they belong to the area beside them,
    // while the wall separates left from right.
    EXPECT_EQ(at(200, 200).area, at(40, 300).area);
    EXPECT_NE(at(200, 200).area, at(600, 200).area);

    // The new patch covers 180 to 220 in height, around the point asked for. A leapable cell must
    // join the areas on its two sides into one.
    plan->fill({100, 45, 20, 10}, 0xFFFF00FF);
    grid.draw(*plan.get());
    grid.numberAreas();
    EXPECT_EQ(at(440, 200).tag, GridCell::LEAPABLE);
    EXPECT_EQ(at(200, 200).area, at(600, 200).area);
}

TEST(Packs, StoreTheirFilesAsTheyAre) {
    ZipWriter pack;
    pack.add("a/b", bytesOf("123456789"));
    // A repeated name, a way out of the folder, an absolute path and an empty name are refused.
    // The single entry in the finished pack shows that a refused add leaves no trace.
    for (const char* name : {"a/b", "../c", "/c", ""}) EXPECT_THROW(pack.add(name, {}), Error) << name;
    // Numbers are little-endian: 2639F4CB is the CRC-32 CBF43926 of these nine digits. Flag 0800
    // marks names as UTF-8, and the time is constant, so equal input gives equal bytes. The
    // directory starts at 30 + 3 + 9 = 42, or 2A, and is 46 + 3 = 49 bytes long, or 31.
    EXPECT_EQ(hex(pack.finish()),
              hex(bytes("'PK' 03 04 0A00 0008 0000 0000 2100 2639F4CB 09000000 09000000 0300 0000 'a/b' '123456789'"
                        "'PK' 01 02 0A00 0A00 0008 0000 0000 2100 2639F4CB 09000000 09000000 0300 0000"
                        "0000 0000 0000 00000000 00000000 'a/b'"
                        "'PK' 05 06 0000 0000 0100 0100 31000000 2A000000 0000")));
}

TEST(TheContentCompiler, MakesWhatTheClientLoads) {
    test::TemporaryFolder folder;
    files::write(folder / "defs.yaml", bytesOf("item: {k1: {name: 剑}}"));
    files::write(folder / "scene.svg", bytesOf("<svg xmlns='http://www.w3.org/2000/svg' width='1000' height='600'>"
                                               "<rect width='1000' height='600' fill='#30a040'/>"
                                               "<rect x='512' width='488' height='512' fill='#c02010'/></svg>"));
    files::write(folder / "plan.svg", bytesOf("<svg xmlns='http://www.w3.org/2000/svg' width='100' height='60'>"
                                              "<rect x='50' width='50' height='60' fill='#f00'/></svg>"));
    std::string in = folder.path + "/";
    ASSERT_EQ(run("tables " + in + "defs.yaml " + in + "res/data/defs.o"), 0);
    ASSERT_EQ(run("scene " + in + "scene.svg " + in + "plan.svg " + in + "res/maps s1"), 0);
    // Must come last, since it packs what the two runs before it left in res: one table, the
    // thumbnail, the pieces and the grid, hence four entries.
    ASSERT_EQ(run("pack " + in + "res " + in + "res.zip"), 0);

    game::ZipBuffer pack(files::read(folder / "res.zip"));
    pack.createNameIndex();
    ASSERT_EQ(pack.entries().size(), 4u) << pack.problem();
    EXPECT_TRUE(pack.validate(false));
    Bytes tables = game::inflated(pack.getEntryData(*pack.getEntryByName("data/defs.o")), 1000);
    EXPECT_EQ(test::describe(core::Amf3Reader::read(tables)), R"({item:{k1:{name:"剑"}}})");

    Ref<Image> thumbnail = Image::decode(files::read(folder / "res/maps/thumb/s1.jpg"));
    EXPECT_EQ(thumbnail->width(), 400);
    EXPECT_EQ(thumbnail->height(), 240);
    game::ZipBuffer pieces(files::read(folder / "res/maps/s1.zip"));
    pieces.createNameIndex();
    // Pieces measure 512 by 512, so 1000 x 600 takes two across and two down.
    EXPECT_EQ(pieces.entries().size(), 4u);
    // The second piece is the upper right one. The picture has just 488 pixels left there, yet the
    // piece keeps its full size.
    Ref<Image> piece = Image::decode(pieces.getEntryData(*pieces.getEntryByName("1.jpg")));
    EXPECT_EQ(piece->width(), 512);
    EXPECT_EQ(piece->height(), 512);
    uint32_t color = piece->pixel(100, 100);
    // JPEG changes colours a little, so they are compared with some room.
    EXPECT_NEAR(color >> 16 & 255, 0xC0, 6);
    EXPECT_NEAR(color >> 8 & 255, 0x20, 6);
    Bytes grid = game::inflated(files::read(folder / "res/maps/s1.dat"), 100000);
    // 56 columns and 56 rows for a picture of 1000 x 600, which is 25 cells of 40 across.
    EXPECT_EQ(hex(ByteView(grid).first(20)), "00 00 00 38 00 00 00 38 00 00 03 E8 00 00 02 58 00 00 00 19");

    EXPECT_NE(run("tables " + in + "none.yaml " + in + "x.o"), 0);
    EXPECT_NE(run("scene " + in + "defs.yaml " + in + "plan.svg " + in + "res/maps s1"), 0);
    EXPECT_NE(run("nothing"), 0);
}

// The palettes of such files are compared as they stand there.
TEST(PngWriter, LeavesWhatOneSeesAndSharesColors) {
    // Cuts from the palette's name to the length field of the first data chunk, four bytes before
    // IDAT, so transparency stored between them is compared too. The result is empty when the file
    // has no palette.
    auto paletteOf = [](const Bytes& png) {
        const size_t start = textOf(png).find("PLTE");
        return start == std::string_view::npos
                   ? ""
                   : std::string(textOf(png).substr(start, textOf(png).find("IDAT") - 4 - start));
    };
    // More colours than a palette holds, beside all that is fully there or not at all.
    std::mt19937 chance(7);
    std::vector<Ref<Image>> frames;
    for (int i = 0; i < 2; ++i) {
        auto frame = make<Image>(64, 48, 0xFF201810);
        // Alpha runs from 32 to 252 here, never 0 or 255, so these pixels cannot be mistaken for
        // the two colours that must come back exactly.
        for (int x = 0; x < 64; ++x)
            for (int y = 0; y < 24; ++y)
                frame->setPixel(x, y, x < 8 ? 0 : uint32_t(x * 4) << 24 | 0x806040 | (chance() & 0x0F0F0F));
        frames.push_back(frame);
    }
    const std::vector<Bytes> files = encodePngs({frames[0].get(), frames[1].get()});
    EXPECT_FALSE(paletteOf(files[0]).empty());
    EXPECT_EQ(paletteOf(files[0]), paletteOf(files[1]));
    for (size_t i = 0; i < 2; ++i) {
        EXPECT_LT(files[i].size(), frames[i]->encodePng().size());
        Ref<Image> read = Image::decode(files[i]);
        for (int y = 0; y < 48; ++y)
            for (int x = 0; x < 64; ++x) {
                const uint32_t was = frames[i]->pixel(x, y), is = read->pixel(x, y);
                if (was == 0 || was == 0xFF201810) {
                    ASSERT_EQ(is, was) << x << ' ' << y;
                }
                for (int shift : {0, 8, 16}) {
                    // Compares colour weighted by alpha, since a wrong colour in a faint pixel is
                    // hardly seen: 128 at alpha 32 counts as 16.
                    auto seen = [&](uint32_t pixel) { return int(pixel >> shift & 255) * int(pixel >> 24) / 255; };
                    ASSERT_NEAR(seen(is), seen(was), 16) << x << ' ' << y;
                }
            }
    }

    // Steps would show in a large sky: its colours are mixed of those next to each other.
    auto sky = make<Image>(700, 400);
    for (int x = 0; x < 700; ++x)
        for (int y = 0; y < 400; ++y)
            sky->setPixel(x, y, 0xFF000000 | uint32_t(x / 4) << 16 | uint32_t(y / 2) << 8 | (200 + (chance() & 3)));
    const Bytes file = encodePng(*sky);
    EXPECT_FALSE(paletteOf(file).empty());
    Ref<Image> read = Image::decode(file);
    constexpr int side = 8;
    double off = 0;
    int squares = 0;
    for (int left = 0; left + side <= 700; left += side)
        for (int top = 0; top + side <= 400; top += side, ++squares) {
            // Errors are summed with their sign, so pixels too light and too dark cancel out
            // within a square. What remains is the shift in its mean colour, which mixing should
            // keep small even where single pixels are off.
            int more = 0;
            for (int x = left; x < left + side; ++x)
                for (int y = top; y < top + side; ++y)
                    more += int(read->pixel(x, y) >> 8 & 255) - int(sky->pixel(x, y) >> 8 & 255);
            off += std::abs(double(more)) / (side * side);
        }
    EXPECT_LT(off / squares, .8);  // without mixing twice as much

    // Where even that would be seen, all colours stay.
    auto noise = make<Image>(100, 100);
    for (int x = 0; x < 100; ++x)
        for (int y = 0; y < 100; ++y) noise->setPixel(x, y, 0xFF000000 | (chance() & 0xFFFFFF));
    EXPECT_EQ(Image::decode(encodePng(*noise))->pixel(33, 22), noise->pixel(33, 22));
}

TEST(Pictures, ArePackedAsPaintingsWhereTheyAreOpaque) {
    auto painting = make<Image>(600, 300);
    std::mt19937 chance(5);
    for (int x = 0; x < 600; ++x)
        for (int y = 0; y < 300; ++y)
            painting->setPixel(x, y, 0xFF000000 | uint32_t(x / 3) << 16 | uint32_t(y / 2) << 8 | (chance() & 7));
    EXPECT_TRUE(textOf(encodeStill(*painting)).starts_with("\xFF\xD8"));
    // A single pixel that is not fully opaque is enough to rule out JPEG, which has no alpha.
    painting->setPixel(7, 7, 0xFE000000);
    EXPECT_TRUE(textOf(encodeStill(*painting)).starts_with("\x89PNG"));
}
