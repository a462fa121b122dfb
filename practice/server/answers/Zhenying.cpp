/*
 * Runs a knockout among sixteen entrants for each camp, then serves the king's orders and the
 * officers' wages. The first sign-up starts a short gathering, after which the bracket is drawn
 * and its stages follow one another. A stage ends when all its matches are decided, by players
 * entering, by comparing levels or by the time limit; the last one leads to the crowning, which
 * rewrites the camp's offices. No fight is simulated: entering first is what wins. Delayed calls
 * carry the turn they were made in and do nothing once it has passed.
 */
#include <algorithm>
#include <array>

#include "core/CsKeys.h"
#include "mv/AttrCode.h"
#include "practice/server/Bag.h"
#include "practice/server/Camp.h"
#include "practice/server/Later.h"
#include "practice/server/Purse.h"

// The war for the crown of a camp, and what a king orders. Who signs up is among sixteen entrants; who then enters his
// matches wins them, and who stays away has lost after a while. The winner is king, and those whom he left behind hold
// the offices.
namespace practice {

using core::CsKeys;

namespace {

constexpr int refused = 1;
// In milliseconds. The rest of ten minutes also serves as the length of a mute.
constexpr double second = 1000, toGather = 10 * second, toEnter = 60 * second, toRest = 600 * second;

// One war of one camp, used again for each new round of sign-ups. Row s of `rounds_` holds who
// reached stage s, in its first 16 >> s places; places 2m and 2m + 1 fight for place m of the next
// row. An empty string there means that the match is undecided.
class KingWar : public Object {
public:
    KingWar(World& world, Camp& camp) : world_(world), camp_(camp) {}

    // `state["zdz"]` is what a player's screens know of it: 1 while he can sign up.
    void signUp(Session& session, const Role& role);
    void enter(Session& session, const Role& role);
    Value describe() const;

protected:
    void onMade() override;

private:
    // The rows hold 16, 8, 4, 2 and 1 names, so four stages are fought and the fifth row is only
    // the winner.
    static constexpr int entrants = 16, stages = 5;

    void open(bool open);
    void begin();
    void draw();
    void beginStage(int stage);
    void win(const std::string& role);
    // Those whom nobody plays fight among themselves; true when the stage is over.
    bool decide(bool all);
    void settle(bool all);
    void crown();
    int placeOf(const std::string& role) const;
    // Dereferences what `find` returns, so the id must belong to a role of the world.
    bool isPlayed(const std::string& role) const { return world_.isPlayed(*world_.find(role)); }
    Ref<Record> node(int stage, int place) const;

