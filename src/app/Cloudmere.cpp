#include "app/Cloudmere.h"

#include "stage/display/Stage.h"

namespace app {

void Cloudmere::onMade() {
    Game::onMade();
    listen(Event::ADDED_TO_STAGE, {this, &Cloudmere::onAdded});
}

// An installed app adds the root above itself and starts it by its own call.
void Cloudmere::onAdded() {
    if (shell()) return;
    stage()->setColor(0);
    stage()->listen(Event::RESIZE, {this, &Cloudmere::onResize});
}

void Cloudmere::onResize() {
    stage()->unlisten(Event::RESIZE, {this, &Cloudmere::onResize});
    init();
}

Value Cloudmere::get(const std::string& name) { return name == "partnerId" ? Value("oramo") : Game::get(name); }

}  // namespace app
