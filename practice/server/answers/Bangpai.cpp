/*
 * Answers what players ask about clans and do in them: viewing, listing, donating, learning
 * skills, raising titles, drawing welfare and entering the hall. Each handler gets a Visit that
 * carries the session, the role, all clans and, for members, the own clan and membership.
 * Donations feed two purses: the clan's money, with which the chief raises the limits of skills,
 * and the donor's contribution, with which he learns up to those limits and buys titles. Handlers
 * check first, then pay, and change clan or member last.
 */
#include "core/CsKeys.h"
#include "practice/server/Clans.h"
#include "practice/server/Purse.h"
#include "practice/server/Start.h"

// What clans are and give. What a role has learnt of their skills is `state["clanSkills"]`, levels by skill.
namespace practice {

using core::CsKeys;

namespace {

using Visit = Clans::Visit;
// The position here is also the index into a clan's `levels`, so the order must stay the same as
// long as clans keep their levels.
constexpr const char* skillIds[Clan::skills] = {"k301", "k302", "k303", "k304", "k305"};

const Start learnt("clanSkills", [](const Role&) { return makeRecord({}); });

// ---- What one sees

void view(const Visit& visit, Packet& request) {
    Clan* clan = visit.all.find(request.readString());
    if (!clan) return visit.refuse("这个帮派已经解散");
    const auto holders = [&](int post) {
        auto all = make<List>();
        for (const Clan::Member& one : clan->members)
            if (one.post == post) all->add(makeRecord({{"id", one.id}}));
        return all;
    };
    const std::vector<Clan*> ranked = visit.all.ranking();
    // Membership in the clan that is being viewed, which need not be the visitor's own; for an
    // outsider this is null, and his week and title are sent as 0.
    const Clan::Member* member = clan->member(visit.role.id);
    // `pm` is the rank counted from 1: the first in the ranking gives 0 + 1. `gx` is the balance
    // of the one who looks, not of the clan.
    visit.session.sendJson(CsKeys::ACMD_VIEW_CLAN,
                           makeRecord({{"id", clan->id},
                                       {"na", clan->name},
                                       {"ch", clan->holder(Clan::CHIEF)},
                                       {"chs", holders(Clan::DEPUTY)},
                                       {"rcs", holders(Clan::ELDER)},
                                       {"mc", clan->members.size()},
                                       {"mm", Clan::room},
                                       {"mon", clan->money},
                                       {"ten", clan->tenet},
                                       {"pow", visit.all.power(*clan)},
                                       {"pm", std::ranges::find(ranked, clan) - ranked.begin() + 1},
                                       {"aj", clan->open},
                                       {"gx", balanceOf(visit.role, Currency::contribution)},
                                       {"wgx", member ? member->week : 0},
                                       {"tl", member ? member->title : 0}}));
}

void list(const Visit& visit, Packet& request) {
    // The fields must be read in this order: two shorts for the page, then a byte for each filter.
    const int from = request.readUnsignedShort(), count = request.readUnsignedShort();
    const bool onlyOpen = request.readByte(), sameSide = request.readByte();
    auto rows = make<List>();
    int total = 0;
    for (const Clan* clan : visit.all.ranking()) {
        const Role* chief = visit.all.world.find(clan->holder(Clan::CHIEF));
        // A clan whose chief can't be found is left out, because his name and nation are needed
        // below.
        if (!chief || (onlyOpen && !clan->open) || (sameSide && chief->nation != visit.role.nation)) continue;
        // `total` counts on past the page, so the client knows how many match. With 25 matches,
        // from=10 and count=10 send the rows 10 to 19 and a total of 25.
        if (total >= from && total < from + count)
            rows->add(makeRecord({{"id", clan->id},
                                  {"na", clan->name},
                                  {"crn", chief->name},
                                  {"mb", clan->members.size()},
                                  {"mm", Clan::room}}));
        ++total;
    }
    visit.session.sendJson(CsKeys::ACMD_LIST_CLAN, makeRecord({{"t", total}, {"cs", rows}}));
}

void listMembers(const Visit& visit, Packet& request) {
    Clan* clan = visit.all.find(request.readString());
    if (!clan) return visit.refuse("这个帮派已经解散");
    const size_t from = request.readUnsignedShort(), count = request.readUnsignedShort();
    // Sorts the clan's own list, not a copy; those with the same post keep their order. A Member
    // pointer taken before this may afterwards show somebody else.
    std::ranges::stable_sort(clan->members, {}, &Clan::Member::post);
    auto rows = make<List>();
    for (size_t i = from; i < std::min(from + count, clan->members.size()); ++i) {
        const Clan::Member& one = clan->members[i];
        // A member whose role is gone gets no row, though the total sent below still includes him.
        // A start beyond the end gives an empty page.
        if (const Role* role = visit.all.world.find(one.id))
            rows->add(makeRecord({{"id", role->id},
                                  {"na", role->name},
                                  {"fc", role->faction},
                                  {"gd", role->sex},
                                  {"lv", role->level},
                                  {"vp", role->vip},
                                  {"tl", one.title},
                                  {"gx", balanceOf(*role, Currency::contribution)},
                                  {"wgx", one.week}}));
    }
    visit.session.sendJson(CsKeys::ACMD_LIST_CLAN_MEMBER, makeRecord({{"ms", rows}, {"tl", clan->members.size()}}));
}

void listLog(const Visit& visit, Packet& request) {
    // Single bytes here, unlike the shorts of the other lists, so a page starts at entry 255 at
    // the latest. Donations are put in front, which makes entry 0 the newest.
    const size_t from = request.readUnsignedByte(), count = request.readUnsignedByte();
    const std::deque<std::string>& log = visit.clan->log;
    auto lines = make<List>();
    for (size_t i = from; i < std::min(from + count, log.size()); ++i) lines->add(log[i]);
    visit.session.sendJson(CsKeys::ACMD_VIEW_CLAN_LOGS, makeRecord({{"ls", lines}, {"tl", log.size()}}));
}

void listSkills(const Visit& visit, Packet&) {
    auto rows = make<List>();
    // `mlv` is the limit that the clan has reached, `lvl` what this role has learnt of it.
    for (int i = 0; i < Clan::skills; ++i)
        rows->add(makeRecord({{"kid", skillIds[i]},
                              {"mlv", visit.clan->levels[i]},
                              {"lvl", learnt.record(visit.role).integer(skillIds[i])}}));
    visit.session.sendJson(CsKeys::ACMD_VIEW_CLAN_SKILLS, makeRecord({{"ks", rows}}));
}

// ---- Money, skills, titles

void donate(const Visit& visit, Packet& request) {
    constexpr double unit = 10000, thanks = 20;
    const double amount = request.readLong();
    if (amount < unit) return visit.refuse("最少捐献一万两");
    // Nothing is credited unless the payment went through, so clan and donor can't gain from money
    // that was not there.
    if (!pay(visit.session, visit.role, visit.request, Currency::money, amount)) return;
    tellBalance(visit.session, visit.role, Currency::money);
    visit.clan->money += amount;
    // 20 for each 10000: a gift of 25000 brings 50. The weekly count drops fractions, so 12345
    // adds 24 of 24.69, and the log shows whole units, 2 for 25000.
    earn(visit.role, Currency::contribution, thanks * amount / unit);
    visit.member->week += static_cast<int>(thanks * amount / unit);
    visit.clan->log.push_front(visit.role.name + "捐献了" + std::to_string(int64_t(amount / unit)) + "万两");
    visit.answer("多谢你的捐献，帮贡增加了");
}

// Null for one that clans don't have.
int* levelOf(const Visit& visit, const std::string& skill) {
    // Compares by content, as the wanted id is a std::string. The result points into the clan's
    // levels, so raise can write through it.
    const auto* found = std::ranges::find(skillIds, skill);
    return found == std::end(skillIds) ? nullptr : &visit.clan->levels[found - skillIds];
}

void learn(const Visit& visit, Packet& request) {
    constexpr double price = 10;
    request.readByte();  // for the first time or again, which is known here
    const std::string skill = request.readString();
    const int* highest = levelOf(visit, skill);
    Record& own = learnt.record(visit.role);
    const int level = own.integer(skill);
    // A skill that the clan has not activated has the limit 0 and is refused here too, since an
    // unlearnt skill is also at 0.
    if (!highest || level >= *highest) return visit.refuse("请帮主先提升这个技能");
    // The price grows with the level to be reached: from 2 to 3 costs 30 contribution. The level
    // is set only after payment.
    if (!pay(visit.session, visit.role, visit.request, Currency::contribution, price * (level + 1))) return;
    own.set(skill, level + 1);
    visit.answer(level ? "技能提升了" : "学会了新的技能");
}

// Serves both activating and raising, as activating is just the step from 0 to 1. The clan pays,
// not the chief.
void raise(const Visit& visit, Packet& request) {
    constexpr double price = 20000;
    constexpr int highest = 10;
    int* level = levelOf(visit, request.readString());
    if (visit.member->post != Clan::CHIEF) return visit.refuse("只有帮主能提升帮派技能");
    if (!level || *level >= highest) return visit.refuse("这个技能已经到顶");
    if (visit.clan->money < price * (*level + 1)) return visit.refuse("帮派资金不足，请大家捐献一些");
    // The level goes up first and the price uses the new one, which equals the sum checked above:
    // from 2 to 3 takes 60000. The answer below therefore sees the new level, and 1 means just
    // activated.
    visit.clan->money -= price * ++*level;
    visit.answer(*level > 1 ? "技能上限提升了" : "激活成功");
}

void raiseTitle(const Visit& visit, Packet&) {
    constexpr double price = 50;
    constexpr int highest = 5;
    int& title = visit.member->title;
    if (title >= highest) return visit.refuse("称号已经到顶");
    // The steps cost 50, 100, 150, 200 and 250, so the highest title takes 750 contribution in
    // all.
    if (!pay(visit.session, visit.role, visit.request, Currency::contribution, price * (title + 1))) return;
    ++title;
    visit.answer("称号提升了");
}

void fetchWelfare(const Visit& visit, Packet&) {
    // Indexed by title, from 0 to the highest that raiseTitle allows; whoever raises that limit
    // must add a gift here. The 0 in front is not paid out, as the untitled are refused.
    constexpr int gifts[] = {0, 500, 1000, 2000, 4000, 8000};
    if (!visit.member->title) return visit.refuse("先提升称号，就有福利可领");
    // Marks the gift as taken and tests the old mark in one step. It comes after the check of the
    // title, so that a refused member does not use up his gift.
    if (std::exchange(visit.member->gifted, true)) return visit.refuse("今天已经领过，明天再来吧");
    const int gift = gifts[visit.member->title];
    earn(visit.role, Currency::money, gift);
    tellBalance(visit.session, visit.role, Currency::money);
    visit.answer("领到" + std::to_string(gift) + "两");
}

void modify(const Visit& visit, Packet& request) {
    if (visit.member->post != Clan::CHIEF) return visit.refuse("只有帮主能修改宗旨");
    visit.clan->tenet = request.readString();
    visit.answer();
}

void enterHall(const Visit& visit, Packet&) {
    constexpr const char* hall = "s3";
    // The request is answered before the scene's opening message goes out. The scene's id is the
    // same for every clan.
    visit.answer();
    visit.session.sendJson(CsKeys::ACMD_THINGS, visit.all.world.firstThings(visit.role, hall));
}

}  // namespace

static Answers bangpai([](World& world) {
    // Handlers under `on` find their clan by the request or list them all; those under `onMember`
    // use the visitor's own clan or membership without testing for null, so they must not be moved
    // to `on`.
    const auto clans = make<Clans>(world);
    clans->on(CsKeys::QCMD_VIEW_CLAN, view);
    clans->on(CsKeys::QCMD_LIST_CLAN, list);
    clans->on(CsKeys::QCMD_LIST_CLAN_MEMBER, listMembers);
    clans->onMember(CsKeys::QCMD_VIEW_CLAN_LOGS, listLog);
    clans->onMember(CsKeys::QCMD_VIEW_CLAN_SKILLS, listSkills);
    clans->onMember(CsKeys::QCMD_DONATE_CLAN_MONEY, donate);
    clans->onMember(CsKeys::QCMD_LEARN_CLAN_SKILL, learn);
    clans->onMember(CsKeys::QCMD_ACTIVE_CLAN_SKILL, raise);
    clans->onMember(CsKeys::QCMD_UPGRADE_CLAN_SKILL_MLVL, raise);
    clans->onMember(CsKeys::QCMD_TISHENG_CLAN_TITLE, raiseTitle);
    clans->onMember(CsKeys::QCMD_FETCH_CLAN_DAILY_FULI, fetchWelfare);
    clans->onMember(CsKeys::QCMD_MODIFY_CLAN, modify);
    clans->onMember(CsKeys::QCMD_ENTER_CLAN_SCENE, enterHall);
    answerClanPeople(*clans);
});

}  // namespace practice
