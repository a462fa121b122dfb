/*
 * Feeds raw message bodies to a SocketClient without any connection and checks what comes out. A
 * Client builds the bytes from a readable notation and hands them to notifyData; its Receiver is
 * port and listener at once and writes each update, idle job, chat message and event into one
 * string. The tables compare that string with the expected record. Further tests cover broken
 * messages, the log on stderr, listeners that throw, and the order of events around a pause.
 */
#include <gtest/gtest.h>
#include <zlib.h>

#include "core/SocketClient.h"
#include "core/ports/ChatPort.h"
#include "stage/loop/Loop.h"
#include "support/describe.h"

using namespace core;
using test::bytes;
using test::describe;

namespace {

// Writes down everything that comes out of a client.
struct Receiver : Object, MainHandlerPort, ChatPort {
    std::string heard;

    // Both ports are set to this object, so the Receiver made last is the one that hears. The
    // names are built here because Client goes through them right after making its Receiver.
    Receiver() {
        MainHandlerPort::set(this);
        ChatPort::set(this);
        CsKeys::build();
    }
    void queueUpdate(WorldUpdate update, Arguments arguments) override {
        // The update is written as a number, and update() below builds the expected text the same
        // way, so the tests do not depend on the values of the enumeration.
        heard += "queue " + std::to_string(static_cast<int>(update));
        for (const Value& argument : arguments) heard += " " + describe(argument);
    }
    void queueIdleJob(WorldUpdate, Arguments arguments) override {
        heard += "idle";
        for (const Value& argument : arguments) heard += " " + describe(argument);
    }
    void addChatMsg(const Ref<Record>& message) override { heard += "chat " + describe(message); }
    // Ends without a space, so two events in a row run together, as in "ACMD_SHOW_WINDOW
    // 1ACMD_SHOW_WINDOW 2".
    void onEvent(XDataEvent& event) { heard += event.type().text() + " " + describe(event.data); }
};

std::string update(WorldUpdate update, const std::string& arguments) {
    return "queue " + std::to_string(static_cast<int>(update)) + " " + arguments;
}

struct Client {
    Ref<Receiver> receiver = make<Receiver>();
    Ref<SocketClient> client = make<SocketClient>();
    Packet packet;

    Client() {
        // Listens to each number that has a name, for messages and for results of requests alike.
        // Whatever the client passes on as an event is therefore heard, and an empty string means
        // that nothing came.
        for (int number = 0; number < 320; ++number) {
            if (!CsKeys::ACMD_NAMES[number].empty())
                client->addACmdListener(number, {receiver.get(), &Receiver::onEvent});
            if (!CsKeys::QCMD_NAMES[number].empty())
                client->addARetListener(number, {receiver.get(), &Receiver::onEvent});
        }
    }
    std::string receive(int command, std::string_view body) {
        // Clears first, so the return value covers this one message. Events held back by a pause
        // are missing from it and are written later, when the dispatcher continues.
        receiver->heard.clear();
        packet.assign(bytes(body));
        client->notifyData(command, packet);
        return receiver->heard;
    }
};

}  // namespace

