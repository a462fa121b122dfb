/*
 * Keeps the arena's scores and what they buy, its boards and the way in and out, and gathers a
 * team for the valley. The scores live in one record for each role: a kill in the arena raises the
 * lowest, while exchange and prizes pay through spend. The expedition is a conversation of its
 * own: call asks the team, each confirm shortens the list of those awaited, and enter opens only
 * once that list is empty. One Expeditions object, shared by the handlers at the end, holds this
 * state by team.
 */
#include <algorithm>
#include <map>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "practice/server/Bag.h"
#include "practice/server/Company.h"
#include "practice/server/Purse.h"
#include "practice/server/Start.h"

// The arena between the servers with its scores, and the valley into which a team goes together.
namespace practice {

using core::CsKeys;
using core::Defs;

namespace {

constexpr int refused = 1;
constexpr const char* arenaScene = "s30";

// ---- scores, `state["arena"]`: "sc0" to "sc3", and `from`, the scene that the role came from

constexpr const char* scores[] = {"sc0", "sc1", "sc2", "sc3"};
// Has to equal the length of `scores`, since exchange uses it as the bound for indexes into that
// array.
constexpr int scoreCount = 4;

// Makes the first scores of a role: 2720 and 310 above level 10, zeros at level 10 and below.
const Start arena("arena", [](const Role& role) {
    constexpr int practised = 10;
    const bool fought = role.level > practised;
    return makeRecord({{"sc0", fought ? 2720 : 0}, {"sc1", fought ? 310 : 0}, {"sc2", 0}, {"sc3", 0}});
});

// Takes the price only if it is covered in full, so a score can't fall below zero here. On false
// the refusal has already been sent under `request`, and the caller only has to return.
bool spend(Session& session, const Role& role, int request, int score, int64_t price) {
    Record& all = arena.record(role);
    if (all.num(scores[score]) < double(price)) {
        session.result(request, refused, "积分不足，去擂台上赢一些吧");
        return false;
    }
    all.set(scores[score], all.num(scores[score]) - double(price));
    return true;
}

void listScores(Session& session, Role& role, Packet&) {
    auto answer = make<Record>();
    for (const char* score : scores) answer->set(score, arena.record(role).get(score));
    session.sendJson(CsKeys::ACMD_VIEW_IS_ARENA, answer);
}

// Ten of one are worth one of the next.
void exchange(Session& session, Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_IS_SCORE_EXCHANGE;
    const int wanted = request.readByte(), count = request.readInt(), paid = request.readByte();
    // Three tests bound both indexes: paid is at least 0, wanted is above it and below scoreCount.
    // readByte may give a negative number, hence the first one.
    if (paid < 0 || wanted <= paid || wanted >= scoreCount)
        return session.result(command, refused, "只能换成更高一级的积分");
    if (count <= 0) return session.result(command, refused, "请填写想换多少");
    // Each step up costs ten times as much: 5 points of "sc2" paid with "sc0" cost 5 * 10 * 10 =
    // 500. Three steps multiply the largest int by 1000, which needs the 64 bits.
    int64_t price = count;
    for (int i = paid; i < wanted; ++i) price *= 10;
    if (!spend(session, role, command, paid, price)) return;
    Record& all = arena.record(role);
    all.set(scores[wanted], all.num(scores[wanted]) + count);
    session.result(command, 0, "兑换成功");
}

// `score` is an index into `scores`, `price` is paid in that score, and `money` is paid on top of
// it.
struct Prize {
    int score;
    const char* item;
    int price, money;
};
constexpr Prize prizes[] = {{0, "i31", 20, 50},     {0, "i32", 20, 50},    {0, "i41", 120, 500},  {0, "i43", 120, 500},
                            {0, "i982", 300, 1000}, {0, "i601", 800, 800}, {1, "i42", 40, 1500},  {1, "i512", 40, 1500},
                            {1, "i1048", 60, 1000}, {1, "i604", 90, 2000}, {2, "i503", 15, 4000}, {2, "i513", 15, 4000},
                            {2, "i605", 30, 5000},  {3, "i504", 6, 9000},  {3, "i607", 10, 9000}};

// The client's score is only compared and not used as an index, so an unknown one gives an empty
// list.
void listPrizes(Session& session, Role&, Packet& request) {
    const int score = request.readByte();
    auto list = make<List>();
    for (const Prize& prize : prizes)
        if (prize.score == score)
            list->add(makeRecord({{"na", Defs::getString("item", prize.item, "name")},
                                  {"id", prize.item},
                                  {"pc", prize.price},
                                  {"mny", prize.money}}));
    session.sendJson(CsKeys::ACMD_DH_IS_ARENA_ITEMS, makeRecord({{"ls", list}}));
}

void takePrize(Session& session, Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_DH_ITEM_FROM_IS_ARENA;
    const int score = request.readByte();
    const std::string item = request.readString();
    // Score and item have to match together, as an item is sold only for its own score. The match
    // also proves that score is a valid index before spend uses it.
    const auto* prize =
        std::ranges::find_if(prizes, [&](const Prize& one) { return one.score == score && one.item == item; });
    if (prize == std::end(prizes)) return session.result(command, refused, "这件奖品换完了，看看别的吧");
    // Money is checked before the score is spent, so that nobody loses points and is then turned
    // away for lack of money.
    if (balanceOf(role, Currency::money) < prize->money) return session.result(command, refused, "银两不足");
    if (!spend(session, role, command, score, prize->price)) return;
    pay(session, role, command, Currency::money, prize->money);
    receive(session, role, item);
    session.result(command, 0, "换到了" + Defs::getString("item", item, "name"));
}

// ---- the board of each tier: people of the world, and the player among them

void listBoard(World& world, Session& session, Role& role, Packet& request) {
    // In the order of `scores`, because the place found here also picks the player's own score. An
    // unknown tier falls back to the first.
    constexpr const char* tiers[] = {"qt", "by", "hj", "zs"};
    constexpr int fighters = 25, best = 3000, apart = 40;
    const std::string tier = request.readString();
    const size_t start = request.readUnsignedByte(), most = request.readUnsignedByte();
    const auto found = std::ranges::find(tiers, tier);
    const int number = found == std::end(tiers) ? 0 : int(found - tiers);
    const int own = arena.record(role).integer(scores[number]);
    std::vector<std::pair<std::string, int>> all;
    // Each tier starts further along the people, at 0, 12, 25 and 37, so the last one needs at
    // least 62 of them. The shift divides by 8 for each tier: the best has 3000 in the first, 375
    // in the second and 5 in the last.
    for (int i = 0; i < fighters; ++i)
        all.emplace_back(world.people[size_t(i + number * fighters / 2)].name, (best - apart * i) >> (3 * number));
    // Stays 0 for a player without points, who isn't put on the board.
    int rank = 0;
    if (own > 0) {
        // The scores fall along the list, so the first one not above the player's marks his place,
        // ahead of equals. 2720 meets the eighth entry, 3000 - 7 * 40, and gives rank 8. The rank
        // is worked out before the insertion, which makes the iterators invalid. If all others are
        // higher, he is added at the end.
        const auto place = std::ranges::find_if(all, [&](const auto& one) { return one.second <= own; });
        rank = int(place - all.begin()) + 1;
        all.insert(place, {role.name, own});
    }
    auto entries = make<List>();
    // `start` counts from 0, and a page past the end stays empty. The size includes the player if
    // he was inserted.
    for (size_t i = start; i < std::min(start + most, all.size()); ++i)
        entries->add(makeList({"", all[i].first, "", "", "", all[i].second}));
    session.sendJson(CsKeys::ACMD_IS_ARENA_SORTBOARD_LIST,
                     makeRecord({{"ul", 5}, {"dl", 20}, {"pm", rank}, {"tl", all.size()}, {"at", 1}, {"es", entries}}));
}

// ---- in and out

void enterArena(World& world, Session& session, Role& role, Packet&) {
    const Visitor* visitor = world.land->visitor(role.id);
    if (!visitor || !visitor->alive())
        return session.result(CsKeys::QCMD_ENTER_IS_ARENA, refused, "你倒下了，先复活再上擂台");
    // Also protects "from": entering twice would store the arena as the place to go back to, and
    // leaving would lead into it again.
    if (visitor->scene == arenaScene) return session.result(CsKeys::QCMD_ENTER_IS_ARENA, refused, "你已经在擂台上了");
    arena.record(role).set("from", visitor->scene);
    session.result(CsKeys::QCMD_ENTER_IS_ARENA, 0);
    session.sendJson(CsKeys::ACMD_THINGS, world.firstThings(role, arenaScene));
}

void leaveArena(World& world, Session& session, Role& role, Packet&) {
    // Goes back to the scene stored on entering, or to "s1" if none was stored.
    session.sendJson(CsKeys::ACMD_THINGS, world.firstThings(role, arena.record(role).str("from", "s1")));
}

void reward(World& world, Role& role) {
    constexpr int won = 30;
    const Visitor* visitor = world.land->visitor(role.id);
    // The witness calls this for kills in whatever scene, so only those made in the arena may
    // pass.
    if (!visitor || visitor->scene != arenaScene) return;
    arena.record(role).set("sc0", arena.record(role).integer("sc0") + won);
    notify(world, role.id, "擂台得胜，铜积分+" + std::to_string(won));
}

// ---- a team goes into the valley

// All say that they are ready; he who asked is told last, and with that they go.
class Expeditions : public Object {
public:
    explicit Expeditions(World& world) : world_(world) {}

