// Whatever a server sends, the game goes on.
#include <gtest/gtest.h>

#include <array>
#include <cstdlib>

#include "core/CsKeys.h"
#include "mv/AttrCode.h"
#include "stage/loop/Clock.h"
#include "support/Journey.h"
#include "ui/login/EntryUI.h"

using namespace stage;
using core::CsKeys;
using core::Packet;

namespace {

// The array comes by reference, so the compiler knows its length n; between() includes both ends,
// hence n - 1. The result refers into the array, which the callers below keep static.
template <class T, size_t n>
const T& anyOf(const T (&all)[n]) {
    return all[Chance::between(0, int(n) - 1)];
}

// Texts that mean something somewhere, and some that don't.
std::string anyText() {
    // Names in the form of the game's own stand beside markup that is left open, bytes that are no
    // UTF-8 and no text at all.
    static constexpr const char* texts[] = {
        "",     "s1",          "u2",          "r1@1",     "r101@2", "p1@u1", "m2@u1", "g1@u1",   "r208@9",  "k4.1",
        "k999", "i31",         "i1007@3",     "i12@2",    "s201@1", "s201",  "exit1", "diaoyu1", "hq_xc@3", "r18@4",
        "hshy", "[color=#ff0", "[url=event:", "\xff\xfe", "-1",     "3,4",   "way@@", "%",       "<b>&"};
    return anyOf(texts);
}

int anyNumber() {
    // 0 and 1 stand twice to come up more often. 255, 65535 and 2147483647 are the largest values
    // of an unsigned byte, an unsigned short and an int.
    static constexpr int numbers[] = {0,  0,  1,  1,  2,   3,   4,    5,     7,  9,         12,
                                      13, 30, 34, 80, 255, 901, 1000, 65535, -1, 2147483647};
    return anyOf(numbers);
}

// Each level passes on depth - 1, and at 0 the draw ends at 3, which leaves texts, numbers and the
// empty value, so the nesting stops. Above 0, both 5 and 6 fall to default: a record is twice as
// likely as a list.
Value anyValue(int depth) {
    static constexpr const char* keys[] = {
        "eid", "id",   "rid", "ind",  "x",   "y",   "env", "na",  "sf",  "flag", "own", "sta",    "fc",  "sex", "lv",
        "hp",  "mhp",  "stm", "eqs",  "kts", "psn", "mnt", "pet", "god", "tk",   "sxs", "src",    "oct", "oid", "ted",
        "ln",  "code", "msg", "cool", "kid", "st",  "x",   "y",   "tp",  "obj",  "lvl", "do_cmd", "ws",  "ops", "ts",
        "us",  "ns",   "ps",  "ms",   "gs",  "is",  "es",  "os",  "bs",  "ss",   "p",   "tsm",    "tks", "gt",  "wea"};
    switch (Chance::between(0, depth > 0 ? 6 : 3)) {
        case 0:
            return anyText();
        case 1:
        case 2:
            return anyNumber();
        case 3:
            return {};
        case 4: {
            auto list = make<List>();
            for (int i = Chance::between(0, 4); i > 0; --i) list->add(anyValue(depth - 1));
            return list;
        }
        default: {
            auto record = make<Record>();
            for (int i = Chance::between(1, 12); i > 0; --i) record->set(anyOf(keys), anyValue(depth - 1));
            if (Chance::between(0, 1)) record->set("eid", "s1");
            return record;
        }
    }
}

// As a decoder may want it: texts and numbers of all widths in any order.
Packet anyBody() {
    Packet body;
    // There may be no field at all. The numbers are not fitted to the width, so 65535 can go to
    // writeByte().
    for (int i = Chance::between(0, 16); i > 0; --i) {
        const int kind = Chance::between(0, 3);
        if (kind == 0) body.writeString(anyText());
        if (kind == 1) body.writeByte(anyNumber());
        if (kind == 2) body.writeShort(anyNumber());
        if (kind == 3) body.writeInt(anyNumber());
    }
    return body;
}

// Things of all kinds, which have the numbers of those that stand there.
Value anyThings() {
    auto things = make<Record>();
    for (const char* kind : {"us", "ns", "ps", "ms", "gs", "is", "es", "os", "bs", "ss"}) {
        auto all = make<List>();
        for (int i = Chance::between(0, 2); i > 0; --i) {
            // Indexes run from 0 to 6 as in anyEvent(), so that events often meet something that
            // stands there; two things may share one.
            Ref<Record> thing = makeRecord({{"rid", anyText()}, {"id", anyText()}, {"ind", Chance::between(0, 6)}});
            for (const char* field : {"x", "y"}) thing->set(field, Chance::between(20, 90));
            for (const char* field : {"flag", "own", "env", "mnt", "pet", "god", "oct", "ln"})
                if (Chance::between(0, 1)) thing->set(field, Chance::between(0, 6));
            auto states = make<List>();
            // Adds a code and its value as a pair; a braced list is evaluated from left to right,
            // so the code from 0 to 82 comes first.
            for (int n = Chance::between(0, 3); n > 0; --n)
                for (int value : {Chance::between(0, 82), anyNumber()}) states->add(value);
            thing->set("stm", states);
            thing->set(anyText(), anyValue(2));
            all->add(thing);
        }
        things->set(kind, all);
    }
    return things;
}

// What happens to them: changes, moves, shifts, attacks and removals.
std::pair<int, Packet> anyEvent() {
    static constexpr int events[] = {
        CsKeys::ACMD_CHANGE_ATTRS, CsKeys::ACMD_CHANGE_ATTRS, CsKeys::ACMD_ATTACK,       CsKeys::ACMD_MOVE_USER,
        CsKeys::ACMD_MOVE_PET,     CsKeys::ACMD_MOVE_NPC,     CsKeys::ACMD_MOVE_MOUNT,   CsKeys::ACMD_MOVE_SCENE,
        CsKeys::ACMD_SHIFT_USER,   CsKeys::ACMD_SHIFT_PET,    CsKeys::ACMD_SHIFT_NPC,    CsKeys::ACMD_REMOVE_PET,
        CsKeys::ACMD_REMOVE_MOUNT, CsKeys::ACMD_REMOVE_NPC,   CsKeys::ACMD_REMOVE_SCENE, CsKeys::ACMD_REMOVE_GOD};
    const int event = anyOf(events);
    Packet body;
    auto target = [&] {
        body.writeByte(Chance::between(1, 7));
        body.writeShort(Chance::between(0, 6));
    };
    auto changes = [&](int count) {
        for (; count > 0; --count) {
            const int code = Chance::between(0, 82);
            // Nine in ten draws of ATTR_DEATH are written as 0, since between(0, 9) gives zero
            // once in ten. Frequent deaths would leave fewer figures for the messages that follow.
            body.writeByte(code == mv::ATTR_DEATH && Chance::between(0, 9) ? 0 : code);
            body.writeInt(anyNumber());
        }
    };
    if (event == CsKeys::ACMD_ATTACK) {
        static constexpr const char* skills[] = {"k4.1", "k10.1", "k20.1", "k30", "k1.dazuo", "k999"};
        body.writeString(anyOf(skills));
        target();
        target();
        for (int i = 0; i < 3; ++i) body.writeShort(Chance::between(20, 90));
        // The counts are true: two hits with two changes each follow. Here the form is kept and
        // just the values are random.
        body.writeByte(2);
        for (int hit = 0; hit < 2; ++hit) {
            target();
            body.writeByte(2);
            changes(2);
        }
        return {event, body};
    }
    // Removals numbered from ACMD_REMOVE_USER to ACMD_REMOVE_SCENE begin with the index, the other
    // events with one more byte before it.
    if (event < CsKeys::ACMD_REMOVE_USER || event > CsKeys::ACMD_REMOVE_SCENE) body.writeByte(Chance::between(0, 5));
    body.writeShort(Chance::between(0, 6));
    if (event == CsKeys::ACMD_CHANGE_ATTRS) changes(3);
    for (int i = 0; i < 3; ++i) body.writeShort(Chance::between(0, 90));
    return {event, body};
}

}  // namespace