// Messages leave the client in different ways. World changes go to queueUpdate, ACMD_TASK_MOVE to
// queueIdleJob and chat to addChatMsg. Others become events under their own name, except that a
// result is named after the request it answers: rcmd 3 arrives as QCMD_LOGIN. ACMD_ACTIVE causes
// nothing at all.
TEST(ServerMessages, BecomeTheRecordsThatTheWorldAndTheScreensRead) {
    using U = WorldUpdate;
    // In a body, digits are hex bytes and quoted text stands for itself, mostly after a length of
    // one byte. Some texts have two, such as the cmt of ACMD_FINISH_TASK or the words of an alert
    // of type 2, while an alert of type 1 has one. JSON bodies start with a byte that tells
    // whether the rest is packed, and short keys are written out: na becomes name and lv becomes
    // lvl. A JSON result without a code gets code 0.
    struct Case {
        int command;
        const char* body;
        std::string expected;
    };
    // Flags share a byte and keep their bit values: 0F gives air:1, dead:2, kill:4, tianshen:8.
    // For an item, 0C also announces ln and the corpse fields, which are absent after 02. Steps
    // are half bytes, low half first, and 3 ends the path: 55 38 is twice (+1,+1), then (0,-1),
    // then the end. In the first attack the two hits on type 1, ind 5 are merged into one record
    // with the attrs 30,1,2,-2. An id with @ has no count but packed grades, so 00000305 means pz
    // 5 and xj 3.
    const Case cases[] = {
        {CsKeys::ACMD_RET, "0003 05 02 'no'", "QCMD_LOGIN {rcmd:3,code:5,msg:\"no\"}"},
        {CsKeys::ACMD_RET_EXT, "00 '{\"rcmd\":53,\"msg\":\"\",\"x\":1}'", "QCMD_CHUCK {rcmd:53,msg:\"\",x:1,code:0}"},
        {CsKeys::ACMD_REDIRECT, "01 'a' 01 'b' 1F90 01 'i' 01 'm' 00000007 01 'k' 00",
         "ACMD_REDIRECT {host1:\"a\",host2:\"b\",port:8080,id:\"i\",mid:\"m\",time:7,ckey:\"k\",param:\"\"}"},
        {CsKeys::ACMD_THINGS, "00 '{\"eid\":\"s1\",\"us\":[{\"na\":\"x\",\"lv\":3}]}'",
         "ACMD_THINGS {eid:\"s1\",us:[{name:\"x\",lvl:3}]}"},
        {CsKeys::ACMD_VIEW_PET, "02 '[1]'", "ACMD_VIEW_PET [1]"},

        {CsKeys::ACMD_ADD_USER,
         "02 's1' 02 'u7' 0007 000A 0014 0000 01 'n' 00 02 01 00 03 00 03 02 02 'i1' 02 'i2' 01 09 FFFFFFFF",
         update(U::AddUser,
                "{eid:\"s1\",id:\"u7\",ind:7,pos_x:10,pos_y:20,env:0,name:\"n\",title:\"\",faction:2,sex:1,"
                "nat:\"\",pk:3,team_id:\"\",air:1,dead:2,equips:[{rid:\"i1\"},{rid:\"i2\"}],stm:[9,-1]}")},
        {CsKeys::ACMD_ADD_NPC, "00 01 'r' 0001 0001 0001 0000 00 00 02 0003 04 0F 00",
         update(U::AddNPC,
                "{eid:\"\",rid:\"r\",ind:1,pos_x:1,pos_y:1,env:0,name:\"\",src:\"\",task:2,sxs:3,ts_lvl:4,"
                "air:1,dead:2,kill:4,tianshen:8,stm:[]}")},
        {CsKeys::ACMD_ADD_PET, "00 00 0001 0001 0001 0000 00 02 0009 02 00",
         update(U::AddPet,
                "{eid:\"\",rid:\"\",ind:1,pos_x:1,pos_y:1,env:0,name:\"\",status:2,owner:9,air:0,dead:2,stm:[]}")},
        {CsKeys::ACMD_ADD_ITEM, "00 01 'i' 00010000 0001 0002 0000 00 0C 0005 01 01 'd' 00 02 03 00 00",
         update(U::AddItem,
                "{eid:\"\",rid:\"i\",ind:65536,pos_x:1,pos_y:2,env:0,name:\"\",air:0,viw:0,ln:5,"
                "corpse_type:1,org_rid:\"d\",killer:\"\",sex:2,faction:3,bq:\"\",yf:\"\"}")},
        {CsKeys::ACMD_ADD_ITEM, "00 01 'i' 00000001 0001 0002 0000 00 02",
         update(U::AddItem, "{eid:\"\",rid:\"i\",ind:1,pos_x:1,pos_y:2,env:0,name:\"\",air:0,viw:2}")},
        {CsKeys::ACMD_ADD_SCENE, "00 00 0001 0001 0002 03 00 04",
         update(U::AddScene, "{eid:\"\",rid:\"\",ind:1,pos_x:1,pos_y:2,air:3,name:\"\",maptype:4}")},
        {CsKeys::ACMD_REMOVE_ITEM, "00010000", update(U::RemoveItem, "65536")},
        {CsKeys::ACMD_REMOVE_EXIT, "02 'e1'", update(U::RemoveExit, "\"e1\"")},
        {CsKeys::ACMD_MOVE_NPC, "01 0004 000A 0014 55 38", update(U::MoveNPC, "1 4 (10,20)(11,21)(12,22)(12,21)")},
        {CsKeys::ACMD_MOVE_USER, "00 0004 000A 0014 19", update(U::MoveUser, "0 4 (10,20)(11,19)(12,19)")},
        {CsKeys::ACMD_MOVE_PET, "02 0004 000A 0014 03 11", update(U::MovePet, "2 4 (10,20)")},
        {CsKeys::ACMD_SHIFT_USER, "01 0002 0003 0004 0005", update(U::ShiftUser, "1 2 3 {x:4,y:5}")},
        {CsKeys::ACMD_ATTACK,
         "01 'k' 01 0002 04 0003 0006 0007 0001 03 01 0005 01 1E 00000001 01 0005 01 02 FFFFFFFE 04 0007 00",
         update(U::Attack,
                "{kid:\"k\",srcType:1,src:2,dstType:4,dst:3,pos:{x:6,y:7},xg:1,"
                "hs:[{type:1,ind:5,attrs:[30,1,2,-2]},{type:4,ind:7,attrs:[]}]}")},
        {CsKeys::ACMD_ATTACK, "00 01 0002 05 0006 0007 0000 00",
         update(U::Attack, "{kid:\"\",srcType:1,src:2,dstType:5,pos:{x:6,y:7},dst:{x:6,y:7},xg:0,hs:[]}")},
        {CsKeys::ACMD_CHANGE_ATTRS, "01 0002 09 0000000A 0A FFFFFFFF",
         update(U::ChangeAttrs, "{type:1,trg:2,attrs:[9,10,10,-1]}")},
        {CsKeys::ACMD_CHANGE_ATTRS2, "01 0002 01 02 'ab'", update(U::ChangeAttrs2, "{type:1,trg:2,attrs:[1,\"ab\"]}")},
        {CsKeys::ACMD_VIEW_FIGHTER, "04 01 'r' 0005 FFFFFFFF 00000001 00000002 00000003 00000004",
         update(U::UpdateCritterInfo, "{type:4,rid:\"r\",lvl:5,max_hp:4294967295,eff_hp:1,hp:2,max_mp:3,mp:4}")},
        {CsKeys::ACMD_TASK_MOVE, "02 's1' 01 't' 0000 0000", "idle \"s1\" \"t\" {x:0,y:0}"},

        {CsKeys::ACMD_CHAT_MSG, "00 01 'a' 01 'A' 01 'b' 01 'B' 02 'hi'",
         "chat {type:0,from_id:\"a\",from_name:\"A\",to_id:\"b\",to_name:\"B\",msg:\"hi\"}"},
        {CsKeys::ACMD_CHAT_MSG, "01 01 'a' 01 'A' 02 'hi'", "chat {type:1,from_id:\"a\",from_name:\"A\",msg:\"hi\"}"},
        {CsKeys::ACMD_ALERT, "02 0003 'abc'", "ACMD_ALERT {type:2,msg:\"abc\"}"},
        {CsKeys::ACMD_ALERT, "01 03 'abc'", "ACMD_ALERT {type:1,msg:\"abc\"}"},
        {CsKeys::ACMD_MY_ITEMS, "00000001 00000002 0050 0007 00 00 0002 04 'i1@x' 00000305 00 02 'i2' 00000007 01 'c'",
         "ACMD_MY_ITEMS {money:4294967298,max_bur:80,bur:7,type:\"\",sub_type:\"\",total:2,items:["
         "{rid:\"i1@x\",count:1,icon:\"\",pz:5,xj:3},{rid:\"i2\",count:7,icon:\"c\"}]}"},
        {CsKeys::ACMD_GET_RANDOM_NAME, "02 01 'g'", "ACMD_GET_RANDOM_NAME {girl:\"g\"}"},
        {CsKeys::ACMD_QUERY_ITEM_COUNT, "01 'a' 00000001 01 'b' 00000002", "ACMD_QUERY_ITEM_COUNT [\"a\",1,\"b\",2]"},
        {CsKeys::ACMD_XYLP_INFO, "FF 01 'a' 01 'b'", "ACMD_XYLP_INFO {rst:-1,iid1:\"a\",iid2:\"b\"}"},
        {CsKeys::ACMD_UPDATE_PSN, "00 01 'k' 01 'v'", "ACMD_UPDATE_PSN {type:0,k:\"v\"}"},
        {CsKeys::ACMD_LQC_OVER, "01 01 'a' 00", "ACMD_LQC_OVER {ks:[\"a\"],fs:[]}"},
        {CsKeys::ACMD_SHOW_WINDOW, "01", "ACMD_SHOW_WINDOW 1"},
        {CsKeys::ACMD_FINISH_TASK, "01 01 't' 01 'n' 0001 'c'",
         "ACMD_FINISH_TASK {type:1,tid:\"t\",name:\"n\",cmt:\"c\"}"},
        {CsKeys::ACMD_ENTER_ARENA_CONFIRM, "", "ACMD_ENTER_ARENA_CONFIRM {}"},
        {CsKeys::ACMD_ACTIVE, "01 02", ""},
    };
    Client client;
    // One client serves the whole table, so a message that left something behind in it would spoil
    // the cases after it.
    for (const Case& one : cases) EXPECT_EQ(client.receive(one.command, one.body), one.expected) << one.command;
}

