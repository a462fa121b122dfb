/*
 * Runs the maps against a local HTTP server that serves a temporary folder, and checks what is
 * requested, which events are told and which pixels reach the stage. Maps connects the server, the
 * grid, a TileMap and the list heard. A test writes its files with put() or putGrid(), calls
 * load(), which waits for the first event, and then moves the view or lets frames pass. Pieces are
 * recognised by color, since JPEG does not keep exact values. The last test does the same with
 * AniMap, whose picture is a single animation.
 */
#include "game/world/map/TileMap.h"

#include <gtest/gtest.h>

#include "content/Pictures.h"
#include "content/Scene.h"
#include "game/world/DownloadManager.h"
#include "game/world/map/AniMap.h"
#include "jta/AnimationWriter.h"
#include "stage/files/Files.h"
#include "stage/loop/Loop.h"
#include "support/HttpServer.h"
#include "support/PathGrids.h"
#include "support/TemporaryFolder.h"
#include "support/TestStage.h"

using namespace game;

namespace {

// Any two of these differ by 0xC0 in at least one channel, far more than near() forgives.
constexpr uint32_t pieceColors[] = {0xFFC00000, 0xFF00C000, 0xFF0000C0, 0xFFC0C000, 0xFFC000C0, 0xFF00C0C0};

// Six pieces in two rows, each of another color.
Ref<Image> picture() {
    auto picture = make<Image>(1500, 900);
    // Pieces are numbered row by row: piece 4 is column 1, row 1, at (512, 512). The fill runs
    // past the picture at the right and lower edge, where only 476 columns and 388 rows are left.
    for (int piece = 0; piece < 6; ++piece)
        picture->fill({piece % 3 * 512.0, piece / 3 * 512.0, 512, 512}, pieceColors[piece]);
    return picture;
}

Bytes jpeg(int width, int height, uint32_t color) {
    return content::encodeJpeg(*make<Image>(width, height, color).get(), 90);
}

bool near(uint32_t a, uint32_t b) {
    // Compares blue, green and red and leaves alpha out. A channel may be off by 8: 0xC0 and 0xB8
    // are near, 0xC0 and 0xB7 are not.
    for (int shift = 0; shift < 24; shift += 8)
        if (std::abs(int(a >> shift & 255) - int(b >> shift & 255)) > 8) return false;
    return true;
}

struct Maps : testing::Test {
    test::TemporaryFolder folder;
    test::TestStage test{800, 480};
    // Must stay below folder, whose path it needs when it is constructed.
    test::HttpServer server{folder.path};
    Ref<PathInfo> grid = make<PathInfo>();
    Ref<TileMap> map = make<TileMap>();
    std::vector<std::string> heard;

    void SetUp() override {
        auto location = make<ResLocation>();
        location->setBaseURL(server.address());
        DownloadManager::inst().setResLocation(location);
        // The listeners are in place before anything is loaded, so no event can be missed.
        listenTo(*map);
        map->setPathInfo(grid);
        map->create(false);
        map->setSize(800, 480);
        test.stage.add(map);
    }
    void listenTo(IMap& map) {
        for (Name type : {MapEvent::PATH_READY, MapEvent::IMAGE_READY, MapEvent::IO_ERROR})
            map.listen(type,
                       {grid.get(), "heard", [this](Event& event) {
                            // Type and text are joined, so one string tells both: "__mapReady" has
                            // no text, "__ioErrorpath" has the text "path".
                            heard.push_back(std::string(event.type().text()) + dynamic_cast<MapEvent&>(event).text);
                        }});
    }
    void put(const std::string& name, ByteView bytes) { files::write(folder / name, bytes); }
    void putGrid(const std::string& name, int width, int height) {
        put(name, content::PathGrid(width, height).write());
    }
    void load(const std::string& dat, const std::string& image, int flags = TileMap::FLAG_ZIP_PIECES) {
        // Cleared before the request, so that the wait below ends only with an event that comes
        // after it.
        heard.clear();
        map->load(dat, image, flags);
        // A failure here leaves load() only; the test that called it goes on.
        ASSERT_TRUE(test.until([&] { return !heard.empty(); }));
    }
    std::vector<std::string> requests(size_t from = 0) const {
        std::vector<std::string> paths;
        for (const auto& request : server.requests()) paths.push_back(request.path);
        // from is cut to the number of paths, so asking beyond the end gives an empty list.
        return {paths.begin() + static_cast<long>(std::min(from, paths.size())), paths.end()};
    }
    auto timesFetched(const std::string& path) const {
        auto all = requests();
        return std::count(all.begin(), all.end(), path);
    }
    Point corner() const { return {map->at(0)->x(), map->at(0)->y()}; }
    uint32_t shown(int x, int y) { return test.picture()->pixel(x, y); }
};

using Heard = std::vector<std::string>;
const Heard ready = {"__mapReady"};

}  // namespace

