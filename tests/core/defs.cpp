/*
 * Checks how game tables turn into definitions: small JSON tables go in through load(),
 * Defs::init() completes them where a test needs it, and the getters, the scene search and the
 * skill effects are then compared with exact results. Defs is static, so tables outlive a single
 * call and each test loads the categories it asks about. One test sends files through the download
 * manager instead of load(). The last one builds animations whose frames carry their own number,
 * to see which of them the content handler keeps.
 */
#include "core/Defs.h"

#include <gtest/gtest.h>

#include <set>

#include "content/Tables.h"
#include "core/Extentions.h"
#include "core/GameConfig.h"
#include "core/SwfLib.h"
#include "game/json/JSONrev.h"
#include "game/world/DownloadManager.h"
#include "game/world/effect/SkillEffectDef.h"
#include "jta/AnimationWriter.h"
#include "stage/art/ArtFile.h"
#include "stage/files/Files.h"
#include "support/TemporaryFolder.h"
#include "support/TestStage.h"
#include "support/describe.h"

using namespace core;
using namespace stage;
using test::describe;

namespace {

// The text has to be a JSON object of categories, since the result of record() is dereferenced
// right away. Categories that the text does not name stay loaded: items still answer after a
// second call that brings effects.
void load(std::string_view tables) { Defs::addAll(*game::JSONrev::decode(tables).record()); }

// The effects of a skill, of all kinds, as "src:type ".
std::string effectsOf(const std::string& id) {
    using game::SkillEffectDef;
    // Entries come out list by list and not in table order, so the text also shows how the effects
    // were sorted into the four lists. A skill without effects gives an empty text.
    std::string text;
    for (const auto* list : {&SkillEffectDef::fireEffects(id), &SkillEffectDef::flyEffects(id),
                             &SkillEffectDef::hitEffects(id), &SkillEffectDef::statusEffects(id)})
        for (const SkillEffectDef::Entry& effect : *list) text += effect.src + ":" + std::to_string(effect.type) + " ";
    return text;
}

// Keeps two outcomes apart: an empty text means that there is nothing to walk, "none" that no way
// exists. The scene one starts from is not part of the path.
std::string path(const std::string& from, const std::string& to) {
    auto scenes = Defs::findMapPath(from, to);
    if (!scenes) return "none";
    std::string text;
    for (const std::string& scene : *scenes) text += scene + " ";
    return text;
}

}  // namespace

// The fallback passed to a getter stands in for a field that is missing or null, not for one whose
// value is merely zero, false or of another kind.
TEST(Definitions, AnswerForWhatNoTableHolds) {
    load(R"({"item": {"k1": {"name": "剑", "n": 0, "f": false, "none": null, "r": 1.5}}})");
    EXPECT_EQ(Defs::getString("item", "k1", "name"), "剑");
    // A stored 0 is a value, so the fallback 7 is not used.
    EXPECT_EQ(Defs::getInt("item", "k1", "n", 7), 0);
    EXPECT_EQ(Defs::getString("item", "k1", "f", "x"), "false");
    // A null counts as missing, unlike the false above, which is turned into text.
    EXPECT_EQ(Defs::getString("item", "k1", "none", "x"), "x");
    EXPECT_EQ(Defs::getInt("item", "k1", "missing", 7), 7);
    EXPECT_EQ(Defs::getNumber("item", "k1", "r"), 1.5);
    // The field is there but is no number: the answer is 0, and the 7 is passed over here too.
    EXPECT_EQ(Defs::getInt("item", "k1", "name", 7), 0);
    EXPECT_EQ(Defs::getNumber("item", "k1", "name", 7), 0);

    load(R"({"effect": {"k1": [{"src": "fire"}]}})");
    // The entry k1 is a list and has no type field, yet the question is answered with "etc". The
    // list itself must not be replaced or extended by that, which the next line checks.
    EXPECT_EQ(Defs::getString("effect", "k1", "type"), "etc");
    EXPECT_EQ(describe(Defs::all->get("effect")), R"({k1:[{src:"fire"}]})");

    EXPECT_EQ(Defs::getString("item", "k9", "name"), "k9");
    // Asking for the unknown k9 has put a definition into the table, with the id as its name. Code
    // that must not grow a table therefore has to look without getDef or getString.
    EXPECT_EQ(describe(Defs::all->get("item")["k9"]), R"({id:"k9",name:"k9",type:"etc"})");
    // A definition is shared: what one screen changes, all see.
    Defs::getDef("item", "k9")->set("name", "刀");
    EXPECT_EQ(Defs::getString("item", "k9", "name"), "刀");
    // Without a global table the globals are an empty record, so they can be asked without a null
    // check.
    EXPECT_EQ(Defs::globals()->size(), 0u);
}

