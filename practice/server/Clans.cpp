/*
 * Keeps the clans of a world: makes the first ones from its people, ranks them, lets roles in and
 * out, and hands clan requests to plain functions. Membership is held twice, as the clan id of the
 * role and as an entry among the members, and admit and leave change both together. What is to
 * happen after a moment looks its clan up again by id and checks the conditions when it runs,
 * since the clan may be gone by then.
 */
#include "practice/server/Clans.h"

#include "core/CsKeys.h"
#include "practice/server/Company.h"

namespace practice {

// The pointer lasts only until somebody joins or leaves, as the members lie in a vector.
Clan::Member* Clan::member(const std::string& who) {
    const auto found = std::ranges::find(members, who, &Member::id);
    return found == members.end() ? nullptr : &*found;
}

std::string Clan::holder(int post) const {
    const auto found = std::ranges::find(members, post, &Member::post);
    return found == members.end() ? "" : found->id;
}

// The first people of the world are in the clan of the wanderer u1, four are free, the others lead clans by threes.
void Clans::onMade() {
    constexpr size_t ours = 14, free = 4, size = 3, openOnes = 10;
    constexpr const char* first[] = {"听雪", "凌霄", "碧落", "沧浪", "长歌", "青崖",
                                     "明月", "归云", "折桂", "揽星", "踏浪", "惊鸿"};
    constexpr const char* second[] = {"楼", "盟"};
    std::deque<Role>& people = world.people;

    all_.push_back({.id = "c1",
                    .name = "清风阁",
                    .tenet = "清风徐来，水波不兴。同门互助，不欺弱小。",
                    .money = 325000,
                    .levels = {3, 2, 1, 0, 0},
                    .members = {{.id = "u1", .post = Clan::CHIEF, .title = 2, .week = 12}}});
    for (size_t i = 0; i < ours; ++i)
        admit(all_[0], people[i], i < 1 ? Clan::DEPUTY : i < 3 ? Clan::ELDER : Clan::MEMBER);
    // Three of the four free people have applied already; the fourth has not.
    for (size_t i = ours; i < ours + free - 1; ++i) all_[0].applicants.push_back(people[i].id);

    size_t open = 0;
    for (size_t i = ours + free; i + size <= people.size(); i += size) {
        // Taken before the new clan is added, so it starts at 0. Twelve first parts and two second
        // ones give 24 different names: number 0 is 听雪楼, number 12 is 听雪盟.
        const size_t number = all_.size() - 1;
        Clan& clan = all_.emplace_back();
        clan.id = "c" + std::to_string(++last_);
        clan.name = std::string(first[number % 12]) + second[number / 12 % 2];
        clan.tenet = "以武会友，以诚待人。";
        clan.money = 10000 * double(number);
        // open++ is reached only when the chief is of nation "1", so the first ten such clans take
        // everybody.
        clan.open = people[i].nation == "1" && open++ < openOnes;
        for (size_t j = 0; j < size; ++j) admit(clan, people[i + j], static_cast<int>(Clan::CHIEF + j));
    }
}

Clan* Clans::find(const std::string& id) {
    const auto found = std::ranges::find(all_, id, &Clan::id);
    return found == all_.end() ? nullptr : &*found;
}

Clan* Clans::findByName(const std::string& name) {
    const auto found = std::ranges::find(all_, name, &Clan::name);
    return found == all_.end() ? nullptr : &*found;
}

double Clans::power(const Clan& clan) {
    double sum = 0;
    for (const Clan::Member& one : clan.members)
        if (const Role* role = world.find(one.id)) sum += 10 * role->level;
    for (int level : clan.levels) sum += 100 * level;
    return sum;
}

std::vector<Clan*> Clans::ranking() {
    std::vector<std::pair<double, Clan*>> ranked;
    // Negated, so that the ascending sort puts the strongest first; clans of equal power keep
    // their order in all_.
    for (Clan& clan : all_) ranked.emplace_back(-power(clan), &clan);
    std::ranges::stable_sort(ranked, {}, &std::pair<double, Clan*>::first);
    std::vector<Clan*> clans;
    for (const auto& [power, clan] : ranked) clans.push_back(clan);
    return clans;
}

// ---- Who is in them

Clan& Clans::found(const std::string& name, const std::string& tenet, Role& chief) {
    Clan& clan = all_.emplace_back();
    // last_ only grows, so the id of a dissolved clan is not given out again.
    clan.id = "c" + std::to_string(++last_);
    clan.name = name;
    clan.tenet = tenet;
    admit(clan, chief, Clan::CHIEF);
    return clan;
}

// Neither the room nor an earlier clan is checked here; the caller has to do that first.
void Clans::admit(Clan& clan, Role& role, int post) {
    role.clan = clan.id;
    clan.members.push_back({.id = role.id, .post = post});
    if (!world.isPlayed(role)) {
        clan.members.back().title = role.level % 4;
        clan.members.back().week = role.level / 3;
    }
    // Whoever joins one clan is struck from the lists of them all, and an invitation still under
    // way then ends at hasInvited.
    for (Clan& other : all_) {
        std::erase(other.applicants, role.id);
        std::erase(other.invited, role.id);
    }
    clan.log.push_front(role.name + "加入了帮派");
}

void Clans::leave(Clan& clan, const std::string& id) {
    std::erase_if(clan.members, [&](const Clan::Member& one) { return one.id == id; });
    if (Role* role = world.find(id)) {
        role->clan = "";
        clan.log.push_front(role->name + "离开了帮派");
    }
    // The id is copied because the clan itself is destroyed during the erasure. Afterwards the
    // caller's reference is dead and pointers to other clans may be too, so they have to be looked
    // up again.
    if (clan.members.empty()) std::erase_if(all_, [gone = clan.id](const Clan& one) { return one.id == gone; });
}

void Clans::invite(Clan& clan, Role& role, const Role& by) {
    clan.invited.push_back(role.id);
    // The moment is tied to somebody who plays: the invited role if it is played, otherwise the
    // inviter, who then hears how it was decided.
    const std::string& player = world.isPlayed(role) ? role.id : by.id;
    world.soon(player, [this, id = clan.id, who = role.id, by = by.name](Session& session, Role& player) {
        Clan* clan = find(id);
        Role* role = world.find(who);
        if (!clan || !role || !role->clan.empty() || !clan->hasInvited(who)) return;
        if (!world.isPlayed(*role)) {
            if (!isFriendly(*role) || clan->isFull())
                return session.result(core::CsKeys::QCMD_INVITE_JOIN_CLAN, 1, role->name + "想再考虑一下");
            admit(*clan, *role);
            notify(world, player.id, role->name + "加入了帮派");
            return session.result(core::CsKeys::QCMD_ACCEPT_INVITE_JOIN_CLAN, 0);  // his clan's page looks again
        }
        Packet invitation;
        invitation.writeString(id);
        invitation.writeString(by + "请你加入“" + clan->name + "”");
        session.send(core::CsKeys::ACMD_NOTIFY_INVITE_CLAN, invitation);
    });
}

void Clans::applySoon(const std::string& player) {
    world.soon(player, [this](Session&, Role& role) {
        Clan* clan = find(role.clan);
        if (!clan || clan->holder(Clan::CHIEF) != role.id || clan->isFull()) return;
        for (Role& one : world.people) {
            const bool neutral = one.nation.empty();  // as game masters are
            // One person for each call: the first in order who has no clan and has not applied
            // here.
            if (neutral || !one.clan.empty() || clan->hasApplicant(one.id)) continue;
            if (clan->open) return admit(*clan, one);
            clan->applicants.push_back(one.id);
            clan->log.push_front(one.name + "申请加入帮派");
            return notify(world, role.id, one.name + "申请加入帮派");
        }
    });
}

// ---- Their requests

void Clans::on(int command, Answer answer, bool onlyMembers) {
    // The Ref keeps the clans alive as long as the handler. Clan and member are looked up anew at
    // each request, and with onlyMembers an answer can rely on both being there.
    world.on(command, [=, clans = Ref(this)](Session& session, Role& role, Packet& request) {
        Clan* clan = clans->find(role.clan);
        const Visit visit{*clans, session, role, command, clan, clan ? clan->member(role.id) : nullptr};
        if (onlyMembers && !visit.member) return visit.refuse("你还没有帮派，先加入一个吧");
        answer(visit, request);
    });
}

}  // namespace practice