TEST_F(Maps, showTheThumbnailAndThenThePieces) {
    content::writeScene(folder / "maps", "i", *picture(), content::PathGrid(1500, 900));
    // Grid and picture get different names to show that load() takes them separately.
    std::filesystem::rename(folder / "maps/i.dat", folder / "maps/p.dat");
    // A thumbnail of another color tells what is shown.
    put("maps/thumb/i.jpg", jpeg(150, 90, 0xFF808080));
    load("maps/p", "maps/i");
    EXPECT_EQ(heard, ready);
    auto files = requests();
    // The order in which the requests reach the server is not fixed.
    std::sort(files.begin(), files.end());
    EXPECT_EQ(files, (Heard{"/maps/i.zip", "/maps/p.dat", "/maps/thumb/i.jpg"}));

    // The view covers 500 to 1300 and 400 to 880, so all six pieces meet in it. Stage point (400,
    // 475) is (900, 875) on the map, which is piece 4.
    map->setViewPos(500, 400);
    EXPECT_TRUE(near(shown(5, 5), 0xFF808080));
    EXPECT_TRUE(near(shown(795, 475), 0xFF808080));
    ASSERT_TRUE(test.until([&] {
        return near(shown(5, 5), pieceColors[0]) && near(shown(400, 5), pieceColors[1]) &&
               near(shown(795, 5), pieceColors[2]) && near(shown(5, 475), pieceColors[3]) &&
               near(shown(400, 475), pieceColors[4]) && near(shown(795, 475), pieceColors[5]);
    }));
    // All pieces came out of the one archive; showing them asks the server for nothing more.
    EXPECT_EQ(requests().size(), 3u);

    // In half the size everything is there.
    map->setScale(0.5);
    map->setViewPos(0, 0);
    // The map now measures 750 x 450 on a canvas of 800 x 480; half of the remaining 50 and 30
    // lies before it.
    EXPECT_EQ(map->displayOffset(), (Point{25, 15}));
    EXPECT_TRUE(near(shown(30, 20), pieceColors[0]));
    EXPECT_TRUE(near(shown(770, 460), pieceColors[5]));

    Point offset{3, 3};
    Ref<Image> small = map->createThumbnail(0, offset);
    EXPECT_EQ(small->width(), 150);
    EXPECT_EQ(offset, Point());
    // A tenth of 1500 is the 150 pixels the thumbnail already has, so the same image is handed out
    // and not a copy.
    EXPECT_EQ(map->createThumbnail(0.1, offset), small);
    Ref<Image> smaller = map->createThumbnail(0.05, offset);
    EXPECT_EQ(smaller->width(), 75);
    EXPECT_EQ(smaller->height(), 45);
    // Gray, so the smaller one is made from the thumbnail and not from the pieces on show.
    EXPECT_TRUE(near(smaller->pixel(70, 40), 0xFF808080));

    map->dispose();
    // Even without a map the caller gets an image, one pixel wide, and no null.
    EXPECT_EQ(map->createThumbnail(0, offset)->width(), 1);
}

TEST_F(Maps, fetchSinglePiecesFromTheCentreOn) {
    putGrid("p.dat", 1500, 900);
    for (int piece = 0; piece < 6; ++piece)
        put("maps/i/" + std::to_string(piece) + ".jpg", jpeg(512, 512, pieceColors[piece]));
    put("maps/i-2/4.jpg", jpeg(512, 512, 0xFFFFFFFF));
    load("p", "maps/i", 0);
    for (int i = 0; i < 50; ++i) Loop::inst().poll(2);  // what loading has begun arrives first
    // One piece a tick at the most; the clock stands still until the server has heard of it.
    for (int tick = 0; tick < 10; ++tick) {
        size_t before = requests().size();
        // Ten ticks are more than the five pieces need; the spare ones would reveal a piece that
        // is fetched twice.
        test.frames(1);
        for (int i = 0; i < 150 && requests().size() == before; ++i) Loop::inst().poll(2);
        EXPECT_LE(requests().size(), before + 1);
    }
    // The first three requests belong to loading. Then comes piece 4 in the middle and its
    // neighbours clockwise from above: 1, 2, 5 and 3. Piece 0 is not among them.
    EXPECT_EQ(requests(3),
              (Heard{"/maps/i/4.jpg", "/maps/i/1.jpg", "/maps/i/2.jpg", "/maps/i/5.jpg", "/maps/i/3.jpg"}));

    map->switchImage(2);
    map->setViewPos(0, 420);
    EXPECT_TRUE(test.until([&] { return near(shown(600, 400), 0xFFFFFFFF); }));
    // Eight requests came before: three for loading and five for pieces.
    EXPECT_EQ(requests(8)[0], "/maps/i-2/4.jpg");
}