TEST(Hostile, MessagesDoNotEndTheGame) {
    test::Journey journey;
    journey.keepErrors = true;
    const char* asked = std::getenv("HOSTILE_ROUNDS");  // for a longer search
    // Without the variable there are 10 rounds; a text that is no number gives 0 from atoi(), and
    // then just the last visit is tested.
    const int rounds = asked ? std::atoi(asked) : 10;
    std::vector<int> messages;
    for (int number = 0; number <= CsKeys::ACMD_VIEW_KING_WAR; ++number)
        if (number != CsKeys::ACMD_REDIRECT && !CsKeys::ACMD_NAMES[number].empty()) messages.push_back(number);
    for (int round = 0; round < rounds; ++round) {
        practice::Session& server = journey.session();
        for (int i = 0; i < 60; ++i) {
            const int message = messages[size_t(Chance::between(0, int(messages.size()) - 1))];
            // The first three of eight forms take one share each; 3 to 7 are events, so about 37
            // of the 60 messages in a round.
            const int form = Chance::between(0, 7);
            if (form == 0) server.send(message, anyBody());
            if (form == 1) server.sendJson(message, anyValue(4));
            if (form == 2) server.sendJson(CsKeys::ACMD_THINGS, anyThings());
            if (form < 3) continue;
            const auto [event, body] = anyEvent();
            server.send(event, body);
        }
        journey.frames(8);
        // Without the player's figure the next round would find less to disturb, so he is sent to
        // a scene again.
        if (!journey.player().user()) journey.visit(round % 2 ? "s1" : "s16");
    }
    // The next scene is as good as ever.
    journey.visit("s2");
    EXPECT_TRUE(journey.player().user());
}