// init() fills in what the tables leave out. Weapons and clothes get a jta_lvl from use_lvl: 25
// gives 2, the text "19" gives 1 and stays a text, and a missing use_lvl of a weapon becomes 1.
// Shoes (d) and an item without a type (e) get just their id, and an entry that is no record (f)
// is left alone.
TEST(Definitions, OfItemsAndScenesAreCompleted) {
    load(R"({"item": {"a": {"type": "bingqi.jian", "use_lvl": 25}, "b": {"type": "bingqi.dao"},
                      "c": {"type": "fangju.yifu", "use_lvl": "19"}, "d": {"type": "fangju.xie"}, "e": {}, "f": 5},
             "scene": {"s1": {"src_mobile": "m1", "src": "x", "zid": "s2"}, "s2": {"src": ""}},
             "robot": {"r1": {"src": "x", "src_mobile": "y"}}, "pet": {"p1": {"src": "x", "src_mobile": ""}}})");
    Defs::init();
    EXPECT_EQ(describe(Defs::all->get("item")),
              R"({a:{type:"bingqi.jian",use_lvl:25,id:"a",jta_lvl:2},b:{type:"bingqi.dao",id:"b",use_lvl:1,jta_lvl:1},)"
              R"(c:{type:"fangju.yifu",use_lvl:"19",id:"c",jta_lvl:1},d:{type:"fangju.xie",id:"d"},e:{id:"e"},f:5})");
    Ref<Record> scene = Defs::getDef("scene", "s1");
    // A src_mobile that is not empty wins over src, and path and img follow it.
    for (const char* field : {"src", "path", "img"}) EXPECT_EQ(scene->str(field), "m1") << field;
    // The parent named by zid is the very record of the table, not a copy, so a change to s2 is
    // seen through s1 as well.
    EXPECT_EQ(scene->record("parent"), Defs::getDef("scene", "s2").get());
    // With an empty src the scene falls back to its own id.
    for (const char* field : {"path", "img"}) EXPECT_EQ(Defs::getString("scene", "s2", field), "s2") << field;
    EXPECT_FALSE(Defs::getDef("scene", "s2")->has("parent"));
    EXPECT_EQ(Defs::getString("robot", "r1", "src"), "y");
    // An empty src_mobile does not wipe out the src.
    EXPECT_EQ(Defs::getString("pet", "p1", "src"), "x");
}

// init() derives the trick table from the skills: each skill gives a trick under its own id,
// followed by its tricks as "skill.trick".
TEST(Definitions, OfSkillsGiveTheTricks) {
    load(R"({"skill": {"k4": {"type": 2, "bq": 1, "tricks": [{"id": "a", "range": 18}, {"id": 7}]}, "k5": {}},
             "global": {"game": {"cjs": {"xxlc": [1], "sjcj": []}}}})");
    Defs::init();
    Record* tricks = Defs::all->record("trick");
    std::string ids;
    for (const auto& entry : *tricks) ids += std::string(entry.key.view()) + ",";
    // The leading comma belongs to a trick with an empty id, which comes before those of the
    // skills.
    EXPECT_EQ(ids, ",k4,k4.a,k4.7,k5,");
    EXPECT_EQ(describe(tricks->get("")), R"({id:"",range:18,target:1})");
    Record* trick = tricks->record("k4.7");
    // The id from the skill's list survives as tid, still a number, because id now holds the
    // joined name.
    EXPECT_EQ(trick->get("tid"), 7);
    EXPECT_EQ(trick->str("id"), "k4.7");
    // The order counts from 1, so the second trick has 2. Type and bq are not in its own entry but
    // come from the skill.
    EXPECT_EQ(trick->integer("order"), 2);
    EXPECT_EQ(trick->integer("type"), 2);
    EXPECT_EQ(trick->integer("bq"), 1);
    EXPECT_EQ(trick->record("owner"), tricks->record("k4"));
    EXPECT_EQ(Defs::getInt("skill", "k4", "trick_count"), 2);
    EXPECT_FALSE(Defs::getDef("skill", "k5")->has("trick_count"));
    // The table has no xxcj; after init() it answers with the list that was loaded as xxlc.
    EXPECT_EQ(describe(Defs::globals()->get("cjs")["xxcj"]), "[1]");
}

