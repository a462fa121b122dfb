#include "practice/server/World.h"

#include "game/update/ServerAddressInfo.h"
#include "partner/ChannelSettings.h"
#include "practice/server/Land.h"

namespace practice {

void World::onMade() {
    land = make<Land>(*this, folder_);
    web = make<WebServer>(webPort_);
    entry = make<GameServer>();
    for (int i = 0; i < 2; ++i) {
        lines.push_back(make<GameServer>());
        lines.back()->left = [this](Session& session) { left(session); };
    }
    for (auto install : Answers::all()) install(*this);
}

void World::receiveClient() {
    game::ServerAddressInfo& servers = game::ServerAddressInfo::current();
    servers.login = web->address("/mobile/mLogin.do");
    servers.register_ = web->address("/mobile/mReg.do");
    servers.areaList = web->address("/mAreas.do");
    partner::channelSettings().record("hosts")->set("recharge", web->address());
}

Words wordsIn(Packet& request) {
    Words words;
    while (request.bytesAvailable() > 0) words.push_back(request.readString());
    return words;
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
    if (!role->online) land->leave(*role);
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

int World::numberOf(const Role& role) const {
    for (size_t i = 0; i < roles.size(); ++i)
        if (roles[i].id == role.id) return int(i) + 1;
    return 0;
}

Value World::firstThings(const Role& role, const std::string& scene) {
    const Visitor* visitor = land->visitor(role.id);
    const std::string target = !scene.empty() ? scene : visitor ? visitor->scene : "s1";
    const Value things = land->enter(role, target, scene.empty());
    tell(role.id, Deed::arrives, target);
    return things;
}

Session* World::sessionOf(const std::string& role) {
    for (const Ref<GameServer>& line : lines)
        for (const Ref<Session>& session : line->sessions())
            if (session->entered && session->role == role) return session.get();
    return nullptr;
}

void World::tell(const std::string& id, Deed deed, const std::string& what) {
    Session* session = sessionOf(id);
    Role* role = find(id);
    if (!session || !role) return;
    for (const auto& witness : witnesses) witness(*session, *role, deed, what);
}

}  // namespace practice