TEST(ServerMessages, ThatAreBrokenAreDroppedAlone) {
    Client client;
    // Every start of a whole message, unknown numbers, JSON that ends early or never.
    const std::string whole =
        "02 's1' 02 'u7' 0007 000A 0014 0000 01 'n' 00 02 01 00 03 00 03 01 02 'i1' 01 09 FFFFFFFF";
    Bytes body = bytes(whole);
    // Tries each length from nothing up to one byte short. No part of the user may be queued
    // before the whole message has been read.
    for (size_t size = 0; size < body.size(); ++size) {
        client.receiver->heard.clear();
        client.packet.assign(ByteView(body).first(size));
        client.client->notifyData(CsKeys::ACMD_ADD_USER, client.packet);
        EXPECT_EQ(client.receiver->heard, "") << size;
    }
    // Number 95 lies within the range of the names but has none, and 65535 lies far beyond it.
    // Neither may be looked up blindly.
    EXPECT_EQ(client.receive(95, "01"), "");
    EXPECT_EQ(client.receive(65535, ""), "");
    EXPECT_EQ(client.receive(CsKeys::ACMD_ROLES, "00 '{\"a\":'"), "");
    // The leading 01 announces packed data, and what follows is no complete zlib stream.
    EXPECT_EQ(client.receive(CsKeys::ACMD_ROLES, "01 789C0102"), "");
    // This is valid JSON, but a number and not a record, so there is no request to take from it.
    EXPECT_EQ(client.receive(CsKeys::ACMD_RET_EXT, "00 '7'"), "");
    // A few packed bytes can hold a million open brackets.
    std::string brackets(1 << 20, '[');
    // A parser that goes one call deeper for each bracket, without a limit, would use up its stack
    // on these 1048576 levels.
    uLongf size = compressBound(brackets.size());
    // All bytes start as 1, so the first one already is the mark for packed data. The compressed
    // stream is written behind it, and the extra byte makes room for that.
    Bytes packed(size + 1, 1);
    compress(packed.data() + 1, &size, reinterpret_cast<const Bytef*>(brackets.data()), brackets.size());
    // compress has put the real length into size, which was only an upper bound before. The rest
    // must go, or the filler would follow the stream as part of the message.
    packed.resize(size + 1);
    client.receiver->heard.clear();
    // Assigned directly, since receive would read these raw bytes as hex notation. That is also
    // why the record of what was heard is cleared by hand here.
    client.packet.assign(packed);
    client.client->notifyData(CsKeys::ACMD_ROLES, client.packet);
    EXPECT_EQ(client.receiver->heard, "");
    // After all of these the same client still takes the whole message.
    EXPECT_NE(client.receive(CsKeys::ACMD_ADD_USER, whole), "");
}

