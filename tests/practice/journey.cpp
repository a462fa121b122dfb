// The whole story, played by frames: every quest can be ended, in its order, where its way leads, by one who has grown
// strong enough on the way.
#include <gtest/gtest.h>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "practice/server/Bag.h"
#include "practice/server/Companions.h"
#include "practice/server/Land.h"
#include "practice/server/Purse.h"
#include "practice/server/Quests.h"
#include "practice/server/Strength.h"
#include "support/Folders.h"
#include "support/Resources.h"
#include "support/SecondPlayer.h"

using namespace stage;
using core::CsKeys;
using core::Packet;
using game::UtilsStr;

namespace {

// Drives a practice server by requests and reads back its answers, with shortcuts where playing
// would take long: follow() sets scene and cell directly, defeat() strikes once. The role in
// roles[0] and the visitor "u1" are the same person; role() is what is kept of them, self() where
// they stand.
struct Journey : testing::Test {
    test::TestStage stage;
    Ref<practice::World> servers = make<practice::World>(test::built());
    std::optional<test::SecondPlayer> player;

    // The player is optional so that it can be made here, after the role "u1" it plays has been
    // put on the server.
    void SetUp() override {
        test::readDefinitions();
        servers->roles = {{.id = "u1", .name = "小龙", .level = 1}};
        player.emplace(stage, *servers, "u1");
    }

    practice::Role& role() { return servers->roles[0]; }
    practice::Visitor& self() { return *servers->land->visitor("u1"); }

    // The quest that stands first in the log; nothing once all are over.
    Value nextQuest() {
        Packet main;
        main.writeByte(0);
        player->send(CsKeys::QCMD_MY_TASKS, main);
        const Value quests = player->nextJson(CsKeys::ACMD_MY_TASKS)["ts"];
        // An entry "today" at the head means that no quest of the story is left. The empty Value
        // returned then is what ends the loop in LeadsFromTheFirstTeaToTheLast.
        return quests[0]["id"].view() == "today" ? Value() : quests[0];
    }

    // Follows the link of a quest's next step, "move WHO|X,Y SCENE", as the client does. False when it leads nowhere.
    bool follow(const std::string& step) {
        // For "[event:move r1@1|10,20 s1]" the command starts 6 characters after the match, behind
        // "event:", and ends before "]". It splits into "move", "r1@1|10,20" and "s1", so goal
        // becomes "r1@1" and the cell (10, 20).
        const size_t start = step.find("event:");
        if (start == std::string::npos) return false;
        const std::string command = step.substr(start + 6, step.find(']', start) - start - 6);
        const std::vector<std::string> words = UtilsStr::split(command, ' ');
        // Such a link leaves goal as the last "move" set it, so a true result alone doesn't prove
        // that goal is new.
        if (words[0] != "move") return true;  // opens a window
        if (words.size() < 3 || !core::Defs::all->record("scene")->has(words[2])) return false;
        // Entering a scene again would be a new arrival, so it is done only when the link leads to
        // another one.
        if (self().scene != words[2]) servers->firstThings(role(), words[2]);
        const std::vector<std::string> target = UtilsStr::split(words[1], '|');
        goal = target[0];
        if (target.size() > 1) {  // some come only when one is near
            const std::vector<std::string> cell = UtilsStr::split(target[1], ',');
            self().cell = {std::stoi(cell[0]), std::stoi(cell[1])};
        }
        return true;
    }

    // Takes the first living monster of that kind in the order of the lists, "ns" before "later",
    // and measures no distance. Gives null while none is alive, which defeat() uses to wait for
    // one.
    practice::Monster* nearest(const std::string& kind) {
        for (const char* people : {"ns", "later"})
            if (const List* all = servers->land->places(self().scene)[people].list())
                for (const Value& place : *all) {
                    practice::Monster* monster = servers->land->monster(place["rid"].str());
                    if (monster && monster->alive() && UtilsStr::getIdFromRid(monster->name) == kind) return monster;
                }
        return nullptr;
    }

