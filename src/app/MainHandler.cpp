/*
 * Collects world updates and applies them in the order they came. Once init has registered the
 * listeners and the timer, messages add entries to one of two queues, and frameScript empties
 * these through run. An update that throws is reported, and those after it still run.
 */
#include "app/MainHandler.h"

#include <cmath>

#include "core/GameLine.h"
#include "game/Timers.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "ui/main/TalkUI.h"

namespace app {

using core::CsKeys;

void MainHandler::init() {
    core::SocketClient& client = core::GameLine::inst().client();
    client.addACmdListener(CsKeys::ACMD_THINGS, {this, &MainHandler::onServer_Things});
    listenForNotices(client);
    listenForResults(client);
    game::Timers::inst().add(1, 0, {this, &MainHandler::frameScript});
}

// NAN is the fallback for what is no number, so a real 0 counts as told.
bool MainHandler::told(const Value& number) { return !std::isnan(number.num(NAN)); }

void MainHandler::clearQueue() {
    iRequestQueue.clear();
    iIdleJobs.clear();
}

void MainHandler::queueUpdate(Update update, Arguments arguments) {
    iRequestQueue.push_back({update, std::move(arguments)});
}

void MainHandler::queueIdleJob(Update update, Arguments arguments) {
    iIdleJobs.push_back({update, std::move(arguments)});
}

void MainHandler::frameScript() {
    if (iRequestQueue.empty() && iIdleJobs.empty()) return;
    if (!mv::World::inst().sceneReady) return;
    run(iRequestQueue);
    // Asked after the world updates have run, so one that sets the player moving or opens a
    // dialogue still holds the idle jobs back.
    if (!iIdleJobs.empty() && mv::Player::inst().idle() && !ui::TalkUI::inst().isShowing()) run(iIdleJobs);
}

namespace {
// Of an argument, what tells it in a report.
std::string brief(const MainHandler::Arguments& arguments, size_t index) {
    const Value& value = arguments[index];
    for (const char* id : {"rid", "id", "trg"})
        if (!value[id].isNothing()) return value[id].str();
    return value.str("null");
}
}  // namespace

// Entries that come meanwhile wait for the next tick.
void MainHandler::run(Entries& queue) {
    if (queue.empty()) return;
    // The loop walks a vector of its own, so an update may queue more or clear the queue without
    // disturbing it.
    Entries entries = std::exchange(queue, std::move(spare_));
    for (const Entry& entry : entries) {
        try {
            apply(entry.update, entry.arguments);
        } catch (const std::exception& error) {
            mv::World::inst().onError("mainQueue", std::to_string(entry.arguments.size() + 1) + "|" +
                                                       brief(entry.arguments, 0) + "|" + brief(entry.arguments, 1) +
                                                       "|" + error.what());
        }
    }
    // It must go back empty, since the next run hands it out as the live queue; clearing keeps its
    // capacity.
    entries.clear();
    spare_ = std::move(entries);
}

// The first one of a scene begins it at once, also while events are held; others add to it.
void MainHandler::onServer_Things(XDataEvent& event) {
    Ref<Record> things = event.data.record();
    if (!things) return;
    if (things->flag("first"))
        mv::World::inst().enterScene2(things);
    else
        queueUpdate(Update::AddThings, {things});
}

}  // namespace app