TEST_F(Maps, forgetPiecesFarFromTheView) {
    constexpr int side = 64;
    putGrid("p.dat", side * 30, side * 2);
    for (int piece = 0; piece < 60; ++piece) put("i/" + std::to_string(piece) + ".jpg", jpeg(side, side, 0xFF336699));
    map->setSize(side, side);
    load("p", "i", 0);
    // The views hold 2 x 2 pieces, and 16 are kept.
    for (int column = 0; column < 12; column += 2) {
        map->setViewPos(column * side, 0);
        ASSERT_TRUE(test.until([&] { return timesFetched("/i/" + std::to_string(column + 31) + ".jpg") == 1; }));
        // A condition that is never true just lets the time pass.
        test.until([] { return false; }, 300);
    }
    map->setViewPos(0, 0);
    EXPECT_TRUE(test.until([&] { return timesFetched("/i/1.jpg") == 2; }));
    map->setViewPos(8 * side, 0);
    test.until([] { return false; }, 300);
    // Piece 9 was seen in the view at column 8 and is still kept, so it is not fetched again.
    EXPECT_EQ(timesFetched("/i/9.jpg"), 1);
}

TEST_F(Maps, lieInTheMiddleOfALargerCanvas) {
    putGrid("small.dat", 600, 400);
    load("small", "i");
    EXPECT_EQ(map->displayOffset(), (Point{100, 40}));
    EXPECT_EQ(corner(), (Point{100, 40}));

    putGrid("large.dat", 1500, 900);
    load("large", "i");
    map->setViewPos(530, -30);
    // The view starts 18 pixels into the second column of pieces, so the first one drawn begins at
    // 512 - 530 = -18. The blank 30 pixels above the map are shown as asked.
    EXPECT_EQ(corner(), (Point{-18, 30}));
}

TEST_F(Maps, needOnlyTheirGrid) {
    putGrid("p.dat", 600, 400);
    put("broken.dat", test::packed(Bytes(60)));
    put("bad.zip", bytesOf("no archive"));
    put("thumb/bad.jpg", bytesOf("no picture"));
    put("thumb/speck.jpg", jpeg(8, 8, 0));
    put("speck/0.jpg", jpeg(1, 1, 0));
    struct Case {
        std::string dat, image;
        int flags;
        std::string heard;
    };
    // A missing or unusable picture still ends in "__mapReady"; only a grid that is missing or
    // unreadable gives an error, and that names its full address.
    for (const Case& each :
         {Case{"p", "none", TileMap::FLAG_ZIP_PIECES, "__mapReady"}, Case{"p", "none/at/all", 0, "__mapReady"},
          Case{"p", "bad", TileMap::FLAG_ZIP_PIECES, "__mapReady"}, Case{"p", "speck", 0, "__mapReady"},
          Case{"", "bad", 0, "__mapReady"}, Case{"none", "i", 0, "__ioError" + server.address("/none.dat: the")},
          Case{"broken", "i", 0, "__ioError" + server.address("/broken.dat:")}}) {
        load(each.dat, each.image, each.flags);
        ASSERT_EQ(heard.size(), 1u) << each.dat;
        EXPECT_TRUE(heard[0].starts_with(each.heard)) << heard[0];
        // Another size makes the map lay itself out again, which must not tell the result a second
        // time.
        map->setSize(800, 481);
        map->setSize(800, 480);
        test.frames(5);
        EXPECT_EQ(heard.size(), 1u);
    }
    // What has failed is asked for again.
    putGrid("none.dat", 600, 400);
    load("none", "i", 0);
    EXPECT_EQ(heard, ready);
}

TEST_F(Maps, takeNoPieceThatIsLargerThanItsPlace) {
    putGrid("p.dat", 1500, 400);
    // Still begins with a valid picture, but is padded to 5 MiB, so only its length can rule it
    // out.
    Bytes endless = jpeg(512, 512, pieceColors[1]);
    endless.resize(5 << 20);
    // One pixel wider than the place of 512.
    put("pieces/0.jpg", jpeg(513, 512, pieceColors[0]));
    put("pieces/1.jpg", endless);
    put("pieces/2.jpg", jpeg(512, 512, pieceColors[2]));
    ASSERT_EQ(std::system(("zip -qj '" + folder / "i.zip" + "' '" + folder.path + "'/pieces/*").c_str()), 0);
    load("p", "i");
    map->setViewPos(500, 0);
    // Piece 2 is shown although only 476 x 400 of it lie on the map: the limit is the full square.
    // The 400 rows sit 40 pixels down the canvas, hence y = 45.
    ASSERT_TRUE(test.until([&] { return near(shown(795, 45), pieceColors[2]); }));
    test.until([] { return false; }, 300);
    EXPECT_FALSE(near(shown(5, 45), pieceColors[0]));
    EXPECT_FALSE(near(shown(400, 45), pieceColors[1]));
}