    // Starts an expedition for the host's team. A host without a team has no members and is
    // refused like one who is alone. The host has to be the Role kept by the world and not a copy,
    // since he is told from the others by his address.
    void call(Session& session, const Role& host) {
        const std::vector<Role*> team = members(host);
        if (team.size() < 2) return session.result(CsKeys::QCMD_TOUCH_NPC, refused, "谷里凶险，先找几个队友再来");
        // Replaces whatever the team had planned before, so confirmations for another host's call
        // are refused from now on.
        Expedition& expedition = all_[host.team] = {host.id};
        Packet query;
        for (const std::string& text :
             {std::string("锁龙谷"), host.name + "想和大家一起进入锁龙谷，准备好了吗？", host.id, host.name})
            query.writeString(text);
        // The host is awaited like everyone else, but the query already names him, so only the
        // others are added to it. All are listed before the first query goes out, so the list
        // can't run empty too early.
        for (const Role* member : team) {
            expedition.awaited.push_back(member->id);
            if (member == &host) continue;
            query.writeString(member->id);
            query.writeString(member->name);
        }
        session.result(CsKeys::QCMD_TOUCH_NPC, 0, "等大家准备好，就一起出发");
        for (const Role* member : team) {
            // Who can't be reached by a client is confirmed on his behalf. The member is looked up
            // again by id when the call runs, as he may be gone by then, and the captured Ref
            // keeps this object alive until then.
            if (world_.send(member->id, CsKeys::ACMD_FB_QUERY, query)) continue;
            world_.soon(host.id, [self = Ref<Expeditions>(this), id = member->id](Session&, Role&) {
                if (const Role* member = self->world_.find(id)) self->confirm(*member);
            });
        }
    }