    // Whoever is worn out rests until they are back.
    void defeat(const std::string& kind) {
        practice::Monster* monster = nullptr;
        // Asks again and again, since the one wanted may be dead or not have come yet. A failed
        // assertion leaves only this method; the caller has to look at HasFatalFailure().
        ASSERT_TRUE(stage.until([&] { return (monster = nearest(kind)) != nullptr; }, 60000)) << "nobody of " << kind;
        constexpr int challenge = 3;
        // A role of level 5 may meet a monster of level 8, for 5 + 3 = 8, but one of level 9 fails
        // the test. This is how the story is held to making the player strong enough, as the blow
        // below would beat anybody.
        EXPECT_GE(role().level + challenge, monster->level) << "too early for " << kind;
        // The damage handed over is all the health the monster has left, so one blow is enough
        // whatever the role's strength.
        servers->land->strike(self(), *monster, "k4.1", monster->hp);
        // Picks up whatever lies at the front until nothing is left, so it ends only if each call
        // takes its item off the ground. Quests that collect something get it here.
        while (!servers->land->items().empty())
            practice::pickUp(*servers, *servers->sessionOf("u1"), role(), servers->land->items()[0].name);
    }

    // The first link in a person's window: the client points there and says that one travels by it.
    std::string firstOffer() {
        player->ask(CsKeys::QCMD_VIEW_NPC, {goal});
        const Value person = player->nextJson(CsKeys::ACMD_VIEW_NPC);
        const std::string text = person["xqn"].str(), touch = "event:touch ";
        const size_t start = text.find(touch);
        // Without a link in the text the first entry of the window's list counts. With one,
        // "event:touch r3@3 go]" splits into three words, and the third, "go", is the offer.
        if (start == std::string::npos) return person["ops"][0]["id"].str();
        return UtilsStr::split(text.substr(start, text.find(']', start) - start), ' ')[2];
    }

    // Asks the master for the list first, because the skill to learn is the first one in that
    // answer. The person is fixed as r3@3; goal plays no part.
    void learn() {
        player->ask(CsKeys::QCMD_MASTER_SKILLS, {"r3@3"});
        const Value skill = player->nextJson(CsKeys::ACMD_MASTER_SKILLS)["sks"][0]["id"];
        player->ask(CsKeys::QCMD_LEARN_SKILL_FROM_MASTER, {"r3@3", skill.view()});
        const Packet bar = player->next(CsKeys::ACMD_UPDATE_PSN);  // it lies on the bar, where it is seen
        EXPECT_NE(std::string(textOf(bar.bytes())).find("hotkey.2"), std::string::npos);
        EXPECT_NE(std::string(textOf(bar.bytes())).find(skill.str()), std::string::npos);
    }
    // Gives the rid of the first item whose type starts with "bingqi", looking at what is worn
    // before what is in the bag. So the same weapon is still found after it has been put on. Empty
    // when there is none.
    std::string weapon() {
        for (const List* all : {&practice::wornBy(role()), &practice::itemsOf(role())})
            for (const Value& item : *all)
                if (core::Defs::getString("item", UtilsStr::getIdFromRid(item["rid"].view()), "type")
                        .starts_with("bingqi"))
                    return item["rid"].str();
        return {};
    }

    // The requests that the quests ask for.
    void act(const std::string& what) {
        // Every known request returns from its own branch, so only an unknown one reaches the FAIL
        // at the end. A new quest of kind "do" needs a branch here, named like the first part of
        // its "what".
        Packet one;
        one.writeByte(1);
        if (what == "QCMD_LEARN_SKILL") return learn();
        if (what == "sel_fmy") return player->ask(CsKeys::QCMD_TOUCH_NPC, {"r33", "sel_fmy_1"});
        if (what == "QCMD_VIEW_USER") return player->ask(CsKeys::QCMD_VIEW_USER, {"u1"});
        if (what == "QCMD_EQUIP_XJ") return player->ask(CsKeys::QCMD_EQUIP_XJ, {weapon()});
        if (what == "QCMD_TEAM_CREATE") return player->send(CsKeys::QCMD_TEAM_CREATE);
        if (what == "QCMD_AUTO_EQUIP") {
            Packet self;
            self.writeByte(0);
            self.writeString("");
            return player->send(CsKeys::QCMD_AUTO_EQUIP, self);
        }
        if (what == "QCMD_DAILY_TARGET") return player->send(CsKeys::QCMD_DAILY_TARGET, one);
        if (what == "QCMD_GET_MALL_ITEMS") return player->send(CsKeys::QCMD_GET_MALL_ITEMS, one);
        if (what == "yu_qiao" || what == "hshy") {
            player->ask(CsKeys::QCMD_TOUCH, {what});
            return stage.advance(15000);  // what it wakes comes
        }
        if (what == "QCMD_EMBED_ON") {
            // The weapon is prepared first and takes the stone i44 second. Both requests look it
            // up anew through weapon().
            player->ask(CsKeys::QCMD_MAKE_EMBC, {weapon()});
            return player->ask(CsKeys::QCMD_EMBED_ON, {weapon(), "i44"});
        }
        if (what == "QCMD_VIEW_SORTBOARD") {
            Packet page;
            page.writeString("lvl");
            page.writeByte(0);
            page.writeByte(1);
            return player->send(CsKeys::QCMD_VIEW_SORTBOARD, page);
        }
        if (what == "QCMD_ADD_FRIEND") {
            Packet friendly;
            friendly.writeByte(0);
            friendly.writeString("u101");
            return player->send(CsKeys::QCMD_ADD_FRIEND, friendly);
        }
        FAIL() << "nobody here knows how to do " << what;
    }

