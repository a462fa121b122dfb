#include <gtest/gtest.h>

#include "stage/base/Error.h"
#include "stage/draw/KeptImage.h"
#include "stage/draw/PictureFile.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Loop.h"

using namespace stage;

namespace {
constexpr uint32_t red = 0xFFFF0000, green = 0xFF00FF00, blue = 0xFF0000FF, white = 0xFFFFFFFF, black = 0xFF000000;

// Pixels row by row.
Ref<Image> imageOf(std::vector<std::vector<uint32_t>> rows) {
    auto made = make<Image>(int(rows[0].size()), int(rows.size()));
    for (size_t y = 0; y < rows.size(); ++y)
        for (size_t x = 0; x < rows[y].size(); ++x) made->setPixel(int(x), int(y), rows[y][x]);
    return made;
}

std::vector<std::vector<uint32_t>> rowsOf(const Image& image) {
    std::vector<std::vector<uint32_t>> rows;
    for (int y = 0; y < image.height(); ++y) {
        rows.emplace_back();
        for (int x = 0; x < image.width(); ++x) rows.back().push_back(image.pixel(x, y));
    }
    return rows;
}

Bytes fromHex(std::string_view text) {
    Bytes bytes;
    for (size_t i = 0; i + 1 < text.size(); i += 2)
        bytes.push_back(uint8_t(std::stoi(std::string(text.substr(i, 2)), nullptr, 16)));
    return bytes;
}

// Opaque red and half-transparent blue.
const char* const png =
    "89504e470d0a1a0a0000000d4948445200000002000000010806000000f4227f8a0000000e49444154789c63f8cfc000420d000f7a037e77e9"
    "7f970000000049454e44ae426082";
// Two colours of a palette, the first of them transparent: red and nothing.
const char* const palettePng =
    "89504e470d0a1a0a0000000d4948445200000002000000010103000000ceecedc900000006504c544500ff00ff0000d19b4aae000000017452"
    "4e"
    "530040e6d8660000000a49444154789c63700000004200412937f4ef0000000049454e44ae426082";
// Red and green.
const char* const gif = "47494638396102000100800000ff000000ff002c0000000002000100000202440a003b";
// 9 × 5 pixels of grey 200.
const char* const jpeg =
    "ffd8ffe000104a46494600010100000100010000ffdb0043000d090a0b0a080d0b0a0b0e0e0d0f13201513121213271c1e17202e2931302e29"
    "2d"
    "2c333a4a3e333646372c2d405741464c4e525352323e5a615a50604a51524fffc0000b080005000901011100ffc40015000101000000000000"
    "00"
    "000000000000000006ffc40014100100000000000000000000000000000000ffda0008010100003f00ac1fffd9";
// The greys 0, 128 and 255, of which 128 is transparent; and two pixels of one bit, without the black ones.
const char* const greyPng =
    "89504e470d0a1a0a0000000d49484452000000030000000108000000003e8b4b680000000274524e5300809b2b4e180000000c4944415478da"
    "636068f80f00020301801a9c263b0000000049454e44ae426082";
const char* const blackAndWhitePng =
    "89504e470d0a1a0a0000000d4948445200000002000000010100000000dc5942270000000274524e5300007693cd380000000a494441547"
    "8da637000000042004184bf8e620000000049454e44ae426082";
// The greys 100 and 200, with a gamma of 1; and in 16 bits.
const char* const gammaPng =
    "89504e470d0a1a0a0000000d4948445200000002000000010800000000d14920560000000467414d41000186a031e8965f0000000b49444154"
    "789c63483901000193012d8143be760000000049454e44ae426082";
const char* const deepPng =
    "89504e470d0a1a0a0000000d494844520000000200000001100000000081d9fc150000000d49444154789c63484939710200051902596442fd"
    "620000000049454e44ae426082";
// A red pixel. Its data goes on behind it, and never ends; and there is a part that the decoder does not know.
const char* const endlessPng =
    "89504e470d0a1a0a0000000d4948445200000001000000010802000000907753de0000000041424344db1720a50000000b49444154780100"
    "0400fbff00ff000048e9f28b0000000949444154000400fbff00000000904b91ff0000000049454e44ae426082";
// Red and green at (1, 1) of a canvas of 4 × 3 pixels.
const char* const canvasGif = "47494638396104000300800000ff000000ff002c0100010002000100000202440a003b";
// The same one further right, where green falls off the canvas.
const char* const overhangingGif = "47494638396104000300800000ff000000ff002c0300020002000100000202440a003b";
// A column of red, green, blue and a transparent colour, whose rows come in the order 0, 2, 1, 3; the colours are the
// frame's own. A comment stands before it and a second frame behind it.
const char* const interlacedGif =
    "47494638396101000400800000000000ffffff21f904010000030021fe026869002c0000000001000400c1ff000000ff000000ffffffff"
    "020404c57005002c00000000010001000002024401003b";
// Its codes lead a careless decoder beyond the end of its table.
const char* const hostileGif =
    "4749463839610200020080000000000001ffff21f90401000007002c0001ff000010000bdb00430c0e0c0a100e0d0e121131232547494638"
    "39610200020080001d283a333d3c393338bbbbbbbbbbff210401000000002c00000000020047000000bbbbbbbbbbbbbbbbbbbbbbbbbbbbbb"
    "bbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbb3740485c4e40445745636363636301010101010101010101010101010101010101010101010101"
    "010101010101bbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbb000000bbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbb"
    "bbbbbbbbbbbbbbbbbbbbbbbbbbbb3740485c4e4044574563636363630101010101010101010101014451003b3b";
// One pixel in the colours of print.
const char* const printJpeg =
    "ffd8ffee000e41646f626500640000000002ffdb004300ffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffff"
    "ffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffdb004301ffffffffffffffffffffffffffffffffffff"
    "ffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffc000140800010001"
    "04011100021101031101041100ffc40014000100000000000000000000000000000002ffc4001410010000000000000000000000000000"
    "0000ffc40014010100000000000000000000000000000000ffc40014110100000000000000000000000000000000ffda000e0401000211"
    "03110400003f00006fffd9";

std::string errorOf(const Bytes& bytes) {
    try {
        Image::decode(bytes);
    } catch (const Error& error) {
        return error.what();
    }
    return "";
}
}  // namespace

