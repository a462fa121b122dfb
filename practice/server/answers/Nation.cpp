/*
 * Runs the two nations: their offices, votes, treasury, salaries, logs and names. Each handler
 * finds the camp of the asking role with Camp::of, checks the role's rights, changes the camp and
 * then answers, so a refused request leaves the camp's offices and money as they were. Money goes
 * from donate into the treasury, from there through allot into what is due to each person, and
 * through fetch into that person's purse. Changes of office end with showDuties, and describe
 * sends the whole state for the nation's page.
 */
#include <algorithm>

#include "core/CsKeys.h"
#include "practice/server/Bag.h"
#include "practice/server/Camp.h"
#include "practice/server/Purse.h"

// What people do for their nation, and what its offices may.
namespace practice {

using core::CsKeys;

namespace {

constexpr int refused = 1;
constexpr int summonPrice = 5, decreePrice = 10;  // in tens
constexpr int mostOrders = 3;

// An id without a role gives an empty record instead of nothing, so lists keep their length and
// order and callers can set more fields on it.
Ref<Record> personRecord(World& world, const std::string& id) {
    const Role* role = world.find(id);
    if (!role) return makeRecord({});
    return makeRecord(
        {{"id", id}, {"na", role->name}, {"lv", role->level}, {"fct", role->faction}, {"sex", role->sex}});
}

Ref<List> armyOf(World& world, const Officer& officer) {
    auto army = make<List>();
    for (const std::string& soldier : officer.soldiers) army->add(personRecord(world, soldier));
    return army;
}

// Takes the officers from index from up to, but not including, to, cut off at the end of the
// vector. A from beyond the end gives an empty list. With three generals, describe puts the first
// two under "mjs" and the third under "ws".
Ref<List> officerList(World& world, const std::vector<Officer>& officers, size_t from = 0, size_t to = 100) {
    auto list = make<List>();
    for (size_t i = from; i < std::min(to, officers.size()); ++i) {
        Ref<Record> record = personRecord(world, officers[i].id);
        record->set("sols", armyOf(world, officers[i]));
        list->add(record);
    }
    return list;
}

void describe(World& world, Session& session, const Role& role) {
    // The camp is not const because looking up due below adds a zero entry for a role that has
    // nothing due.
    Camp& camp = Camp::of(world, role);
    // The id is kept as text, and Value turns it into the number that is sent.
    auto nation = makeRecord({{"id", Value(camp.id).integer()},
                              {"na", camp.name},
                              {"fcc", camp.muted},
                              {"mfcc", mostOrders},
                              {"capc", camp.imprisoned},
                              {"mcapc", mostOrders},
                              {"szjc", summonPrice},
                              {"sszc", decreePrice},
                              {"mny", camp.treasury},
                              {"imc", camp.votes.size()},
                              {"my_mny", camp.due[role.id]},
                              {"js", officerList(world, camp.ministers, 0, 1)},
                              {"mjs", officerList(world, camp.generals, 0, 2)},
                              {"ws", officerList(world, camp.generals, 2)},
                              {"prms", officerList(world, camp.ministers)},
                              {"gens", officerList(world, camp.generals)},
                              {"sols", armyOf(world, camp.king)}});
    // Without a role for the king's id, as with an empty throne, these fields are left out
    // altogether. The queen and the captives below are treated the same way.
    if (const Role* king = world.find(camp.king.id))
        for (const auto& [key, value] : {std::pair<const char*, Value>("kid", king->id),
                                         {"kna", king->name},
                                         {"klv", king->level},
                                         {"kfct", king->faction},
                                         {"ksex", king->sex}})
            nation->set(key, value);
    if (const Role* queen = world.find(camp.queen)) {
        nation->set("qun", queen->id);
        nation->set("qna", queen->name);
    }
    if (!camp.captives.empty()) {
        auto captives = make<List>();
        for (const std::string& one : camp.captives) captives->add(personRecord(world, one));
        nation->set("capls", captives);
    }
    session.sendJson(CsKeys::ACMD_NATION_INFO, nation);
}

void sendLogs(World& world, Session& session, Role& role, Packet& request) {
    const std::vector<std::string>& logs = Camp::of(world, role).logs;
    // Declarators in one statement run from left to right, so from is the first byte and most the
    // second. As arguments of one call their order would not be certain.
    const size_t from = request.readUnsignedByte(), most = request.readUnsignedByte();
    auto page = make<List>();
    // The sum is cut to the size of the log: from 20 with most 20 and 30 entries gives entries 20
    // to 29. The total goes along so that the reader knows how far the pages reach.
    for (size_t i = from; i < std::min(from + most, logs.size()); ++i) page->add(logs[i]);
    session.sendJson(CsKeys::ACMD_NATION_LOGS, makeRecord({{"logs", page}, {"total", logs.size()}, {"from", from}}));
}

bool isKing(Camp& camp, const Role& role) { return camp.king.id == role.id; }

// By its kind; what is wrong with it, or nothing.
std::string giveOffice(Camp& camp, const Role& giver, int kind, const std::string& id) {
    // These are the numbers in the request: soldier 1, general 2, minister 3, king 4. In appoint 2
    // also stands for the queen, and a name that is found there decides for her before this
    // function is reached.
    enum { soldier = 1, general, minister, king };
    Officer* officer = camp.officer(giver.id);
    if (!officer) return "你没有可以任命的官职";
    // The king passes for each kind. A minister may also name generals, and whoever holds an
    // office may name soldiers for himself.
    if (kind != soldier && !isKing(camp, giver) &&
        (kind != general || !std::ranges::count(camp.ministers, giver.id, &Officer::id)))
        return "你的官职不够高，请帝君来任命";
    if (id == giver.id) return "不能任命自己，请选择别人";
    if (kind == general && camp.generals.size() >= Camp::mostGenerals) return "将军已满，请先罢免一位";
    if (kind == minister && camp.ministers.size() >= Camp::mostMinisters) return "大臣已满，请先罢免一位";
    // Takes away the person's former post, so that nobody holds two. It comes after all the
    // checks, because a refusal must not cost anybody a post.
    camp.dismiss(id);
    // Looks the giver up again instead of using the pointer from above, since dismiss may have
    // moved the officers in their vectors.
    if (kind == soldier) camp.officer(giver.id)->soldiers.push_back(id);
    if (kind == general) camp.generals.push_back({id});
    if (kind == minister) camp.ministers.push_back({id});
    // Replaces the id alone, so the king's soldiers stay with the throne. The giver is the king
    // himself here, and so hands over his own place.
    if (kind == king) camp.king.id = id;
    return {};
}

// The king's tools name his queen, the nation's page gives an id.
void appoint(World& world, Session& session, Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_NATION_APPOINT, queen = 2;
    Camp& camp = Camp::of(world, role);
    const int kind = request.readByte();
    const std::string who = request.readString();
    // With kind 2, who is first tried as a name. If no role bears it, it is taken as an id and the
    // request becomes the appointment of a general.
    const Role* byName = kind == queen ? world.findByName(who) : nullptr;
    const Role* person = byName ? byName : world.find(who);
    if (!person || !camp.has(*person)) return session.result(command, refused, "本阵营没有这个人，请检查名字");
    if (byName) {
        if (!isKing(camp, role)) return session.result(command, refused, "只有帝君可以册封帝后");
        if (person->id == role.id) return session.result(command, refused, "不能册封自己，请选择别人");
        // A queen has to be recalled before another is named; she is not replaced silently.
        if (!camp.queen.empty()) return session.result(command, refused, "请先罢免现在的帝后");
        camp.dismiss(person->id);
        camp.queen = person->id;
    } else if (const std::string fault = giveOffice(camp, role, kind, person->id); !fault.empty()) {
        return session.result(command, refused, fault);
    }
    camp.log(role.name + (byName ? "册封了" : "任命了") + person->name);
    camp.showDuties();
    session.result(command, 0, byName ? "册封成功" : "任命成功");
}

void recall(World& world, Session& session, Role& role, Packet& request) {
    Camp& camp = Camp::of(world, role);
    const Role* person = world.find(request.readString());
    const Officer* own = camp.officer(role.id);
    // The order of the tests guards the pointers: person and own may both be null, for an unknown
    // id and for a role without office.
    const bool serves = person && own && std::ranges::count(own->soldiers, person->id);
    // The king may recall others but not himself, for which there is resign. Any other officer
    // reaches just the soldiers on his own list.
    if (!person || person->id == role.id || (!isKing(camp, role) && !serves))
        return session.result(CsKeys::QCMD_NATION_RECALL, refused, "你不能罢免他，请帝君来罢免");
    camp.dismiss(person->id);
    camp.log(role.name + "罢免了" + person->name);
    camp.showDuties();
    session.result(CsKeys::QCMD_NATION_RECALL, 0, "罢免成功");
}

void resign(World& world, Session& session, Role& role, Packet&) {
    Camp& camp = Camp::of(world, role);
    camp.dismiss(role.id);
    camp.log(role.name + "辞去了官职");
    camp.showDuties();
    session.result(CsKeys::QCMD_NATION_RESIGN, 0, "你已辞去官职");
}

void impeach(World& world, Session& session, Role& role, Packet&) {
    constexpr int command = CsKeys::QCMD_NATION_IMPEACH;
    Camp& camp = Camp::of(world, role);
    if (isKing(camp, role)) return session.result(command, refused, "不能弹劾自己，可以辞去官职");
    // Each role has one vote, kept by its id; describe sends how many there are.
    if (std::ranges::count(camp.votes, role.id)) return session.result(command, refused, "你已经赞成过了，请等其他人");
    camp.votes.push_back(role.id);
    session.result(command, 0, "你赞成弹劾帝君");
}

void donate(World& world, Session& session, Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_NATION_DONATE;
    const double amount = request.readLong();
    // Must come before pay, since a negative amount would draw money out of the treasury.
    if (amount <= 0) return session.result(command, refused, "请输入银两的数量");
    if (!pay(session, role, command, Currency::money, amount)) return;
    Camp& camp = Camp::of(world, role);
    camp.treasury += amount;
    camp.log(role.name + "捐赠了" + Value(amount).str() + "银两");
    session.result(command, 0, "捐赠成功");
}

void allot(World& world, Session& session, Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_NATION_ALLOT;
    Camp& camp = Camp::of(world, role);
    const std::string target = request.readString();
    const double amount = request.readLong();
    std::vector<std::string> receivers;
    // Gathers who is to be paid. "sb" means the soldiers of all officers, "zx" the ministers, "jj"
    // the generals, and anything else is tried as the id of a single role.
    for (Officer* officer : camp.officers())
        if (target == "sb") receivers.insert(receivers.end(), officer->soldiers.begin(), officer->soldiers.end());
    for (const auto& [group, officers] : {std::pair("zx", &camp.ministers), {"jj", &camp.generals}})
        if (target == group) std::ranges::transform(*officers, std::back_inserter(receivers), &Officer::id);
    if (world.find(target)) receivers = {target};
    // The checks can wait until here because up to now just local variables have changed.
    if (!isKing(camp, role)) return session.result(command, refused, "只有帝君可以发放俸禄");
    if (amount <= 0) return session.result(command, refused, "请输入银两的数量");
    if (receivers.empty()) return session.result(command, refused, "没有可以领取的人，请先任命");
    // The amount is for each receiver, so five people at 200 need 1000. Refusing the whole sum at
    // once keeps the treasury from going below zero and pays nobody halfway.
    if (amount * receivers.size() > camp.treasury) return session.result(command, refused, "国库不足，请先捐赠");
    // The money leaves the treasury now and waits in due until each person fetches it, so it
    // cannot be allotted twice. Several allotments add up.
    camp.treasury -= amount * receivers.size();
    for (const std::string& one : receivers) camp.due[one] += amount;
    session.result(command, 0, "发放成功");
}

void fetch(World& world, Session& session, Role& role, Packet&) {
    // Must stay a reference, because the exchange below has to clear the stored amount and not a
    // copy.
    double& due = Camp::of(world, role).due[role.id];
    if (due <= 0) return session.result(CsKeys::QCMD_NATION_FETCH_PRIZE, refused, "现在没有可以领取的俸禄");
    // The exchange sets the amount to zero before receiveMoney runs, so the same salary is not
    // paid out again.
    receiveMoney(session, role, static_cast<int>(std::exchange(due, 0)));
    session.result(CsKeys::QCMD_NATION_FETCH_PRIZE, 0, "领取成功");
}

void rename(World& world, Session& session, Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_NATION_RENAME;
    Camp& camp = Camp::of(world, role);
    const std::string name = request.readString();
    if (!isKing(camp, role)) return session.result(command, refused, "只有帝君可以更改国名");
    if (name.empty()) return session.result(command, refused, "请输入新的国名");
    camp.name = name;
    session.result(command, 0, "国名更改成功");
}

void select(World& world, Session& session, Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_NATION_SELECT;
    // "0" chooses camp 1, and any other text, even an empty one, chooses camp 2.
    const std::string nation = request.readString() == "0" ? "1" : "2";
    if (Camp::of(world, role).id == nation) return session.result(command, refused, "你已经属于这里，请选择另一个");
    // Officers must resign first, so that no camp is led by somebody who belongs to the other.
    if (role.duty) return session.result(command, refused, "你有官职在身，请先辞官");
    // Has to come before role.nation changes, because Camp::of goes by the role's nation. Here it
    // still gives the old camp, and in the result below already the new one, whose name is shown.
    Camp::of(world, role).dismiss(role.id);
    role.nation = nation;
    session.result(command, 0, "你加入了" + Camp::of(world, role).name);
    // The first things depend on the role as it is now, so they are sent again after the change.
    session.sendJson(CsKeys::ACMD_THINGS, world.firstThings(role));
}

}  // namespace

static Answers nation([](World& world) {
    // Must come first, as the handlers rely on the camps being there.
    Camp::found(world);
    world.on(CsKeys::QCMD_NATION_INFO,
             [&world](Session& session, Role& role, Packet&) { describe(world, session, role); });
    using Act = void (*)(World&, Session&, Role&, Packet&);
    // These handlers share one signature, so a table can bind them. describe stands apart because
    // it takes no request.
    for (const auto& [command, act] :
         std::initializer_list<std::pair<int, Act>>{{CsKeys::QCMD_NATION_LOGS, sendLogs},
                                                    {CsKeys::QCMD_NATION_APPOINT, appoint},
                                                    {CsKeys::QCMD_NATION_RECALL, recall},
                                                    {CsKeys::QCMD_NATION_RESIGN, resign},
                                                    {CsKeys::QCMD_NATION_IMPEACH, impeach},
                                                    {CsKeys::QCMD_NATION_DONATE, donate},
                                                    {CsKeys::QCMD_NATION_ALLOT, allot},
                                                    {CsKeys::QCMD_NATION_FETCH_PRIZE, fetch},
                                                    {CsKeys::QCMD_NATION_RENAME, rename},
                                                    {CsKeys::QCMD_NATION_SELECT, select}})
        world.on(command, [&world, act = act](Session& session, Role& role, Packet& request) {
            act(world, session, role, request);
        });
});

}  // namespace practice