// Effects are found through the skill's src if it has one, or else through the id of the skill or
// trick. So k1 takes the list "fire", while k1.b has a list of its own.
TEST(Definitions, OfSkillsHaveTheirEffects) {
    load(R"({"skill": {"k1": {"src": "fire", "tricks": [{"id": "a"}, {"id": "b"}]}, "k2": {}, "k3": {"src": "none"}},
             "effect": {"fire": [{"src": "x", "type": 1}, {"src": "y"}], "k1.b": [{"src": "z"}], "k2": [], "k3": []}})");
    Defs::init();
    // Although x stands first in the table, y comes out first: without a type it counts as 0 and
    // lands in an earlier list than type 1.
    EXPECT_EQ(effectsOf("k1"), "skill/y:0 skill/x:1 ");
    EXPECT_EQ(effectsOf("k1.b"), "skill/z:0 ");
    for (const char* id : {"k1.a", "k2", "k3"}) EXPECT_EQ(effectsOf(id), "") << id;
    // These two ids are in none of the loaded tables, so their effects and classes have to come
    // from the code.
    for (auto [id, source] : {std::pair("*1", "skill/npc_1002"), std::pair("*2", "skill/npc_2001")}) {
        EXPECT_EQ(effectsOf(id), std::string(id) + "#0:6 ");
        EXPECT_EQ(describe(game::SkillEffectDef::effectClass(std::string(id) + "#0")),
                  "{src:\"" + std::string(source) + "\",type:6,custom:true,scale_x:1.5,scale_y:1.5}");
    }
}

// The exits contain loops, s1 even leads to itself, so the search has to remember where it has
// been; the question for s7 could not end otherwise.
TEST(Definitions, LeadFromSceneToScene) {
    load(R"({"scene": {"s1": {"exits": ["s1", "s2", "s4"], "map": "m"}, "s2": {"exits": ["s1", "s3"], "map": "m"},
                       "s3": {"exits": ["s2"], "map": "m"}, "s4": {"exits": ["s10"], "map": "n"},
                       "s10": {"exits": ["s3", "far"], "map": "m"}, "s7": {"map": "m"}},
             "global": {"game": {"maps": {"m": {}}}}})");
    EXPECT_EQ(path("s1", "s1"), "");
    // The way over s2 takes two steps; the one over s4 and s10 also reaches s3 but takes three.
    EXPECT_EQ(path("s1", "s3"), "s2 s3 ");
    // An exit may name a scene that has no definition. It can be reached, but the search must not
    // add it to the table, which is checked below.
    EXPECT_EQ(path("s1", "far"), "s4 s10 far ");
    EXPECT_EQ(path("s1", "s7"), "none");
    EXPECT_EQ(path("nowhere", "s1"), "none");
    EXPECT_FALSE(Defs::all->get("scene").record()->has("far"));

    // Scenes are ordered by the number in their name, so s10 comes after s3 and not before s2. The
    // map n gives nothing although s4 names it, because the global maps do not list it.
    EXPECT_EQ(Defs::getFbScenes("m"), (std::vector<std::string>{"s1", "s2", "s3", "s10"}));
    EXPECT_FALSE(Defs::getFbScenes("n"));
    EXPECT_LT(Defs::sortName("s10", "t1"), 0);
    EXPECT_LT(Defs::sortName("s2b", "s10a"), 0);
    EXPECT_GT(Defs::sortName("sb", "s2"), 0);
    // What follows the number does not count, so these two are equal.
    EXPECT_EQ(Defs::sortName("s2b", "s2a"), 0);
}