TEST(Images, CopyAndBlendWithinTheirEdges) {
    auto image = imageOf({{blue, blue}, {0x800000FF, 0}});
    auto half = imageOf({{0x80FF0000, 0x80FF0000}, {0x80FF0000, 0x80FF0000}});
    image->copyFrom(*half, half->rect(), {}, true);
    // 128/255 of red over blue; over half of a blue the alphas add up to 128 + 64.
    EXPECT_EQ(rowsOf(*image), (std::vector<std::vector<uint32_t>>{{0xFF80007F, 0xFF80007F}, {0xC0AA0055, 0x80FF0000}}));

    auto target = make<Image>(3, 2, black);
    target->copyFrom(*imageOf({{red, green, blue}}), {1, 0, 5, 5}, {2, 1});
    target->copyFrom(*imageOf({{red, green, blue}}), {0, 0, 3, 1}, {-2, 0});
    EXPECT_EQ(rowsOf(*target), (std::vector<std::vector<uint32_t>>{{blue, black, black}, {black, black, green}}));

    auto row = imageOf({{1, 2, 3, 4}});
    row->copyFrom(*row, {0, 0, 3, 1}, {1, 0});
    EXPECT_EQ(rowsOf(*row), (std::vector<std::vector<uint32_t>>{{1, 1, 2, 3}}));

    auto alphas = imageOf({{0x10000000, 0x20000000, 0x30000000}});
    alphas->copyColors(*imageOf({{red, green}}));
    EXPECT_EQ(rowsOf(*alphas), (std::vector<std::vector<uint32_t>>{{0x10FF0000, 0x2000FF00, 0x30000000}}));
}

TEST(Images, AreReleasedForAllWhoHoldThem) {
    auto image = make<Image>(4, 4, red);
    image->release();
    EXPECT_TRUE(image->released());
    EXPECT_EQ(image->width(), 0);
    EXPECT_EQ(image->pixel(0, 0), 0u);
    image->fill({0, 0, 4, 4}, blue);
    auto other = make<Image>(2, 2, blue);
    other->draw(*image);
    image->draw(*other);
    EXPECT_EQ(other->pixel(0, 0), blue);
    EXPECT_THROW(make<Image>(20000, 1), Error);
    EXPECT_THROW(make<Image>(16000, 16000), Error);
}

