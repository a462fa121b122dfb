/*
 * Answers a client that looks at, touches, talks to or challenges a person in a scene, or handles
 * a corpse. personOf() builds a fresh record from the definition id, world.personFor completes it
 * with the rid and with what the callbacks in world.offers add, and viewing sends it. The ids
 * inside its ops are what the touch command looks up in world.operations, a table that other
 * answers fill too. A touch that ends without session.refused is told to the world as a deed.
 * Since the record is built anew for a view, what is removed for one role doesn't affect another.
 */
#include <algorithm>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "practice/server/Purse.h"
#include "practice/server/Quests.h"

// What people in the scenes say and offer, and what corpses hold.
namespace practice {

using core::CsKeys;
using game::UtilsStr;

namespace {

constexpr int refused = 1;

// Builds one entry of an ops list. The id has to equal a key of world.operations for a touch to
// find its handler; more adds optional fields such as arg, or fms for a form.
Value operation(const char* id, const char* name, std::initializer_list<std::pair<std::string_view, Value>> more = {}) {
    Ref<Record> made = makeRecord({{"id", id}, {"name", name}});
    for (const auto& [key, value] : more) made->set(key, value);
    return made;
}

// A form with each kind of input.
Value engraving() {
    return makeRecord(
        {{"tl", "刻字"},
         {"caption", "1"},
         {"cap", "想在兵器上刻什么？"},
         {"fds", makeList({makeRecord({{"id", "word"}, {"name", "字样"}, {"dft", "清溪"}}),
                           makeRecord({{"id", "times"}, {"name", "遍数"}, {"dft", "1"}, {"vtp", 2}}),
                           makeRecord({{"id", "ink"}, {"name", "颜色"}, {"opt", "gold:金色,red:朱红"}})})}});
}

// What is particular about somebody.
Ref<Record> personOf(const std::string& definition) {
    if (definition == "r1")
        return makeRecord({{"xqn", "[color=#ffcc66]喜好：好茶、好故事[/color]"},
                           {"tlk", true},
                           {"ops", makeList({operation("talk_village", "打听村子的来历"),
                                             operation("incense", "捐一炷香火",
                                                       {{"cf", "捐十两银子给村里的祠堂吗？"}, {"arg", "10"}})})}});
    if (definition == "r2") return makeRecord({{"sis", makeList({"i31", "i32", "i33"})}, {"hsh", true}});
    if (definition == "r3")
        return makeRecord(
            {{"is_mst", true},
             {"crw", true},
             {"ops", makeList({operation("engrave", "给兵器刻字", {{"fms", engraving()}, {"arg", "r3"}})})}});
    if (definition == "r4")
        return makeRecord({{"tlk", true}, {"ops", makeList({operation("talk_forest", "问问竹海里的妖气")})}});
    // What the client points to first is his way into the valley.
    if (definition == "r5")
        return makeRecord({{"xqn", "[url=event:touch r5 valley]进入副本“锁龙谷”[/url]，走我的近路，只收一句好听的话。"},
                           {"sis", makeList({"i34", "i35", "i37", "i80", "i81", "i82", "i83", "i84", "i85", "i86",
                                             "i87", "i88", "i89"})},
                           {"ops", makeList({operation("lead", "请他带路去云竹海")})}});
    if (definition == "r625") return makeRecord({{"ops", makeList({operation("crane", "飞往云顶观")})}});
    // An id without a case above gives an empty record rather than null, so the caller can add
    // fields without a test.
    return makeRecord({});
}

// The pedlar leads only those who will come back, and into the valley whom the story sends there: the client points to
// that way and shades his wares. Until then he just sells.
constexpr const char *pedlar = "r5", *beforeValley = "t25";
// Level 8 itself is enough: the comparison is less-than, so a role of level 7 gets no ops from the
// pedlar and one of level 8 does.
constexpr int experienced = 8;

Value speech(const char* speaker, const char* text) { return makeRecord({{"rol", speaker}, {"cmt", text}}); }

// Fills the table that the touch command searches. Handlers that need the world hold it by
// reference, so it has to outlive them; session and role arrive with the call.
void addOperations(World& world) {
    world.operations["talk_village"] = [&world](Session&, Role& role, const Words&) {
        // Made apart from the other lines because it carries zy, a link, for which speech() has no
        // parameter.
        Ref<Record> last = makeRecord({{"rol", "r1@1"},
                                       {"cmt", "守山门的人住下来，就有了村子。山门还在，过了石桥往东就是。"},
                                       {"zy", "[url=event:move r2@1]先去见见药娘[/url]"}});
        world.talk(role.id, makeRecord({{"tp", 1},
                                        {"own", "r1@1"},
                                        {"ws", makeList({speech("", "我爷爷的爷爷来的时候，这里只有一条溪和一片竹子。"),
                                                         speech("self", "那村子是怎么来的？"), last})}}));
    };
    world.operations["talk_forest"] = [&world](Session&, Role& role, const Words&) {
        world.talk(role.id,
                   makeRecord({{"tp", 1},
                               {"own", "r4@1"},
                               {"ws", makeList({speech("", "嘘——锁龙谷的封印松了。老夫的绿豆糕，这几天吃着都是腥的！"),
                                                speech("-", "竹叶沙沙地响了起来……")})}}));
    };
    world.operations["incense"] = [](Session& session, Role& role, const Words& words) {
        // The price is the second word: 10 gives 10, a missing word gives 0, and -5 is raised to
        // 0, since otherwise pay() would be asked for a negative amount.
        const double price = words.size() > 1 ? std::max(0.0, Value(words[1]).num()) : 0;
        if (pay(session, role, CsKeys::QCMD_TOUCH_NPC, Currency::money, price))
            session.result(CsKeys::QCMD_TOUCH_NPC, 0, "祠堂里香烟袅袅");
    };
    world.operations["engrave"] = [](Session& session, Role&, const Words& words) {
        session.result(CsKeys::QCMD_TOUCH_NPC, 0, words.size() > 1 ? "刻好了：" + words[1] : "刻好了");
    };
    // Two ids share one body: lead shows the first things of s2 and valley those of s16. No ops
    // list in personOf() has valley; the link in the pedlar's xqn names it. The scene is captured
    // by value, because the loop variable is gone when a role touches him.
    for (const auto& [id, scene] : {std::pair("lead", "s2"), {"valley", "s16"}})
        world.operations[id] = [&world, scene = scene](Session& session, Role& role, const Words&) {
            session.sendJson(CsKeys::ACMD_THINGS, world.firstThings(role, scene));
        };
}

}  // namespace

static Answers npcs([](World& world) {
    addOperations(world);
    // The rid must be set before the offers run, since an offer may read it to see whether the
    // person is the right one, as that of the priest does. The pedlar's conditions come last, so
    // that removing ops also takes away what an offer added to him. A role of level 9 for whom t25
    // isn't over keeps his ops but loses the xqn with the way into the valley.
    world.personFor = [&world](Role& role, const std::string& rid) -> Value {
        Ref<Record> person = personOf(UtilsStr::getIdFromRid(rid));
        person->set("rid", rid);
        for (const char* pleasure : {"gvi", "gvm", "dar"}) person->set(pleasure, true);
        for (const auto& offer : world.offers) offer(role, *person);
        if (UtilsStr::getIdFromRid(rid) == pedlar) {
            if (role.level < experienced) person->remove("ops");
            if (!isOver(role, beforeValley)) person->remove("xqn");
        }
        return person;
    };
    world.on(CsKeys::QCMD_VIEW_NPC, [&world](Session& session, Role& role, Packet& request) {
        const std::string rid = request.readString();
        // Refused here, before a greeting can see an rid of another kind.
        if (!rid.starts_with('r')) return session.result(CsKeys::QCMD_VIEW_NPC, refused, "他已经走远了");
        // A greeting that returns true has dealt with the request, so the remaining ones are
        // skipped and no person is sent.
        for (const auto& greet : world.greetings)
            if (greet(session, role, rid)) return;
        session.sendJson(CsKeys::ACMD_VIEW_NPC, world.personFor(role, rid));
    });
    world.on(CsKeys::QCMD_TOUCH_NPC, [&world](Session& session, Role& role, Packet& request) {
        // This string isn't used, but it has to be read so that the next read gives the
        // operation's id. wordsIn() then works on what follows.
        request.readString();
        const std::string id = request.readString();
        auto found = world.operations.find(id);
        if (found == world.operations.end())
            return session.result(CsKeys::QCMD_TOUCH_NPC, refused, "对方不明白你的意思");
        found->second(session, role, wordsIn(request));
        // Told after the handler has run, because before that it isn't known whether the touch is
        // refused.
        if (!session.refused) world.tell(role.id, World::Deed::does, id);
    });
    world.on(CsKeys::QCMD_TALK_TO_NPC, [](Session& session, Role&, Packet& request) {
        // The reads follow the order of the declarations, rid before question. Whatever is asked,
        // the reply is the same sentence with the question quoted in it.
        const std::string rid = request.readString(), question = request.readString();
        session.sendJson(CsKeys::ACMD_SHOW_OPS,
                         makeRecord({{"own", rid}, {"tlk", true}, {"dsc", "“" + question + "……这可说来话长。”"}}));
    });
    world.on(CsKeys::QCMD_DARE_NPC, [](Session& session, Role&, Packet& request) {
        // A challenge is refused whoever receives it; the definition is read just for the name in
        // the message.
        const std::string name = core::Defs::getString("robot", UtilsStr::getIdFromRid(request.readString()), "name");
        session.result(CsKeys::QCMD_DARE_NPC, refused, name + "笑着摆摆手：改天再比划。");
    });

    world.on(CsKeys::QCMD_VIEW_CORPSE, [](Session& session, Role&, Packet& request) {
        // The same two operations are listed for whatever rid comes in. Whether the body still
        // lies there is tested when it is touched.
        session.sendJson(
            CsKeys::ACMD_VIEW_CORPSE,
            makeRecord({{"rid", request.readString()},
                        {"ops", makeList({operation("search", "翻找一番"), operation("bury", "就地掩埋")})}}));
    });
    world.on(CsKeys::QCMD_TOUCH_CORPSE, [&world](Session& session, Role&, Packet& request) {
        const std::string body = request.readString();
        // A word other than bury counts as a search, which leaves the body where it is.
        const bool buried = request.readString() == "bury";
        // The body can vanish between viewing and touching, for instance because somebody buried
        // it, so it is looked for on the land before it is cleared or searched.
        if (std::ranges::none_of(world.land->items(), [&](const Item& one) { return one.name == body; }))
            return session.result(CsKeys::QCMD_TOUCH_CORPSE, refused, "它已经不在这里了");
        if (buried) world.land->clear(body);
        session.result(CsKeys::QCMD_TOUCH_CORPSE, 0, buried ? "愿它安息" : "除了几道旧伤，什么也没有");
    });
});

}  // namespace practice