TEST(ServerMessages, LeaveTheirLinesInTheLog) {
    Client client;
    // Only stderr counts here; what the receiver heard is dropped.
    auto logged = [&](int command, const char* body) {
        testing::internal::CaptureStderr();
        client.receive(command, body);
        return testing::internal::GetCapturedStderr();
    };
    struct Case {
        int command;
        const char* body;
        const char* expected;
    };
    // The lines are short: a result shows request, code and words, an attack source, skill and
    // target. The 13 behind s1 is the size of the body, the 12 characters of JSON and the byte
    // before them. Moves, attribute changes and chat are expected to leave no line.
    const Case cases[] = {
        {CsKeys::ACMD_ACTIVE, "", "ACMD_ACTIVE \n"},
        {CsKeys::ACMD_RET, "0003 05 02 'no'", "ACMD_RET QCMD_LOGIN,5,no\n"},
        {CsKeys::ACMD_THINGS, "00 '{\"eid\":\"s1\"}'", "ACMD_THINGS s1 13\n"},
        {CsKeys::ACMD_REMOVE_ITEM, "00010000", "ACMD_REMOVE_ITEM 65536\n"},
        {CsKeys::ACMD_REMOVE_GOD, "0001", "ACMD_REMOVE_GOD \n"},
        {CsKeys::ACMD_ATTACK, "01 'k' 01 0002 04 0003 0006 0007 0001 00", "ACMD_ATTACK 2+k->3\n"},
        {CsKeys::ACMD_MOVE_USER, "01 0004 000A 0014", ""},
        {CsKeys::ACMD_CHANGE_ATTRS, "01 0002", ""},
        {CsKeys::ACMD_CHAT_MSG, "01 01 'a' 01 'A' 02 'hi'", ""},
        {95, "", "95 (NO SERVICE)\n"},
    };
    for (const Case& one : cases) {
        std::string line = logged(one.command, one.body);
        // Compares what follows the first colon, which cuts off the start of the line. For a
        // silent message there is no colon: npos + 1 wraps to 0, and the whole, empty text is
        // compared.
        EXPECT_EQ(line.substr(line.find(':') + 1), one.expected) << one.command;
    }
    // The body ends inside the request number, so the result is logged as an error under the name
    // of the message, since the request is not known yet.
    EXPECT_NE(logged(CsKeys::ACMD_RET, "00").find("Packet error!(ACMD_RET)\n"), std::string::npos);
}