// Somebody taps and types as it comes, and every other answer is refused, lost, nonsense, late or out of turn.
TEST(Hostile, RefusalsDoNotEndTheGame) {
    test::Journey journey;
    journey.keepErrors = true;
    const char* asked = std::getenv("HOSTILE_ROUNDS");
    const int rounds = asked ? std::atoi(asked) : 3;
    for (int round = 0; round < rounds; ++round) {
        for (int i = 0; i < 20; ++i) {
            // Fetched in each step, because the session may have ended and a new one begun at the
            // bottom of the loop.
            practice::Session& server = journey.session();
            // Steps of 1 to 20 give QCMD_GO a fault each time and about every tenth command after
            // it. Faults of earlier steps stay until they are cleared after the loops.
            for (int command = CsKeys::QCMD_GO; command < CsKeys::QCMD_ENTER_KING_WAR;
                 command += Chance::between(1, 20))
                journey.servers->lines[0]->faults[command] =
                    std::array{practice::Fault::refuse, practice::Fault::babble,
                               practice::Fault::stall}[size_t(Chance::between(0, 2))];
            server.faults.swapNext = Chance::between(0, 3) == 0;
            server.faults.delay = Chance::between(0, 1) * 300;
            journey.tap(Chance::between(0, 1279), Chance::between(0, 719));
            if (Chance::between(0, 3) == 0) journey.key(Chance::between('A', 'Z'));
            journey.frames(Chance::between(1, 12));
            // The answer is a copy, so it may ask the next question while it runs. Both are
            // cleared afterwards, such a new one included, so that no question is answered twice.
            if (const auto answer = Chance::between(0, 1) ? journey.yes : journey.no) answer();
            journey.yes = journey.no = nullptr;
            const auto& lines = journey.servers->lines;
            // As long as either line has a session the player need not choose a role again, and
            // the step ends here.
            if (!lines[0]->sessions().empty() || !lines[1]->sessions().empty()) continue;
            // Back to the roles: one of them plays again.
            journey.role().online = true;
            ui::EntryUI::inst().doSelectRole();
            journey.arrive();
        }
    }
    // Both sets of faults have to go, or the last visit could be refused as well and would prove
    // nothing.
    journey.servers->lines[0]->faults.clear();
    journey.session().faults = {};
    journey.visit("s2");
    EXPECT_TRUE(journey.player().user());
}
