#include "core/Asking.h"

#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "core/GameLine.h"
#include "core/ports/GamePort.h"
#include "stage/base/Single.h"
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
    void leave(const Asking* who);

    std::set<int> leftToRoot;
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
        double asked;          // when
        bool ended = false;    // no longer waits; only its result counts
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
    void forgetLost(int request);
    void onResult(int request, const Value& result);
    void onMessage(int message, const Value& data);
    void onLineEnded();
    void onLineChanged();
    bool answeredByData(const Asking* who, int request) const;
    void settle(const std::vector<Ear>& answered, int message);
    void cover(Asking* who);

    std::vector<Question> questions_;
    std::map<int, std::vector<Ear>> ears_;
    std::set<int> listening_;
};

namespace {
SocketClient& client() { return GameLine::inst().client(); }
void guarded(const std::function<void()>& call) { Loop::inst().guard(call); }
}  // namespace

void Questions::onMade() {
    for (Name end : {SocketClient::DISCONNECTED, SocketClient::CONNECTED})
        client().listen(end, {this, &Questions::onLineEnded});
    client().listen(SocketClient::SWAPPED, {this, &Questions::onLineChanged});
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
    if (listening_.insert(request).second)
        client().addARetListener(request, {this, CsKeys::QCMD_NAMES[request], [this, request](Event& event) {
                                               onResult(request, static_cast<XDataEvent&>(event).data);
                                           }});
    // Data that never followed is not awaited any more.
    std::erase_if(questions_,
                  [&](const Question& one) { return one.who == who && one.request == request && one.granted; });
    questions_.push_back({who, dynamic_cast<Object*>(who), request, done, arguments, covers, Clock::running()});
    cover(who);
}

bool Questions::waits(const Asking* who, int request) const {
    return std::ranges::any_of(questions_, [&](const Question& one) {
        return one.who == who && !one.ended && !one.granted && (request == 0 || one.request == request);
    });
}

void Questions::endWaits(const Asking* who) {
    std::erase_if(questions_, [&](const Question& one) { return one.who == who && one.granted; });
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
    if (covered != std::exchange(who->covered_, covered)) who->onCovered(covered);
}

bool Questions::answeredByData(const Asking* who, int request) const {
    for (const auto& [message, ears] : ears_)
        for (const Ear& ear : ears)
            if (ear.who == who && ear.request == request) return true;
    return false;
}

// Where one answer was lost, the next ones must not all be taken for those before.
void Questions::forgetLost(int request) {
    constexpr double patience = 20000;
    const double recently = Clock::running() - patience;
    const auto isNew = [&](const Question& one) { return one.request == request && one.asked > recently; };
    if (std::ranges::none_of(questions_, isNew)) return;
    std::erase_if(questions_, [&](const Question& one) {
        return one.request == request && !isNew(one) && (one.ended || !one.covers);
    });
}

void Questions::onResult(int request, const Value& result) {
    forgetLost(request);
    const Place first = find([&](const Question& one) { return one.request == request && !one.granted; });
    if (first == questions_.end()) return;
    const Question question = *first;
    if (result["code"].integer() == 0 && !question.ended && answeredByData(question.who, request))
        first->granted = true;
    else
        questions_.erase(first);
    cover(question.who);
    for (const auto& follower : std::vector(followers))
        if (follower.first == request) guarded([&] { follower.second({question.arguments, result}); });
    if (!leftToRoot.contains(request)) guarded([&] { question.who->prompt(request, result); });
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
        const auto fits = [&](const Question& one) {
            return one.request == request && !one.ended && std::ranges::any_of(answered, [&](const Ear& ear) {
                       return ear.who == one.who && ear.request == request;
                   });
        };
        Place taken = find(fits);
        if (taken == questions_.end())
            taken = find([&](const Question& one) {
                return one.request == request && (one.ended || !answeredByData(one.who, request));
            });
        if (taken == questions_.end()) continue;
        std::vector<Asking*> settled{taken->who};
        questions_.erase(taken);
        for (Question& other : questions_) {
            // Who asked twice waits for the second answer.
            if (!fits(other) || std::ranges::find(settled, other.who) != settled.end()) continue;
            settled.push_back(other.who);
            other.ended = true;
        }
        std::erase_if(questions_, [](const Question& one) { return one.ended && one.granted; });
        for (Asking* who : settled) cover(who);
    }
}

Asking::~Asking() {
    if (Questions::exists()) Questions::inst().leave(this);
}

void Asking::leaveToRoot(int request) { Questions::inst().leftToRoot.insert(request); }

void Asking::send(int request, const Heard& done, const std::vector<Value>& arguments, bool covered) {
    if (!client().connection().connected()) return;
    Questions::inst().add(this, request, done, arguments, covered);
    client().send(request, arguments);
}

void Asking::tellList(int request, const std::vector<Value>& arguments) { client().send(request, arguments); }

bool Asking::waits(int request) const { return Questions::exists() && Questions::inst().waits(this, request); }

void Asking::endWaits() {
    if (Questions::exists()) Questions::inst().endWaits(this);
}

void Asking::follow(int request, const Followed& handler) {
    Questions::inst().followers.emplace_back(request, handler);
}

void Asking::hearAnswer(int message, int request, const Heard& handler, bool unasked) {
    Questions::inst().listenTo(this, message, request, handler, unasked);
}

void Asking::prompt(int, const Value& result) { GamePort::inst().promptResult(result); }

}  // namespace core
