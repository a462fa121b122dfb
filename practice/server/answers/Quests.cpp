#include <algorithm>
#include <map>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "practice/server/Bag.h"
#include "practice/server/Character.h"
#include "practice/server/Companions.h"
#include "practice/server/Quests.h"

// What becomes of quests: what players do counts, people wait to hear of it, and the end of one opens others. What
// people say about choices is in Echoes.cpp.
namespace practice {

using core::CsKeys;
using core::Defs;
using game::UtilsStr;
using Deed = World::Deed;

namespace {

constexpr const char *plain = "#f4ead0", *good = "#9dff8a", *number = "#8fdcff";
std::string colored(const char* color, const std::string& words) {
    return words.empty() ? words : "[color=" + std::string(color) + "]" + words + "[/color]";
}

// Whether what a quest wants used lies in the bag.
bool hasForUse(Role& role, const Quest& quest) {
    return std::ranges::any_of(
        itemsOf(role), [&](const Value& item) { return counts(quest, UtilsStr::getIdFromRid(item["rid"].view())); });
}

// To what he is to bring, when it lies near him.
std::string commandToLoot(World& world, const Role& role, const Quest& quest) {
    const Visitor* visitor = world.land->visitor(role.id);
    if (!visitor || !takesItems(quest)) return {};
    for (const Item& item : world.land->items())
        if (item.scene == visitor->scene && counts(quest, UtilsStr::getIdFromRid(item.name)))
            return "move " + item.name + " " + item.scene;
    return {};
}

// What is to be done next, in a line that is short enough for the tracker. In the table the words that lead there stand
// in brackets.
std::string stepOf(World& world, Role& role, const Quest& quest) {
    const std::string to = quest.text("to"), kind = quest.kind(), what = quest.what(), from = quest.text("from");
    if (ready(role, quest) && kind != "talk")
        return kind == "deliver" ? colored(good, nameOf(what) + "带给") + wayTo(world, role, to)
                                 : colored(good, "回复") + wayTo(world, role, to);
    std::string step = quest.text("step"), way = quest.text("way");
    if (step.empty())
        step = kind == "talk"      ? "去见[" + nameOf(to) + "]"
               : kind == "kill"    ? "击败[" + nameOf(what) + "]"
               : kind == "travel"  ? "前往[" + nameOf(what) + "]"
               : takesItems(quest) ? "找[" + nameOf(what) + "]"
                                   : "使用[" + nameOf(what) + "]";
    if (way.empty()) way = commandToLoot(world, role, quest);
    if (way.empty())
        way = kind == "use" && (from.empty() || hasForUse(role, quest)) ? "open 背包"
                                                                        : commandTo(world, role,
                                                                                    !from.empty()    ? from
                                                                                    : kind == "talk" ? to
                                                                                                     : what);
    if (way.empty()) way = "task " + quest.id;  // the log says more
    const size_t start = step.find('['), end = step.find(']');
    if (start != std::string::npos && end != std::string::npos)
        step = colored(plain, step.substr(0, start)) + link(way, step.substr(start + 1, end - start - 1)) +
               colored(plain, step.substr(end + 1));
    else
        step = colored(plain, step);
    if (quest.count() > 1)
        step += " " + colored(number, std::to_string(std::min(doneOf(role, quest), quest.count())) + "/" +
                                          std::to_string(quest.count()));
    return step;
}

void track(World& world, Session& session, Role& role) {
    auto texts = make<List>();
    const auto add = [&](const std::string& text) { texts->add(makeRecord({{"tp", 1}, {"cmt", text}})); };
    for (const Quest& quest : openQuests(role))
        if (!quest.riddle()) add(stepOf(world, role, quest));
    if (const Pastime today = pastimeOf(role); texts->size() == 0)
        add(colored(plain, "今日：") + link(today.way, today.name));
    session.sendJson(CsKeys::ACMD_TASKS_TRACK, makeRecord({{"ts", texts}}));
}

// The signs over those who wait to hear of a quest.
void sign(World& world, Session& session, Role& role) {
    enum Sign { none, unknown, done, doing };
    const Visitor* visitor = world.land->visitor(role.id);
    const List* people = visitor ? world.land->places(visitor->scene)["ns"].list() : nullptr;
    if (!people) return;
    const std::vector<Quest> open = openQuests(role);
    Packet signs;
    for (const Value& one : *people) {
        Sign shown = none;
        for (const Quest& quest : open)
            if (!quest.riddle() && quest.text("to") == UtilsStr::getIdFromRid(one["rid"].view()) && shown != done)
                shown = ready(role, quest) ? done : doing;
        signs.writeString(one["rid"].str());
        signs.writeByte(shown);
    }
    session.send(CsKeys::ACMD_TASK_STATUS, signs);
}

void celebrate(Session& session) {
    constexpr int completed = 2;
    Packet body;
    body.writeByte(completed);
    body.writeByte(0);
    body.writeString("");
    body.writeLong(0);
    session.send(CsKeys::ACMD_SHOW_EFFECT, body);
}

// Who waits in the same scene has a sign over him.
void tellReady(World& world, Session& session, Role& role, const Quest& quest) {
    const Visitor* visitor = world.land->visitor(role.id);
    if (visitor && !personIn(world, visitor->scene, quest.text("to")).isNothing()) return;
    const std::string to = wayTo(world, role, quest.text("to"));
    const std::string text = quest.kind() == "deliver" ? nameOf(quest.what()) + "有了，把它交给" + to + "吧。"
                                                       : "“" + quest.text("name") + "”已经办妥，" + to + "在等你。";
    Packet body;
    body.writeByte(0);
    body.writeString(quest.id);
    body.writeString(quest.text("name"));
    body.writeShort(static_cast<int>(text.size()));
    for (const char c : text) body.writeByte(c);
    session.send(CsKeys::ACMD_FINISH_TASK, body);
}

// ---- the end of a quest

// What it brings, and says so. Where the client waits for the result of a request, this is it.
void giveReward(World& world, Session& session, Role& role, const Quest& quest, int request) {
    if (const List* rewards = quest.def->list("rwd"))
        for (const Value& one : *rewards)
            if (const int faction = one["f"].integer(); !faction || faction == role.faction)
                receive(session, role, one["i"].str(), one["c"].integer(1));
    session.result(request, 0, reward(world, session, role, {quest.def->integer("exp"), quest.def->integer("money")}));
}

// Whom it brings to come along.
void bring(World& world, const Role& role, const Quest& quest) {
    for (const CompanionKind* kind : {&pets, &mounts})
        if (const std::string id = quest.text(kind->name); !id.empty() && adopt(role, *kind, id))
            world.land->accompany(role, *kind, id);
}

// `words` of the table: speeches, and before them who speaks. Without a name it is whoever waits for the quest.
Value conversation(const Quest& quest, const std::string& words) {
    const std::string speaker = quest.text("to");
    auto speeches = make<List>();
    for (const std::string& speech : UtilsStr::split(words, '|')) {
        constexpr std::string_view colon = "：";
        const size_t end = speech.find(colon);
        const std::string name = end == std::string::npos ? "" : speech.substr(0, end);
        const bool isPerson = name.size() > 1 && name[0] == 'r' && std::isdigit(name[1]);
        const std::string who = name == "我" ? "self" : name == "旁" ? "-" : isPerson ? name : "";
        speeches->add(makeRecord(
            {{"rol", who.empty() ? speaker : who}, {"cmt", who.empty() ? speech : speech.substr(end + colon.size())}}));
    }
    return makeRecord({{"tp", 1}, {"own", speaker}, {"tid", quest.id}, {"ws", speeches}});
}

// Who isn't to be seen before a quest is over, and who or what has gone with one or by a choice. Those who have been
// around for a while know the first.
bool isHidden(const Role& role, std::string_view id) {
    constexpr int beginner = 10;
    return std::ranges::any_of(allQuests(), [&](const Quest& quest) {
        if (!isOver(role, quest.id)) return quest.text("reveals") == id && role.level < beginner;
        const Value& choice = quest.def->get("choices")[choicesOf(role).str(quest.id)];
        return quest.text("leaves") == id || choice["leaves"].view() == id;
    });
}

// What a role does not see of a scene is left out of the message.
void hide(const Role& role, Record& things) {
    for (const char* kind : {"ns", "ss"})
        if (const List* all = things.list(kind)) {
            auto seen = make<List>();
            for (const Value& one : *all)
                if (!isHidden(role, UtilsStr::getIdFromRid(one["rid"].view()))) seen->add(one);
            things.set(kind, seen);
        }
    // Nor does his map list them.
    if (const Record* listed = things.record("npcs")) {
        auto seen = make<Record>();
        for (const Record::Entry& one : *listed)
            if (!isHidden(role, one.key.view())) seen->set(one.key.view(), one.value);
        things.set("npcs", seen);
    }
}

void reveal(World& world, Session& session, const Role& role, const std::string& person) {
    const Visitor* visitor = world.land->visitor(role.id);
    const Value one = visitor ? personIn(world, visitor->scene, person) : Value();
    if (!one.isNothing())
        session.sendJson(CsKeys::ACMD_THINGS, makeRecord({{"eid", visitor->scene}, {"ns", makeList({one})}}));
}

void settle(World& world, Session& session, Role& role);

void end(World& world, Session& session, Role& role, const Quest& quest, const std::string& choice, int request) {
    const bool hid = !quest.text("reveals").empty() && isHidden(role, quest.text("reveals"));
    if (takesItems(quest)) takeItems(role, quest.what(), quest.count());
    setOver(role, quest);
    if (!choice.empty()) choicesOf(role).set(quest.id, choice);
    const int level = role.level;
    giveReward(world, session, role, quest, request);
    if (hid) reveal(world, session, role, quest.text("reveals"));
    const std::string words = choice.empty() ? quest.text("words") : quest.def->get("choices")[choice]["words"].str();
    if (!words.empty()) world.talk(role.id, conversation(quest, words));
    bring(world, role, quest);
    if (!choice.empty()) world.tell(role.id, Deed::does, quest.id + "." + choice);
    // What grows with a new level rises in the same place, and is worth more.
    if (role.level == level) celebrate(session);
}

// `request` is the one that led to it.
void finish(World& world, Session& session, Role& role, const std::string& which, int request) {
    constexpr int refused = 1;
    // A choice stands behind the id.
    const std::vector<std::string> parts = UtilsStr::split(which + ".", '.');
    const std::vector<Quest> before = openQuests(role);
    const auto quest = std::ranges::find(before, parts[0], &Quest::id);
    const Record* choices = quest == before.end() ? nullptr : quest->def->record("choices");
    if (quest == before.end() || !ready(role, *quest) || (choices && !choices->has(parts[1])))
        return session.result(request, refused, "事情还没有办妥");
    end(world, session, role, *quest, choices ? parts[1] : "", request);
    settle(world, session, role);
}

// ---- what happens to open quests

// Ends what needs nobody, and has the client show the rest.
void settle(World& world, Session& session, Role& role) {
    const Visitor* visitor = world.land->visitor(role.id);
    for (bool changed = true; std::exchange(changed, false);)
        for (const Quest& quest : openQuests(role)) {
            // One may be there already.
            if (quest.kind() == "travel" && visitor && visitor->scene == quest.what())
                setDone(role, quest, quest.count());
            if (!quest.endsAlone() || !ready(role, quest)) continue;
            end(world, session, role, quest, "", CsKeys::QCMD_TOUCH);
            changed = true;
        }
    track(world, session, role);
    sign(world, session, role);
}

void witness(World& world, Session& session, Role& role, Deed deed, const std::string& what) {
    static const std::map<std::string, Deed> kinds = {{"kill", Deed::kills},    {"collect", Deed::picks},
                                                      {"deliver", Deed::picks}, {"travel", Deed::arrives},
                                                      {"use", Deed::uses},      {"do", Deed::does}};
    bool changed = false;
    const std::vector<Quest> open = openQuests(role);
    for (const Quest& quest : allQuests()) {
        // There may be something to pick up now.
        changed |= deed == Deed::kills && quest.text("from") == what && takesItems(quest);
        const auto kind = kinds.find(quest.kind());
        if (kind == kinds.end() || kind->second != deed || !counts(quest, what) || isOver(role, quest.id)) continue;
        if (std::ranges::find(open, quest.id, &Quest::id) == open.end()) {
            // Some things one does only once.
            if (deed == Deed::does) setDone(role, quest, doneOf(role, quest) + 1);
            continue;
        }
        if (!takesItems(quest)) setDone(role, quest, doneOf(role, quest) + 1);
        changed = true;
        if (doneOf(role, quest) == quest.count() && !quest.endsAlone()) tellReady(world, session, role, quest);
    }
    if (changed) settle(world, session, role);
}

void list(World& world, Session& session, Role& role, Packet& request) {
    const bool riddles = request.readUnsignedByte() == 1;
    auto quests = make<List>();
    for (const Quest& quest : openQuests(role)) {
        if (quest.riddle() != riddles) continue;
        auto rewards = make<List>();
        if (const List* all = quest.def->list("rwd"))
            for (const Value& one : *all)
                if (const int faction = one["f"].integer(); !faction || faction == role.faction) rewards->add(one);
        if (const int money = quest.def->integer("money")) rewards->add(makeRecord({{"i", "i90"}, {"c", money}}));
        const std::string experience = "经验 +" + quest.def->str("exp");
        quests->add(makeRecord({{"id", quest.id},
                                {"na", quest.text("name")},
                                {"cmt", quest.text("dsc")},
                                {"sta", stepOf(world, role, quest) + "\n" + colored(good, experience)},
                                {"rwd", rewards}}));
    }
    if (const Pastime pastime = pastimeOf(role); quests->size() == 0 && !riddles)
        quests->add(makeRecord({{"id", "today"}, {"na", pastime.name}, {"cmt", pastime.text}}));
    session.sendJson(CsKeys::ACMD_MY_TASKS, makeRecord({{"ts", quests}}));
}

// What a person has to do with the role's quests comes before all else that he offers.
void offer(Role& role, Record& person) {
    const std::string id = UtilsStr::getIdFromRid(person.str("rid"));
    auto operations = make<List>();
    for (const Quest& quest : openQuests(role)) {
        if (quest.text("to") != id) continue;
        if (!person.list("ts")) person.set("ts", make<List>());
        person.list("ts")->add(makeRecord({{"id", quest.id}}));
        if (!ready(role, quest)) continue;
        const auto add = [&](const std::string& name, const std::string& argument) {
            operations->add(makeRecord({{"id", "quest"}, {"name", name}, {"arg", argument}}));
        };
        if (const Record* choices = quest.def->record("choices")) {
            person.set("dsc", quest.def->get("asks"));
            for (const Record::Entry& choice : *choices)
                add("【抉择】" + choice.value["name"].str(), quest.id + "." + std::string(choice.key.view()));
        } else
            add("【任务】" + quest.text("name"), quest.id);
    }
    if (operations->size() == 0) return;
    if (const List* others = person.list("ops"))
        for (const Value& operation : *others) operations->add(operation);
    person.set("ops", operations);
}

}  // namespace

static Answers quests([](World& world) {
    world.on(CsKeys::QCMD_MY_TASKS, list);
    world.offers.emplace_back(offer);
    world.operations["quest"] = [&world](Session& session, Role& role, const Words& words) {
        finish(world, session, role, words.empty() ? "" : words.back(), CsKeys::QCMD_TOUCH_NPC);
    };
    // Whoever waits for news asks for it himself, unless there is something to decide.
    world.greetings.emplace_back([&world](Session& session, Role& role, const std::string& rid) {
        for (const Quest& quest : openQuests(role)) {
            if (quest.text("to") != UtilsStr::getIdFromRid(rid) || !ready(role, quest) || quest.def->has("choices"))
                continue;
            finish(world, session, role, quest.id, CsKeys::QCMD_TOUCH);
            return true;
        }
        return false;
    });
    world.views.emplace_back(hide);
    world.witnesses.emplace_back([&world](Session& session, Role& role, Deed deed, const std::string& what) {
        witness(world, session, role, deed, what);
    });
    // Somebody new in a scene, or on a new line, hears of his quests as soon as he sees it.
    struct Place {
        Weak<Session> line;
        std::string scene;
    };
    world.beats.emplace_back([&world, seen = std::map<std::string, Place>()]() mutable {
        for (Role& role : world.roles) {
            const Visitor* visitor = world.land->visitor(role.id);
            const Ref<Session> session = world.sessionOf(role.id);
            const std::string scene = visitor && session ? visitor->scene : "";
            const Place before = std::exchange(seen[role.id], {Weak<Session>(session), scene});
            if (scene.empty() || (before.scene == scene && before.line.get() == session)) continue;
            for (const Quest& quest : allQuests())
                if (isOver(role, quest.id) && quest.text("wakes") == scene) world.land->wake(scene);
            settle(world, *session, role);
        }
    });
});

}  // namespace practice