    // Uses one item for the quest and returns at once. "what" may name several kinds: with
    // "i34|i35" and only i35 in the bag, i34 finds nothing and i35 is used. The test fails when
    // none of them is there.
    void use(const Record& quest) {
        const std::string way = quest.str("way");
        const bool pet = way.ends_with("宠物"), mount = way.ends_with("坐骑");
        for (const std::string& kind : UtilsStr::split(quest.str("what"), '|'))
            for (const Value& item : practice::itemsOf(role())) {
                if (UtilsStr::getIdFromRid(item["rid"].view()) != kind) continue;
                Packet body;
                // The ending of "way" decides who gets the item: 1 with a pet, 2 with a mount, 0
                // with the player, who needs no name. Pet and mount are named by kind and owner,
                // so these have to be the p1 and m1 of u1.
                body.writeByte(pet ? 1 : mount ? 2 : 0);
                body.writeString(pet ? "p1@u1" : mount ? "m1@u1" : "");
                body.writeString(item["rid"].str());
                return player->send(CsKeys::QCMD_USE_ITEM, body);
            }
        FAIL() << "has no " << quest.str("what");
    }

    // For a talk this is the person's rid as requests need it, such as r1@1. For a fight it has to
    // be the bare kind, such as r18, because nearest() compares it with the id cut out of a
    // monster's name.
    std::string goal;  // where the last link led
};

}  // namespace

// Each round asks for the first quest of the log, does the one step it shows and lets time pass. A
// quest of several steps therefore takes several rounds, and the server alone decides when it is
// over.
TEST_F(Journey, LeadsFromTheFirstTeaToTheLast) {
    std::vector<std::string> ended;
    std::string before;
    for (Value quest; !(quest = nextQuest()).isNothing();) {
        const std::string id = quest["id"].str(), step = quest["sta"].str();
        SCOPED_TRACE(id + " " + step);
        // The same quest with the same step twice in a row means that the last round achieved
        // nothing. Without this the loop would never end.
        ASSERT_NE(id + step, before) << "nothing changes";
        before = id + step;
        const Record& definition = *core::Defs::all->record("quest")->record(id);
        const std::string kind = definition.str("kind"), what = definition.str("what");
        const bool leads = follow(step);
        // Tested before the kinds, because a quest of another kind also ends by going to somebody:
        // its step then speaks of 回复 (report back) or 带给 (bring to). Otherwise a "kill" quest
        // already fought out would be fought again.
        if (kind == "talk" || step.find("回复") != std::string::npos || step.find("带给") != std::string::npos) {
            ASSERT_TRUE(leads);
            EXPECT_EQ(UtilsStr::getIdFromRid(goal), definition.str("to"));
            const Record* choices = definition.record("choices");
            player->ask(CsKeys::QCMD_VIEW_NPC, {goal});
            // With choices the talk comes only after one of them is touched, here the first.
            // Without them, looking at the person is enough.
            if (choices) {
                const Value offer = player->nextJson(CsKeys::ACMD_VIEW_NPC)["ops"][0];
                player->ask(CsKeys::QCMD_TOUCH_NPC, {goal, offer["id"].view(), "arg", offer["arg"].view()});
            }
            player->next(CsKeys::ACMD_TALK);
            if (id == "t59") player->next(CsKeys::ACMD_ADD_SCENE);  // the dragon flies over who has freed it
        } else if (kind == "kill" || kind == "collect") {
            ASSERT_TRUE(leads);
            defeat(goal);
        } else if (kind == "use") {
            use(definition);
        } else if (kind == "do") {
            act(UtilsStr::split(what, '|')[0]);
        } else if (self().scene != what) {
            ASSERT_TRUE(leads);  // to whoever knows the way
            player->ask(CsKeys::QCMD_TOUCH_NPC, {goal, firstOffer()});
            EXPECT_TRUE(stage.until([&] { return self().scene == what; }, 10000));
        }
        // Assertions in follow-up methods such as defeat() or use() only end those methods, so the
        // test has to stop itself here.
        ASSERT_FALSE(HasFatalFailure());
        stage.advance(1000);
        // -1 is how the role's state marks a quest that is over. It is read after the time above,
        // so that the server has had its chance to answer.
        if (role().state->get("quests")[id].integer() == -1) ended.push_back(id);
    }
    for (const Record::Entry& quest : *core::Defs::all->record("quest"))
        EXPECT_EQ(std::ranges::count(ended, std::string(quest.key.view())), quest.value["riddle"].truthy() ? 0 : 1)
            << quest.key.view();
    EXPECT_GE(role().level, 20);
    EXPECT_GE(practice::choicesOf(role()).size(), 2u);
}

