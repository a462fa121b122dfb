#include "core/Asking.h"

#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "core/GameLine.h"
#include "core/ports/GamePort.h"
#include "stage/base/Single.h"
#include "stage/display/Stage.h"
#include "stage/input/PointerInput.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Loop.h"

namespace core {

// The list in which all stand who ask.
class Questions : public Object, public Single<Questions> {
public:
    void listenTo(Asking* who, int message, int request, const Asking::Heard& handler, bool unasked);
    void add(Asking* who, int request, const Asking::Heard& done, const std::vector<Value>& arguments, bool covers);
    void endWaits(const Asking* who);
    bool waits(const Asking* who, int request) const;
    bool isNext(const Asking* who, int request) const;
    void leave(const Asking* who);

    std::set<int> quiet;
    bool inBackground = false;
    std::vector<std::pair<int, Asking::Followed>> followers;

protected:
    void onMade() override;

private:
    struct Question {
        Asking* who;
        Ref<Object> alive;  // what is pending keeps its object
        int request;
        Asking::Heard done;
        std::vector<Value> arguments;
        bool covers;
        bool inBackground;
        double asked;          // when; or when it was granted
        bool ended = false;    // no longer waits, but its answers are still to come
        bool granted = false;  // its result has come, its data may follow
    };
    struct Ear {
        Asking* who;
        int request;
        Asking::Heard handler;
        bool unasked;
    };

    using Place = std::vector<Question>::iterator;
    template <class F>
    Place find(F&& fits) {
        return std::ranges::find_if(questions_, fits);
    }
    static bool isLost(const Question& one);
    Place foremost(const Asking* who, int request, bool evenGranted);
    void forgetLost(int request);
    void onResult(const Value& result);
    void onMessage(int message, const Value& data);
    void onLineEnded();
    void onLineChanged();
    bool answeredByData(const Asking* who, int request) const;
    void settle(const std::vector<Ear>& answered, int message);
    void cover(Asking* who);

