#include <algorithm>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "practice/server/Bag.h"
#include "practice/server/World.h"

// What a lively world tells everybody or somebody, each in its place on the screen: the band, the chat, the box of
// notices.
namespace practice {

using core::CsKeys;
using core::Defs;
using game::UtilsStr;
using Deed = World::Deed;

namespace {

enum Kind { chat = 0, announcement = 4, news = 6 };
struct Notice {
    Kind kind;
    const char* text;
};
constexpr Notice notices[] = {
    {news, "跟着左边的任务走，不会迷路"},
    {announcement, "[color=#ffcc00]林青禾[/color]在云竹海击败了[color=#ff6633]白额虎王[/color]！"},
    {chat, "天色将晚，夜里莫要独自进竹林。"},
    {announcement, "药娘铺里，糖葫芦新鲜出锅！"},
    {news, "锁龙谷封印松动，多加小心！"},
};

void tellAll(World& world, const Notice& notice) {
    Packet body;
    body.writeByte(notice.kind);
    body.writeString(notice.text);
    for (const Role& role : world.roles)
        if (Session* session = world.sessionOf(role.id)) session->send(CsKeys::ACMD_ALERT, body);
}

void welcome(Session& session, Role& role) {
    if (role.state->flag("welcomed")) return;
    role.state->set("welcomed", true);
    constexpr const char* text = "村长在祠堂前等你。点左边的任务，就会自动带你过去。";
    session.sendJson(CsKeys::ACMD_TALK, makeRecord({{"ws", makeList({makeRecord({{"cmt", text}})})}}));
}

// A weapon like the one that he carries, but better.
void offerWeapon(Session& session, Role& role, const std::string& found) {
    const auto kindOf = [](const std::string& id) { return Defs::getString("item", id, "type"); };
    const auto isBetter = [&](const Value& worn) {
        const std::string id = UtilsStr::getIdFromRid(worn["rid"].view());
        return kindOf(id) == kindOf(found) && Defs::getInt("item", id, "at") < Defs::getInt("item", found, "at");
    };
    if (!kindOf(found).starts_with("bingqi") || std::ranges::none_of(wornBy(role), isBetter)) return;
    Packet item;
    for (const Value& owned : itemsOf(role))
        if (UtilsStr::getIdFromRid(owned["rid"].view()) == found) {
            item.writeString(owned["rid"].str());
            return session.send(CsKeys::ACMD_NOTIFY_BETTER_EQUIP, item);
        }
}

}  // namespace

static Answers tidings([](World& world) {
    world.beats.emplace_back([&world, beat = 0]() mutable {
        constexpr int first = 10, every = 90;
        if (world.land->lively && ++beat % every == first) tellAll(world, notices[beat / every % std::size(notices)]);
    });
    world.witnesses.emplace_back([&world](Session& session, Role& role, Deed deed, const std::string& what) {
        if (!world.land->lively) return;
        if (deed == Deed::arrives) welcome(session, role);
        if (deed == Deed::picks) offerWeapon(session, role, what);
    });
});

}  // namespace practice
