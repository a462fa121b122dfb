#include "core/CsKeys.h"
#include "practice/server/World.h"

// Chat lines come back to whoever may read them, the sender included.
namespace practice {

using core::CsKeys;

namespace {
constexpr int privateLine = 0, refused = 1;
}

static void answer(World& world, Session& session, const Role& from, Packet& request) {
    int channel = request.readUnsignedByte();
    std::string target = request.readString(), text = request.readString();
    if (text.empty()) return session.result(CsKeys::QCMD_CHAT_MSG, refused, "现在不能说话");

    // Some screens name the partner, others send the id.
    const Role* to = nullptr;
    if (channel == privateLine) {
        to = world.find(target);
        if (!to) to = world.findByName(target);
        if (!to) return session.result(CsKeys::QCMD_CHAT_MSG, refused, "没有这个人");
    }

    Packet line;
    line.writeByte(channel);
    line.writeString(from.id);
    line.writeString(from.name);
    if (to) {
        line.writeString(to->id);
        line.writeString(to->name);
    }
    line.writeString(text);
    for (const Ref<GameServer>& server : world.lines)
        for (const Ref<Session>& one : std::vector<Ref<Session>>(server->sessions()))
            if (one->entered && (!to || one->role == from.id || one->role == to->id))
                one->send(CsKeys::ACMD_CHAT_MSG, line);
}

static Answers chat([](World& world) {
    world.on(CsKeys::QCMD_CHAT_MSG,
             [&world](Session& session, Role& role, Packet& request) { answer(world, session, role, request); });
});

}  // namespace practice