    std::vector<Question> questions_;
    std::map<int, std::vector<Ear>> ears_;
};

namespace {
SocketClient& client() { return GameLine::inst().client(); }
void guarded(const std::function<void()>& call) { Loop::inst().guard(call); }
}  // namespace

void Questions::onMade() {
    client().listen(SocketClient::CONNECTED, {this, &Questions::onLineEnded});
    // Some servers end a line as soon as they have named the next one.
    client().listen(SocketClient::DISCONNECTED, {this, "lost", [this](Event&) {
                                                     if (!GameLine::inst().lineOpening()) onLineEnded();
                                                 }});
    client().listen(SocketClient::SWAPPED, {this, &Questions::onLineChanged});
    client().listen(SocketClient::RESULT,
                    {this, "result", [this](Event& event) { onResult(static_cast<XDataEvent&>(event).data); }});
}

// Nobody answers the old line's requests.
void Questions::onLineEnded() {
    const std::vector<Question> unanswered = std::exchange(questions_, {});
    std::vector<std::pair<Asking*, Ref<Object>>> all;
    const auto add = [&](Asking* who) {
        if (std::ranges::find(all, who, &std::pair<Asking*, Ref<Object>>::first) == all.end())
            all.emplace_back(who, dynamic_cast<Object*>(who));
    };
    for (const Question& question : unanswered) add(question.who);
    for (const auto& [message, ears] : ears_)
        for (const Ear& ear : ears) add(ear.who);
    for (const auto& [who, alive] : all) {
        cover(who);
        guarded([who = who] { who->onLineLost(); });
    }
}

void Questions::onLineChanged() {
    std::vector<std::pair<Asking*, Ref<Object>>> waiting;
    for (const Question& one : questions_)
        if (one.who->covered_) waiting.emplace_back(one.who, one.alive);
    onLineEnded();
    for (const auto& [who, alive] : waiting)
        if (!who->covered_) guarded([who = who] { who->askAgain(); });
}

void Questions::listenTo(Asking* who, int message, int request, const Asking::Heard& handler, bool unasked) {
    auto [found, first] = ears_.try_emplace(message);
    std::vector<Ear>& ears = found->second;
    std::erase_if(ears, [&](const Ear& ear) { return ear.who == who && ear.handler == handler; });
    ears.push_back({who, request, handler, unasked});
    if (first)
        client().addACmdListener(message, {this, CsKeys::ACMD_NAMES[message], [this, message](Event& event) {
                                               onMessage(message, static_cast<XDataEvent&>(event).data);
                                           }});
}

void Questions::add(Asking* who, int request, const Asking::Heard& done, const std::vector<Value>& arguments,
                    bool covers) {
    questions_.push_back({who, dynamic_cast<Object*>(who), request, done, arguments, covers && !inBackground,
                          inBackground, Clock::running()});
    // Data that never followed is not awaited any more.
    std::erase_if(questions_,
                  [&](const Question& one) { return one.who == who && one.request == request && one.granted; });
    cover(who);
    // What a tap does under the cover, a second one would do once more, or undo.
    if (covers && !answeredByData(who, request)) Stage::inst().pointerInput().settleTap();
}

bool Questions::waits(const Asking* who, int request) const {
    return std::ranges::any_of(questions_, [&](const Question& one) {
        return one.who == who && !one.ended && !one.granted && !isLost(one) && (request == 0 || one.request == request);
    });
}

void Questions::endWaits(const Asking* who) {
    for (Question& one : questions_)
        if (one.who == who) one.ended = true;
    cover(const_cast<Asking*>(who));
}

void Questions::leave(const Asking* who) {
    for (auto& [message, ears] : ears_) std::erase_if(ears, [&](const Ear& ear) { return ear.who == who; });
}

void Questions::cover(Asking* who) {
    const bool covered = std::ranges::any_of(
        questions_, [&](const Question& one) { return one.who == who && one.covers && !one.ended && !one.granted; });
    if (covered != std::exchange(who->covered_, covered)) guarded([&] { who->onCovered(covered); });
}

bool Questions::answeredByData(const Asking* who, int request) const {
    for (const auto& [message, ears] : ears_)
        for (const Ear& ear : ears)
            if (ear.who == who && ear.request == request) return true;
    return false;
}

// Those that are older than this and hold up nobody are taken for lost, so that the next answers aren't taken for
// theirs.
bool Questions::isLost(const Question& one) {
    constexpr double patience = 20000;
    return one.asked <= Clock::running() - patience && (one.ended || one.granted || !one.covers);
}

bool Questions::isNext(const Asking* who, int request) const {
    // Data follows its result closely, and sooner than a player asks again.
    constexpr double closely = 2000;
    const auto isOver = [](const Question& one) {
        return isLost(one) || (one.granted && one.asked <= Clock::running() - closely);
    };
    const Question* next = nullptr;
    for (const Question& one : questions_)
        if (one.request == request && (!next || (isOver(*next) && !isOver(one)))) next = &one;
    return next && next->who == who;
}

void Questions::forgetLost(int request) {
    const auto isOpen = [&](const Question& one) { return one.request == request && !isLost(one); };
    if (std::ranges::none_of(questions_, isOpen)) return;
    // They may be all that keeps who asked, and he may come here as he goes.
    std::vector<Question> lost;
    std::ranges::copy_if(questions_, std::back_inserter(lost),
                         [&](const Question& one) { return one.request == request && isLost(one); });
    std::erase_if(questions_, [&](const Question& one) { return one.request == request && isLost(one); });
}

// Which of his questions an answer settles. An earlier one may have been lost, so one that covers him comes first: he
// would wait for ever. Before that comes data that has been granted.
Questions::Place Questions::foremost(const Asking* who, int request, bool evenGranted) {
    const auto weight = [](const Question& one) { return one.granted ? 2 : one.covers ? 1 : 0; };
    Place best = questions_.end();
    for (Place one = questions_.begin(); one != questions_.end(); ++one)
        if (one->who == who && one->request == request && !one->ended && (evenGranted || !one->granted) &&
            (best == questions_.end() || weight(*one) > weight(*best)))
            best = one;
    return best;
}

void Questions::onResult(const Value& result) {
    const int request = result["rcmd"].integer();
    const bool granted = result["code"].integer() == 0;
    const bool toldElsewhere = client().hasListener(CsKeys::QCMD_NAMES[request]);
    const auto tellFollowers = [&](const std::vector<Value>& arguments) {
        for (const auto& follower : std::vector(followers))
            if (follower.first == request) guarded([&] { follower.second({arguments, result}); });
    };
    forgetLost(request);
    Place answered = find([&](const Question& one) { return one.request == request && !one.granted; });
    if (answered == questions_.end()) {
        tellFollowers({});
        if (!toldElsewhere && !(granted && quiet.contains(request))) GamePort::inst().promptResult(result);
        return;
    }
    const bool dataFollows = answeredByData(answered->who, request);
    if (dataFollows && !answered->ended) answered = foremost(answered->who, request, false);
    const Question question = *answered;
    if (granted && dataFollows) {
        answered->granted = true;
        answered->asked = Clock::running();
    } else {
        questions_.erase(answered);
    }
    cover(question.who);
    tellFollowers(question.arguments);
    if (!toldElsewhere && !question.inBackground) guarded([&] { question.who->prompt(request, result); });
    question.done(result);
}

void Questions::onMessage(int message, const Value& data) {
    std::vector<Ear> heard;
    std::vector<Ref<Object>> alive;
    for (const Ear& ear : std::vector<Ear>(ears_[message])) {
        if (!ear.handler) continue;
        const bool awaited =
            ear.request != 0 && find([&](const Question& one) {
                                    return one.who == ear.who && one.request == ear.request && !one.ended;
                                }) != questions_.end();
        bool fits = false;
        if (awaited || ear.unasked) guarded([&] { fits = ear.who->isMyAnswer(message, data); });
        if (!fits) continue;
        heard.push_back(ear);
        alive.emplace_back(dynamic_cast<Object*>(ear.who));
    }
    settle(heard, message);
    for (const Ear& ear : heard) guarded([&] { ear.who->receive(message, ear.handler, data); });
}

// Each answer takes one question off the list: the first that it fits, else one that nobody waits for any more. Others
// whom it fits asked for themselves, so that theirs is still to come.
void Questions::settle(const std::vector<Ear>& answered, int message) {
    std::set<int> requests;
    for (const Ear& ear : ears_[message])
        if (ear.request != 0) requests.insert(ear.request);
    for (int request : requests) {
        std::set<Place> own;  // one of each: who asked twice waits for the second answer
        for (const Ear& ear : answered)
            if (ear.request == request) own.insert(foremost(ear.who, request, true));
        own.erase(questions_.end());
        if (own.empty())
            own.insert(find([&](const Question& one) {
                return one.request == request && (one.ended || !answeredByData(one.who, request));
            }));
        const Place taken = *own.begin();
        if (taken == questions_.end()) continue;
        // Who asked the same before, and gave up, was answered first.
        const Place first = std::find_if(questions_.begin(), taken, [&](const Question& one) {
            return one.request == request && one.ended && one.arguments == taken->arguments;
        });
        std::vector<Question> settled;  // keeps them, too
        for (Place one : own) {
            one->ended = true;
            settled.push_back(*one);
        }
        taken->asked = first->asked;  // it stays in the place of that one, which may have been lost
        questions_.erase(first);
        for (const Question& one : settled) cover(one.who);
    }
}

Asking::~Asking() {
    if (Questions::exists()) Questions::inst().leave(this);
}

void Asking::keepQuiet(int request) { Questions::inst().quiet.insert(request); }

void Asking::send(int request, const Heard& done, const std::vector<Value>& arguments, bool covered) {
    // What is asked between two lines waits for the next one.
    if (!client().connection().connected() && !GameLine::inst().lineOpening()) return;
    Questions::inst().add(this, request, done, arguments, covered);
    client().send(request, arguments);
}

void Asking::tellList(int request, const std::vector<Value>& arguments) { client().send(request, arguments); }

bool Asking::waits(int request) const { return Questions::exists() && Questions::inst().waits(this, request); }

bool Asking::isNext(int request) const { return Questions::inst().isNext(this, request); }

void Asking::endWaits() {
    if (Questions::exists()) Questions::inst().endWaits(this);
}

void Asking::inBackground(const std::function<void()>& ask) {
    bool& inBackground = Questions::inst().inBackground;
    const bool before = std::exchange(inBackground, true);
    guarded(ask);
    inBackground = before;
}

void Asking::follow(int request, const Followed& handler) {
    auto& followers = Questions::inst().followers;
    std::erase_if(followers, [](const auto& follower) { return !follower.second; });
    followers.emplace_back(request, handler);
}

void Asking::hearAnswer(int message, int request, const Heard& handler, bool unasked) {
    Questions::inst().listenTo(this, message, request, handler, unasked);
}

void Asking::prompt(int, const Value& result) { GamePort::inst().promptResult(result); }

}  // namespace core
