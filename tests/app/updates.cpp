// The queue of the world's updates, and what holds back the server's messages.
#include <gtest/gtest.h>

#include "core/CsKeys.h"
#include "mv/AttrCode.h"
#include "mv/thing/Critter.h"
#include "practice/server/Messages.h"
#include "support/Heard.h"
#include "support/Journey.h"
#include "ui/main/ChatHandler.h"
#include "ui/main/TalkUI.h"

using namespace stage;
using core::CsKeys;
using core::Packet;
using test::Journey;

namespace {

Packet alert(int type, const std::string& text) {
    Packet body;
    body.writeByte(type);
    body.writeString(text);
    return body;
}

// Type and index together name the thing, code the attribute. The widths are part of the message:
// byte, short, byte, int.
Packet attribute(int type, int index, int code, int value) {
    Packet body;
    body.writeByte(type);
    body.writeShort(index);
    body.writeByte(code);
    body.writeInt(value);
    return body;
}

// A thing that takes no attributes.
class Broken : public game::Thing {
public:
    // Stands for an update that fails while it is being carried out.
    void setAttrValue(int, int) override { throw Error("broken"); }
};

}  // namespace

TEST(Updates, WaitForTheSceneEachInItsWay) {
    Journey journey;
    practice::Session& server = journey.session();
    auto chat = [] { return ui::ChatHandler::inst().iChatMsgs[ui::ChatHandler::NATION].size(); };
    // Starts the change to s2. The three messages after it reach the client while that scene is
    // still loading.
    server.sendJson(CsKeys::ACMD_THINGS, journey.servers->firstThings(journey.role(), "s2"));
    Packet line;
    line.writeByte(ui::ChatHandler::NATION);
    for (const char* text : {"u2", "云儿", "你好"}) line.writeString(text);
    server.send(CsKeys::ACMD_CHAT_MSG, line);
    server.send(CsKeys::ACMD_ALERT, alert(0, "到了"));
    server.send(CsKeys::ACMD_CHANGE_ATTRS, attribute(mv::USER, 1, mv::ATTR_HP, 7));

    // A chat line does not wait for the scene: it is there while sceneReady is still false.
    // journey.chat, which is empty here, gets the alerts instead, and those are held back until
    // the scene is ready.
    ASSERT_TRUE(journey.until([&] { return chat() == 1; }));
    EXPECT_FALSE(journey.world().sceneReady);
    EXPECT_TRUE(journey.chat.empty());
    ASSERT_TRUE(journey.until([&] { return !journey.chat.empty(); }));
    EXPECT_TRUE(journey.world().sceneReady);
    // The attribute goes through the queue of updates, which gets two more frames to work it off.
    journey.frames(2);
    EXPECT_EQ(journey.player().data()->integer("hp"), 7);
}

TEST(Updates, ALineCutInASceneChangeLeavesNothingOfIt) {
    Journey journey;
    journey.session().sendJson(CsKeys::ACMD_THINGS, journey.servers->firstThings(journey.role(), "s2"));
    journey.session().send(CsKeys::ACMD_ALERT, alert(0, "到了"));
    // The line has to be cut while the scene is loading, with the alert still held back.
    ASSERT_TRUE(journey.until([&] { return journey.world().loadingScene(); }));
    journey.cutLine();
    ASSERT_TRUE(journey.until([&] { return bool(journey.yes); }));
    // Time goes by with the question left open, so a scene that went on loading behind it would
    // show.
    journey.advance(3000);
    EXPECT_FALSE(journey.world().sceneReady) << "nothing begins behind the question";
    EXPECT_TRUE(journey.chat.empty());
    journey.role().online = true;  // it is chosen by itself
    journey.yes();
    journey.arrive();
    journey.session().send(CsKeys::ACMD_ALERT, alert(0, "又到了"));
    EXPECT_TRUE(journey.until([&] { return !journey.chat.empty(); }));
    // Comparing the whole list proves that the alert from before the cut was dropped and does not
    // turn up late.
    EXPECT_EQ(journey.chat, std::vector<std::string>{"又到了"});
}

TEST(Updates, OneFailureStopsNoOther) {
    Journey journey;
    // Collects the debug messages that the client sends, which is how a failed update is reported.
    test::Heard heard(journey, {CsKeys::QCMD_DEBUG});
    constexpr int index = 77;
    journey.world().addThing<Broken>("broken", "", mv::ITEM, index, journey.me().pathPosition(), make<Record>());
    const int user = journey.me().iTypedIndex;
    // The first update throws, the second names an index that no user has, and the third is sound
    // and has to take effect after both.
    journey.session().send(CsKeys::ACMD_CHANGE_ATTRS, attribute(mv::ITEM, index, mv::ATTR_HP, 1));
    journey.session().send(CsKeys::ACMD_CHANGE_ATTRS, attribute(mv::USER, 999, mv::ATTR_HP, 1));
    journey.session().send(CsKeys::ACMD_CHANGE_ATTRS, attribute(mv::USER, user, mv::ATTR_HP, 33));
    ASSERT_TRUE(journey.until([&] { return !heard.all.empty(); }));
    EXPECT_EQ(journey.player().data()->integer("hp"), 33);
    // One report for three updates: the exception is told, while the thing that does not exist is
    // passed over without a word.
    ASSERT_EQ(heard.all.size(), 1u);
    EXPECT_NE(heard.all[0].find("2|77|null|broken"), std::string::npos) << heard.all[0];
}

TEST(Updates, AddOnlyWhatBelongsToTheScene) {
    Journey journey;
    auto exit = [&](const char* scene, const char* name) {
        const game::Cell cell = journey.me().pathPosition();
        journey.session().sendJson(
            CsKeys::ACMD_ADD_EXIT,
            makeRecord({{"eid", scene}, {"id", name}, {"x", cell.x + 2}, {"y", cell.y}, {"ted", "s2"}, {"na", "门"}}));
    };
    // The exit of the other scene is sent first. Once "here" has appeared, "there" has been dealt
    // with too, so its absence is no matter of being too early.
    exit("s2", "there");
    exit("s1", "here");
    ASSERT_TRUE(journey.until([&] { return journey.world().findThing("here"); }));
    EXPECT_FALSE(journey.world().findThing("there"));
    Packet name;
    name.writeString("here");
    journey.session().send(CsKeys::ACMD_REMOVE_EXIT, name);
    EXPECT_TRUE(journey.until([&] { return !journey.world().findThing("here"); }));
}

TEST(Updates, IdleJobsWaitForTheDialogue) {
    Journey journey;
    // The dialogue has to be open before the order to walk arrives.
    ui::TalkUI::inst().show();
    Packet task;
    task.writeString("s1");
    task.writeString("r3");
    task.writeShort(0);
    task.writeShort(5);
    journey.session().send(CsKeys::ACMD_TASK_MOVE, task);
    journey.settle();
    // The order has come in but is not begun, so the target is still empty. It is taken up within
    // two frames of the dialogue closing.
    EXPECT_EQ(journey.player().iCurrentTaskMoveTarget, "");
    ui::TalkUI::inst().hide();
    journey.frames(2);
    EXPECT_EQ(journey.player().iCurrentTaskMoveTarget, "r3");
    EXPECT_TRUE(journey.until([&] { return !journey.me().idle(); }));
}
