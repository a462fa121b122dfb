#include "core/Defs.h"

#include <gtest/gtest.h>

#include "core/Extentions.h"
#include "core/GameConfig.h"
#include "core/SwfLib.h"
#include "game/Logger.h"
#include "game/json/JSONrev.h"
#include "game/world/DownloadManager.h"
#include "stage/files/Files.h"
#include "support/TemporaryFolder.h"
#include "support/TestStage.h"
#include "support/describe.h"

using namespace core;
using namespace stage;
using test::describe;

namespace {

void load(std::string_view tables) { Defs::addAll(*game::JSONrev::decode(tables).record()); }

std::string path(const std::string& from, const std::string& to) {
    auto scenes = Defs::findMapPath(from, to);
    if (!scenes) return "none";
    std::string text;
    for (const std::string& scene : *scenes) text += scene + " ";
    return text;
}

}  // namespace

TEST(Definitions, AnswerForWhatNoTableHolds) {
    load(R"({"item": {"k1": {"name": "剑", "n": 0, "f": false, "none": null, "r": 1.5}}})");
    EXPECT_EQ(Defs::getString("item", "k1", "name"), "剑");
    EXPECT_EQ(Defs::getInt("item", "k1", "n", 7), 0);
    EXPECT_EQ(Defs::getString("item", "k1", "f", "x"), "false");
    EXPECT_EQ(Defs::getString("item", "k1", "none", "x"), "x");
    EXPECT_EQ(Defs::getInt("item", "k1", "missing", 7), 7);
    EXPECT_EQ(Defs::getNumber("item", "k1", "r"), 1.5);

    EXPECT_EQ(Defs::getString("item", "k9", "name"), "k9");
    EXPECT_EQ(describe(Defs::all->get("item")["k9"]), R"({id:"k9",name:"k9",type:"etc"})");
    // A definition is shared: what one screen changes, all see.
    Defs::getDef("item", "k9")->set("name", "刀");
    EXPECT_EQ(Defs::getString("item", "k9", "name"), "刀");
    EXPECT_EQ(Defs::globals()->size(), 0u);
}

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
    for (const char* field : {"src", "path", "img"}) EXPECT_EQ(scene->str(field), "m1") << field;
    EXPECT_EQ(scene->record("parent"), Defs::getDef("scene", "s2").get());
    for (const char* field : {"path", "img"}) EXPECT_EQ(Defs::getString("scene", "s2", field), "s2") << field;
    EXPECT_FALSE(Defs::getDef("scene", "s2")->has("parent"));
    EXPECT_EQ(Defs::getString("robot", "r1", "src"), "y");
    EXPECT_EQ(Defs::getString("pet", "p1", "src"), "x");
}

TEST(Definitions, OfSkillsGiveTheTricks) {
    load(R"({"skill": {"k4": {"type": 2, "bq": 1, "tricks": [{"id": "a", "range": 18}, {"id": 7}]}, "k5": {}},
             "global": {"game": {"cjs": {"xxlc": [1], "sjcj": []}}}})");
    Defs::init();
    Record* tricks = Defs::all->record("trick");
    std::string ids;
    for (const auto& entry : *tricks) ids += std::string(entry.key.view()) + ",";
    EXPECT_EQ(ids, ",k4,k4.a,k4.7,k5,");
    EXPECT_EQ(describe(tricks->get("")), R"({id:"",range:18,target:1})");
    Record* trick = tricks->record("k4.7");
    EXPECT_EQ(trick->get("tid"), 7);
    EXPECT_EQ(trick->str("id"), "k4.7");
    EXPECT_EQ(trick->integer("order"), 2);
    EXPECT_EQ(trick->integer("type"), 2);
    EXPECT_EQ(trick->integer("bq"), 1);
    EXPECT_EQ(trick->record("owner"), tricks->record("k4"));
    EXPECT_EQ(Defs::getInt("skill", "k4", "trick_count"), 2);
    EXPECT_FALSE(Defs::getDef("skill", "k5")->has("trick_count"));
    EXPECT_EQ(describe(Defs::globals()->get("cjs")["xxcj"]), "[1]");
}

TEST(Definitions, LeadFromSceneToScene) {
    load(R"({"scene": {"s1": {"exits": ["s1", "s2", "s4"], "map": "m"}, "s2": {"exits": ["s1", "s3"], "map": "m"},
                       "s3": {"exits": ["s2"], "map": "m"}, "s4": {"exits": ["s10"], "map": "n"},
                       "s10": {"exits": ["s3", "far"], "map": "m"}, "s7": {"map": "m"}},
             "global": {"game": {"maps": {"m": {}}}}})");
    EXPECT_EQ(path("s1", "s1"), "");
    EXPECT_EQ(path("s1", "s3"), "s2 s3 ");
    EXPECT_EQ(path("s1", "far"), "s4 s10 far ");
    EXPECT_EQ(path("s1", "s7"), "none");
    EXPECT_EQ(path("nowhere", "s1"), "none");
    EXPECT_FALSE(Defs::all->get("scene").record()->has("far"));

    EXPECT_EQ(Defs::getFbScenes("m"), (std::vector<std::string>{"s1", "s2", "s3", "s10"}));
    EXPECT_FALSE(Defs::getFbScenes("n"));
    EXPECT_LT(Defs::sortName("s10", "t1"), 0);
    EXPECT_LT(Defs::sortName("s2b", "s10a"), 0);
    EXPECT_GT(Defs::sortName("sb", "s2"), 0);
    EXPECT_EQ(Defs::sortName("s2b", "s2a"), 0);
}

TEST(Definitions, LetNpcsTakeTurnsInSpeaking) {
    load(R"({"robot": {"r1": {"words": "一|二|三", "attack_words": "看招"}, "r2": {"words": ""}}})");
    std::string said;
    for (int i = 0; i < 4; ++i) said += Defs::getNPCSpeakWord("r1", false) + Defs::getNPCSpeakWord("r1", true);
    EXPECT_EQ(said, "一看招二看招三看招一看招");
    EXPECT_EQ(Defs::getNPCSpeakWord("r2", false), "");
    EXPECT_EQ(Defs::getNPCSpeakWord("r3", false), "");
    EXPECT_FALSE(Defs::all->get("robot").record()->has("r3"));
}