// What is wrong with the game is reported; what is wrong with a message only stands in the log.
TEST(ServerMessages, ReportWhatListenersThrow) {
    Client client;
    std::vector<std::string> errors;
    Loop::inst().onError.add(
        {client.receiver.get(), "error", [&](const std::string& text) { errors.push_back(text); }});
    // Throws the name of the event as its text, so the list of errors shows which event each came
    // from.
    const auto fail = [](Event& event) { throw Error(event.type().text()); };
    client.client->addACmdListener(CsKeys::ACMD_SHOW_WINDOW, {client.receiver.get(), "fail", fail});
    client.client->addARetListener(CsKeys::QCMD_LOGIN, {client.receiver.get(), "fail", fail});
    testing::internal::CaptureStderr();
    // The receiver was registered first and still hears the event that the second listener fails
    // on.
    EXPECT_EQ(client.receive(CsKeys::ACMD_SHOW_WINDOW, "01"), "ACMD_SHOW_WINDOW 1");
    // The result is held and handed out only by continueDispatcher, outside of any notifyData. An
    // error thrown on that path has to be reported just the same.
    client.client->pauseDispatcher();
    client.receive(CsKeys::ACMD_RET, "0003 05 02 'no'");
    client.client->continueDispatcher();
    // This body is too short to read, so no listener is called. The errors below therefore hold
    // two entries and not three.
    client.receive(CsKeys::ACMD_SHOW_WINDOW, "");
    EXPECT_EQ(errors, (std::vector<std::string>{"ACMD_SHOW_WINDOW", "QCMD_LOGIN"}));
    const std::string log = testing::internal::GetCapturedStderr();
    // A thrown error is logged under the name of its event, with its own text on the next line.
    // The broken message gets the same heading, followed by the reason that reading failed.
    for (const char* line : {"Packet error!(ACMD_SHOW_WINDOW)\nACMD_SHOW_WINDOW\n", "Packet error!(QCMD_LOGIN)\n",
                             "Packet error!(ACMD_SHOW_WINDOW)\nthe message ends"})
        EXPECT_NE(log.find(line), std::string::npos) << line;
}

