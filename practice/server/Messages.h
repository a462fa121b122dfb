#pragma once
#include <string>
#include <utility>
#include <vector>

#include "core/CsKeys.h"
#include "core/Packet.h"
#include "mv/ThingType.h"
#include "practice/server/Figures.h"
#include "practice/server/Role.h"

// How the servers write what happens in a scene.
namespace practice {

using core::Packet;

class Session;

// Records of the things message.
Ref<Record> userRecord(const Role& role, const Visitor& visitor);
Ref<Record> otherUserRecord(const Role& role, const Figure& figure, Gauge mana);
Ref<Record> visitorRecord(const Role& role, const Visitor& visitor);
// Who comes along with a player: his pet, his mount, his god.
struct CompanionKind {
    int type;          // the client's ThingType
    const char* name;  // of the definition table, and of the field in `state["out"]`
    int add, remove;   // messages
};
inline constexpr CompanionKind companionKinds[] = {
    {mv::PET, "pet", core::CsKeys::ACMD_ADD_PET, core::CsKeys::ACMD_REMOVE_PET},
    {mv::MOUNT, "mount", core::CsKeys::ACMD_ADD_MOUNT, core::CsKeys::ACMD_REMOVE_MOUNT},
    {mv::GOD, "god", core::CsKeys::ACMD_ADD_GOD, core::CsKeys::ACMD_REMOVE_GOD}};
// What the role has out, `state["out"]`: the definitions of its `pet`, its `mount` and its `god`.
Record& companionsOf(const Role& role);
void addCompanions(const Role& role, const Visitor& owner, Cell petPlace, List& pets, List& mounts, List& gods);

Packet addUserMessage(const Role& role, const Visitor& visitor);
Packet addMonsterMessage(const Monster& monster);
// Of a companion, which has the number of its owner; the kind is that of the client's ThingType. Nobody steers a
// borrowed mount.
Packet addCompanionMessage(int kind, const std::string& definition, const Role& role, const Visitor& owner,
                           bool borrowed = false);
// Without changes it hits nobody, and is only seen.
Packet attackMessage(const Figure& attacker, const Figure& target, const std::string& skill,
                     const std::vector<std::pair<int, int>>& changes);

// Where the client shows what the servers say by themselves: in the chat, in the band above, over one who fishes, in
// the band and for beginners in the chat, or as a scroll to read.
enum class Alert { chat = 0, announcement = 4, fishing = 5, news = 6, decree = 7 };
Packet alertMessage(Alert kind, const std::string& text);

void writePath(Packet& body, const std::vector<Cell>& cells);
std::vector<Cell> readPath(Packet& body);

// Somebody speaks: in a bubble over him, and in the chat under this name.
Packet speechMessage(const std::string& id, const std::string& name, const std::string& words);

}  // namespace practice
