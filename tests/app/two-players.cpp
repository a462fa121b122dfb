/*
 * Puts two players on one practice server. The full client plays u1, while a test::SecondPlayer
 * speaks for u2 in bare packets, written field by field in the order the server reads them. What
 * one of them does goes through the server, and the test looks for it with the other: in the
 * client's world and in play.said, or among the packets that u2 receives. Money, bags and cells
 * are read from the server itself.
 */
#include <gtest/gtest.h>

#include "core/CsKeys.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "game/utils/Utils.h"
#include "mv/World.h"
#include "mv/thing/Critter.h"
#include "practice/server/Bag.h"
#include "practice/server/Purse.h"
#include "support/Play.h"
#include "support/SecondPlayer.h"
#include "ui/main/AlertBox.h"

using core::CsKeys;
using core::Packet;

namespace {

struct TwoPlayers : testing::Test {
    test::Play play;
    // Held by pointer so that a test can let u2 leave halfway with reset().
    std::unique_ptr<test::SecondPlayer> other;

    // The role is filled in before the second player is made, because clan, team and duty are part
    // of what the others are told when he comes. An account of his own keeps his role out of the
    // first player's list.
    TwoPlayers() {
        practice::Role& role = play.servers->roles[1];
        role.account = "player2";
        role.clan = "c7";
        role.team = "t3";
        role.duty = 4;
        other = std::make_unique<test::SecondPlayer>(play, *play.servers, "u2");
    }
    void chat(int channel, const char* to, const char* words) {
        Packet line;
        line.writeByte(channel);
        line.writeString(to);
        line.writeString(words);
        other->send(CsKeys::QCMD_CHAT_MSG, line);
    }
    game::Thing* find(const char* name) { return mv::World::inst().findThing(name); }
};

// The channel byte comes before the speaker's id and has to be read first.
std::string speakerOf(Packet line) {
    line.readByte();
    return line.readString();
}

}  // namespace

TEST_F(TwoPlayers, seeEachOtherComeWalkRideAndGo) {
    EXPECT_EQ(other->things["us"][0]["id"].str(), "u2");
    EXPECT_EQ(other->things["us"][1]["id"].str(), "u1");
    EXPECT_NE(play.servers->land->visitor("u1")->cell, play.servers->land->visitor("u2")->cell) << "side by side";
    ASSERT_TRUE(play.until([&] { return find("u2") && find("m1@u2"); }));
    const stage::Record& data = *find("u2")->data();
    EXPECT_EQ(data.str("team_id") + " " + data.str("nduty"), "t3 4");
    EXPECT_EQ(other->things["us"][0]["cid"].str(), "c7");
    EXPECT_EQ(data.str("mp") + "/" + data.str("max_mp"), "200/200");
    EXPECT_EQ(other->things["us"][1]["mp"].str() + "/" + other->things["us"][1]["mmp"].str(), "200/200");

    // The start comes from the server's own cell for u2, so the way begins where the server has
    // him; the goal is one cell to the right of it.
    const game::Cell from = play.servers->land->visitor("u2")->cell, goal{from.x + 1, from.y};
    Packet way;
    way.writeShort(from.x);
    way.writeShort(from.y);
    way.writeByte(0x31);  // one step to the right, and no other
    // The same way is sent for the figure and then for the pet, each with its own command, and
    // both have to end at the same goal.
    for (const auto& [command, who] : {std::pair(CsKeys::QCMD_MOVE, "u2"), {CsKeys::QCMD_PET_MOVE, "p1@u2"}}) {
        other->send(command, way);
        EXPECT_TRUE(play.until([&] { return find(who)->pathPosition() == goal; })) << who;
    }

    // Destroying the second player ends his session, and his mount has to leave the scene together
    // with him.
    other.reset();
    EXPECT_TRUE(play.until([&] { return !find("u2") && !find("m1@u2"); }));
}

