#include "core/CsKeys.h"
#include "practice/server/World.h"

// Chat lines come back to whoever may read them, the sender included.
namespace practice {

using core::CsKeys;

namespace {
constexpr int privateLine = 0, refused = 1;
}

void World::answerChat() {
    auto answer = [this](Session& session, Packet& request) {
        int channel = request.readUnsignedByte();
        std::string target = request.readString(), text = request.readString();
        const Role* from = session.entered ? find(session.role) : nullptr;
        if (!from || text.empty()) return session.result(CsKeys::QCMD_CHAT_MSG, refused, "现在不能说话");

        // Some screens name the partner, others send the id.
        const Role* to = nullptr;
        if (channel == privateLine) {
            to = find(target);
            if (!to) to = findByName(target);
            if (!to) return session.result(CsKeys::QCMD_CHAT_MSG, refused, "没有这个人");
        }

        Packet line;
        line.writeByte(channel);
        line.writeString(from->id);
        line.writeString(from->name);
        if (to) {
            line.writeString(to->id);
            line.writeString(to->name);
        }
        line.writeString(text);
        for (const Ref<GameServer>& server : lines)
            for (const Ref<Session>& one : std::vector<Ref<Session>>(server->sessions()))
                if (one->entered && (!to || one->role == from->id || one->role == to->id))
                    one->send(CsKeys::ACMD_CHAT_MSG, line);
    };
    for (const Ref<GameServer>& line : lines) line->on(CsKeys::QCMD_CHAT_MSG, answer);
}

}  // namespace practice