// The same bits mean different things in different fields. FF is -1 as the type of
// ACMD_SHOW_EFFECT, 255 as that of ACMD_USE_ITEM, and true for a robot type. Indices, positions
// and owners of two bytes are unsigned, so FFFF is 65535.
TEST(ServerMessages, KeepTheSignsAndWidthsOfTheirFields) {
    using U = WorldUpdate;
    struct Case {
        int command;
        const char* body;
        std::string expected;
    };
    // Wide numbers come as two halves of four bytes, high half first: 00000001 00000000 is
    // 4294967296, and FFFFFFFF FFFFFFFE is -2. Four bytes alone are signed in these cases, as in
    // the stm value 80000000, which is -2147483648, while the byte before it is read as 255.
    const Case cases[] = {
        {CsKeys::ACMD_ADD_MOUNT, "00 00 FFFF FFFE FFFD FFFC 00 FFFB 03 01 FF 80000000",
         update(U::AddMount,
                "{eid:\"\",rid:\"\",ind:65535,pos_x:65534,pos_y:65533,env:65532,name:\"\",owner:65531,"
                "air:1,tmp:2,stm:[255,-2147483648]}")},
        {CsKeys::ACMD_ADD_GOD, "00 00 0001 0002 0003 0004 00 FFFF",
         update(U::AddGod, "{eid:\"\",rid:\"\",ind:1,pos_x:2,pos_y:3,env:4,name:\"\",owner:65535}")},
        {CsKeys::ACMD_TANBAO_ADD, "00 01 'b' FFFF 0002 01 'u' 01 'n' FFFFFFFF",
         update(U::AddTanBao, "{eid:\"\",id:\"b\",pos_x:65535,pos_y:2,uid:\"u\",una:\"n\",time:-1}")},
        {CsKeys::ACMD_ADD_ROBOT_TYPE, "01 'r' FFFF 0002 FF", update(U::AddRobotType, "\"r\" {x:65535,y:2} true")},
        {CsKeys::ACMD_REMOVE_ROBOT_TYPE, "01 'r' 00", update(U::RemoveRobotType, "\"r\" false")},
        {CsKeys::ACMD_SHOW_EFFECT, "FF FE 01 't' FFFFFFFF FFFFFFFE",
         "ACMD_SHOW_EFFECT {type:-1,ttp:-2,target:\"t\",exv:-2}"},
        {CsKeys::ACMD_TIMER_ALERT, "01 'c' FFFFFFFF FF", "ACMD_TIMER_ALERT {cap:\"c\",rt:-1,clear:255}"},
        {CsKeys::ACMD_SYS_STATUS, "FF FFFFFFFF", "ACMD_SYS_STATUS {type:-1,value:-1}"},
        {CsKeys::ACMD_QUERY_ATTR, "FF 00000001 00000000", "ACMD_QUERY_ATTR {type:-1,amount:4294967296}"},
        {CsKeys::ACMD_USE_ITEM, "FF 00 01 'i' FFFFFFFF", "ACMD_USE_ITEM {type:255,target:\"\",rid:\"i\",count:-1}"},
        {CsKeys::ACMD_CHANGE_EQUIPS, "FFFF FF 01 'i'", "ACMD_CHANGE_EQUIPS {target:65535,op:-1,rid:\"i\"}"},
        {CsKeys::ACMD_TASK_STATUS, "01 'n' FF", "ACMD_TASK_STATUS [{rid:\"n\",task:255}]"},
        {CsKeys::ACMD_SIGN_PRIZE, "FF FE FD 01 'a'", "ACMD_SIGN_PRIZE {ind:-1,rst1:-2,rst2:-3,iid1:\"a\"}"},
        {CsKeys::ACMD_DJMS_INFO, "FFFFFFFF 01 'e' 01 'n' 01 'r' FF",
         "ACMD_DJMS_INFO {rt:-1,eid:\"e\",nid:\"n\",rbs:[{id:\"r\",count:-1}]}"},
        {CsKeys::ACMD_FB_QUERY, "01 'n' 01 'c' 01 'u' 01 'a' 01 'v' 01 'b'",
         "ACMD_FB_QUERY {name:\"n\",cmt:\"c\",uid:\"u\",una:\"a\",mbs:[{uid:\"v\",una:\"b\"}]}"},
        {CsKeys::ACMD_LIST_USER_ITEMS, "01 'u' 00 00 FFFF 03 'a@1' 00000305 FFFFFFFF",
         "ACMD_LIST_USER_ITEMS {uid:\"u\",type:\"\",sub_type:\"\",total:65535,"
         "items:[{rid:\"a@1\",count:1,price:-1,pz:5,xj:3}]}"},
    };
    Client client;
    // A field read with the wrong width shifts everything behind it, so such a mistake also shows
    // in the fields that follow.
    for (const Case& one : cases) EXPECT_EQ(client.receive(one.command, one.body), one.expected) << one.command;
}

