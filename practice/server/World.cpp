/*
 * Builds the practice servers and carries each game request from a line to the function registered
 * for it. A request is matched to the role that its session plays, answered, and then reported to
 * the witnesses unless it was refused. Sessions and roles are tied by the role's id and looked up
 * afresh each time. Registration reaches the lines that exist at that moment, so the lines are
 * made before the answers are installed.
 */
#include "practice/server/World.h"

#include <algorithm>

#include "core/CsKeys.h"
#include "game/update/ServerAddressInfo.h"
#include "mv/AttrCode.h"
#include "partner/ChannelSettings.h"
#include "practice/server/Land.h"
#include "practice/server/Later.h"
#include "practice/server/Start.h"

namespace practice {

void World::onMade() {
    land = make<Land>(*this, folder_);
    web = make<WebServer>(webPort_);
    // Beside a known port the others are known, too: whoever has lost his line finds servers that start again.
    int port = webPort_;
    const auto next = [&port] { return port ? ++port : 0; };
    entry = make<GameServer>(next());
    for (int i = 0; i < 2; ++i) {
        lines.push_back(make<GameServer>(next()));
        lines.back()->left = [this](Session& session) { left(session); };
    }
    // This comes last, because installers register at once on the web server and on what `lines`
    // holds by now.
    for (auto install : Answers::all()) install(*this);
}

void World::receiveClient(const std::string& webAddress) {
    game::ServerAddressInfo& servers = game::ServerAddressInfo::current();
    servers.login = webAddress + "/mobile/mLogin.do";
    servers.register_ = webAddress + "/mobile/mReg.do";
    servers.areaList = webAddress + "/mAreas.do";
    partner::channelSettings().record("hosts")->set("recharge", webAddress);
}

Words wordsIn(Packet& request) {
    Words words;
    while (request.bytesAvailable() > 0) words.push_back(request.readString());
    return words;
}

// The list is made on first use, so the static Answers objects of other files can add themselves
// in whatever order they are constructed.
std::vector<void (*)(World&)>& Answers::all() {
    static std::vector<void (*)(World&)> files;
    return files;
}

GameServer::Answer World::toPlayers(int command, Answer answer) {
    return [this, command, answer = std::move(answer)](Session& session, Packet& request) {
        Role* role = session.entered ? find(session.role) : nullptr;
        if (!role) return;
        const std::string id = role->id;
        // The flag outlives a request: without this reset, one refusal would also hide the next
        // successful request from the witnesses.
        session.refused = false;
        answer(session, *role, request);
        if (!session.refused) tell(id, Deed::does, core::CsKeys::QCMD_NAMES[command].text());
    };
}

void World::on(int command, Answer answer) {
    // Each line gets its own copy of the function. State that an answer keeps between requests
    // must therefore sit behind a shared pointer, not in a by-value capture.
    for (const Ref<GameServer>& line : lines) line->on(command, toPlayers(command, answer));
}

void World::on(int command, std::function<void(World&, Session&, Role&, Packet&)> answer) {
    on(command, [this, answer = std::move(answer)](Session& session, Role& role, Packet& request) {
        answer(*this, session, role, request);
    });
}

void World::on(int command, std::function<void(int command, Session&, Role&, Packet&)> answer) {
    on(command, [command, answer = std::move(answer)](Session& session, Role& role, Packet& request) {
        answer(command, session, role, request);
    });
}

void World::replace(int command, Answer answer) {
    for (const Ref<GameServer>& line : lines) line->replace(command, toPlayers(command, answer));
}

void World::on(int command, For whom, Answer answer) {
    // An empty range from the first to the last kind means that no family answers this command
    // yet. It must be asked before the insertion below, and a new kind in `For` has to lie between
    // `player` and `god`.
    const bool first = answersFor_.lower_bound({command, For::player}) == answersFor_.upper_bound({command, For::god});
    if (!answersFor_.try_emplace({command, whom}, std::move(answer)).second)
        throw Error("two families answer " + std::to_string(command) + " for the same");
    if (!first) return;
    on(command, [this, command](Session& session, Role& role, Packet& request) {
        // An empty request gives -1, which matches no family and so ends in the refusal below.
        const int named = request.bytesAvailable() > 0 ? request.bytes()[0] : -1;
        const auto found = answersFor_.find({command, static_cast<For>(named)});
        if (found == answersFor_.end()) return session.result(command, 1, "这里没有谁能这样做");
        found->second(session, role, request);
    });
}

// Who leaves is gone, unless another line has taken over. After a loss the role stays in the world.
void World::left(const Session& session) {
    Role* role = session.entered ? find(session.role) : nullptr;
    if (!role) return;
    // Assume offline, then look for another entered session of the same role. Somebody who came
    // back on the second line before the first one closed stays online and keeps his place in the
    // land.
    role->online = false;
    for (const Ref<GameServer>& line : lines)
        for (const Ref<Session>& other : line->sessions()) role->online |= other->entered && other->role == role->id;
    if (!role->online) land->leave(*role);
}

// Players' roles are searched before the people, and each role found passes through
// Start::complete first. The pointer leads into a deque: adding at either end leaves it valid,
// erasing may not.
Role* World::find(const std::string& id) {
    for (std::deque<Role>* all : {&roles, &people})
        for (Role& role : *all)
            if (role.id == id) {
                Start::complete(role);
                return &role;
            }
    return nullptr;
}

Role* World::findByName(const std::string& name) {
    for (const std::deque<Role>* all : {&roles, &people})
        for (const Role& role : *all)
            if (role.name == name) return find(role.id);
    // Going through find by id gives the role the same completion as there.
    return nullptr;
}

bool World::isPlayed(const Role& role) const {
    return std::ranges::any_of(roles, [&](const Role& one) { return one.id == role.id; });
}

bool World::send(const std::string& role, int command, const Packet& body) {
    const Ref<Session> session = sessionOf(role);
    if (session) session->send(command, body);
    return bool(session);
}

bool World::sendJson(const std::string& role, int command, const Value& body) {
    Packet packet;
    packet.writeJSON(body);
    return send(role, command, packet);
}

void World::talk(const std::string& role, const Value& conversation) {
    if (!sendJson(role, core::CsKeys::ACMD_TALK, conversation)) return;
    if (Visitor* visitor = land->visitor(role)) land->beginTalk(*visitor);
}

void World::soon(const std::string& id, std::function<void(Session&, Role&)> act) {
    constexpr double moment = 1500;
    // Holds neither the world nor the role alive: both, and the session, are looked up again when
    // the time comes, so a player who has changed lines meanwhile is reached on his new one.
    after(moment, [world = Weak<World>(this), id, act = std::move(act)] {
        const Ref<World> alive = world.get();
        const Ref<Session> session = alive ? alive->sessionOf(id) : nullptr;
        if (Role* role = session ? alive->find(id) : nullptr) act(*session, *role);
    });
}

void World::setTeam(Role& role, const std::string& team) {
    role.team = team;
    if (const Figure* figure = land->figureOf(role.id)) land->changeText(*figure, mv::TEXT_ATTR_TEAM, team);
}

void World::setDuty(Role& role, int duty) {
    role.duty = duty;
    if (const Figure* figure = land->figureOf(role.id)) land->change(*figure, {{mv::ATTR_NATION_DUTY, duty}});
}

Value World::firstThings(const Role& role, const std::string& scene) {
    const Visitor* visitor = land->visitor(role.id);
    const std::string target = !scene.empty() ? scene : visitor ? visitor->scene : "s1";
    const Value things = land->enter(role, target, scene.empty());
    for (const auto& view : views) view(role, *things.record());
    // Witnesses hear of the arrival before the caller has sent the returned message to the client.
    tell(role.id, Deed::arrives, target);
    return things;
}

Ref<Session> World::sessionOf(const std::string& role) {
    for (const Ref<GameServer>& line : lines)
        for (const Ref<Session>& session : line->sessions())
            if (session->entered && session->role == role) return session;
    return nullptr;
}

void World::tell(const std::string& id, Deed deed, const std::string& what) {
    const Ref<Session> session = sessionOf(id);
    Role* role = find(id);
    if (!session || !role) return;
    for (const auto& witness : witnesses) witness(*session, *role, deed, what);
}

}  // namespace practice