// Ordinary and attack words take turns separately. With one shared counter the ordinary words
// would be asked at turns 0, 2, 4 and 6 and give the first, third, second and first word.
TEST(Definitions, LetNpcsTakeTurnsInSpeaking) {
    load(R"({"robot": {"r1": {"words": "一|二|三", "attack_words": "看招"}, "r2": {"words": ""}}})");
    std::string said;
    for (int i = 0; i < 4; ++i) said += Defs::getNPCSpeakWord("r1", false) + Defs::getNPCSpeakWord("r1", true);
    EXPECT_EQ(said, "一看招二看招三看招一看招");
    EXPECT_EQ(Defs::getNPCSpeakWord("r2", false), "");
    EXPECT_EQ(Defs::getNPCSpeakWord("r3", false), "");
    // Unlike getDef, asking an unknown robot for words leaves the table as it was.
    EXPECT_FALSE(Defs::all->get("robot").record()->has("r3"));
}

TEST(Resources, GoWhereTheyBelong) {
    test::TestStage test;
    test::TemporaryFolder folder;
    auto& downloads = game::DownloadManager::inst();
    downloads.resLocation()->setBaseURL(files::addressOf(folder.path));
    downloads.setContentHandler(&Extentions::downloadContentHandler);
    files::write(folder / "data/config.o", content::writeTables(game::JSONrev::decode(R"({"item": {"a": {"n": 1}}})")));
    files::write(folder / "data/defs.o", content::writeTables(game::JSONrev::decode(R"({"item": {"b": {"n": 2}}})")));
    files::write(folder / "data/broken.o", bytesOf("no tables"));
    // A well-formed table, but with 17 MiB of text in one field; it has to be refused just like
    // the broken one.
    Value endless = makeRecord({{"item", makeRecord({{"b", std::string(17 << 20, 'x')}})}});
    files::write(folder / "data/endless.o", content::writeTables(endless));
    ArtFile art;
    art.roots.push_back({.frames = {ArtFile::none}});
    art.symbols["窗"] = 0;
    files::write(folder / "lib/mall.art", art.write());

    std::string failed;
    bool complete = false;
    auto self = make<Blob>();
    // The waits below end when complete or failed changes, so the one waited for must be put back
    // before the next batch starts, or the wait is over at once.
    auto start = [&] {
        downloads.startBatch({self.get(), "complete", [&] { complete = true; }},
                             {self.get(), "error", [&](game::LoadingItem& item) { failed = item.id(); }});
    };
    auto data = [](const char* name) { return Ref<Record>(new Record{{"category", "data"}, {"name", name}}); };
    downloads.addBatch("data/config.o", data("config"));
    SwfLib::loadSwf("mall", true);
    start();
    ASSERT_TRUE(test.until([&] { return complete; })) << failed;
    EXPECT_EQ(Defs::getInt("item", "a", "n"), 1);
    EXPECT_TRUE(SwfLib::createObject("窗", "mall"));

    // The later file's category takes the place of the earlier one's.
    complete = false;
    SwfLib::loadSwf("mall", true);
    downloads.addBatch("data/defs.o", data("defs"));
    start();
    // The library is already there, so asking for it again adds nothing and just the data file is
    // counted.
    EXPECT_EQ(downloads.batchTotalCount(), 1);
    ASSERT_TRUE(test.until([&] { return complete; })) << failed;
    EXPECT_EQ(describe(Defs::all), R"({item:{b:{n:2}}})");

    for (const char* file : {"data/broken.o", "data/endless.o"}) {
        failed.clear();
        downloads.resetBatch();
        downloads.addBatch(file, data("defs"));
        start();
        ASSERT_TRUE(test.until([&] { return !failed.empty(); })) << file;
        // A file that fails must leave the tables loaded before it untouched.
        EXPECT_EQ(describe(Defs::all), R"({item:{b:{n:2}}})");
    }
}