TEST(Images, FindTheirVisiblePixels) {
    auto image = make<Image>(10, 8);
    EXPECT_TRUE(image->visibleBounds().empty());
    image->setPixel(3, 2, 0x1D000000);
    image->setPixel(6, 5, 0x1E000000);
    EXPECT_EQ(image->visibleBounds(), (Rect{3, 2, 4, 4}));
    EXPECT_TRUE(image->hits(6, 5, 30));
    EXPECT_FALSE(image->hits(3, 2, 30));
    EXPECT_TRUE(image->hits(3, 2));
    EXPECT_FALSE(image->hits(-1, 99));
}

TEST(Images, DrawThroughAMatrixAndLeaveTheRestAlone) {
    // Colours of hardly visible pixels would not survive being multiplied by their alpha.
    auto image = make<Image>(5, 3, 0x01123456);
    image->draw(*imageOf({{red, green}}), {.matrix = {2, 0, 0, 2, 1, 0}, .clip = Rect{0, 1, 4, 2}});
    const uint32_t old = 0x01123456;
    EXPECT_EQ(rowsOf(*image), (std::vector<std::vector<uint32_t>>{
                                  {old, old, old, old, old}, {old, red, red, green, old}, {old, old, old, old, old}}));

    auto mirrored = make<Image>(2, 1);
    mirrored->draw(*imageOf({{red, green}}), {.matrix = {-1, 0, 0, 1, 2, 0}, .colors = {.alpha = 0.5}});
    EXPECT_EQ(rowsOf(*mirrored), (std::vector<std::vector<uint32_t>>{{0x8000FF00, 0x80FF0000}}));
}

TEST(Images, KeepTheirColoursWhereTheyFadeOut) {
    auto wide = imageOf({{red, 0}})->resized(4, 1);
    const uint32_t alphas[] = {255, 191, 64, 0};
    for (int x = 0; x < 4; ++x) {
        EXPECT_NEAR(wide->pixel(x, 0) >> 24, alphas[x], 2) << x;
        if (x < 3) {
            EXPECT_EQ(wide->pixel(x, 0) & 0xFFFFFF, 0xFF0000u) << x;
        }
    }
}

TEST(Images, StretchTheMiddleOfNineSlices) {
    const uint32_t a = red, b = green, c = blue, d = white;
    auto source = imageOf({{a, b, a}, {c, d, c}, {a, b, a}});
    EXPECT_EQ(rowsOf(*source->nineSlice({1, 1, 1, 1}, 5, 4)),
              (std::vector<std::vector<uint32_t>>{{a, b, b, b, a}, {c, d, d, d, c}, {c, d, d, d, c}, {a, b, b, b, a}}));
    // Without room for a middle the corners share what there is; without borders all is middle.
    EXPECT_EQ(rowsOf(*source->nineSlice({1, 1, 1, 1}, 2, 2)), (std::vector<std::vector<uint32_t>>{{a, a}, {a, a}}));
    EXPECT_EQ(rowsOf(*imageOf({{a, b}})->nineSlice({0, 0, 2, 1}, 4, 1)),
              (std::vector<std::vector<uint32_t>>{{a, a, b, b}}));
    // Smoothed, a quarter and three quarters of the way; what can't be seen has no colour to add.
    EXPECT_EQ(rowsOf(*imageOf({{0xFF000000, white}})->nineSlice({0, 0, 2, 1}, 4, 1, true)),
              (std::vector<std::vector<uint32_t>>{{0xFF000000, 0xFF404040, 0xFFBFBFBF, white}}));
    EXPECT_EQ(rowsOf(*imageOf({{0, 0xFFFF0000}})->nineSlice({0, 0, 2, 1}, 4, 1, true)),
              (std::vector<std::vector<uint32_t>>{{0, 0x40FF0000, 0xBFFF0000, 0xFFFF0000}}));
}