TEST_F(Maps, areNotFetchedTwiceInARow) {
    putGrid("a.dat", 600, 400);
    putGrid("b.dat", 700, 400);
    load("a", "i");
    heard.clear();
    map->load("a", "i");
    // The answer for a map already loaded comes with the next tick, not from within load().
    EXPECT_TRUE(heard.empty());
    test.frames(1);
    EXPECT_EQ(heard, ready);
    EXPECT_EQ(timesFetched("/a.dat"), 1);

    // Another map that is given up before its grid came changes nothing...
    heard.clear();
    map->load("b", "i");
    map->load("a", "i");
    test.frames(30);
    EXPECT_EQ(heard, ready);
    EXPECT_EQ(grid->mapWidth(), 600);

    // ...but once the grid is being read, the old one is gone.
    heard.clear();
    const int usual = std::exchange(PathInfo::cfg_decodeBatchTime, -1);  // a row for each tick
    map->load("b", "i");
    // From here on rows of b are replacing those of a, so a has to be read anew.
    ASSERT_TRUE(test.until([&] { return grid->asyncDecoding(); }));
    PathInfo::cfg_decodeBatchTime = usual;
    load("a", "i");
    EXPECT_EQ(heard, ready);
    EXPECT_EQ(grid->mapWidth(), 600);

    // The answer for the shown map is not given when another one was asked for since.
    heard.clear();
    map->load("a", "i");
    // If the pending answer for a were still given, load() would end with it and the width would
    // be 600.
    load("b", "i");
    EXPECT_EQ(heard, ready);
    EXPECT_EQ(grid->mapWidth(), 700);
}

TEST_F(Maps, canBeOneAnimation) {
    put("s.dat", test::gridFile(test::GridRows(20, std::string(20, '.')), {5, 4}));
    auto frame = make<Image>(25, 15, 0xFF336699);
    jta::Action stand{.directions = {{.index = 1, .frames = {jta::frameOf(*frame, {10, 5})}}}};
    put("ship.jta", jta::write({{stand}}).animation);

    auto ship = make<AniMap>();
    listenTo(*ship);
    ship->setPathInfo(grid);
    ship->create(true);
    ship->setSize(960, 540);
    ship->load("s", "ship");
    ASSERT_TRUE(test.until([&] { return heard.size() == 2; }));
    // Grid and image are told separately and in no fixed order.
    std::sort(heard.begin(), heard.end());
    EXPECT_EQ(heard, (Heard{"__imageReady", "__mapReady"}));
    EXPECT_EQ(ship->displayOffset(), Point());
    ship->setViewPos(7, 8);
    // Created with true, the picture follows the view alone, without canvas offset or base point.
    EXPECT_EQ(ship->at(0)->x(), -7);

    Point offset;
    Ref<Image> whole = ship->createThumbnail(0, offset);
    EXPECT_EQ(offset, (Point{-10, -5}));
    EXPECT_EQ(whole->width(), 25);
    Ref<Image> small = ship->createThumbnail(0.1, offset);
    // The offset is minus the frame's base point times the scale and keeps its fraction, while the
    // size 2.5 x 1.5 is cut to 2 x 1.
    EXPECT_EQ(offset, (Point{-1, -0.5}));
    EXPECT_EQ(small->width(), 2);
    EXPECT_EQ(small->height(), 1);

    // Behind the layers it fills the canvas, and its base point lies on the view's corner.
    heard.clear();
    ship->dispose();
    ship->create(false);
    ship->load("s", "ship");
    ASSERT_TRUE(test.until([&] { return heard.size() == 2; }));
    Point base = grid->getRealPosition({5, 4});
    ship->setSize(grid->mapWidth() + 100, grid->mapHeight() + 51);
    ship->setViewPos(0, 0);
    // Half of the extra 100 and 51 pixels, with 25.5 cut to 25.
    EXPECT_EQ(ship->displayOffset(), (Point{50, 25}));
    EXPECT_EQ(ship->at(0)->x(), base.x + 50);

    // A grid that is no longer wanted is not read, a broken one is told.
    heard.clear();
    ship->load("s", "ship");
    ship->dispose();
    test.until([&] { return !heard.empty(); }, 500);
    EXPECT_TRUE(heard.empty());
    put("broken.dat", bytesOf("no grid"));
    ship->load("broken", "ship");
    ASSERT_TRUE(test.until([&] { return heard.size() == 2; }));
    EXPECT_EQ(std::count(heard.begin(), heard.end(), "__ioErrorpath"), 1);
    ship->dispose();
}