    // Both are references, so the world and the camp must outlive the war.
    World& world_;
    Camp& camp_;
    std::vector<std::string> signed_;
    std::array<std::array<std::string, entrants>, stages> rounds_;
    // It is -1 between wars, and only then are sign-ups taken.
    int stage_ = -1;  // whose matches are fought
    int turn_ = 0;    // counts them all
};

void KingWar::signUp(Session& session, const Role& role) {
    constexpr int command = CsKeys::QCMD_BM_ZDZ;
    if (stage_ >= 0) return session.result(command, refused, "帝君之战已经开始，请等下一届");
    if (std::ranges::count(signed_, role.id)) return session.result(command, refused, "你已经报名了，请等待开战");
    if (signed_.size() == entrants) return session.result(command, refused, "名额已满，请等下一届");
    signed_.push_back(role.id);
    session.result(command, 0, "报名成功，很快就会开战");
    // Only the first sign-up sets the timer, so the time runs from it and later ones don't prolong
    // it. The weak reference keeps the timer from holding the war alive.
    if (signed_.size() == 1)
        after(toGather, [war = Weak<KingWar>(this)] {
            if (const Ref<KingWar> alive = war.get()) alive->begin();
        });
}

// The state is set for every role of the camp, but the change is sent only for those who have a
// visitor in the land.
void KingWar::open(bool open) {
    for (Role& role : world_.roles) {
        if (!camp_.has(role)) continue;
        role.state->set("zdz", open ? 1 : 0);
        if (const Visitor* visitor = world_.land->visitor(role.id))
            world_.land->change(*visitor, {{mv::ATTR_ZDZ_STATUE, open}});
    }
}

// The last war can still be seen.
void KingWar::onMade() {
    draw();
    // `decide` works on `stage_`, so the member itself is the loop's counter. Nobody is crowned
    // here; only the bracket is filled, for `describe` to show.
    for (stage_ = 0; stage_ + 1 < stages; ++stage_) decide(true);
    stage_ = -1;
    // `draw` has filled the list up to sixteen; left so, it would turn away every sign-up as full.
    signed_.clear();
}

void KingWar::begin() {
    open(false);
    draw();
    beginStage(0);
}

void KingWar::draw() {
    for (const Role* one : camp_.people())
        if (signed_.size() < entrants) signed_.push_back(one->id);
    // The first to come meet each other last.
    rounds_ = {};
    // Reads sixteen names, so the camp's people must be enough to fill the places left free.
    for (int i = 0; i < entrants; ++i) {
        // Reverses the four bits of i: 0, 1, 2, 3 go to places 0, 8, 4, 12. The first two thus
        // stand in different halves and can meet only in the final, while 0 and 8 land on places 0
        // and 1 and meet at once.
        const int place = (i & 1) << 3 | (i & 2) << 1 | (i & 4) >> 1 | (i & 8) >> 3;
        rounds_[0][place] = signed_[i];
    }
}

void KingWar::beginStage(int stage) {
    stage_ = stage;
    // If nobody plays in this stage, this decides it whole and goes on to the next stage or the
    // crowning before it returns. The check below then stops this call from announcing and timing
    // a stage that is over.
    settle(false);
    if (stage_ != stage) return;
    camp_.tell(Alert::announcement, "帝君之战：比赛开始了，在阵营窗口点自己的名字进入！");
    // When the time is up, the matches still open are decided by force. If the stage has ended
    // before, `turn_` has moved on and the timer does nothing.
    after(toEnter, [war = Weak<KingWar>(this), turn = ++turn_] {
        const Ref<KingWar> alive = war.get();
        if (alive && alive->turn_ == turn) alive->settle(true);
    });
}

// Gives -1 between wars, and also for someone already beaten, as he is missing from the current
// row.
int KingWar::placeOf(const std::string& role) const {
    if (stage_ < 0) return -1;
    const auto& round = rounds_[stage_];
    const auto found = std::ranges::find(round, role);
    return found == round.end() ? -1 : int(found - round.begin());
}

void KingWar::enter(Session& session, const Role& role) {
    constexpr int command = CsKeys::QCMD_ENTER_KING_WAR;
    const int place = placeOf(role.id);
    if (place < 0) return session.result(command, refused, "这不是你的比赛，请先报名参战");
    // Places 6 and 7 both lead to place 3 of the next row; a name there means that the match is
    // decided.
    if (!rounds_[stage_ + 1][place / 2].empty()) return session.result(command, refused, "这一场已经结束，请等下一轮");
    session.result(command, 0, "比赛开始");
    // The win comes a little later, when the stage may be over, hence the comparison of turns. An
    // unchanged turn also means an unchanged stage, so `win` can count on finding the role in the
    // current row.
    world_.soon(role.id, [war = Ref<KingWar>(this), turn = turn_](Session&, const Role& role) {
        if (war->turn_ == turn) war->win(role.id);
    });
}

// The first of a pair to get here wins, and the other's later call ends at the check. `place ^ 1`
// is the opponent: 6 for 7 and 7 for 6.
void KingWar::win(const std::string& role) {
    const int place = placeOf(role);
    std::string& winner = rounds_[stage_ + 1][place / 2];
    if (!winner.empty()) return;
    winner = role;
    const Role* loser = world_.find(rounds_[stage_][place ^ 1]);
    camp_.tell(Alert::announcement, "帝君之战：" + world_.find(role)->name + "战胜了" + loser->name + "！");
    settle(false);
}

// Fills the open matches of the current stage. Without `all`, a match with a player on either side
// stays open and the result is false; with it, every match is decided.
bool KingWar::decide(bool all) {
    const auto& round = rounds_[stage_];
    auto& next = rounds_[stage_ + 1];
    bool decided = true;
    for (int match = 0; match < entrants >> (stage_ + 1); ++match) {
        if (!next[match].empty()) continue;
        const std::string &one = round[2 * match], &other = round[2 * match + 1];
        if (!all && (isPlayed(one) || isPlayed(other))) {
            decided = false;
            continue;
        }
        // A player who gets here has stayed away, so he loses to the other side, even if that is a
        // player too. Between two whom nobody plays the higher level wins, and the first one if
        // they are equal. The name hides the time constant `second`.
        const bool second = isPlayed(one) || (!isPlayed(other) && world_.find(other)->level > world_.find(one)->level);
        next[match] = second ? other : one;
    }
    return decided;
}

void KingWar::settle(bool all) {
    if (!decide(all)) return;
    // Makes the stage's timer and any win still on its way stale before the next stage begins.
    ++turn_;
    stage_ + 2 < stages ? beginStage(stage_ + 1) : crown();
}

void KingWar::crown() {
    const std::string king = rounds_[stages - 1][0];
    // These eight include everyone who can get a post below, so they leave their old offices
    // before the old officers are joined to the new ones.
    for (const std::string& one : rounds_[1]) camp_.dismiss(one);
    camp_.queen.clear();
    camp_.king.id = king;
    // By how far they came, before those who have been in office.
    std::vector<Officer> ministers, generals;
    // The loser of the final becomes minister. The two beaten one stage earlier come first among
    // the generals, then the four beaten before them; who lost his first match gets nothing.
    for (int stage = stages - 2; stage > 0; --stage)
        for (int place = 0; place < entrants >> stage; ++place)
            if (const std::string& one = rounds_[stage][place]; rounds_[stage + 1][place / 2] != one)
                (stage == stages - 2 ? ministers : generals).push_back({one});
    // New officers go to the front and the old ones follow, so the cut at `most` falls on the old
    // ones at the end.
    const auto join = [](std::vector<Officer>& before, std::vector<Officer>& now, size_t most) {
        now.insert(now.end(), before.begin(), before.end());
        now.resize(std::min(now.size(), most));
        before = now;
    };
    join(camp_.ministers, ministers, Camp::mostMinisters);
    join(camp_.generals, generals, Camp::mostGenerals);
    camp_.votes.clear();
    camp_.showDuties();
    camp_.log(world_.find(king)->name + "赢得帝君之战，登上帝位");
    camp_.tell(Alert::announcement, "帝君之战：" + world_.find(king)->name + "登上帝位！");
    // `rounds_` is left as it is, so the finished bracket can be shown until the next draw.
    stage_ = -1;
    signed_.clear();
    after(toRest, [war = Weak<KingWar>(this)] {
        if (const Ref<KingWar> alive = war.get()) alive->open(true);
    });
}

// Builds the tree downwards: place 1 of stage 2 has places 2 and 3 of stage 1 below it. An
// undecided place has no id or name but still shows the two below it.
Ref<Record> KingWar::node(int stage, int place) const {
    auto record = make<Record>();
    if (const Role* role = world_.find(rounds_[stage][place])) {
        record->set("id", role->id);
        record->set("na", role->name);
    }
    if (stage > 0) record->set("lls", makeList({node(stage - 1, 2 * place), node(stage - 1, 2 * place + 1)}));
    return record;
}

Value KingWar::describe() const {
    // During a war the trees start at the row being filled: in stage 0 that is row 1, with eight
    // trees of one match each. Between wars there is a single tree, from the winner down.
    const int top = stage_ >= 0 ? stage_ + 1 : stages - 1;
    auto nodes = make<List>();
    for (int place = 0; place < entrants >> top; ++place) nodes->add(node(top, place));
    return makeRecord({{"kwst", top}, {"kwls", nodes}});
}

// ---- the king's orders

enum Order { mute = 1, imprison, release, summon, decree };

void silence(Role& person) {
    person.state->set("muted", true);
    // Holds the state rather than the reference to the role, which need not last as long as the
    // timer.
    after(toRest, [state = person.state] { state->remove("muted"); });
}

void onPerson(Session& session, Camp& camp, const Role& king, Role* person, int order) {
    constexpr int command = CsKeys::QCMD_KING_OPS, most = 3;
    if (!person || !camp.has(*person)) return session.result(command, refused, "本阵营没有这个人，请检查名字");
    if (person->id == king.id) return session.result(command, refused, "不能对自己下令，请选择别人");
    // Comes before the counters, so a release uses up none of the day's orders.
    if (order == release) {
        if (!std::erase(camp.captives, person->id)) return session.result(command, refused, "他没有被囚禁");
        return session.result(command, 0, "释放了" + person->name);
    }
    // A reference to the camp's own counter. It is raised only at the end, so a refused order
    // doesn't count.
    int& used = order == mute ? camp.muted : camp.imprisoned;
    if (used == most) return session.result(command, refused, "次数已经用完，请明天再来");
    if (order == mute) {
        silence(*person);
    } else {
        if (std::ranges::count(camp.captives, person->id)) return session.result(command, refused, "他已经被囚禁了");
        camp.captives.push_back(person->id);
    }
    ++used;
    session.result(command, 0, person->name + (order == mute ? "被禁言了" : "被囚禁了"));
}

void command(World& world, Session& session, Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_KING_OPS, summonPrice = 50, decreePrice = 100;
    Camp& camp = Camp::of(world, role);
    const int order = request.readByte();
    // Holds the decree or the person's id or name, depending on the order.
    const std::string text = request.readString();
    if (camp.king.id != role.id) return session.result(command, refused, "只有帝君可以下令，请参加帝君之战");
    if (order == decree) {
        // Checked before paying, so an empty decree costs nothing.
        if (text.empty()) return session.result(command, refused, "请先写下圣旨");
        if (!pay(session, role, command, Currency::money, decreePrice)) return;
        session.result(command, 0, "圣旨已颁布");
        return camp.tell(Alert::decree, text);
    }
    if (order == summon) {
        if (!pay(session, role, command, Currency::money, summonPrice)) return;
        session.result(command, 0, "召集令已发出");
        return camp.tell(Alert::announcement, "帝君" + role.name + "召集众人！");
    }
    Role* person = world.find(text);
    // An id goes before a name.
    onPerson(session, camp, role, person ? person : world.findByName(text), order);
}

// The duty divides the wages: 1 brings 1000, 2 brings 500 and 3 brings 333. Zero means no office
// and must be refused before the division.
void payOfficer(Session& session, const Role& role) {
    constexpr int wages = 1000;
    if (!role.duty) return session.result(CsKeys::QCMD_FETCH_FL, refused, "你还没有官职，请参加帝君之战");
    if (role.state->flag("paid")) return session.result(CsKeys::QCMD_FETCH_FL, refused, "今天已经领过了，请明天再来");
    role.state->set("paid", true);
    receiveMoney(session, role, wages / role.duty);
    session.result(CsKeys::QCMD_FETCH_FL, 0, "领取了" + std::to_string(wages / role.duty) + "银两");
}

}  // namespace

static Answers camps([](World& world) {
    // Makes a camp's war when it is first asked for. The map is shared because each handler holds
    // its own copy of this lambda, and all must find the same war.
    const auto warOf = [&world,
                        wars = std::make_shared<std::map<std::string, Ref<KingWar>>>()](const Role& role) -> KingWar& {
        Camp& camp = Camp::of(world, role);
        Ref<KingWar>& war = (*wars)[camp.id];
        if (!war) war = make<KingWar>(world, camp);
        return *war;
    };
    world.on(CsKeys::QCMD_BM_ZDZ,
             [warOf](Session& session, Role& role, Packet&) { warOf(role).signUp(session, role); });
    world.on(CsKeys::QCMD_ENTER_KING_WAR,
             [warOf](Session& session, Role& role, Packet&) { warOf(role).enter(session, role); });
    world.on(CsKeys::QCMD_VIEW_KING_WAR, [warOf](Session& session, Role& role, Packet&) {
        session.sendJson(CsKeys::ACMD_VIEW_KING_WAR, warOf(role).describe());
    });
    world.on(CsKeys::QCMD_KING_OPS, command);
    world.on(CsKeys::QCMD_FETCH_FL, [](Session& session, Role& role, Packet&) { payOfficer(session, role); });
});

}  // namespace practice