TEST(Images, ThatCanBeMadeAgainAreLetGoWhenNobodyAsksForThem) {
    Clock::makeVirtual();
    const Ref<Image> elsewhere = make<Image>(1, 1);
    KeptImage shown, closed, shared;
    KeptImage::letGo();
    shown.set(make<Image>(1, 1));
    closed.set(make<Image>(1, 1));
    shared.set(elsewhere);
    for (int i = 0; i < 2; ++i) {
        EXPECT_TRUE(shown.get());
        Clock::advance(0.6 * KeptImage::keptFor);
        KeptImage::letGo();
    }
    EXPECT_TRUE(shown.get());
    EXPECT_FALSE(closed.get());
    EXPECT_EQ(shared.get(), elsewhere.get());
}

TEST(Images, ChangeColoursByMatrix) {
    struct Case {
        const char* name;
        ColorMatrix matrix;
        uint32_t before, after;
    };
    const uint32_t orange = 0xFFC86432;  // 200, 100, 50: brightness 0.3 r + 0.59 g + 0.11 b = 124.5
    const Case cases[] = {
        {"nothing", ColorMatrix().hue(0).contrast(0).brightness(0).saturation(0), orange, orange},
        {"brightness adds", ColorMatrix().brightness(20), orange, 0xFFFB9765},
        {"full brightness", ColorMatrix().brightness(100), 0x80000000, 0x80FFFFFF},
        {"no contrast", ColorMatrix().contrast(-100), orange, 0xFF808080},
        {"half the contrast", ColorMatrix().contrast(-50), orange, 0xFFA47259},
        {"no saturation", ColorMatrix().saturation(-100), orange, 0xFF7D7D7D},
        {"greys have no hue", ColorMatrix().hue(77), 0xFF646464, 0xFF646464},
        // A third of a turn moves each channel on, and brightness goes from 124.5 to 0.3·50 + 0.59·200 + 0.11·100
        // = 144, so that 19.5 is taken off again.
        {"hue", ColorMatrix().hue(120), orange, 0xFF1FB551},
    };
    for (const Case& each : cases) {
        auto image = make<Image>(1, 1, each.before);
        image->filter({each.matrix});
        for (int shift = 0; shift < 32; shift += 8)
            EXPECT_NEAR(image->pixel(0, 0) >> shift & 255, each.after >> shift & 255, 1) << each.name;
    }
}

TEST(Images, GlowAndCastShadows) {
    auto dot = [] {
        auto image = make<Image>(5, 3);
        image->setPixel(2, 1, red);
        return image;
    };
    // Blurred by 2 a dot leaves half of itself and a quarter on each side.
    auto glowing = dot();
    glowing->filter({Glow{0x00FF00, 1, 2, 1, 2}});
    EXPECT_EQ(rowsOf(*glowing)[1], (std::vector<uint32_t>{0, 0x8000FF00, red, 0x8000FF00, 0}));
    EXPECT_EQ(rowsOf(*glowing)[0], std::vector<uint32_t>(5));

    auto hollow = dot();
    hollow->filter({Glow{0x00FF00, 0.5, 2, 1, 2, false, true}});
    EXPECT_EQ(rowsOf(*hollow)[1], (std::vector<uint32_t>{0, 0x4000FF00, 0, 0x4000FF00, 0}));

    auto shaded = dot();
    shaded->filter({DropShadow{1, 45, 0x112233, 1, 1, 1, 10}, DropShadow{1, 222, 0x445566, 0.2, 1, 1, 10}});
    EXPECT_EQ(shaded->pixel(3, 2), 0xFF112233);
    EXPECT_EQ(shaded->pixel(1, 0), 0x33445566u);
    EXPECT_EQ(shaded->pixel(2, 1), red);
    EXPECT_EQ(shaded->pixel(3, 0), 0u);
}