TEST_F(TwoPlayers, seeWhatTheOtherWears) {
    ASSERT_TRUE(play.until([&] { return find("u2"); }));
    // The reference is kept through the whole test: changes of dress are written into this same
    // record, so the waits below see them.
    const stage::Record& data = *find("u2")->data();
    EXPECT_EQ(data.str("weapon") + " " + data.str("clothing"), "i2@21 i12@22") << "as his character window has it";
    Packet wish;
    // Putting on and taking off send the same fields: a zero byte, the wearer and the item with
    // its number. The new weapon takes the old one's place without a take-off, whereas clothing
    // taken off leaves an empty text.
    wish.writeByte(0);
    wish.writeString("u2");
    wish.writeString("i1@1");
    other->send(CsKeys::QCMD_USE_ITEM, wish);
    EXPECT_TRUE(play.until([&] { return data.str("weapon") == "i1@1"; }));
    Packet off;
    off.writeByte(0);
    off.writeString("u2");
    off.writeString("i12@22");
    other->send(CsKeys::QCMD_TAKE_OFF, off);
    EXPECT_TRUE(play.until([&] { return data.str("clothing").empty(); }));
}

TEST_F(TwoPlayers, talkToEachOtherAndToPeopleWhomNobodyPlays) {
    core::GameLine::inst().client().sendRequest(CsKeys::QCMD_CHAT_MSG, 0, "u2", "你好");
    EXPECT_EQ(speakerOf(other->next(CsKeys::ACMD_CHAT_MSG)), "u1");

    // Nobody plays u101, so the server speaks for him. The sender first gets his own line back,
    // and only the next packet is the answer; the order of the two reads matters.
    chat(0, "u101", "在吗？");
    EXPECT_EQ(speakerOf(other->next(CsKeys::ACMD_CHAT_MSG)), "u2");
    EXPECT_EQ(speakerOf(other->next(CsKeys::ACMD_CHAT_MSG)), "u101") << "he answers after a moment";
    other->ask(CsKeys::QCMD_VIEW_USER, {"u101"});
    EXPECT_EQ(other->nextJson(CsKeys::ACMD_VIEW_USER)["name"].str(), "林青禾");
}

// The same account in a second window: the first one is told, and the new one knows what there is to do.
TEST_F(TwoPlayers, takeARoleOverFromEachOther) {
    test::SecondPlayer again(play, *play.servers, "u1");
    EXPECT_TRUE(play.until([&] { return !play.said.empty(); }));
    EXPECT_EQ(play.said.back(), core::Texts::text("disconnected"));
    EXPECT_NE(ui::AlertBox::inst().parent(), nullptr) << "why stands in the band";
    EXPECT_GT(again.nextJson(CsKeys::ACMD_TASKS_TRACK)["ts"].list()->size(), 0u);
    // The end of the old session must not mark the role as offline, since the new one is using it.
    EXPECT_TRUE(play.role().online);
}

