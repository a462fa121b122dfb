#pragma once
#include <vector>

#include "core/XDataEvent.h"
#include "core/ports/MainHandlerPort.h"
#include "stage/base/Single.h"

namespace app {

using namespace stage;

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
    // Offers the command in a result's `do_cmd`, and empties its `msg`.
    void showCommandBuyWindow(Record& result);

private:
    friend class Single<MainHandler>;
    MainHandler() = default;

    struct Entry {
        Update update;
        Arguments arguments;
    };
    std::vector<Entry> iRequestQueue, iIdleJobs;
};

}  // namespace app