TEST(PictureFiles, AreDecodedWithTheirTransparency) {
    EXPECT_EQ(rowsOf(*Image::decode(fromHex(png))), (std::vector<std::vector<uint32_t>>{{red, 0x800000FF}}));
    EXPECT_EQ(rowsOf(*Image::decode(fromHex(gif))), (std::vector<std::vector<uint32_t>>{{red, green}}));
    auto palette = Image::decode(fromHex(palettePng));
    EXPECT_EQ(palette->pixel(1, 0), red);
    EXPECT_EQ(palette->pixel(0, 0) >> 24, 0u);
    auto grey = Image::decode(fromHex(jpeg));
    EXPECT_EQ(grey->rect(), (Rect{0, 0, 9, 5}));
    EXPECT_EQ(grey->pixel(8, 4) >> 24, 255u);
    EXPECT_NEAR(grey->pixel(8, 4) & 255, 200, 8);
    EXPECT_TRUE(grey->opaque());

    auto shades = Image::decode(fromHex(greyPng));
    EXPECT_EQ(shades->pixel(0, 0), black);
    EXPECT_EQ(shades->pixel(1, 0) >> 24, 0u);
    EXPECT_EQ(shades->pixel(2, 0), white);
    for (const char* file : {gammaPng, deepPng})
        EXPECT_EQ(rowsOf(*Image::decode(fromHex(file))),
                  (std::vector<std::vector<uint32_t>>{{0xFF646464, 0xFFC8C8C8}}));
    auto bits = Image::decode(fromHex(blackAndWhitePng));
    EXPECT_EQ(bits->pixel(0, 0) >> 24, 0u);
    EXPECT_EQ(bits->pixel(1, 0), white);
    EXPECT_EQ(rowsOf(*Image::decode(fromHex(canvasGif))),
              (std::vector<std::vector<uint32_t>>{{0, 0, 0, 0}, {0, red, green, 0}, {0, 0, 0, 0}}));
    EXPECT_EQ(rowsOf(*Image::decode(fromHex(overhangingGif))),
              (std::vector<std::vector<uint32_t>>{{0, 0, 0, 0}, {0, 0, 0, 0}, {0, 0, 0, red}}));
    auto column = Image::decode(fromHex(interlacedGif));
    EXPECT_EQ(column->rect(), (Rect{0, 0, 1, 4}));
    EXPECT_EQ((std::vector{column->pixel(0, 0), column->pixel(0, 1), column->pixel(0, 2), column->pixel(0, 3) >> 24}),
              (std::vector<uint32_t>{red, green, 0xFF0000FF, 0}));

    auto image = imageOf({{red, 0x12345678}, {0, 0x01FFFFFF}});
    EXPECT_EQ(rowsOf(*Image::decode(image->encodePng())), rowsOf(*image));
}

TEST(PictureFiles, FailWithATextWhenBroken) {
    // Cut off anywhere before the last mark: no half picture.
    const std::pair<const char*, size_t> files[] = {{png, 12}, {palettePng, 12}, {greyPng, 12},
                                                    {gif, 1},  {canvasGif, 1},   {jpeg, 1}};
    for (const auto& [hex, dispensable] : files) {
        Bytes whole = fromHex(hex);
        for (size_t size = 0; size + dispensable < whole.size(); ++size)
            EXPECT_NE(errorOf(Bytes(whole.begin(), whole.begin() + ptrdiff_t(size))), "") << hex << " cut at " << size;
        // Whatever a flipped byte does, it is a picture or an error.
        for (size_t i = 0; i < whole.size(); ++i) {
            Bytes broken = whole;
            broken[i] ^= 0xFF;
            errorOf(broken);
        }
    }
    EXPECT_NE(errorOf(Bytes(100, 'x')), "");
    EXPECT_NE(errorOf(fromHex(hostileGif)), "");
    EXPECT_NE(errorOf(fromHex(printJpeg)).find("CMYK"), std::string::npos);
    // Megabytes of codes that only clear the table, and then the two pixels.
    Bytes endless = fromHex(std::string(gif).substr(0, 60));
    for (int block = 0; block < 1'100'000; ++block) endless.insert(endless.end(), {3, 0x24, 0x49, 0x92});
    endless.insert(endless.end(), {2, 0x44, 0x0A, 0, 0x3B});
    EXPECT_NE(errorOf(endless), "");
    // Sizes that nobody draws are refused before any memory is asked for.
    Bytes huge = fromHex(png);
    huge[18] = 0xFF;
    EXPECT_NE(errorOf(huge).find("too large"), std::string::npos) << errorOf(huge);
    EXPECT_NE(errorOf(make<Image>(4097, 4096)->encodePng()).find("too large"), std::string::npos);
    huge = fromHex(gif);
    huge[25] = 0xFF;
    EXPECT_NE(errorOf(huge).find("too large"), std::string::npos) << errorOf(huge);
}

