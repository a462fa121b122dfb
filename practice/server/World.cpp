#include "practice/server/World.h"

#include "game/json/JSONrev.h"
#include "stage/files/Files.h"

namespace practice {

void World::onMade() {
    entry = make<GameServer>();
    for (int i = 0; i < 2; ++i) {
        lines.push_back(make<GameServer>());
        lines.back()->left = [this](Session& session) { left(session); };
    }
    for (auto install : Answers::all()) install(*this);
}

std::vector<void (*)(World&)>& Answers::all() {
    static std::vector<void (*)(World&)> files;
    return files;
}

void World::on(int command, Answer answer) {
    for (const Ref<GameServer>& line : lines)
        line->on(command, [this, answer](Session& session, Packet& request) {
            if (Role* role = session.entered ? find(session.role) : nullptr) answer(session, *role, request);
        });
}

// Who leaves is gone, unless another line has taken over. After a loss the role stays in the world.
void World::left(const Session& session) {
    Role* role = session.entered ? find(session.role) : nullptr;
    if (!role) return;
    role->online = false;
    for (const Ref<GameServer>& line : lines)
        for (const Ref<Session>& other : line->sessions()) role->online |= other->entered && other->role == role->id;
}

Role* World::find(const std::string& id) {
    for (Role& role : roles)
        if (role.id == id) return &role;
    return nullptr;
}

Role* World::findByName(const std::string& name) {
    for (Role& role : roles)
        if (role.name == name) return &role;
    return nullptr;
}

Value World::firstThings(const Role& role, const std::string& scene) const {
    std::string file = scenes_ + "/" + scene + ".json";
    Value places =
        scenes_.empty() || !files::exists(file) ? make<Record>() : game::JSONrev::decode(textOf(files::read(file)));
    auto user = makeRecord({{"id", role.id},
                            {"ind", 1},
                            {"x", places["arrive"][0].num(40)},
                            {"y", places["arrive"][1].num(40)},
                            {"na", role.name},
                            {"fc", role.faction},
                            {"sex", role.sex},
                            {"lv", role.level},
                            {"sf", 1}});
    auto things = makeRecord({{"eid", scene}, {"first", 1}, {"us", makeList({user})}});
    for (const char* kind : {"es", "ns"})
        if (places[kind].list()) things->set(kind, places[kind]);
    return things;
}

}  // namespace practice
