/*
 * Leads a client from the login key through the queue and the choice of a role to a line, where
 * the first scene is sent. The entry server reads account and area from the key, lets the session
 * wait, and then answers a login with a redirect that carries a ticket. The line expects that
 * ticket back, remembers the role in the session and marks it online at the second login. A change
 * of camp uses the same redirect to move a player between two lines.
 */
#include <algorithm>

#include "core/CsKeys.h"
#include "game/Timers.h"
#include "partner/Secrets.h"
#include "practice/server/Messages.h"
#include "practice/server/World.h"
#include "stage/loop/Clock.h"

// From the login key to the first scene.
namespace practice {

using core::CsKeys;

namespace {
constexpr int clientVersion = 256;
constexpr int mostRoles = 4;
constexpr int refused = 1;
}  // namespace

// Leaves out what is usual: the home area and the account "player". Area "a2" and account "mei"
// give the login key followed by "/a2 mei". readKey takes it apart again, so both have to change
// together.
std::string World::keyOf(const std::string& account, const std::string& area) {
    return loginKey + (area == homeArea ? "" : "/" + area) + (account == "player" ? "" : " " + account);
}

// False for a key that this server has not given.
static bool readKey(Session& session, const std::string& key) {
    constexpr std::string_view first = World::loginKey;
    if (!key.starts_with(first)) return false;
    // The first space ends the area, so an area can't contain one while an account can. Without a
    // space the end of the key is taken, which makes the account "player". The area still has its
    // slash in front, which is cut off below.
    const size_t space = std::min(key.find(' '), key.size());
    const std::string area = key.substr(first.size(), space - first.size());
    session.area = area.empty() ? homeArea : area.substr(1);
    session.account = space == key.size() ? "player" : key.substr(space + 1);
    return true;
}

// Lists only the roles that fit both account and area. "rt" is the place in this list, counted
// from 0, as it is read before the entry is added.
Value World::roleList(const std::string& account, const std::string& area) const {
    auto list = make<List>();
    for (const Role& role : roles) {
        if (role.account != account || role.area != area) continue;
        auto entry = makeRecord({{"id", role.id},
                                 {"na", role.name},
                                 {"fc", role.faction},
                                 {"se", role.sex},
                                 {"lv", role.level},
                                 {"rt", list->size()},
                                 {"vt", role.lastLogin}});
        // These two flags are present only when they apply; otherwise the key is missing rather
        // than 0.
        if (role.online) entry->set("inline", 1);
        if (!role.password.empty()) entry->set("locked", 1);
        list->add(entry);
    }
    auto nations = make<List>();
    for (auto [id, name] : {std::pair("1", "魔界"), {"2", "仙界"}})
        nations->add(makeRecord({{"id", id}, {"na", name}}));
    return makeRecord({{"rs", list}, {"ns", nations}});
}

// `line` is an index into `lines` and decides the port. The ticket written here has the form that
// the line compares with on QCMD_ENTER.
void World::redirect(Session& session, const std::string& role, size_t line) {
    Packet body;
    body.writeString("127.0.0.1");
    body.writeString("unused.invalid");
    body.writeShort(lines[line]->port());
    body.writeString(role);
    body.writeString("m1");
    body.writeInt(static_cast<int32_t>(Clock::running()));
    body.writeString("ticket-" + role);
    body.writeString("");
    // Marks a session that was sent elsewhere by the server itself, so that endOtherLines neither
    // alerts nor closes it when the role arrives on its new line.
    session.redirected = true;
    session.send(CsKeys::ACMD_REDIRECT, body);
}

// One leaves the queue each second, as long as the player waits.
static void letWait(World& world, Session& session) {
    // Only the end of the queue sets `entered`, and the entry's login insists on it.
    if (world.queue <= 0) {
        session.entered = true;
        return session.sendJson(CsKeys::ACMD_ROLES, world.roleList(session.account, session.area));
    }
    constexpr int second = 24, playersAMinute = 60;
    Packet place;
    place.writeInt(world.queue);
    // The count goes down after it was written and divided, so both numbers belong to the same
    // place: 130 is sent as place 130 and 2 minutes. The queue belongs to the world, so each
    // waiting session shortens it for all.
    place.writeInt(world.queue-- / playersAMinute);
    session.send(CsKeys::ACMD_ENTER_QUEUE_INFO, place);
    // Each step books the next one, and a closed session books none.
    game::Timers::inst().add(second, 1, {&session, "queue", [&world, &session] {
                                             if (session.open()) letWait(world, session);
                                         }});
}

// Both bounds of the choice count, hence the size less one. The list mustn't be empty.
static std::string anyOf(std::initializer_list<const char*> names) {
    return names.begin()[Chance::between(0, int(names.size()) - 1)];
}

// A role without a password opens with whatever key is sent. Otherwise the key is a hash over the
// hashed id and password together with the login key, so it differs between accounts and areas.
static bool isUnlocked(const Role& role, const std::string& key) {
    return role.password.empty() ||
           key == partner::md5(partner::md5(role.id + role.password) + World::keyOf(role.account, role.area));
}

static void answerEntry(World& world) {
    world.entry->on(CsKeys::QCMD_WELCOME, [&world](Session& session, Packet& request) {
        const int version = request.readUnsignedShort();
        // The version is tested first, and on a mismatch the key isn't even read. readKey also
        // fills in the session's account and area, which the role list needs.
        if (version != clientVersion || !readKey(session, request.readString()))
            return session.result(CsKeys::QCMD_WELCOME, refused);
        letWait(world, session);
    });
    world.entry->on(CsKeys::QCMD_GET_RANDOM_NAME, [](Session& session, Packet&) {
        // Drawn once, so the two suggested names share the family name.
        const std::string family = anyOf({"柳", "孟", "洛", "裴", "萧", "季", "殷", "慕容"});  // not those of the cast
        Packet names;
        names.writeByte(0);
        names.writeString(family + anyOf({"长风", "听雨", "不语", "知秋", "望舒", "若水"}));
        names.writeString(family + anyOf({"青禾", "小满", "微云", "晚晴", "采薇", "若兰"}));
        session.send(CsKeys::ACMD_GET_RANDOM_NAME, names);
    });
    world.entry->on(CsKeys::QCMD_CREATE_ROLE, [&world](Session& session, Packet& request) {
        Role role{.account = session.account, .area = session.area};
        role.faction = request.readUnsignedByte();
        role.sex = request.readUnsignedByte();
        role.nation = request.readString();
        role.name = request.readString();
        // Tags in it would work in what the servers say of him, and "[GM]" in all that he says himself.
        const bool hasTag = role.name.find('[') != std::string::npos;
        if (role.name.empty() || hasTag || world.findByName(role.name))
            return session.result(CsKeys::QCMD_CREATE_ROLE, refused, "这个名字已被使用，请换一个");
        // Counted within this account and area, while the name above has to be free in the whole
        // world.
        const auto own = world.roleList(session.account, session.area)["rs"].list()->size();
        if (own >= mostRoles) return session.result(CsKeys::QCMD_CREATE_ROLE, refused, "角色已满");
        // Takes the lowest free number from 1000 up, so the number of a removed role can be given
        // again.
        int number = 1000;
        while (world.find("u" + std::to_string(number))) ++number;
        role.id = "u" + std::to_string(number);
        world.roles.push_back(role);
        session.result(CsKeys::QCMD_CREATE_ROLE, 0);
    });
    world.entry->on(CsKeys::QCMD_REMOVE_ROLE, [&world](Session& session, Packet& request) {
        std::string id = request.readString();
        // The account is part of the condition, so an id from another account removes nothing and
        // is answered as unknown.
        size_t removed = std::erase_if(
            world.roles, [&](const Role& role) { return role.id == id && role.account == session.account; });
        session.result(CsKeys::QCMD_REMOVE_ROLE, removed ? 0 : refused, removed ? "" : "没有这个角色");
    });
    world.entry->on(CsKeys::QCMD_LOGIN, [&world](Session& session, Packet& request) {
        std::string id = request.readString();
        const Role* role = world.find(id);
        // The role has to fit the account and area that came from the key, not just exist.
        if (!session.entered || !role || role->account != session.account || role->area != session.area)
            return session.result(CsKeys::QCMD_LOGIN, refused, "没有这个角色");
        if (!isUnlocked(*role, request.readString()))
            return session.result(CsKeys::QCMD_LOGIN, refused, "角色密码错误");
        world.redirect(session, id, 0);
    });
}

// Where the role has played until now there is nothing to say any more. Another client hears why its line ends.
static void endOtherLines(World& world, const Session& session) {
    for (const Ref<GameServer>& line : world.lines)
        for (const Ref<Session>& old : std::vector<Ref<Session>>(line->sessions())) {
            if (old.get() == &session || old->role != session.role) continue;
            old->entered = false;
            if (old->redirected) continue;
            old->send(CsKeys::ACMD_ALERT, alertMessage(Alert::announcement, "你的账号在别处登录了"));
            old->close();
        }
}

static void answerLines(World& world) {
    for (const Ref<GameServer>& line : world.lines) {
        line->on(CsKeys::QCMD_ENTER, [&world](Session& session, Packet& request) {
            std::string id = request.readString(), server = request.readString();
            // Read only to get past it: the ticket comes next in the packet.
            request.readInt();
            const Role* role = world.find(id);
            if (!role || request.readString() != "ticket-" + id)
                return session.result(CsKeys::QCMD_WELCOME, refused, "登录已失效");
            // The login below works with this role and not with the id that the client sends
            // there, so QCMD_ENTER has to come first.
            session.role = id;
            session.account = role->account;
            session.sendJson(CsKeys::ACMD_ROLES, world.roleList(role->account, role->area));
        });
        line->on(CsKeys::QCMD_LOGIN, [&world](Session& session, Packet& request) {
            std::string id = request.readString();
            // On the first login of a run the client knows no character yet.
            Role* role = world.find(session.role);
            if (!role || (!id.empty() && id != session.role))
                return session.result(CsKeys::QCMD_LOGIN, refused, "没有这个角色");
            // Earlier sessions of the role end before this one counts as entered, so that two
            // don't act for it at once.
            endOtherLines(world, session);
            role->online = true;
            // Clock::wall() counts milliseconds, and lastLogin is kept in seconds.
            role->lastLogin = int64_t(Clock::wall() / 1000);
            session.entered = true;
            session.sendJson(CsKeys::ACMD_THINGS, world.firstThings(*role));
        });
        line->on(CsKeys::QCMD_ACTIVE, [](Session& session, Packet&) { session.send(CsKeys::ACMD_ACTIVE); });
    }
}

// Each camp plays on a line of its own.
static void changeCamp(World& world, Session& session, Role& role, Packet& request) {
    // The byte in front of the camp isn't used, but reading it brings the camp next.
    request.readByte();
    const std::string camp = request.readString();
    if (role.state->str("camp") == camp)
        return session.result(CsKeys::QCMD_ACROSS_NATION, refused, "你已经在这个阵营了");
    role.state->set("camp", camp);
    // The player goes to the line he isn't on: from the first to the second, and from any other
    // back to the first.
    const bool onFirst = std::ranges::count(world.lines[0]->sessions(), Ref<Session>(&session)) > 0;
    // The result goes out before the redirect, while the client still listens on this line.
    session.result(CsKeys::QCMD_ACROSS_NATION, 0);
    world.redirect(session, role.id, onFirst ? 1 : 0);
}

// Camp changes are registered with the world and get a Role, while the entry and the lines have
// handlers of their own, because a session there may not have a role yet.
static Answers login([](World& world) {
    world.on(CsKeys::QCMD_ACROSS_NATION, changeCamp);
    answerEntry(world);
    answerLines(world);
});

}  // namespace practice
