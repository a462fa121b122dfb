#include "app/MainHandler.h"

namespace app {

void MainHandler::init() {}
void MainHandler::clearQueue() {}
void MainHandler::queueUpdate(Update, Arguments) {}
void MainHandler::queueIdleJob(Update, Arguments) {}
void MainHandler::showCommandBuyWindow(Record&) {}

}  // namespace app
