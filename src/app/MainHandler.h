#pragma once
#include <string>
#include <vector>

#include "core/SocketClient.h"
#include "core/XDataEvent.h"
#include "core/ports/MainHandlerPort.h"
#include "stage/base/Single.h"

namespace app {

using namespace stage;
using core::XDataEvent;

// Turns the server's messages into changes of the world and the screens. World updates are queued and worked off
// on the ticks on which the scene is ready; idle jobs wait, besides, until the player stands idle and no dialogue
// is open. What no screen alone owns, results, alerts and notices, is listened for here.
//
// MainHandler.cpp has the queues, MainHandlerWorld.cpp the updates of the world, MainHandlerResults.cpp the results
// of requests, MainHandlerNotices.cpp what the server says by itself.
class MainHandler : public Object, public Single<MainHandler> {
public:
    using Update = core::WorldUpdate;
    using Arguments = core::MainHandlerPort::Arguments;

    // Registers the listeners and begins to tick. Once.
    void init();
    // A new scene begins: what waits belongs to the old one.
    void clearQueue();
    void queueUpdate(Update update, Arguments arguments);
    void queueIdleJob(Update update, Arguments arguments);
    // Each tick: works off what may go on now.
    void frameScript();
    // Offers the command in a result's `do_cmd`, and empties its `msg`.
    void showCommandBuyWindow(Record& result);

    // Whether the server has told a number; what it leaves out, or what is none, changes nothing.
    static bool told(const Value& number);

private:
    friend class Single<MainHandler>;
    MainHandler() = default;

    struct Entry {
        Update update;
        Arguments arguments;
    };
    using Entries = std::vector<Entry>;

    void run(Entries& queue);
    static void apply(Update update, const Arguments& arguments);
    void onServer_Things(XDataEvent& event);

    void listenForResults(core::SocketClient& client);
    void onServer_MoveResult(XDataEvent& event);
    void onServer_MountsMoveResult(XDataEvent& event);
    void onServer_PetMoveResult(XDataEvent& event);
    void onServer_GeneralResult(XDataEvent& event);
    void onServer_GoResult(XDataEvent& event);
    void onServer_FlyResult(XDataEvent& event);
    void onServer_JumpResult(XDataEvent& event);
    void onServer_AttackResult(XDataEvent& event);
    void onDropItemResult(XDataEvent& event);
    void onServer_AcrossNationResult(XDataEvent& event);
    void onFriendsResult(XDataEvent& event);

    void listenForNotices(core::SocketClient& client);
    void onServer_SyncRole(XDataEvent& event);
    void onServer_Alert(XDataEvent& event);
    void onServer_ChangeEquips(XDataEvent& event);
    void onServer_TaskStatus(XDataEvent& event);
    void onServer_UseItem(XDataEvent& event);
    void onServer_FinishTask(XDataEvent& event);
    static void showFinishedTask(const Value& task);
    static void goCompletedTask(const Value& link);
    void onServer_Upgrade(XDataEvent& event);
    void onServer_SysStatus(XDataEvent& event);
    void onServer_TimeAlert(XDataEvent& event);
    void onServer_ObtainItem(XDataEvent& event);
    void onServer_QueryAttr(XDataEvent& event);
    void onServer_NotifyChengJiu(XDataEvent& event);
    void onInstance_notice(XDataEvent& event);
    void onServer_AutoSpecTricks(XDataEvent& event);
    void onServer_UpdatePSN(XDataEvent& event);
    void onServer_NotifyBetterEquip(XDataEvent& event);
    void onServer_91JiJinShouYu(XDataEvent& event);
    void onServer_showWindow(XDataEvent& event);
    void onServer_showEffect(XDataEvent& event);

    Entries iRequestQueue, iIdleJobs;
    Entries spare_;  // keeps its room from one run to the next
};

}  // namespace app