TEST_F(Journey, NobodyLeapsToWhereNoPathLeadsBack) {
    servers->firstThings(role(), "s1");
    const auto leap = [&](Point to) {
        // The point is turned into a cell by the scene's own grid, and the leap counts as done
        // only if the visitor stands on exactly that cell afterwards. A refused leap leaves them
        // where they were.
        const game::Cell cell = servers->land->grid("s1").getPathPosition(to);
        Packet request;
        request.writeShort(cell.x);
        request.writeShort(cell.y);
        request.writeString("");
        player->send(CsKeys::QCMD_JUMP, request);
        stage.advance(500);
        return self().cell == cell;
    };
    EXPECT_TRUE(leap({1230, 900}));
    EXPECT_FALSE(leap({600, 120})) << "above the cliffs";
}

TEST_F(Journey, SwallowsNothingThatIsForSomethingElse) {
    for (const std::string item : {"i44", "i51", "i53", "i54", "i62", "i982"}) {
        practice::giveItems(role(), item, 1);
        Packet use;
        use.writeByte(0);
        use.writeString("");
        use.writeString(item);
        player->send(CsKeys::QCMD_USE_ITEM, use);
        // The answer has to be awaited before looking into the bag. Until the request is handled
        // the item would be there in any case, and the check would prove nothing.
        player->next(CsKeys::ACMD_RET);
        EXPECT_TRUE(practice::findItem(role(), item)) << item;
    }
}

TEST_F(Journey, BuriesTheTiger) {
    servers->firstThings(role(), "s2");
    practice::Land& land = *servers->land;
    practice::Monster& tiger = *nearest("r18");
    land.strike(self(), tiger, "k4.1", tiger.hp);
    // The body is what was laid down last, so it is at the end of the land's items, and in the
    // same place in the list "is" sent on entering again.
    const std::string body = land.items().back().name;
    const Value left = servers->firstThings(role(), "s2")["is"];
    EXPECT_EQ(left[left.list()->size() - 1]["rid"].view(), body) << "for who comes back";
    // Searched before it is buried, since the body is gone afterwards. Something else must still
    // lie there at the end, as back() needs an item to compare with.
    player->ask(CsKeys::QCMD_TOUCH_CORPSE, {body, "search"});
    player->ask(CsKeys::QCMD_TOUCH_CORPSE, {body, "bury"});
    player->next(CsKeys::ACMD_REMOVE_ITEM);
    EXPECT_NE(land.items().back().name, body);
}

// What a quest wants used stays; who has lost it all the same is led to where there is another.
TEST_F(Journey, KeepsTheNewWeapon) {
    // With these two marked as over, the log begins with the quest about the weapon.
    for (const char* quest : {"t1", "t2"}) role().state->record("quests")->set(quest, -1);
    practice::giveItems(role(), "i1", 1);
    const std::string rid = practice::itemsOf(role()).items.back()["rid"].str();
    Packet sale;
    sale.writeString("r3@1");
    sale.writeString(rid);
    sale.writeInt(1);
    player->send(CsKeys::QCMD_SALE_ITEM_TO_NPC, sale);
    stage.advance(500);
    EXPECT_TRUE(practice::findItem(role(), rid));
    // The sale was refused, so the step still points to the bag. Only takeItems(), which asks no
    // quest, makes the weapon vanish, and then the step must lead to a person whose first ware is
    // i1.
    EXPECT_NE(nextQuest()["sta"].str().find("open 背包"), std::string::npos);
    practice::takeItems(role(), rid, 1);
    ASSERT_TRUE(follow(nextQuest()["sta"].str()));
    player->ask(CsKeys::QCMD_VIEW_NPC, {goal});
    const Value wares = player->nextJson(CsKeys::ACMD_VIEW_NPC)["sis"];
    EXPECT_EQ(wares[0].str(), "i1");
}

