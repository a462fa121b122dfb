/*
 * Shows a role what it can do and rewards it: money for activities tied to the hour, items for
 * targets spread over seven days. Every deed reaches the witness at the end of the file, which
 * counts it and then checks whether it completes an activity. Activities pay at once, while the
 * prize of a target must be asked for. Whether a target is reached isn't stored but worked out
 * from the counts or the level each time. `pastimeOf` picks one thing to do from the same table of
 * activities.
 */
#include "core/CsKeys.h"
#include "game/utils/UtilsStr.h"
#include "practice/server/Bag.h"
#include "practice/server/Company.h"
#include "practice/server/Purse.h"
#include "practice/server/Quests.h"
#include "practice/server/Start.h"

// What there is to do today, by the clock, and the targets of the first seven days. Where else one can go stands in
// DailyLists.cpp.
namespace practice {

using core::CsKeys;
using game::UtilsStr;
using Deed = World::Deed;

namespace {

constexpr int refused = 1;

// ---- activities

// There is always one on. Who does what it is about has the reward once a day.
struct Activity {
    const char* name;
    // `from` is included and `to` is not. An activity that runs past midnight has a `to` above 24:
    // 22 to 30 lasts until six in the morning.
    int from, to;  // hours
    Deed deed;
    // Also names the mark that the activity is done, so two activities with the same value would
    // count as done together.
    const char* what;
    const char* text;
};
constexpr int reward = 300;
// The hours join without gap or overlap from 6 to 30, which is why exactly one is on at a time.
// Each text needs a link, as `pastimeOf` cuts the way out of it.
constexpr Activity activities[] = {
    {"清溪除狐", 6, 10, Deed::kills, "r101", "赤尾狐又来偷鸡了。[url=event:move r101 s1]去村南看看[/url]"},
    {"竹海寻菇", 10, 14, Deed::kills, "r102", "蘑菇精趁着日头出来晒伞。[url=event:move r102 s2]去云竹海[/url]"},
    {"伏虎", 14, 18, Deed::kills, "r18", "白额虎王巡山的时辰到了，结伴去更稳妥。[url=event:move r18 s2]去会会它[/url]"},
    {"夜游夜光溪", 18, 22, Deed::arrives, "s98", "入夜以后，溪水比月亮还亮。[url=event:move r2 s98]去夜光溪走走[/url]"},
    {"守夜", 22, 30, Deed::kills, "r103", "竹林恶狼夜里最凶，村里需要人手。[url=event:move r103 s2]去竹林[/url]"},
};

bool isOn(const Activity& activity) {
    constexpr int day = 24;
    const int hour = Land::hour();
    // The second part is for the hours after midnight: at 3 o'clock, 27 is below 30, so the night
    // watch is on, but not below the other ends.
    return (hour >= activity.from && hour < activity.to) || hour + day < activity.to;
}

std::string hours(const Activity& activity) {
    const auto text = [](int hour) { return (hour < 10 ? "0" : "") + std::to_string(hour) + ":00"; };
    // 30 is shown as 06:00.
    return text(activity.from) + " - " + text(activity.to % 24);
}

std::string keyOf(const Activity& activity) { return "act_" + std::string(activity.what); }
bool isDone(const Role& role, const Activity& activity) {
    // The mark is the day itself, so it lapses without being cleared.
    return role.state->integer(keyOf(activity)) == Land::today();
}

Value activitiesOfToday(const Role& role) {
    auto all = make<List>();
    for (const Activity& activity : activities) {
        // Done is asked first, so an activity completed while still on shows as completed.
        const std::string state = isDone(role, activity) ? "（已完成）"
                                  : isOn(activity)       ? "[color=#66ff88]（进行中）[/color]"
                                                         : "";
        all->add(makeRecord(
            {{"na", activity.name + state},
             {"time", hours(activity)},
             {"dsc", std::string(activity.text) + "\n\n每天第一次完成，可得" + std::to_string(reward) + "两银子。"}}));
    }
    return all;
}

Value usualActivities() {
    const auto one = [](const char* name, const char* text) {
        return makeRecord({{"na", name}, {"time", "全天"}, {"dsc", text}});
    };
    return makeList({one("做任务", "村里的人都有事相托。[url=event:task]看看有哪些任务[/url]"),
                     one("修炼技能", "技艺在身，走到哪里都不怕。[url=event:open 技能]打开技能[/url]"),
                     one("钓鱼", "渔翁说，清溪的鱼只上有耐心的钩。[url=event:move r10 s1]去找渔翁[/url]"),
                     one("采仙草", "云竹海里偶尔会长出狐尾草。[url=event:move r4 s2]去云竹海[/url]"),
                     one("整理行装", "出门之前，看看背包里还缺什么。[url=event:open 背包]打开背包[/url]")});
}

// The deed must fit in kind and in what it was done to, during the activity's hours. The day is
// marked before the money is given, so a second fitting deed that day brings nothing.
void celebrate(Session& session, Role& role, Deed deed, const std::string& what) {
    for (const Activity& activity : activities) {
        if (deed != activity.deed || what != activity.what || !isOn(activity) || isDone(role, activity)) continue;
        role.state->set(keyOf(activity), Land::today());
        receiveMoney(session, role, reward);
        notify(session, "完成活动“" + std::string(activity.name) + "”，获得" + std::to_string(reward) + "两银子");
    }
}

// ---- the first seven days

enum class Goal { level, kills, kill, visits, uses };
struct Target {
    const char* name;
    Goal goal;
    // How often it must be done; for `Goal::level`, the level itself.
    int count;
    // The id for `Goal::kill` and `Goal::visits`; empty for the others, which don't read it.
    const char* what;
    // One "id:count" pair; `givePrize` uses both halves without checking.
    const char* prize;
};
// Must stay below 10, as a target's number is read from a single digit.
constexpr int targetsADay = 3;
struct Day {
    const char* text;
    Target targets[targetsADay];
};
// Day 1 stands at index 0. The days only group the targets: deeds count from the start, so those
// of a later day can be reached early.
constexpr Day days[] = {
    {"熟悉清溪村，学会照顾自己。",
     {{"升到2级", Goal::level, 2, "", "i31:5"},
      {"击败3只怪物", Goal::kills, 3, "", "i32:3"},
      {"使用1件物品", Goal::uses, 1, "", "i33:5"}}},
    {"走出村门，去看看更大的天地。",
     {{"升到4级", Goal::level, 4, "", "i34:2"},
      {"到达云竹海", Goal::visits, 1, "s2", "i31:10"},
      {"击败10只怪物", Goal::kills, 10, "", "i54:5"}}},
    {"在竹海里站稳脚跟。",
     {{"升到6级", Goal::level, 6, "", "i35:2"},
      {"击败1只竹林恶狼", Goal::kill, 1, "r103", "i41:2"},
      {"击败20只怪物", Goal::kills, 20, "", "i32:10"}}},
    {"寻找会发光的溪水。",
     {{"升到8级", Goal::level, 8, "", "i43:2"},
      {"到达夜光溪", Goal::visits, 1, "s98", "i44:1"},
      {"使用10件物品", Goal::uses, 10, "", "i31:20"}}},
    {"让白额虎王安静下来。",
     {{"升到10级", Goal::level, 10, "", "i14:1"},
      {"击败白额虎王", Goal::kill, 1, "r18", "i42:1"},
      {"击败40只怪物", Goal::kills, 40, "", "i54:10"}}},
    {"锁龙谷的封印松动了。",
     {{"升到12级", Goal::level, 12, "", "i15:1"},
      {"到达锁龙谷", Goal::visits, 1, "s16", "i62:1"},
      {"使用30件物品", Goal::uses, 30, "", "i36:2"}}},
    {"成为清溪村的守护者。",
     {{"升到15级", Goal::level, 15, "", "i503:1"},
      {"击败横江巨蟹", Goal::kill, 1, "r208", "i71:1"},
      {"击败80只怪物", Goal::kills, 80, "", "i17:1"}}},
};

// How often the role has done what, and which prizes it has taken.
const Start deeds("deeds", [](const Role&) { return makeRecord({}); });

void count(const Role& role, const std::string& key) {
    deeds.record(role).set(key, deeds.record(role).integer(key) + 1);
}

// One kill of r103 raises both "kills" and "r103", so it helps the targets for any monster and for
// that one. An arrival raises only its place, a use only the total.
void remember(const Role& role, Deed deed, const std::string& what) {
    if (deed == Deed::kills) count(role, "kills");
    if (deed == Deed::uses) count(role, "uses");
    if (deed == Deed::kills || deed == Deed::arrives) count(role, what);
}

bool isReached(const Role& role, const Target& target) {
    const Record& done = deeds.record(role);
    switch (target.goal) {
        case Goal::level:
            return role.level >= target.count;
        case Goal::kills:
            return done.integer("kills") >= target.count;
        case Goal::uses:
            return done.integer("uses") >= target.count;
        default:
            // Kills of one kind and visits are both counted under their id.
            return done.integer(target.what) >= target.count;
    }
}

std::string takenKey(int day, int number) { return "taken" + std::to_string(day) + "jl" + std::to_string(number); }

// The day must be from 1 to the number of days, which the handler checks.
Value targetsOf(const Role& role, int day) {
    enum { open, reached, taken };
    auto all = make<List>();
    for (int i = 0; i < targetsADay; ++i) {
        const Target& target = days[day - 1].targets[i];
        // A target whose prize was taken is still reached, so taken has to be asked first.
        const int state = deeds.record(role).flag(takenKey(day, i + 1)) ? taken
                          : isReached(role, target)                     ? reached
                                                                        : open;
        all->add(makeRecord(
            {{"id", "jl" + std::to_string(i + 1)}, {"na", target.name}, {"st", state}, {"is", target.prize}}));
    }
    return makeRecord(
        {{"day", day}, {"ds", all}, {"dsc", days[day - 1].text}, {"tip", "点选已完成的目标，就能领取它的奖励。"}});
}

void givePrize(Session& session, Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_FETCH_DAILY_TARGET_JIANLI;
    const int day = request.readByte();
    const std::string id = request.readString();
    // "jl2" gives 2. Another length gives 0, and a last character that is no digit falls outside
    // the range, so both are refused below, before the tables are indexed.
    const int number = id.size() == 3 ? id[2] - '0' : 0;
    if (day < 1 || day > int(std::size(days)) || number < 1 || number > targetsADay)
        return session.result(command, refused, "没有这份奖励");
    const Target& target = days[day - 1].targets[number - 1];
    if (deeds.record(role).flag(takenKey(day, number))) return session.result(command, refused, "这份奖励已经领过了");
    if (!isReached(role, target))
        return session.result(command, refused, "目标未完成，请先" + std::string(target.name));
    // The same key is read above, so asking again is refused; for day 3 and number 2 it is
    // "taken3jl2".
    deeds.record(role).set(takenKey(day, number), true);
    const std::vector<std::string> prize = UtilsStr::split(target.prize, ':');
    // "i31:5" gives five of i31.
    receive(session, role, prize[0], Value(prize[1]).integer());
    session.result(command, 0, "奖励已放入背包");
}

}  // namespace

// What is on now and not done yet, else the drunken priest's errands.
Pastime pastimeOf(const Role& role) {
    Pastime pastime{"替醉道人跑腿", "醉道人的酒葫芦又空了。[url=event:move r12 s1]去找他[/url]", {}};
    for (const Activity& activity : activities)
        if (isOn(activity) && !isDone(role, activity)) pastime = {activity.name, activity.text, {}};
    constexpr std::string_view link = "[url=event:";
    // From "[url=event:move r101 s1]" this takes "move r101 s1", the part between the prefix and
    // the closing bracket.
    const size_t start = pastime.text.find(link) + link.size();
    pastime.way = pastime.text.substr(start, pastime.text.find(']', start) - start);
    return pastime;
}

static Answers guide([](World& world) {
    world.on(CsKeys::QCMD_DAILY_TARGET, [](Session& session, Role& role, Packet& request) {
        // A day outside the table, such as 0, asks for today's activities instead of targets.
        const int day = request.readByte();
        session.sendJson(CsKeys::ACMD_DAILY_TARGET, day >= 1 && day <= int(std::size(days))
                                                        ? targetsOf(role, day)
                                                        : makeRecord({{"hds", activitiesOfToday(role)}}));
    });
    world.on(CsKeys::QCMD_DAILY_ACTIVITY, [](Session& session, Role&, Packet&) {
        session.sendJson(CsKeys::ACMD_DAILY_ACTIVITY, makeRecord({{"hds", usualActivities()}}));
    });
    world.on(CsKeys::QCMD_FETCH_DAILY_TARGET_JIANLI, givePrize);
    world.witnesses.emplace_back([](Session& session, Role& role, Deed deed, const std::string& what) {
        remember(role, deed, what);
        celebrate(session, role, deed, what);
    });
});

}  // namespace practice