namespace {

// Each frame as its number in the file, then the speed and the frame that hits.
std::string thinned(const std::string& id, int action, int frames, int speed = 2, int fireFrame = 0) {
    // Each frame carries its number as x, which survives writing, reading and thinning. The
    // numbers are printed without a gap, so keep frames at ten or fewer.
    jta::Animation drawn;
    // The set keeps action 0 from being written twice when it is also the action asked for.
    for (int index : std::set<int>{0, action}) {
        jta::Action made{.index = index, .speed = speed, .fireFrame = fireFrame};
        made.directions.push_back({});
        for (int i = 0; i < frames; ++i) made.directions[0].frames.push_back({.x = i, .width = 1, .height = 1});
        drawn.actions.push_back(made);
    }
    auto animation = make<game::AniDef>(id);
    animation->read(make<Blob>(jta::write(drawn).animation));
    Extentions::AniContentHandler(*animation.get());
    const game::ActionData& result = *animation->getAction(action);
    std::string text;
    // The single direction that was written is read back as direction 5.
    for (int i = 0; i < result.frameCount; ++i) text += std::to_string(int(result.getFrame(5, i)->rect.x));
    EXPECT_EQ(result.queued, id.starts_with("effect/skill/"));
    return text + " " + std::to_string(result.speed) + " " + std::to_string(result.fireFrame);
}

}  // namespace

// The start of the id picks the rule, and the action, the number of frames and the platform refine
// it. For example user/a1 with action 1 keeps frames 0, 1, 4 and 5 of six and doubles the speed
// value from 2 to 4, but on iOS it keeps all six at 2. An id with no folder, or with "user/"
// further inside, is not thinned.
TEST(Animations, AreThinnedByTheirFolder) {
    struct Case {
        const char* id;
        int action, frames;
        const char *others, *ios;
    };
    const Case cases[] = {
        {"user/a1", 0, 4, "023 24 0", "023 24 0"},    {"user/a1", 1, 6, "0145 4 0", "012345 2 0"},
        {"user/a1", 2, 4, "023 4 2", "023 4 2"},      {"user/a1", 5, 4, "023 2 0", "023 2 0"},
        {"user/a1", 6, 6, "0145 3 0", "012345 2 0"},  {"user/a1", 8, 1, "0 2 0", "0 2 0"},
        {"user/a1", 10, 4, "023 4 2", "023 4 2"},     {"user/z1", 0, 4, "0123 2 0", "0123 2 0"},
        {"mounts/m1", 0, 3, "02 24 0", "02 24 0"},    {"mounts/m30", 0, 3, "012 2 0", "012 2 0"},
        {"mounts/m30", 1, 4, "01 4 0", "0123 2 0"},   {"mounts/m1", 1, 2, "01 2 0", "01 2 0"},
        {"god/g1", 0, 2, "0 24 0", "0 24 0"},         {"god/g1", 0, 1, "0 2 0", "0 2 0"},
        {"effect/skill/x", 0, 2, "01 3 0", "01 3 0"}, {"a1", 0, 4, "0123 2 0", "0123 2 0"},
        {"x/user/a1", 0, 4, "0123 2 0", "0123 2 0"},
    };
    for (const Case& one : cases)
        for (bool ios : {false, true}) {
            GameConfig::IOS = ios;
            EXPECT_EQ(thinned(one.id, one.action, one.frames), ios ? one.ios : one.others) << one.id << one.action;
        }
    // IOS is still on from the last pass of the loop. A single frame raises the speed value from 3
    // to 5, unless a frame that hits is set, as in the next line.
    EXPECT_EQ(thinned("effect/skill/x", 0, 1, 3), "0 5 0");
    EXPECT_EQ(thinned("effect/skill/x", 0, 1, 3, 1), "0 3 1");
}
