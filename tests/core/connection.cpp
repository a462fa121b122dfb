/*
 * Runs SocketConnection and SocketClient over real sockets on the local machine and compares what
 * passes through them as text. In one direction a scripted server writes raw bytes and a Report
 * records the callbacks that result; in the other, requests are sent and the practice server
 * records the body it received. Nothing moves unless the loop is polled, so each test starts
 * something and then waits through until.
 */
#include <gtest/gtest.h>

#include "core/SocketClient.h"
#include "practice/server/GameServer.h"
#include "stage/loop/Loop.h"
#include "support/TcpServer.h"
#include "support/describe.h"

using namespace core;
using game::Cell;
using test::bytes;
using test::hex;

namespace {

// Tests the condition before each poll and once more at the end, so the result tells success from
// running out of polls. Callers that ignore it find the failure in the text they compare.
bool until(const std::function<bool()>& condition) {
    for (int i = 0; i < 3000 && !condition(); ++i) Loop::inst().poll(1);
    return condition();
}

// The list is shared with the connection, which changes its order; TryTheirPortsInTurn reads that
// back.
SocketConnection::Ports ports(std::initializer_list<int> numbers) {
    return std::make_shared<std::vector<int>>(numbers);
}

// Turns callbacks into one string, for example "connected 258:AA BB CC lost1 ", so order and
// content are compared together.
struct Report : Object, SocketConnCallback {
    std::string heard;
    void notifyConnected() override { heard += "connected "; }
    void notifyDisconnected(int reason) override { heard += "lost" + std::to_string(reason) + " "; }
    void notifyData(int command, Packet& packet) override {
        heard += std::to_string(command) + ":" + hex(packet.bytes()) + " ";
    }
};

// What a server says, and what the connection made of it.
std::string heardOf(const std::vector<std::string>& parts) {
    test::TcpServer server([&](test::TcpServer::Peer& peer) {
        for (const std::string& part : parts) {
            peer.write(part);
            // Several parts are written 2 ms apart so that they can arrive as separate reads. A
            // single part needs no pause.
            std::this_thread::sleep_for(std::chrono::milliseconds(parts.size() > 1 ? 2 : 0));
        }
    });
    auto report = make<Report>();
    auto connection = make<SocketConnection>();
    connection->setCallback(report.get());
    connection->setServer("127.0.0.1", ports({server.port()}));
    connection->connect();
    // The loss is taken as the end of the report. If it never comes, the text lacks "lost" and the
    // comparison fails.
    until([&] { return report->heard.find("lost") != std::string::npos; });
    return report->heard;
}

// The server goes away with this function, so the number returned is a port where nobody listens
// any more.
int closedPort() {
    auto server = make<practice::GameServer>();
    return server->port();
}

}  // namespace

TEST(Connections, CutFramesWhereverTheStreamIsSplit) {
    // Three frames. The two length bytes count themselves and the two of the command: 0007 is 2 +
    // 2 + 3 bytes of body, and command 0102 is 258. The first frame has no body at all.
    const Bytes stream = bytes("0004 0000 0007 0102 AABBCC 0005 FFFF 01");
    const std::string text(textOf(stream));
    const std::string expected = "connected 0: 258:AA BB CC 65535:01 lost1 ";
    EXPECT_EQ(heardOf({text}), expected);
    std::vector<std::string> single;
    for (char byte : text) single.emplace_back(1, byte);
    EXPECT_EQ(heardOf(single), expected);
    // The cuts fall inside the first length, the first command, the second length and the second
    // body.
    for (size_t at : {1, 3, 5, 9}) EXPECT_EQ(heardOf({text.substr(0, at), text.substr(at)}), expected);
}

TEST(Connections, EndWhenAFrameHasNoLength) {
    // The second frame claims 3 bytes, less than its own head of 4. The connection ends there, and
    // the sound frame behind it is not delivered.
    EXPECT_EQ(heardOf({std::string(textOf(bytes("0004 0001 0003 0002 0004 0003")))}), "connected 1: lost1 ");
}

TEST(Connections, TryTheirPortsInTurn) {
    auto server = make<practice::GameServer>();
    int dead = closedPort(), last = closedPort();
    auto list = ports({dead, server->port(), last});
    auto report = make<Report>();
    auto connection = make<SocketConnection>();
    connection->setCallback(report.get());
    connection->setServer("127.0.0.1", list);
    connection->connect();
    ASSERT_TRUE(until([&] { return !report->heard.empty(); }));
    EXPECT_EQ(report->heard, "connected ");
    // The port that answered now stands first in the shared list. The failed attempt before it was
    // not reported.
    EXPECT_EQ(*list, (std::vector<int>{server->port(), dead, last}));

    report->heard.clear();
    connection->setServer("127.0.0.1", ports({dead, last}));
    connection->connect();
    ASSERT_TRUE(until([&] { return !report->heard.empty(); }));
    // With no port left to try there is one report, with reason 0, and none for the connection
    // that was given up.
    EXPECT_EQ(report->heard, "lost0 ");
    connection->sendRequest(1, {});  // dropped
}

