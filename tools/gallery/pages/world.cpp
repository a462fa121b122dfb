// What the practice world looks like, from the files that the client reads.
#include <tuple>

#include "Page.h"
#include "game/jta/AniDef.h"
#include "game/zip/ZipBuffer.h"
#include "stage/display/Bitmap.h"
#include "stage/files/Files.h"
#include "support/Folders.h"

namespace gallery {

using game::AniDef;

// Stands above the pages because the objects of one file are initialised in their order; the
// functions handed to those pages read it.
static const std::string resources = test::built() + "/res/";

// The first frame that shows something in that part of an action, its ground point at (x, y).
static void figure(Sprite& page, const std::string& name, double x, double y, int direction = 5,
                   int action = AniDef::STAND, int frame = 0) {
    // The file is read and parsed anew on each call, so two figures of the same name share
    // nothing.
    Ref<AniDef> animation = make<AniDef>(name);
    animation->read(make<Blob>(files::read(resources + name + ".jta")));
    game::ActionData* drawn = animation->getAction(action);
    // An action that the animation lacks draws nothing and is no error. person() relies on this,
    // as it asks for a shadow without knowing whether there is one.
    if (!drawn) return;
    // A file may hold only some of the eight directions, so they are completed before a frame or a
    // direction is looked up.
    drawn->completeDir();
    game::FrameData* picture = drawn->getFrame(direction, frame);
    if (!picture || picture->raw.empty()) return;
    bool flip = drawn->getDir(direction)->flip;
    Ref<Bitmap> bitmap = make<Bitmap>(Image::decode(picture->raw));
    // A negative scale makes the picture run to the left of its position, so the offset changes
    // its sign as well. With rect.x = -20 and a width of 50, the plain picture covers x - 20 to x
    // + 30, the flipped one x + 20 back to x - 30: mirrored about the ground point.
    bitmap->setScaleX(flip ? -1 : 1);
    bitmap->setPosition(x + (flip ? -picture->rect.x : picture->rect.x), y + picture->rect.y);
    page.add(bitmap);
}

// The index of the action that person() draws beneath the body.
constexpr int standShadow = 15;

// Three layers on one ground point, from back to front: the shadow, the body, the weapon. The
// shadow stays on frame 0 whatever the body does, while the weapon takes the body's direction,
// action and frame, or the two would come apart.
static void person(Sprite& page, const std::string& name, double x, double y, int direction = 5,
                   int action = AniDef::STAND, int frame = 0, const std::string& weapon = "") {
    figure(page, name, x, y, direction, standShadow);
    figure(page, name, x, y, direction, action, frame);
    if (!weapon.empty()) figure(page, weapon, x, y, direction, action, frame);
}

static Ref<Sprite> meadow() {
    Ref<Sprite> page = make<Sprite>();
    page->graphics().fill(0x8FB078).rect(0, 0, 1280, 720).endFill();
    return page;
}

static Ref<Sprite> buildPlayers() {
    Ref<Sprite> page = meadow();
    const char* who[] = {"11", "12", "21", "22", "31", "32"};
    // One row for each id, with y from 170 to 690. From left to right: the walk in all eight
    // directions, two standing figures, four moments of an attack, and one sitting.
    for (int row = 0; row < 6; ++row) {
        std::string id = who[row], weapon = "user/wq_2_" + id;
        double y = 170 + row * 104;
        // direction % 8 also picks the frame, so the eight walkers are at different points of
        // their step: 1 to 7, then 0.
        for (int direction = 1; direction <= 8; ++direction)
            person(*page, "user/u" + id, direction * 76 - 10, y, direction, AniDef::WALK, direction % 8,
                   "user/wq_1_" + id);
        person(*page, "user/yf_1_" + id, 690, y);
        person(*page, "user/yf_2_" + id, 770, y, 4, AniDef::STAND, 0, weapon);
        // frame + (frame > 0) leaves out frame 1: the four figures show 0, 2, 3 and 4.
        for (int frame = 0; frame < 4; ++frame)
            person(*page, "user/yf_2_" + id, 860 + frame * 88, y, 4, AniDef::ATTACK, frame + (frame > 0), weapon);
        person(*page, "user/yf_2_" + id, 1210, y, 5, AniDef::SITTED, 0, weapon);
    }
    return page;
}

static Ref<Sprite> buildCreatures() {
    Ref<Sprite> page = meadow();
    // The villagers at what they do all day.
    for (int i = 0; i < 12; ++i)
        for (int frame = 0; frame < 3; ++frame)
            person(*page, "npc/r" + std::to_string(i + 1), 60 + i % 4 * 190 + frame * 62, 130 + i / 4 * 140,
                   5 - frame % 2, AniDef::STAND, frame * 3);
    person(*page, "npc/r104", 60, 540);
    person(*page, "npc/r104", 150, 540, 4, AniDef::ATTACK, 1);
    person(*page, "god/g1", 240, 540, 4);
    // Name, x and y of the first figure, then the distance to the next. That distance differs
    // because the pictures differ in width.
    const std::tuple<const char*, int, int, int> beasts[] = {{"npc/r102", 340, 540, 80},  {"npc/r101", 60, 660, 100},
                                                             {"npc/r103", 400, 660, 120}, {"pet/p1", 720, 540, 80},
                                                             {"npc/r18", 900, 180, 160},  {"mounts/m1", 900, 660, 130}};
    // Three figures of each, facing 3, 4 and 5; the middle one is on frame 2 of its walk, the
    // outer two stand.
    for (auto [name, x, y, step] : beasts)
        for (int i = 0; i < 3; ++i)
            person(*page, name, x + i * step, y, 3 + i, i == 1 ? AniDef::WALK : AniDef::STAND, i == 1 ? 2 : 0);
    person(*page, "npc/r19", 920, 420, 4);
    person(*page, "npc/r19", 1120, 420, 5, AniDef::ATTACK, 2);
    return page;
}

// A part of a scene as large as the screen.
static Ref<Sprite> scene(const std::string& name, int left, int top) {
    // The map is cut into square pieces of this side, numbered row by row from 0 at the top left.
    constexpr int side = 512;
    Ref<Sprite> page = make<Sprite>();
    game::ZipBuffer pieces(files::read(resources + "maps/" + name + ".zip"));
    pieces.createNameIndex();
    int across = 0;
    // The number of pieces in a row, rounded up: 6 for a width of 3072, 7 for 3584. A piece's
    // number depends on it, so a further map needs its own width here.
    for (int width = name == "s1" ? 3072 : 3584; across * side < width;) ++across;
    // Starts at the piece that holds the top edge and stops past the bottom one. With left = 880
    // and top = 560 these are rows 1 and 2 and columns 1 to 4. The view has to end within the
    // map's width, since a column past the last would name a piece of the next row.
    for (int row = top / side; row * side < top + 720; ++row) {
        for (int column = left / side; column * side < left + 1280; ++column) {
            // With 6 across, row 1 and column 1 give 7.jpg. A piece that the archive lacks leaves
            // a gap.
            const game::ZipEntry* piece = pieces.getEntryByName(std::to_string(row * across + column) + ".jpg");
            if (!piece) continue;
            Ref<Bitmap> bitmap = make<Bitmap>(Image::decode(pieces.getEntryData(*piece)));
            // Pieces at the edges begin outside the screen: column 1 with left = 880 lands at
            // -368.
            bitmap->setPosition(column * side - left, row * side - top);
            page->add(bitmap);
        }
    }
    return page;
}

// The rider as the client puts him: astride, the saddle of the picture lies 70 pixels above the ground; on
// what flies he sits, and the ground of the picture is the seat.
static void rider(Sprite& page, const std::string& mount, bool flies, double x, double y, int direction) {
    // The mount goes first, with its own shadow, so that the rider covers it. The rider's layers
    // are drawn with figure() and so have no shadow.
    person(page, mount, x, y, direction);
    Ref<AniDef> animation = make<AniDef>(mount);
    // person() keeps nothing of the animation it drew, so the file is read once more for the
    // riding point of this direction.
    animation->read(make<Blob>(files::read(resources + mount + ".jta")));
    game::ActionData* stand = animation->getAction(AniDef::STAND);
    stand->completeDir();
    Point seat = stand->getDir(direction)->ridingPoint;
    // The body, then the weapon over it, with their ground point moved to the seat. If seat.y is
    // -90, an astride rider's ground point lies 20 above the mount's, a flying one's 90 above.
    for (const char* layer : {"user/yf_2_11", "user/wq_2_11"})
        figure(page, layer, x + seat.x, y + seat.y + (flies ? 0 : 70), direction,
               flies ? AniDef::SITTED : AniDef::RIDE_STAND);
}

// What goes on legs hides a part of its rider, whichever way it looks.
static Ref<Sprite> buildRiders() {
    Ref<Sprite> page = meadow();
    int row = 0;
    for (const char* mount : {"m1", "m3", "m9", "m109"}) {
        for (int direction = 1; direction <= 8; ++direction)
            rider(*page, std::string("mounts/") + mount, false, -70 + direction * 155, 160 + row * 178, direction);
        ++row;
    }
    return page;
}

static Ref<Sprite> buildVillage() {
    // The figures below are placed on the screen, not on the map: their place on the map is 880
    // further right and 560 further down. Another view means moving them too.
    Ref<Sprite> page = scene("s1", 880, 560);
    person(*page, "npc/r5", 550, 340, 5);
    person(*page, "npc/r1", 300, 300, 4);
    person(*page, "user/yf_2_12", 420, 420, 3, AniDef::WALK, 1, "user/wq_2_12");
    person(*page, "pet/p1", 350, 440, 3, AniDef::WALK, 1);
    rider(*page, "mounts/m1", false, 480, 600, 4);
    rider(*page, "mounts/m1", false, 880, 330, 7);
    rider(*page, "mounts/m30", true, 1080, 640, 4);
    person(*page, "user/u31", 250, 400, 4, AniDef::STAND, 0, "user/wq_1_31");
    person(*page, "npc/r2", 90, 420, 4);
    figure(*page, "effect/transfer", 1040, 430, 1, 0, 2);
    return page;
}

static Ref<Sprite> buildBamboo() {
    Ref<Sprite> page = scene("s2", 1640, 760);
    person(*page, "npc/r103", 420, 420, 4, AniDef::WALK, 2);
    person(*page, "npc/r103", 520, 340, 6, AniDef::ATTACK, 2);
    person(*page, "user/yf_2_21", 400, 330, 4, AniDef::ATTACK, 2, "user/wq_2_21");
    figure(*page, "effect/skill/slash", 470, 300, 1, 0, 3);
    person(*page, "npc/r102", 820, 420, 5);
    person(*page, "npc/r102", 900, 350, 6, AniDef::WALK, 1);
    person(*page, "npc/r101", 540, 480, 3, AniDef::WALK, 1);
    person(*page, "npc/r18", 1080, 360, 6);
    person(*page, "god/g1", 330, 300, 4);
    return page;
}

static Ref<Sprite> buildEffects() {
    Ref<Sprite> page = make<Sprite>();
    page->graphics().fill(0x4E6E5C).rect(0, 0, 1280, 720).endFill();
    // Name, x, y, the distance between two pictures, and the number of frames in the effect, from
    // which the loop below picks.
    const std::tuple<const char*, int, int, int, int> rows[] = {
        {"skill/thunder", 30, 270, 60, 8},        {"skill/wind", 640, 110, 230, 14},
        {"skill/shield", 560, 300, 90, 12},       {"show/tu_di_gong", 90, 500, 190, 16},
        {"show/ju_xie", 910, 460, 160, 24},       {"show/bao_wen_jian", 1180, 250, 0, 1},
        {"show/ye_guang_yu1", 60, 560, 100, 2},   {"show/ye_guang_yu2", 260, 560, 100, 2},
        {"show/got_task", 120, 650, 230, 20},     {"show/pet_upgrade", 640, 650, 230, 20},
        {"show/hei_se_huo_yao", 1150, 600, 0, 1},
    };
    // At most four pictures, taken from across the effect and not only from its start: of 8 frames
    // it shows 0, 2, 4 and 6, of 24 frames 2, 8, 13 and 18. A single frame is drawn once.
    for (auto [name, x, y, step, frames] : rows)
        for (int i = 0; i < std::min(frames, 4); ++i)
            figure(*page, std::string("effect/") + name, x + i * step, y, 1, AniDef::STAND, (i * 2 + 1) * frames / 9);
    return page;
}

// How each sect gathers force and strikes, on the ground where it happens.
static Ref<Sprite> buildSkills() {
    Ref<Sprite> page = scene("s2", 1500, 900);
    constexpr int middle = 45;  // half a body
    // The name before "_gather", the effect of the blow, and how far above the ground that blow is
    // drawn: 0 for what strikes at the feet, middle for what hits the body.
    const std::tuple<const char*, const char*, int> sects[] = {
        {"azure", "azure_swords", 0},     {"gale", "gale_cuts", middle}, {"sand", "sand_whirl", 0},
        {"thunder", "thunder_strike", 0}, {"peak", "peak_crush", 0},     {"fire", "burst", middle}};
    int at = 0;
    for (auto [sect, blow, up] : sects) {
        // Two groups to a row: at = 3 gives y = 460 and left = 710. Both are worked out before at
        // moves on.
        const int y = 230 + at / 2 * 230, left = 70 + at % 2 * 640;
        ++at;
        for (int i = 0; i < 5; ++i) {
            const int x = left + i * 125;
            // The target comes first, so that the effect lies over it. The first two of the five
            // show gathering, frames 2 and 4, the last three the blow, frames 1, 3 and 5.
            person(*page, "npc/r101", x, y, 5);
            if (i < 2)
                figure(*page, std::string("effect/skill/") + sect + "_gather", x, y - middle, 1, AniDef::STAND,
                       2 + i * 2);
            else
                figure(*page, std::string("effect/skill/") + blow, x, y - up, 1, AniDef::STAND, (i - 2) * 2 + 1);
        }
    }
    return page;
}

static Ref<Sprite> buildFishing() {
    Ref<Sprite> page = meadow();
    for (int action = 0; action < 5; ++action)
        for (int direction = 1; direction <= 8; ++direction) {
            double x = direction * 150 - 60, y = 130 + action * 120;
            // True for 1, 2, 7 and 8. There the fishing picture is drawn before the sitting
            // figure, which then covers it; for 3 to 6 it is drawn after and lies on top.
            bool behind = direction < 3 || direction > 6;
            if (behind) figure(*page, "effect/diao_yu", x, y, direction, action, direction % 5);
            person(*page, "user/yf_1_11", x, y, direction, AniDef::SITTED);
            if (!behind) figure(*page, "effect/diao_yu", x, y, direction, action, direction % 5);
        }
    for (int direction = 1; direction <= 5; ++direction) {
        // Odd directions attack and even ones walk, all on frame 3.
        person(*page, "npc/r208", direction * 150 - 60, 690, direction, direction % 2 ? AniDef::ATTACK : AniDef::WALK,
               3);
        // These two belong to the page and not to a direction, so they are drawn in the first pass
        // only.
        if (direction == 1) figure(*page, "maps/floating/s201", 900, 330, 1);
        if (direction == 1) figure(*page, "maps/floating/s76", 300, 620, 1);
        person(*page, "npc/r36", 700 + direction * 100, 690, direction, AniDef::WALK, 1);
    }
    return page;
}

// The functions are handed over here, not called.
static Page effects("world-effects", "", buildEffects);
static Page skills("world-skills", "", buildSkills);
static Page fishing("world-fishing", "", buildFishing);
static Page players("world-players", "", buildPlayers);
static Page creatures("world-creatures", "", buildCreatures);
static Page riders("world-riders", "", buildRiders);
static Page village("world-village", "", buildVillage);
static Page bamboo("world-bamboo", "", buildBamboo);

}  // namespace gallery
