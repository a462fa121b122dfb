#include <algorithm>
#include <map>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "practice/server/Bag.h"
#include "practice/server/Companions.h"
#include "practice/server/Quests.h"
#include "practice/server/Start.h"

// The quests of the definition table `quest`. `state["quests"]` has how often the role has done what each asks for;
// -1 once it is over.
namespace practice {

using core::CsKeys;
using core::Defs;
using game::UtilsStr;
using Deed = World::Deed;

namespace {

constexpr int over = -1;

struct Quest {
    std::string id;
    Ref<Record> def;

    std::string text(const char* field) const { return def->str(field); }
    std::string kind() const { return text("kind"); }
    std::string what() const { return text("what"); }
    int count() const { return def->integer("count"); }
    bool riddle() const { return def->flag("riddle"); }
};

const Start progress("quests", [](const Role&) { return make<Record>(); });
Record& progressOf(Role& role) { return progress.record(role); }

std::vector<Quest> openQuests(Role& role) {
    std::vector<Quest> open;
    const Record& progress = progressOf(role);
    if (const Record* all = Defs::all->record("quest"))
        for (const Record::Entry& entry : *all) {
            const Quest quest{std::string(entry.key.view()), Ref<Record>(entry.value.record())};
            const std::string after = quest.text("after");
            if (progress.integer(quest.id) != over && (after.empty() || progress.integer(after) == over))
                open.push_back(quest);
        }
    return open;
}

bool takesItems(const Quest& quest) { return quest.kind() == "collect" || quest.kind() == "deliver"; }

// What is to be brought is looked for in the bag, all else is remembered.
int doneOf(Role& role, const Quest& quest) {
    if (!takesItems(quest)) return progressOf(role).integer(quest.id);
    const Record* item = findItem(role, quest.what());
    return item ? item->integer("count") : 0;
}

bool ready(Role& role, const Quest& quest) { return doneOf(role, quest) >= quest.count(); }

std::string nameOf(const std::string& id) {
    const char* table = id[0] == 'i' ? "item" : id[0] == 's' ? "scene" : "robot";
    return Defs::getString(table, id, "name");
}

std::string link(const std::string& command, const std::string& words) {
    return "[url=event:" + command + "]" + words + "[/url]";
}

// Who of that kind stands in a scene; nothing for nobody.
Value personIn(World& world, const std::string& scene, const std::string& id) {
    if (const List* people = world.land->places(scene)["ns"].list())
        for (const Value& one : *people)
            if (UtilsStr::getIdFromRid(one["rid"].view()) == id) return one;
    return {};
}

}  // namespace

std::string wayTo(World& world, const Role& role, const std::string& id) {
    if (id[0] == 's') {
        const Value& arrival = world.land->places(id)["arrive"];
        return link("move " + arrival[0].str() + "," + arrival[1].str() + " " + id, nameOf(id));
    }
    std::vector<std::string> scenes;
    if (const Visitor* visitor = world.land->visitor(role.id)) scenes.push_back(visitor->scene);
    if (const Record* all = Defs::all->record("scene"))
        for (const Record::Entry& entry : *all) scenes.emplace_back(entry.key.view());
    for (const std::string& scene : scenes)
        if (const Value one = personIn(world, scene, id); !one.isNothing()) {
            // Any monster of the kind will do: this one may have fallen.
            const std::string cell = one["x"].str() + "," + one["y"].str();
            const bool monster = one["flag"].integer() & Land::wild;
            const std::string target = monster ? id + "|" + cell : one["rid"].str();
            return link("move " + target + " " + scene, nameOf(id));
        }
    return nameOf(id);
}

namespace {

// What is to be done next.
std::string stepOf(World& world, Role& role, const Quest& quest) {
    const std::string to = wayTo(world, role, quest.text("to")), kind = quest.kind(), what = quest.what();
    if (ready(role, quest)) return kind == "deliver" ? "把" + nameOf(what) + "交给" + to : "找" + to + "谈谈";
    const std::string count =
        " " + std::to_string(std::min(doneOf(role, quest), quest.count())) + "/" + std::to_string(quest.count());
    if (kind == "kill") return "击败" + wayTo(world, role, what) + count;
    if (takesItems(quest)) {
        const std::string from = quest.text("from"), way = wayTo(world, role, from);
        const bool monster = Defs::getDef("robot", from)->has("drops");
        return (monster ? "击败" + way + "，取得" : "找" + way + "买") + nameOf(what) + count;
    }
    if (kind == "travel") return "前往" + wayTo(world, role, what);
    return "服用" + link("open 背包", nameOf(what));
}

void track(World& world, Session& session, Role& role) {
    auto texts = make<List>();
    for (const Quest& quest : openQuests(role))
        if (!quest.riddle())
            texts->add(makeRecord({{"tp", 1}, {"cmt", quest.text("name") + "：" + stepOf(world, role, quest)}}));
    session.sendJson(CsKeys::ACMD_TASKS_TRACK, makeRecord({{"ts", texts}}));
}

// The signs over those who wait to hear of a quest.
void sign(World& world, Session& session, Role& role) {
    enum Sign { none, unknown, done, doing };
    const Visitor* visitor = world.land->visitor(role.id);
    const List* people = visitor ? world.land->places(visitor->scene)["ns"].list() : nullptr;
    if (!people) return;
    Packet signs;
    for (const Value& one : *people) {
        Sign shown = none;
        for (const Quest& quest : openQuests(role))
            if (quest.text("to") == UtilsStr::getIdFromRid(one["rid"].view()) && shown != done)
                shown = ready(role, quest) ? done : doing;
        signs.writeString(one["rid"].str());
        signs.writeByte(shown);
    }
    session.send(CsKeys::ACMD_TASK_STATUS, signs);
}

void effect(Session& session, int type) {
    Packet body;
    body.writeByte(type);
    body.writeByte(0);
    body.writeString("");
    body.writeLong(0);
    session.send(CsKeys::ACMD_SHOW_EFFECT, body);
}

void tellReady(World& world, Session& session, Role& role, const Quest& quest) {
    const std::string text =
        quest.kind() == "deliver"
            ? nameOf(quest.what()) + "有了，把它交给" + wayTo(world, role, quest.text("to")) + "吧。"
            : "“" + quest.text("name") + "”已经办妥，" + stepOf(world, role, quest) + "吧。";
    Packet body;
    body.writeByte(0);
    body.writeString(quest.id);
    body.writeString(quest.text("name"));
    body.writeShort(static_cast<int>(text.size()));
    for (const char c : text) body.writeByte(c);
    session.send(CsKeys::ACMD_FINISH_TASK, body);
}

void witness(World& world, Session& session, Role& role, Deed deed, const std::string& what) {
    static const std::map<std::string, Deed> kinds = {{"kill", Deed::kills},
                                                      {"collect", Deed::picks},
                                                      {"deliver", Deed::picks},
                                                      {"travel", Deed::arrives},
                                                      {"use", Deed::uses}};
    bool changed = false;
    for (const Quest& quest : openQuests(role)) {
        const auto kind = kinds.find(quest.kind());
        if (kind == kinds.end() || kind->second != deed || quest.what() != what) continue;
        if (!takesItems(quest)) progressOf(role).set(quest.id, doneOf(role, quest) + 1);
        changed = true;
        if (doneOf(role, quest) == quest.count()) tellReady(world, session, role, quest);
    }
    if (changed) track(world, session, role);
}

// The conversation in which a quest ends.
Value lastWords(const Quest& quest) {
    const std::string speaker = quest.text("to");
    constexpr std::string_view player = "我：";
    auto speeches = make<List>();
    const std::string all = quest.text("words") + "|";
    for (size_t start = 0, end; (end = all.find('|', start)) != std::string::npos; start = end + 1) {
        const std::string words = all.substr(start, end - start);
        const bool mine = words.starts_with(player);
        speeches->add(
            makeRecord({{"rol", mine ? "self" : speaker}, {"cmt", mine ? words.substr(player.size()) : words}}));
    }
    return makeRecord({{"tp", 1}, {"own", speaker}, {"tid", quest.id}, {"ws", speeches}});
}

void finish(World& world, Session& session, Role& role, const std::string& id) {
    constexpr int refused = 1, gotQuest = 1, completed = 2;
    const std::vector<Quest> before = openQuests(role);
    const auto quest = std::ranges::find(before, id, &Quest::id);
    if (quest == before.end() || !ready(role, *quest))
        return session.result(CsKeys::QCMD_TOUCH_NPC, refused, "事情还没有办妥");
    if (takesItems(*quest)) takeItems(role, quest->what(), quest->count());
    progressOf(role).set(id, over);
    if (const List* rewards = quest->def->list("rwd"))
        for (const Value& reward : *rewards) receive(session, role, reward["i"].str(), reward["c"].integer());
    if (const std::string pet = quest->text("pet"); !pet.empty() && adopt(role, pets, pet))
        world.land->accompany(role, pets, pet);
    // His window, under the conversation, no longer offers what is over.
    if (const Visitor* visitor = world.land->visitor(role.id))
        if (const Value person = personIn(world, visitor->scene, quest->text("to")); !person.isNothing())
            session.sendJson(CsKeys::ACMD_VIEW_NPC, world.personFor(role, person["rid"].str()));
    session.sendJson(CsKeys::ACMD_TALK, lastWords(*quest));
    effect(session, completed);
    if (openQuests(role).size() >= before.size()) effect(session, gotQuest);
    track(world, session, role);
    sign(world, session, role);
}

void list(World& world, Session& session, Role& role, Packet& request) {
    const bool riddles = request.readUnsignedByte() == 1;
    auto quests = make<List>();
    for (const Quest& quest : openQuests(role))
        if (quest.riddle() == riddles)
            quests->add(makeRecord({{"id", quest.id},
                                    {"na", quest.text("name")},
                                    {"cmt", quest.text("dsc")},
                                    {"sta", stepOf(world, role, quest)},
                                    {"rwd", quest.def->get("rwd")}}));
    session.sendJson(CsKeys::ACMD_MY_TASKS, makeRecord({{"ts", quests}}));
}

// What a person has to do with the role's quests.
void offer(Role& role, Record& person) {
    const std::string id = UtilsStr::getIdFromRid(person.str("rid"));
    for (const Quest& quest : openQuests(role)) {
        if (quest.text("to") != id) continue;
        for (const char* all : {"ops", "ts"})
            if (!person.list(all)) person.set(all, make<List>());
        person.list("ts")->add(makeRecord({{"id", quest.id}}));
        if (ready(role, quest))
            person.list("ops")->add(
                makeRecord({{"id", "quest"}, {"name", "【任务】" + quest.text("name")}, {"arg", quest.id}}));
    }
}

}  // namespace

static Answers quests([](World& world) {
    world.on(CsKeys::QCMD_MY_TASKS,
             [&world](Session& session, Role& role, Packet& request) { list(world, session, role, request); });
    world.offers.emplace_back(offer);
    world.operations["quest"] = [&world](Session& session, Role& role, const Words& words) {
        finish(world, session, role, words.empty() ? "" : words.back());
    };
    world.witnesses.emplace_back([&world](Session& session, Role& role, Deed deed, const std::string& what) {
        witness(world, session, role, deed, what);
    });
    // Somebody new in a scene hears of his quests as soon as he sees it.
    world.beats.emplace_back([&world, seen = std::map<std::string, std::string>()]() mutable {
        for (Role& role : world.roles) {
            const Visitor* visitor = world.land->visitor(role.id);
            Session* session = world.sessionOf(role.id);
            const std::string scene = visitor && session ? visitor->scene : "";
            if (std::exchange(seen[role.id], scene) == scene || scene.empty()) continue;
            track(world, *session, role);
            sign(world, *session, role);
        }
    });
});

}  // namespace practice
