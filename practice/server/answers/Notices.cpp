#include <algorithm>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "practice/server/Bag.h"
#include "practice/server/Later.h"
#include "practice/server/Messages.h"
#include "practice/server/Quests.h"

// What a lively world tells everybody or somebody, each in its place on the screen: the band, the chat, the box of
// notices.
namespace practice {

using core::CsKeys;
using core::Defs;
using game::UtilsStr;
using Deed = World::Deed;

namespace {

using enum Alert;
struct Notice {
    Alert kind;
    const char* text;
    int from = 0, to = 24;  // hours of the day
};
constexpr Notice notices[] = {
    {announcement, "药娘铺里，糖葫芦新鲜出锅！", 8, 20},
    {chat, "天色将晚，夜里莫要独自进竹林。", 17, 21},
    {news, "锁龙谷封印松动，多加小心！"},
    {announcement, "[color=#ffcc00]林青禾[/color]在云竹海击败了[color=#ff6633]白额虎王[/color]！"},
    {chat, "孙婆婆问：谁看见她的扫帚了？", 6, 20},
    {chat, "夜光溪的灯都亮了，桥上正好看鱼。", 19, 24},
    {announcement, "[color=#ffcc00]江念慈[/color]钓起了一条[color=#ff6633]大红鲤[/color]！"},
    {chat, "天快亮了，铁匠铺已经生了火。", 3, 6},
    {announcement, "[color=#ffcc00]苏不语[/color]的兵器冲到了[color=#ff6633]十星[/color]！"},
};

void tellAll(World& world, const Notice& notice) {
    for (const Role& role : world.roles)
        world.send(role.id, CsKeys::ACMD_ALERT, alertMessage(notice.kind, notice.text));
}

// The next one that fits the hour.
void tellNews(World& world, size_t& next) {
    const int now = Land::hour();
    for (size_t i = 0; i < std::size(notices); ++i) {
        const Notice& notice = notices[next++ % std::size(notices)];
        if (now >= notice.from && now < notice.to) return tellAll(world, notice);
    }
}

// The first words of the story, once the village is there to be seen. Who is with the chief by then needs none.
void welcome(World& world, Role& role) {
    if (role.level > 1 || role.state->flag("welcomed")) return;
    role.state->set("welcomed", true);
    constexpr double lookAround = 3000;
    constexpr const char* firstTalk = "t1";
    after(lookAround, [there = Weak<World>(&world), id = role.id] {
        const Ref<World> world = there.get();
        const Role* role = world ? world->find(id) : nullptr;
        if (!role || isOver(*role, firstTalk)) return;
        constexpr const char* text = "清溪村到了，路上全是鸡毛。村长沏好了茶在等你：点左边的任务，就会自动带你过去。";
        const Ref<Record> speech = makeRecord({{"rol", "-"}, {"cmt", text}});
        world->talk(id, makeRecord({{"tp", 1}, {"ws", makeList({speech})}}));
    });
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
    world.beats.emplace_back([&world, beat = 0, next = size_t{0}]() mutable {
        constexpr int first = 90, every = 240;
        if (world.land->lively && ++beat % every == first) tellNews(world, next);
    });
    world.witnesses.emplace_back([&world](Session& session, Role& role, Deed deed, const std::string& what) {
        if (!world.land->lively) return;
        if (deed == Deed::arrives) welcome(world, role);
        if (deed == Deed::picks) offerWeapon(session, role, what);
    });
});

}  // namespace practice
