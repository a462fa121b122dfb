/*
 * Brings the player into scenes of the practice world, either through the servers or with a
 * message put together here; both ways end in the same wait for a ready scene.
 */
#include "support/Journey.h"

#include <algorithm>

#include "core/GameLine.h"

namespace test {

using namespace stage;
using core::CsKeys;

void Journey::visit(const std::string& scene) {
    session().sendJson(CsKeys::ACMD_THINGS, servers->firstThings(role(), scene));
    // sceneReady may still hold from the scene before, so the loading must be seen first, or
    // arrive() could return at once.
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
    // The player comes first. The others are read from the message before the new list takes their
    // place under "us".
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
