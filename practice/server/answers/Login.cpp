#include "core/CsKeys.h"
#include "practice/server/World.h"
#include "stage/loop/Clock.h"

// From the login key to the first scene.
namespace practice {

using core::CsKeys;

namespace {
constexpr int clientVersion = 256;
constexpr size_t mostRoles = 4;
constexpr int refused = 1;
}  // namespace

Value World::roleList() const {
    auto list = make<List>();
    for (size_t i = 0; i < roles.size(); ++i) {
        const Role& role = roles[i];
        auto entry = make<Record>(std::initializer_list<std::pair<std::string_view, Value>>{
            {"id", role.id}, {"na", role.name}, {"fc", role.faction}, {"se", role.sex}, {"lv", role.level}, {"rt", i}});
        if (role.online) entry->set("inline", 1);
        list->add(entry);
    }
    auto nations = make<List>();
    for (auto [id, name] : {std::pair("n1", "云泽国"), {"n2", "赤霄国"}})
        nations->add(make<Record>(std::initializer_list<std::pair<std::string_view, Value>>{{"id", id}, {"na", name}}));
    return make<Record>(std::initializer_list<std::pair<std::string_view, Value>>{{"rs", list}, {"ns", nations}});
}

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
    session.send(CsKeys::ACMD_REDIRECT, body);
}

void World::answerLogin() {
    entry->on(CsKeys::QCMD_WELCOME, [this](Session& session, Packet& request) {
        int version = request.readUnsignedShort();
        if (version != clientVersion || request.readString() != loginKey)
            return session.result(CsKeys::QCMD_WELCOME, refused);
        session.entered = true;
        session.sendJson(CsKeys::ACMD_ROLES, roleList());
    });
    entry->on(CsKeys::QCMD_CREATE_ROLE, [this](Session& session, Packet& request) {
        Role role;
        role.faction = request.readUnsignedByte();
        role.sex = request.readUnsignedByte();
        role.nation = request.readString();
        role.name = request.readString();
        bool taken = role.name.empty();
        for (const Role& other : roles) taken |= other.name == role.name;
        if (taken) return session.result(CsKeys::QCMD_CREATE_ROLE, refused, "这个名字不能使用");
        if (roles.size() >= mostRoles) return session.result(CsKeys::QCMD_CREATE_ROLE, refused, "角色已满");
        role.id = "u" + std::to_string(1000 + roles.size());
        roles.push_back(role);
        session.result(CsKeys::QCMD_CREATE_ROLE, 0);
    });
    entry->on(CsKeys::QCMD_REMOVE_ROLE, [this](Session& session, Packet& request) {
        std::string id = request.readString();
        size_t removed = std::erase_if(roles, [&](const Role& role) { return role.id == id; });
        session.result(CsKeys::QCMD_REMOVE_ROLE, removed ? 0 : refused, removed ? "" : "没有这个角色");
    });
    entry->on(CsKeys::QCMD_LOGIN, [this](Session& session, Packet& request) {
        std::string id = request.readString();
        if (!session.entered || !find(id)) return session.result(CsKeys::QCMD_LOGIN, refused, "没有这个角色");
        redirect(session, id, 0);
    });

    for (const Ref<GameServer>& line : lines) {
        line->on(CsKeys::QCMD_ENTER, [this](Session& session, Packet& request) {
            std::string id = request.readString(), server = request.readString();
            request.readInt();
            if (!find(id) || request.readString() != "ticket-" + id)
                return session.result(CsKeys::QCMD_WELCOME, refused, "登录已失效");
            session.role = id;
            session.sendJson(CsKeys::ACMD_ROLES, roleList());
        });
        line->on(CsKeys::QCMD_LOGIN, [this](Session& session, Packet& request) {
            std::string id = request.readString();
            // On the first login of a run the client knows no character yet.
            Role* role = find(session.role);
            if (!role || (!id.empty() && id != session.role))
                return session.result(CsKeys::QCMD_LOGIN, refused, "没有这个角色");
            role->online = true;
            session.entered = true;
            session.sendJson(CsKeys::ACMD_THINGS, firstThings(*role));
        });
        line->on(CsKeys::QCMD_ACTIVE, [](Session& session, Packet&) { session.send(CsKeys::ACMD_ACTIVE); });
    }
}

}  // namespace practice