// Nor can he give away what somebody waits for.
TEST_F(Journey, KeepsTheTigersTooth) {
    role().state->record("quests")->set("t21", -1);
    practice::giveItems(role(), "i53", 1);
    Packet drop, gift, offer;
    // Only the gift starts with who receives it. The loop then adds item and count to all three,
    // so this has to be written before it.
    gift.writeString("u101");
    for (Packet* request : {&drop, &gift, &offer}) {
        request->writeString("i53");
        request->writeInt(1);
    }
    for (const auto& [command, request] : {std::pair(CsKeys::QCMD_DROP_ITEM, &drop),
                                           {CsKeys::QCMD_GIVE_ITEM, &gift},
                                           {CsKeys::QCMD_HANG_ON_ITEM, &offer}}) {
        player->send(command, *request);
        Packet refusal = player->next(CsKeys::ACMD_RET);
        // The refusal is read in the order it was written: the command it answers, a byte that
        // doesn't matter here, then the text. Leaving out readByte() would shift the text.
        EXPECT_EQ(refusal.readShort(), command);
        refusal.readByte();
        EXPECT_EQ(refusal.readString(), "任务要用到它，先留着吧");
    }
}

TEST_F(Journey, KeepsThePandaUntilItIsFed) {
    // With t4 over it is the turn of t5, the quest that feeds the pet.
    role().state->record("quests")->set("t4", -1);
    practice::adopt(role(), practice::pets, "p1");
    practice::giveItems(role(), "i34", 1);
    const auto sendAway = [&] {
        Packet request;
        request.writeByte(1);
        request.writeString("p1@u1");
        player->send(CsKeys::QCMD_CHUCK, request);
        stage.advance(500);
        return practice::ownedBy(role(), practice::pets).size() == 0;
    };
    EXPECT_FALSE(sendAway());
    // Food and receiver come from the definition of t5, so i34 given above has to be among its
    // "what". The same request to send the pet away is then granted.
    use(*core::Defs::all->record("quest")->record("t5"));
    stage.advance(500);
    EXPECT_TRUE(sendAway());
}

// Who hurries to the chief hears him, and not how to find him.
TEST_F(Journey, BeginsWithTheChiefForWhoeverHurries) {
    servers->land->lively = true;
    servers->firstThings(role(), "s1");
    player->ask(CsKeys::QCMD_VIEW_NPC, {"r1@1"});
    // The next talk to arrive must already be that of t1.
    EXPECT_EQ(player->nextJson(CsKeys::ACMD_TALK)["tid"].view(), "t1");
    stage.advance(4000);
    player->ask(CsKeys::QCMD_TOUCH_NPC, {"r1@1", "talk_village"});
    EXPECT_EQ(player->nextJson(CsKeys::ACMD_TALK)["own"].view(), "r1@1");
}

TEST_F(Journey, GivesThePowerOfGemsToWhoeverSetsThem) {
    practice::giveItems(role(), "i44", 1);
    practice::earn(role(), practice::Currency::money, 100);
    // Measured before the stone is set, as the gain has to be exactly 40: from 200, say, to 240.
    // No weapon is given here, so weapon() relies on one that the new role has.
    const int before = practice::strengthOf(role()).health;
    for (int command : {CsKeys::QCMD_MAKE_EMBC, CsKeys::QCMD_EMBED_ON}) player->ask(command, {weapon(), "i44"});
    EXPECT_TRUE(stage.until([&] { return practice::strengthOf(role()).health == before + 40; }));
    // The last of its kind is there to be looked at, and taken out again.
    player->ask(CsKeys::QCMD_VIEW_ITEM, {role().id, "i44"});
    EXPECT_EQ(player->nextJson(CsKeys::ACMD_VIEW_ITEM)["rid"].view(), "i44");
}

TEST_F(Journey, EndsAMeditationWithTheFirstBlow) {
    servers->firstThings(role(), "s2");
    practice::Monster& foe = *nearest("r18");
    // Standing on the foe's own cell, the player can't miss for being too far away.
    self().cell = foe.cell;
    const auto attack = [&](const std::string& whom, const char* skill) {
        Packet blow;
        blow.writeByte(1);
        // 1 marks a skill turned on oneself, 4 one turned on somebody else.
        blow.writeByte(whom == role().id ? 1 : 4);
        blow.writeString(whom);
        blow.writeString(skill);
        player->send(CsKeys::QCMD_ATTACK, blow);
    };
    attack(role().id, "k1.dazuo");
    // Has to be seen first. Somebody who never began to meditate would pass the last check at
    // once.
    ASSERT_TRUE(stage.until([&] { return self().meditates; }));
    attack(foe.name, "k4.1");
    EXPECT_TRUE(stage.until([&] { return !self().meditates; }));
}