// Small files could keep the decoders busy for seconds, or fill the memory.
TEST(PictureFiles, TakeNoLongerThanTheirPixels) {
    // Texts and what is behind the last row may unpack to any size: the decoder never sees them.
    EXPECT_EQ(rowsOf(*Image::decode(fromHex(endlessPng))), (std::vector<std::vector<uint32_t>>{{red}}));

    const std::string whole = jpeg;
    std::string arithmetic = whole;
    arithmetic.replace(whole.find("ffc0"), 4, "ffc9");
    EXPECT_NE(errorOf(fromHex(arithmetic)).find("arithmetic"), std::string::npos);

    const size_t start = whole.find("ffda"), end = whole.rfind("ffd9");
    std::string scans = whole;
    for (int i = 0; i < 100; ++i) scans.insert(end, whole.substr(start, end - start));
    EXPECT_NE(errorOf(fromHex(scans)).find("scans"), std::string::npos);

    Bytes large = fromHex(gif);
    large.resize(PictureFile::mostBytes + 1);
    EXPECT_NE(errorOf(large).find("too large"), std::string::npos);
}

// The decoders would find another size than the one that was checked.
TEST(PictureFiles, HaveOneSizeForAllWhoReadThem) {
    const std::string head = std::string(jpeg).substr(0, 4), rest = std::string(jpeg).substr(4);
    auto marked = Image::decode(fromHex(head + "ffd0ffffd7" + rest));
    EXPECT_EQ(marked->rect(), (Rect{0, 0, 9, 5}));
    EXPECT_THROW(Image::decode(fromHex(head + "ff000004ffff" + rest)), Error);

    // An unknown part, in the place of the size: 1 × 1.
    const std::string before = std::string(png).substr(0, 16), after = std::string(png).substr(16);
    EXPECT_THROW(Image::decode(fromHex(before + "0000000861624364000000010000000100000000" + after)), Error);

    // A JPEG of 257 × 257 pixels by its beginning, and a drawing for whoever looks further.
    Bytes drawing = fromHex("ffd8ffc0fff0080101010101");
    for (char c : std::string_view("<svg width='5' height='5'></svg>\xFF\xD9")) drawing.push_back(uint8_t(c));
    EXPECT_THROW(Image::decode(drawing), Error);

    // The first frame is broken, a second one follows.
    const std::string start = std::string(gif).substr(0, 38), place = "2c000000000200010000", code = "02440a00";
    EXPECT_THROW(Image::decode(fromHex(start + place + "ff" + code + place + "02" + code + "3b")), Error);
}

TEST(ImageDecoders, EndInOneEventAndNoneAfterClose) {
    auto good = make<ImageDecoder>(), bad = make<ImageDecoder>(), closed = make<ImageDecoder>();
    std::string told;
    auto watch = [&](ImageDecoder& decoder, const std::string& name) {
        decoder.listen(Event::COMPLETE, {&decoder, "complete", [&told, name](Event&) { told += name + " done,"; }});
        decoder.listen(Event::ERROR, {&decoder, "error", [&told, name](Event& event) {
                                          EXPECT_NE(dynamic_cast<ErrorEvent&>(event).text, "");
                                          told += name + " failed,";
                                      }});
    };
    auto wait = [] {
        for (int i = 0; i < 20; ++i) Loop::inst().poll(5);
    };
    watch(*good, "good");
    watch(*closed, "closed");
    closed->decode(fromHex(png));
    good->decode(fromHex(png));
    EXPECT_EQ(told, "");
    closed->close();
    wait();
    EXPECT_EQ(told, "good done,");
    EXPECT_EQ(good->image()->pixel(0, 0), red);
    EXPECT_FALSE(good->busy());

    watch(*bad, "bad");
    bad->decode(fromHex("ffd8"));
    wait();
    EXPECT_EQ(told, "good done,bad failed,");
    EXPECT_FALSE(bad->image());
}
