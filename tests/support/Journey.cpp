#include "support/Journey.h"

#include <algorithm>

#include "core/Amf3Reader.h"
#include "core/Defs.h"
#include "core/Extentions.h"
#include "core/GameLine.h"
#include "game/world/AirResLocation.h"
#include "game/world/AnimationManager.h"
#include "game/world/DownloadManager.h"
#include "game/zip/Zlib.h"
#include "stage/files/Files.h"

namespace test {

using namespace stage;
using core::CsKeys;

// Leads the player from scene to scene.
struct Journey::Guide : Object {
    void onThings(core::XDataEvent& event) {
        Ref<Record> things = event.data.record();
        if (things->flag("first"))
            mv::World::inst().enterScene2(things);
        else
            mv::World::inst().addThings(things);
    }
};

namespace {

void readTables() {
    files::setFolders(built(), built() + "/practice/documents");
    auto location = make<game::AirResLocation>();
    location->setBoundedPath("app:/res");
    game::DownloadManager::inst().setResLocation(location);
    game::AnimationManager::inst().setContentHandler(&core::Extentions::AniContentHandler);
    constexpr size_t largest = 1 << 24;
    for (const char* file : {"config.o", "defs.o"})
        core::Defs::addAll(
            *core::Amf3Reader::read(game::inflated(files::read(built() + "/res/data/" + file), largest)).record());
    core::Defs::init();
}

}  // namespace

Journey::Journey(int width, int height) : Play({"common", "ui_common"}, width, height) {
    readTables();
    game->addAt(&world(), 0);
    world().create();
    world().resize(width, height);
    auto guide = make<Guide>();
    guide_ = guide;
    core::GameLine::inst().client().addACmdListener(CsKeys::ACMD_THINGS, {guide.get(), &Guide::onThings});
    visit("s1");
}

void Journey::visit(const std::string& scene) {
    session().sendJson(CsKeys::ACMD_THINGS, servers->firstThings(role(), scene));
    until([this] { return world().loadingScene(); });
    arrive();
}

void Journey::arrive() {
    if (!until([this] { return world().sceneReady; })) throw Error("the scene did not load");
}

void Journey::enter(const std::string& scene, const Ref<Record>& things) {
    const Value first = servers->firstThings(role(), scene);
    Ref<Record> message = makeRecord({{"eid", scene}, {"first", 1}});
    auto me = makeRecord({{"id", role().id}, {"name", role().name}, {"ind", 1}, {"faction", 1}, {"sex", 1}});
    me->set("self", 1);
    me->set("lvl", 1);
    me->set("pos_x", first["us"][0]["x"]);
    me->set("pos_y", first["us"][0]["y"]);
    if (things)
        for (const Record::Entry& entry : *things) message->set(entry.key, entry.value);
    auto users = makeList({me});
    if (const List* others = message->list("us"))
        for (const Value& other : *others) users->add(other);
    message->set("us", users);
    world().enterScene2(message);
    arrive();
}

int Journey::heard(int command) {
    int count = 0;
    for (const auto& line : servers->lines) count += int(std::count(line->heard.begin(), line->heard.end(), command));
    return count;
}

}  // namespace test
