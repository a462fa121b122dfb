/*
 * Keeps a board of errands for a role and lets him accept, finish or replace them. offerNew()
 * creates the tasks, ringsOf() gives the stored record that the other functions read and change,
 * and errandOf() leads from a stored task back to its row in errands. A task goes from accept(),
 * which sets flag, past the witness that counts kills in knpcs, to finish(), which compares
 * doneOf() with wantedOf(), removes the task and rewards it through count() and reward(). The
 * board is opened by its own command or by the rings operation of the priest.
 */
#include <algorithm>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "practice/server/Bag.h"
#include "practice/server/Character.h"
#include "practice/server/Purse.h"
#include "practice/server/Quests.h"
#include "practice/server/Start.h"

// The drunken priest has errands for everybody, a ring of twenty a day: `state["rings"]` has the `tasks` that he
// offers, and how many rings (`rtc`) and stars (`rts`) it has been.
namespace practice {

using core::CsKeys;
using core::Defs;

namespace {

constexpr int refused = 1, offered = 4, ringsADay = 20;
constexpr const char* priest = "r12";
// Pairs of item and count, separated by commas. give() splits them and sendBoard() sends the same
// text to the client, so both depend on this form.
constexpr const char *forTenRings = "i31:10,i32:10", *forStars = "i36:1,i706:1";

// For kind 1, what is the person to beat and from repeats that id; for kind 2, what is an item and
// from is the person to whom the description leads. count is the amount at one star, before
// offerNew() adds to it.
struct Errand {
    int kind;  // 1 is to beat somebody, 2 is to bring something
    const char *what, *from;
    int count;
    const char* words;
};
// Stored task ids hold positions in this table, so moving or removing a row changes the meaning of
// tasks that roles already have. A length divisible by 3 would make the step in offerNew() miss
// rows.
const Errand errands[] = {
    {1, "r101", "r101", 3, "的尾巴扫翻了我的酒坛，去教训它们"},
    {2, "i51", "r102", 2, "守着最嫩的青竹笋，我要拿来下酒"},
    {1, "r103", "r103", 2, "夜夜嚎叫，吵得我睡不着，让它们安静些"},
    {2, "i33", "r2", 3, "铺里有糖葫芦，替我买几串，给阿宝的"},
    {1, "r102", "r102", 3, "踩坏了我的药圃，去讲讲道理"},
    {2, "i52", "r101", 2, "身边长着狐尾草，醒酒最灵"},
    {1, "r104", "r104", 2, "抢了我的酒葫芦，替我讨个说法"},
    {2, "i32", "r2", 2, "新熬的清心露，替我带几瓶"},
};

// Row 3 with running number 1 gives 3.1. The row lets errandOf() find the errand again, and the
// running number keeps two tasks of the same row apart.
std::string idOf(size_t errand, int number) { return std::to_string(errand) + "." + std::to_string(number); }
const Errand& errandOf(const Record& task) {
    // Relies on an id made by idOf(), since the row isn't compared with the size of the table. An
    // id from the client goes through findTask() first, which matches it against the stored ones.
    return errands[static_cast<size_t>(Value(game::UtilsStr::split(task.str("id"), '.')[0]).integer())];
}

// Each set is another one, and the harder ones have more stars.
void offerNew(Record& rings) {
    auto tasks = make<List>();
    for (int i = 0; i < offered; ++i) {
        // The number runs on from set to set, so ids aren't repeated and the next set starts where
        // this one stopped.
        const int number = rings.integer("made");
        rings.set("made", number + 1);
        // Steps of 3 through 8 rows: numbers 0 to 3 give rows 0, 3, 6 and 1, numbers 4 to 7 give
        // 4, 7, 2 and 5. A set therefore has four different errands.
        const size_t chosen = static_cast<size_t>(number) * 3 % std::size(errands);
        const Errand& errand = errands[chosen];
        // Stars run 1, 3, 5, 2, 4 and repeat; half of them, rounded down, is added to the amount.
        // Number 2 is row 6 with 5 stars: 2 + 2 = 4 to beat, for 300 exp, 200 mny and 50 xq.
        const int star = 1 + number * 7 % 5, count = errand.count + star / 2;
        Ref<Record> task = makeRecord({{"id", idOf(chosen, number)},
                                       {"tp", errand.kind},
                                       {"star", star},
                                       {"exp", 60 * star},
                                       {"mny", 40 * star},
                                       {"xq", 10 * star}});
        // wantedOf() chooses the key by the same test, so the two must agree.
        task->set(errand.kind == 1 ? "npcs" : "items", makeRecord({{errand.what, count}}));
        tasks->add(task);
    }
    rings.set("tasks", tasks);
}

// The first record already gets its tasks here, so the functions below can use the list without
// testing for null.
const Start start("rings", [](const Role&) {
    Ref<Record> rings = makeRecord({{"rtc", 0}, {"rts", 0}, {"made", 0}});
    offerNew(*rings);
    return rings;
});

// Rings count for a day.
Record& ringsOf(const Role& role) {
    // The day is compared whenever the record is fetched, so no timer is needed for a new day. It
    // clears rtc alone; stars, tasks and their progress carry over.
    Record& rings = start.record(role);
    if (rings.integer("day") != Land::today()) rings.set("rtc", 0);
    rings.set("day", Land::today());
    return rings;
}

int wantedOf(const Record& task) {
    return task.get(errandOf(task).kind == 1 ? "npcs" : "items")[errandOf(task).what].integer();
}

// For a beating, the kills counted so far; for goods, what the bag holds now, capped at the wanted
// amount, so 5 in the bag for a wish of 3 give 3. Goods from before the acceptance count too.
int doneOf(Role& role, const Record& task) {
    if (errandOf(task).kind == 1) return task.integer("knpcs");
    const Record* item = findItem(role, errandOf(task).what);
    return item ? std::min(item->integer("count"), wantedOf(task)) : 0;
}

// Returns a pointer into the role's own list, or null for an unknown id. It owns nothing, so code
// that removes the task and still needs it must hold a Ref, as finish() does.
Record* findTask(Role& role, const std::string& id) {
    for (const Value& task : *ringsOf(role).list("tasks"))
        if (task["id"].view() == id) return task.record();
    return nullptr;
}

void sendBoard(World& world, Session& session, Role& role) {
    const Record& rings = ringsOf(role);
    auto tasks = make<List>();
    for (const Value& one : *rings.list("tasks")) {
        // The fields na and o_items are written into a copy, because they are for display and
        // would otherwise stay in the role's record.
        Ref<Record> task = one.record()->copy();
        const Errand& errand = errandOf(*task);
        task->set("na", wayTo(world, role, errand.from) + errand.words);
        if (errand.kind == 2) task->set("o_items", makeRecord({{errand.what, doneOf(role, *task)}}));
        tasks->add(task);
    }
    session.sendJson(CsKeys::ACMD_MY_RTS, makeRecord({{"tasks", tasks},
                                                      {"rtc", rings.get("rtc")},
                                                      {"rts", rings.get("rts")},
                                                      {"rtc10", forTenRings},
                                                      {"rts100", forStars}}));
}

void refresh(Session& session, Role& role) {
    constexpr int price = 50;
    // Payment comes first, so a role who can't pay keeps his board. After it the whole list is
    // replaced, accepted tasks and their kills included.
    if (!pay(session, role, CsKeys::QCMD_REFRESH_RT, Currency::money, price)) return;
    offerNew(ringsOf(role));
    session.result(CsKeys::QCMD_REFRESH_RT, 0, "花去" + std::to_string(price) + "银两，换了一批跑环");
}

void accept(Session& session, Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_ACCEPT_RT;
    Record* task = findTask(role, request.readString());
    if (!task) return session.result(command, refused, "这一环已经不在了，请刷新");
    // rtc counts finished rings, so at 19 he can still accept and at 20 he must wait for the next
    // day.
    if (ringsOf(role).integer("rtc") >= ringsADay)
        return session.result(command, refused, "今天的跑环已经跑满，明天再来");
    task->set("flag", true);
    session.result(command, 0, "已接受");
}

// The text i31:10,i32:10 becomes two calls of receive(), ten of each. Each pair needs its colon,
// as parts[1] is read without a test.
void give(Session& session, Role& role, const char* pairs) {
    for (const std::string& pair : game::UtilsStr::split(pairs, ',')) {
        const std::vector<std::string> parts = game::UtilsStr::split(pair, ':');
        receive(session, role, parts[0], Value(parts[1]).integer());
    }
}

// Every ten rings bring something, and every hundred stars.
void count(Session& session, Role& role, int stars) {
    constexpr int inARow = 10, full = 100;
    Record& rings = ringsOf(role);
    rings.set("rtc", rings.integer("rtc") + 1);
    // With twenty rings this happens at the tenth and the twentieth.
    if (rings.integer("rtc") % inARow == 0) give(session, role, forTenRings);
    // Stars above the hundred are kept: 98 and a ring of 5 leave 3. One subtraction is enough, as
    // a task has at most 5 stars and rts is below 100 before them.
    rings.set("rts", rings.integer("rts") + stars);
    if (rings.integer("rts") < full) return;
    rings.set("rts", rings.integer("rts") - full);
    give(session, role, forStars);
}

// Done as it was asked, or at once for 仙币.
void finish(World& world, Session& session, Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_FINISH_RT, price = 2;
    Record* found = findTask(role, request.readString());
    // A byte of 0 asks to finish at once for payment, another value asks for the usual check. In
    // both cases the task must have been accepted.
    const bool atOnce = request.readByte() == 0;
    if (!found || !found->flag("flag")) return session.result(command, refused, "请先接受这一环");
    // The task is erased from the list below while its stars and rewards are still to be read;
    // this reference keeps it alive until then.
    const Ref<Record> task = found;
    if (atOnce) {
        if (!pay(session, role, command, Currency::xianbi, price)) return;
    } else {
        if (doneOf(role, *task) < wantedOf(*task))
            return session.result(command, refused, "还没有办妥，点击描述里的名字可前往");
        // Goods are taken once it is certain that there are enough. Finishing at once doesn't come
        // here, so it leaves the bag alone.
        if (errandOf(*task).kind == 2) takeItems(role, errandOf(*task).what, wantedOf(*task));
    }
    Record& rings = ringsOf(role);
    // Compares the records themselves, not their ids. When the last task goes, a new set is
    // offered at once, so the board doesn't stay empty.
    std::erase_if(rings.list("tasks")->items, [&](const Value& one) { return one.record() == task.get(); });
    if (rings.list("tasks")->size() == 0) offerNew(rings);
    count(session, role, task->integer("star"));
    const std::string gain =
        reward(world, session, role, {task->integer("exp"), task->integer("mny"), task->integer("xq")});
    // The text spells out the 2, so it has to change together with price.
    session.result(command, 0, (atOnce ? "花去2仙币，这一环完成了，" : "这一环完成了，") + gain);
}

}  // namespace

static Answers paohuan([](World& world) {
    world.on(CsKeys::QCMD_MY_RTS, [&world](Session& session, Role& role, Packet&) { sendBoard(world, session, role); });
    world.on(CsKeys::QCMD_REFRESH_RT, [](Session& session, Role& role, Packet&) { refresh(session, role); });
    world.on(CsKeys::QCMD_ACCEPT_RT, accept);
    world.on(CsKeys::QCMD_FINISH_RT, finish);
    // Works on the person whom personFor is building and who has his rid by then. The list is
    // created when there are no ops yet, so that there is something to add to.
    world.offers.emplace_back([](Role&, Record& person) {
        if (game::UtilsStr::getIdFromRid(person.str("rid")) != priest) return;
        if (!person.list("ops")) person.set("ops", make<List>());
        person.list("ops")->add(makeRecord({{"id", "rings"}, {"name", "替他跑跑腿"}}));
    });
    world.operations["rings"] = [&world](Session& session, Role& role, const Words&) {
        // This answers the touch itself; the board follows as a message of its own.
        session.result(CsKeys::QCMD_TOUCH_NPC, 0);
        sendBoard(world, session, role);
    };
    world.witnesses.emplace_back([](Session&, Role& role, World::Deed deed, const std::string& what) {
        if (deed != World::Deed::kills) return;
        for (const Value& task : *ringsOf(role).list("tasks")) {
            Record& one = *task.record();
            // A kill counts from the acceptance on and up to the wanted amount, so knpcs doesn't
            // pass what the board asks for.
            const bool counts = one.flag("flag") && errandOf(one).kind == 1 && errandOf(one).what == what;
            if (counts && one.integer("knpcs") < wantedOf(one)) one.set("knpcs", one.integer("knpcs") + 1);
        }
    });
});

}  // namespace practice