TEST(Requests, AreWrittenInTheLayoutOfTheServers) {
    CsKeys::build();
    auto server = make<practice::GameServer>();
    std::string sent;
    // Each number gets a recorder, so a request sent under a wrong number shows up as such and is
    // not missed.
    for (int command = 0; command < 320; ++command)
        server->on(command, [&sent, command](practice::Session&, Packet& body) {
            sent = std::to_string(command) + ":" + hex(body.bytes());
        });
    auto client = make<SocketClient>();
    client->connection().setServer("127.0.0.1", ports({server->port()}));
    client->connect();
    ASSERT_TRUE(until([&] { return client->connection().connected(); }));

    // Expected is the command, then the body in hex. The layout belongs to the command and not to
    // the value passed: 256 becomes the two bytes 01 00, -1.9 is cut to FF FF, 257 in a one-byte
    // field leaves 01, and "7" in such a field becomes 07. Strings carry a length byte, and an
    // empty Value goes out as an empty string.
    struct Case {
        std::function<void()> send;
        const char* expected;
    };
    SocketClient& c = *client;
    const Case cases[] = {
        {[&] { c.sendRequest(CsKeys::QCMD_WELCOME, 256, "ab"); }, "1:01 00 02 61 62"},
        {[&] { c.sendRequest(CsKeys::QCMD_GOD_STAR, 1, true, 0, 0, "x"); }, "121:01 01 00 00 01 78"},
        {[&] { c.sendRequest(CsKeys::QCMD_VIEW_ITEM, "u", "i"); }, "25:01 75 01 69"},
        {[&] { c.sendRequest(CsKeys::QCMD_PICK_ITEM, 0, false, Value()); }, "40:01 30 05 66 61 6C 73 65 00"},
        {[&] {
             // Here a list is spread into separate strings, "b" and "1", each with its own length.
             c.sendRequest(CsKeys::QCMD_TOUCH, "a", makeList({"b", 1}));
         },
         "62:01 61 01 62 01 31"},
        {[&] {
             // Here the list is joined with a comma into the one string "b,1".
             c.sendRequest(CsKeys::QCMD_VIEW_CLAN, makeList({"b", 1}));
         },
         "172:03 62 2C 31"},
        {[&] { c.sendRequest(CsKeys::QCMD_UPDATE_HORSE_RACE, -1.9); }, "154:FF FF"},
        {[&] { c.sendRequest(CsKeys::QCMD_NATION_DONATE, 4294967297.0); }, "86:00 00 00 01 00 00 00 01"},
        {[&] { c.sendRequest(CsKeys::QCMD_LIST_CLAN, 1, -1, 257, "7"); }, "170:00 01 FF FF 01 07"},
        {[&] { c.sendRequest(CsKeys::QCMD_HANGING_SETUP, make<List>()); }, "103:00 5B 5D"},
        {[&] { c.sendRequest(CsKeys::QCMD_ENTER, "a", "b", 7, "c", Value()); }, "6:01 61 01 62 00 00 00 07 01 63 00"},
        {[&] {
             // Each step is half a byte, low half first, added up from 1 for x+1, 2 for x-1, 4 for
             // y+1 and 8 for y-1. Right is 1 and then y-1 is 8, giving 81.
             c.sendMove(SocketClient::Mover::player, {{10, 10}, {11, 10}, {11, 9}});
         },
         "13:00 0A 00 0A 81"},
        {[&] {
             // One step of x-1 and y+1 is 2 + 4 = 6. The free upper half is filled with 3, which
             // is no step.
             c.sendMove(SocketClient::Mover::mount, {{10, 10}, {9, 11}});
         },
         "15:00 0A 00 0A 36"},
        {[&] {
             c.sendMove(SocketClient::Mover::pet, {{10, 10}});
         },
         "14:00 0A 00 0A"},
        {[&] {
             c.sendJump({1, 2}, "f");
         },
         "17:00 01 00 02 01 66"},
        {[&] { c.sendAttack(1, 9, 4, 3, "r1", "k1"); }, "16:01 04 02 72 31 02 6B 31"},
        {[&] {
             // An attack on a cell sends 05 and the coordinates where the other form sends its
             // target type and name. The 9 is not sent in either.
             c.sendAttack(2, 9, Cell{3, 4}, "");
         },
         "16:02 05 00 03 00 04 00"},
    };
    for (const Case& one : cases) {
        sent.clear();
        one.send();
        // If nothing arrives, sent stays empty and the comparison reports it.
        until([&] { return !sent.empty(); });
        EXPECT_EQ(sent, one.expected);
    }
}
