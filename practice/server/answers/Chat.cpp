/*
 * Delivers chat lines to those who may read them and lets the inhabitants talk. A player's line
 * goes through answer, which checks it, finds the partner of a private line, packs it once with
 * lineOf and sends it to the entered sessions that qualify. If nobody plays the partner,
 * answerInPrivate schedules a reply in his name. On the world's beats gossip speaks for a
 * passer-by, with the same lineOf and hears.
 */
#include "core/CsKeys.h"
#include "practice/server/Company.h"

// Chat lines come back to whoever may read them, the sender included. In a lively world others talk, too.
namespace practice {

using core::CsKeys;

namespace {
constexpr int refused = 1;
enum Channel { privateLine = 0, team = 3, nation = 4, clan = 7 };  // all others are for everybody

// What passers-by say, and on which channel.
struct Remark {
    int channel;
    const char* words;
    const char* scene = nullptr;  // where alone that makes sense
};
constexpr Remark remarks[] = {
    {1, "有人一起去云竹海吗？三缺一！"},    {6, "今天的溪水真清啊。", "s1"},
    {1, "收青竹笋，价格好商量/xin"},        {2, "祝清溪村的各位道友修行顺利！"},
    {6, "听说锁龙谷又有动静了……"},          {7, "今晚帮派集会，祠堂前见。"},
    {1, "白额虎王怎么打？躺了三次了/ll"},   {4, "守住石桥，别让他们过来！"},
    {1, "新来的别怕，跟着任务走就好/zan"},  {3, "等等我，我去买几颗回春丹。"},
    {6, "糖葫芦！给我留一串！", "s1"},      {1, "夜光溪的药草开花了，快来看/se"},
    {6, "嘘……别吓跑了林子里的鸟。", "s2"},  {6, "这蘑菇刚才是不是动了一下？", "s2"},
    {6, "数到第九条鱼，又数乱了。", "s98"}, {1, "谁家的熊猫啃了我的竹篮/kun"},
    {6, "山上的风，吹得人想唱歌。", "s17"},
};

Packet lineOf(int channel, const Role& from, const std::string& words, const Role* to = nullptr) {
    Packet line;
    line.writeByte(channel);
    line.writeString(from.id);
    line.writeString(from.name);
    // Only private lines carry a partner, between sender and text, so a reader must know from the
    // channel whether to expect him.
    if (to) {
        line.writeString(to->id);
        line.writeString(to->name);
    }
    line.writeString(words);
    return line;
}

bool hears(const Role& listener, const Role& speaker, int channel) {
    // Takes a pointer to a member, so one comparison serves team, clan and nation.
    const auto share = [&](std::string Role::*group) { return listener.*group == speaker.*group; };
    if (&listener == &speaker) return true;
    // Without the test for an empty name, all who have no team would count as one team. The same
    // holds for clans below.
    if (channel == team) return !speaker.team.empty() && share(&Role::team);
    if (channel == clan) return !speaker.clan.empty() && share(&Role::clan);
    return channel != nation || share(&Role::nation);
}

// One of those who walk about says something now and then.
void gossip(World& world, int& beat) {
    constexpr int every = 24;  // beats
    const std::vector<Inhabitant>& people = world.land->passersBy();
    // Beats count only while there are passers-by, and 23 of 24 end here.
    if (people.empty() || ++beat % every) return;
    const size_t turn = static_cast<size_t>(beat / every);
    const auto& [channel, words, scene] = remarks[turn % std::size(remarks)];
    // Steps of five vary the speaker: with three people, turn 1 picks index 2 and turn 2 index 1.
    // The 17 remarks come round in order.
    const Inhabitant& speaker = people[turn * 5 % people.size()];
    // The turn is lost if the speaker is elsewhere; the remark waits for the next round.
    if (scene && speaker.scene != scene) return;
    const Role& person = *world.find(speaker.name);
    for (const Role& role : world.roles) {
        const Visitor* visitor = world.land->visitor(role.id);
        // Even remarks for everybody reach only the speaker's own scene.
        if (visitor && visitor->scene == speaker.scene && hears(role, person, channel))
            world.send(role.id, CsKeys::ACMD_CHAT_MSG, lineOf(channel, person, words));
    }
}

// What people answer when a player writes to them.
constexpr const char* replies[] = {"你好呀！我正忙着呢，回头聊。", "在的，有什么事吗？", "嗯，知道了。",
                                   "哈哈，改天一起去云竹海！"};

void answerInPrivate(World& world, const Role& from, const Role& to) {
    // The reply depends on the byte lengths of both names, so the same pair gets the same one each
    // time: 6 and 9 make 15, which picks index 3. The partner is captured by reference and must
    // still exist when this runs.
    world.soon(from.id, [&to, turn = from.name.size() + to.name.size()](Session& session, Role& role) {
        const char* words = replies[turn % std::size(replies)];
        session.send(CsKeys::ACMD_CHAT_MSG, lineOf(privateLine, to, words, &role));
    });
}
}  // namespace

static void answer(World& world, Session& session, const Role& from, Packet& request) {
    int channel = request.readUnsignedByte();
    std::string target = request.readString(), text = request.readString();
    if (text.empty()) return session.result(CsKeys::QCMD_CHAT_MSG, refused, "现在不能说话");
    if (from.state->flag("muted"))
        return session.result(CsKeys::QCMD_CHAT_MSG, refused, "你被帝君禁言了，请过一会儿再说");

    // Some screens name the partner, others send the id.
    const Role* to = nullptr;
    if (channel == privateLine) {
        to = world.find(target);
        if (!to) to = world.findByName(target);
        if (!to) return session.result(CsKeys::QCMD_CHAT_MSG, refused, "没有这个人");
        // Writing to oneself is allowed but makes no acquaintance.
        if (to != &from) meet(from, *to);
    }

    const Packet line = lineOf(channel, from, text, to);
    // Goes through the sessions of all lines, not just the sender's. Each list is copied first, so
    // the loop does not depend on it staying unchanged while lines are sent.
    for (const Ref<GameServer>& server : world.lines)
        for (const Ref<Session>& one : std::vector<Ref<Session>>(server->sessions()))
            if (const Role* role = one->entered ? world.find(one->role) : nullptr)
                if (to ? role == &from || role == to : hears(*role, from, channel))
                    one->send(CsKeys::ACMD_CHAT_MSG, line);
    if (to && !world.isPlayed(*to)) answerInPrivate(world, from, *to);
}

static Answers chat([](World& world) {
    world.on(CsKeys::QCMD_CHAT_MSG, answer);
    // The counter lives in the mutable lambda and so lasts from beat to beat.
    world.beats.emplace_back([&world, beat = 0]() mutable { gossip(world, beat); });
});

}  // namespace practice