    void confirm(Session& session, const Role& role, const std::string& host) {
        // The host has to match too, so that a late answer to an earlier call doesn't count for
        // the present one.
        const auto found = all_.find(role.team);
        if (found == all_.end() || found->second.host != host)
            return session.result(CsKeys::QCMD_FB_CONFIRM, refused, "队伍已经不去了");
        session.result(CsKeys::QCMD_FB_CONFIRM, 0, "准备好了");
        confirm(role);
    }

    // Works for each member separately: the asker gets the first things of the valley, and members
    // whom nobody plays are brought along. The expedition stays in the map, so that the others can
    // still enter by their own requests.
    void enter(Session& session, const Role& role) {
        const auto found = all_.find(role.team);
        if (found == all_.end() || !found->second.awaited.empty())
            return session.result(CsKeys::QCMD_FB_ENTER, refused, "还有队友没有准备好");
        session.result(CsKeys::QCMD_FB_ENTER, 0, "大家都到齐了，小心脚下");
        for (const Role* member : members(role))
            if (!world_.isPlayed(*member)) world_.land->bring(*member, valley);
        session.sendJson(CsKeys::ACMD_THINGS, world_.firstThings(role, valley));
    }

private:
    static constexpr const char* valley = "s16";
    struct Expedition {
        std::string host;
        std::vector<std::string> awaited = {};
    };