// A pause does not stop everything: events such as ACMD_SHOW_WINDOW wait, while ACMD_THINGS and
// world updates pass at once.
TEST(ServerMessages, AreHeldInOrderWhileTheDispatcherIsPaused) {
    Client client;
    client.client->pauseDispatcher();
    EXPECT_EQ(client.receive(CsKeys::ACMD_SHOW_WINDOW, "01"), "");
    EXPECT_EQ(client.receive(CsKeys::ACMD_SHOW_WINDOW, "02"), "");
    EXPECT_EQ(client.receive(CsKeys::ACMD_THINGS, "00 '{}'"), "ACMD_THINGS {}");
    EXPECT_EQ(client.receive(CsKeys::ACMD_REMOVE_USER, "0001"), update(WorldUpdate::RemoveUser, "1"));
    // Removes the update that passed during the pause, so the next check sees only the two held
    // events, in the order they came.
    client.receiver->heard.clear();
    client.client->continueDispatcher();
    EXPECT_EQ(client.receiver->heard, "ACMD_SHOW_WINDOW 1ACMD_SHOW_WINDOW 2");

    // A listener that pauses again keeps the rest for later, before what comes meanwhile.
    client.client->pauseDispatcher();
    for (const char* number : {"01", "02"}) client.receive(CsKeys::ACMD_SHOW_WINDOW, number);
    // Kept in a variable because the same listener has to be named again to remove it.
    Listener again(client.receiver.get(), "again", [&](Event&) { client.client->pauseDispatcher(); });
    client.client->addACmdListener(CsKeys::ACMD_SHOW_WINDOW, again);
    client.receiver->heard.clear();
    // Hands out 01 and stops, because the listener pauses again during it. 02 stays held.
    client.client->continueDispatcher();
    // Joins the queue behind 02. receive also clears the entry for 01, which is why the check
    // below expects 2 and 3 only.
    client.receive(CsKeys::ACMD_SHOW_WINDOW, "03");
    // Without this the next continueDispatcher would stop again after one event, and 03 would stay
    // behind.
    client.client->removeACmdListener(CsKeys::ACMD_SHOW_WINDOW, again);
    client.client->continueDispatcher();
    EXPECT_EQ(client.receiver->heard, "ACMD_SHOW_WINDOW 2ACMD_SHOW_WINDOW 3");

    client.client->pauseDispatcher();
    client.receive(CsKeys::ACMD_SHOW_WINDOW, "04");
    // Closing throws away what is still held, so continuing afterwards brings out nothing.
    client.client->close();
    client.client->continueDispatcher();
    EXPECT_EQ(client.receiver->heard, "");
}