// Nothing is lost on the way and nothing comes twice, whether the other is there or not.
TEST_F(TwoPlayers, giveAndSellToEachOther) {
    practice::Role &me = play.role(), &friendly = *play.servers->find("u2");
    // Adds up the items of one kind in both bags, whatever their numbers after the @, mine first.
    // Three joined calls read in pairs: "1 1 27 27 1 1 " is one i1 each, 27 of i31 each and one
    // i12 each.
    const auto owned = [&](const char* what) {
        std::string counts;
        for (practice::Role* role : {&me, &friendly}) {
            int count = 0;
            for (const stage::Value& item : practice::itemsOf(*role))
                if (game::Utils::getIdFromRid(item["rid"].str()) == what) count += item["count"].integer();
            counts += std::to_string(count) + " ";
        }
        return counts;
    };
    const auto money = [&] {
        return std::pair(practice::balanceOf(me, practice::Currency::money),
                         practice::balanceOf(friendly, practice::Currency::money));
    };
    // Sends a command, lets the answer arrive and returns the last line the client said. Something
    // must have been said by then, as back() needs an entry.
    const auto ask = [&](int command, auto... arguments) {
        core::GameLine::inst().client().sendRequest(command, arguments...);
        play.settle();
        return play.said.back();
    };
    ASSERT_EQ(owned("i1") + owned("i31") + owned("i12"), "1 1 27 27 1 1 ");

    EXPECT_EQ(ask(CsKeys::QCMD_GIVE_ITEM, "u2", "i1@1", 1), "赠送成功");
    EXPECT_EQ(other->next(CsKeys::ACMD_OBTAIN_ITEM).readString(), "i1");
    // u2 already had an i1@1, so the gift gets a new number in his bag; under the same one the two
    // could not be told apart.
    EXPECT_TRUE(practice::findItem(friendly, "i1@1") && practice::findItem(friendly, "i1@1001"));
    ask(CsKeys::QCMD_GIVE_MONEY, "u2", 100);
    // Both began with 5000. The gift of 100 makes it 4900 and 5100, and the purchase at 900 below
    // 4000 and 6000.
    EXPECT_EQ(money(), std::pair(4900., 5100.));
    ask(CsKeys::QCMD_BUY_ITEM_FROM_USER, "u2", "i12@9", 1, 900);
    EXPECT_EQ(money(), std::pair(4000., 6000.));
    // From here on u2 is away, and what is given has to reach his role all the same: 27 - 7 = 20
    // and 27 + 7 = 34 of i31, and another 1000 in money.
    other.reset();
    ask(CsKeys::QCMD_GIVE_ITEM, "u2", "i31", 7);
    ask(CsKeys::QCMD_GIVE_MONEY, "u2", 1000);
    EXPECT_EQ(money(), std::pair(3000., 7000.));
    EXPECT_EQ(owned("i1") + owned("i31") + owned("i12"), "0 2 20 34 2 1 ");

    // Nobody can take what has no room.
    practice::giveItems(friendly, "i1", practice::bagSize);
    EXPECT_EQ(ask(CsKeys::QCMD_GIVE_ITEM, "u2", "i12@2", 1), "对方的背包满了，改天再送吧");
    EXPECT_EQ(ask(CsKeys::QCMD_GIVE_ITEM, "u9", "i31", 1), "没有这个人");
    EXPECT_EQ(ask(CsKeys::QCMD_GIVE_ITEM, "u2", "i53", 1), "它不可交易和赠送，留着自己用吧");
    // Three refusals later the counts of i31 and i12 are what they were before, so a refused gift
    // takes nothing from the giver.
    EXPECT_EQ(owned("i31") + owned("i12") + owned("i53"), "20 34 2 1 1 1 ");
}

TEST_F(TwoPlayers, haveRolesOfTheirOwn) {
    // Without an account named, the list is that of the first player.
    const stage::Value first = play.servers->roleList(), second = play.servers->roleList("player2");
    EXPECT_EQ(first["rs"].list()->size(), 1);
    EXPECT_EQ(second["rs"][0]["id"].str(), "u2");
}

TEST_F(TwoPlayers, payInTheCurrencyThatARefusalNames) {
    using practice::Currency;
    practice::World& world = *play.servers;
    practice::Role& role = *world.find("u2");
    constexpr int request = CsKeys::QCMD_BUY_ITEM_FROM_MALL;
    const double all = practice::balanceOf(role, Currency::xianbi);
    practice::Session& session = *world.sessionOf("u2");
    // One more than he has is refused as a whole. That nothing was taken shows below, where paying
    // everything still succeeds and leaves exactly 0.
    EXPECT_FALSE(practice::pay(session, role, request, Currency::xianbi, all + 1));
    Packet refusal = other->next(CsKeys::ACMD_RET);
    // The refusal names the command it answers, then a 1, then the reason; the fields have to be
    // read in this order.
    EXPECT_EQ(refusal.readShort(), request);
    EXPECT_EQ(refusal.readByte(), 1);
    EXPECT_EQ(refusal.readString(), "仙币不足");
    EXPECT_TRUE(practice::pay(session, role, request, Currency::xianbi, all));
    EXPECT_EQ(practice::balanceOf(role, Currency::xianbi), 0);
}

TEST_F(TwoPlayers, getOneAnswerToACommand) {
    const auto silent = [](practice::Session&, practice::Role&, Packet&) {};
    // A command has one handler: on() throws when there is one already, and replace() is the way
    // to put another in its place.
    EXPECT_THROW(play.servers->on(CsKeys::QCMD_VIEW_USER, silent), stage::Error);
    play.servers->replace(CsKeys::QCMD_VIEW_USER, silent);
}