    // Gathers from the players' roles and from the world's people, the given role included. An
    // empty team name matches nobody, or all who have no team would form one.
    std::vector<Role*> members(const Role& role) {
        std::vector<Role*> team;
        for (std::deque<Role>* all : {&world_.roles, &world_.people})
            for (Role& one : *all)
                if (!role.team.empty() && one.team == role.team) team.push_back(&one);
        return team;
    }
    void confirm(const Role& role) {
        const auto found = all_.find(role.team);
        // Erasing nothing means that he has confirmed already or wasn't asked, so nobody is told
        // twice.
        if (found == all_.end() || std::erase(found->second.awaited, role.id) == 0) return;
        const Expedition& expedition = found->second;
        // With host h and members a and b: a confirms and is announced, h confirms and nothing is
        // sent, then b is announced and h after him. The host's id is thus the sign that all are
        // ready, even if he wasn't the last to confirm.
        if (role.id != expedition.host) tell(role, role.id);
        if (expedition.awaited.empty()) tell(role, expedition.host);
    }
    // The role given serves only to find the team; `ready` is the id that is announced to all of
    // it.
    void tell(const Role& team, const std::string& ready) {
        Packet message;
        message.writeString(ready);
        for (const Role* member : members(team)) world_.send(member->id, CsKeys::ACMD_FB_CONFIRM, message);
    }

    World& world_;
    std::map<std::string, Expedition> all_;  // by teams
};

}  // namespace

static Answers arenas([](World& world) {
    world.on(CsKeys::QCMD_VIEW_IS_ARENA, listScores);
    world.on(CsKeys::QCMD_IS_SCORE_EXCHANGE, exchange);
    world.on(CsKeys::QCMD_IS_ARENA_DH_ITEMS, listPrizes);
    world.on(CsKeys::QCMD_DH_ITEM_FROM_IS_ARENA, takePrize);
    world.on(CsKeys::QCMD_VIEW_IS_ARENA_SORTBOARD, listBoard);
    world.on(CsKeys::QCMD_ENTER_IS_ARENA, enterArena);
    world.on(CsKeys::QCMD_IS_BACK_AREA, leaveArena);
    world.witnesses.emplace_back([&world](Session&, Role& role, World::Deed deed, const std::string&) {
        if (deed == World::Deed::kills) reward(world, role);
    });

    // The handlers below each hold a Ref to this one object, so they share its map and keep it
    // alive as long as they are registered.
    const Ref<Expeditions> expeditions = make<Expeditions>(world);
    world.on(CsKeys::QCMD_FB_CONFIRM, [expeditions](Session& session, Role& role, Packet& request) {
        expeditions->confirm(session, role, request.readString());
    });
    world.on(CsKeys::QCMD_FB_ENTER,
             [expeditions](Session& session, Role& role, Packet&) { expeditions->enter(session, role); });
    world.operations["expedition"] = [expeditions](Session& session, Role& role, const Words&) {
        expeditions->call(session, role);
    };
    // Only a person whose rid starts with "r6@" offers the expedition, and operations already on
    // him are kept.
    world.offers.emplace_back([](Role&, Record& person) {
        if (!person.str("rid").starts_with("r6@")) return;
        if (!person.list("ops")) person.set("ops", make<List>());
        person.list("ops")->add(makeRecord({{"id", "expedition"}, {"name", "和队友同去锁龙谷"}}));
    });
});

}  // namespace practice
