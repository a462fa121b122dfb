#pragma once
#include <functional>
#include <vector>

#include "core/CsKeys.h"
#include "stage/base/Delegate.h"
#include "stage/base/Value.h"

namespace core {

using namespace stage;

// Mixed into whoever asks the game server something: windows, their pages, pickers, tips, menus.
//
//     hearAnswer(CsKeys::ACMD_FRIENDS, CsKeys::QCMD_FRIENDS, {this, &FriendPanel::onFriends});
//     ask(CsKeys::QCMD_FRIENDS, {}, listType_);                                     // answered by data
//     ask(CsKeys::QCMD_REMOVE_FRIEND, {this, &FriendPanel::onRemoved}, listType_, id);  // or by a result
//
// All who ask stand in one list, in the order of asking, because a result names only its request. It belongs to the
// first who still waits for such a one: he tells it, once, and acts on it, even if he is hidden by now. One that nobody
// waits for is told, too. Data belongs to each who asked and whom it fits, also after the result that grants it. Both
// end the wait. When the line is lost, nobody waits any more. When the game goes on over another line, who was covered
// asks there.
class Asking {
public:
    // A record or whatever else the server sent.
    using Heard = Delegate<void(const Value&)>;

    Asking(const Asking&) = delete;
    Asking& operator=(const Asking&) = delete;

    // When such a request is granted and nobody here asked, that is no news to the player.
    static void keepQuiet(int request);

protected:
    Asking() = default;
    virtual ~Asking();

    // Asks, and is covered until the answer. `done` is called with the result, be it granted (`code` 0) or refused.
    template <class... A>
    void ask(int request, const Heard& done, const A&... arguments) {
        send(request, done, {Value(arguments)...}, true);
    }
    // The same for a request that takes any number of arguments.
    void askList(int request, const Heard& done, const std::vector<Value>& arguments) {
        send(request, done, arguments, true);
    }
    // Without the cover.
    template <class... A>
    void askUncovered(int request, const Heard& done, const A&... arguments) {
        send(request, done, {Value(arguments)...}, false);
    }
    // What is never answered stays out of the list.
    template <class... A>
    void tell(int request, const A&... arguments) {
        tellList(request, {Value(arguments)...});
    }
    // Whether an answer is still waited for; 0 is any.
    bool waits(int request = 0) const;
    // What was asked before covers nothing any more, and its data is not heard; its results still count.
    void endWaits();
    // For what the player didn't ask for: requests made in this call cover nobody, and their refusal is not told.
    static void inBackground(const std::function<void()>& ask);

    // Whether nobody who asked for the like before still waits for his answer.
    bool isNext(int request) const;

    // For those who keep what a request changes: its results, whoever asked, and before he hears them. For life.
    struct Answered {
        std::vector<Value> arguments;  // none when nobody here asked
        Value result;
        bool granted() const { return result["code"].integer() == 0; }
    };
    using Followed = Delegate<void(const Answered& answered)>;
    static void follow(int request, const Followed& handler);

    // What the server says under a name, for life.
    void hear(int message, const Heard& handler) { hearAnswer(message, 0, handler, true); }
    // A message that answers a request: heard only by those who wait for it. With `unasked` what the server sends by
    // itself is heard, too.
    void hearAnswer(int message, int request, const Heard& handler, bool unasked = false);

    // Whether such a message answers this one and not another who asked for the like.
    virtual bool isMyAnswer(int /*message*/, const Value& /*data*/) { return true; }
    // Tells the player a result: as rising text.
    virtual void prompt(int request, const Value& result);
    // Hands a message on to its handler.
    virtual void receive(int /*message*/, const Heard& handler, const Value& data) { handler(data); }
    // The first wait under a cover has begun, or the last one has ended.
    virtual void onCovered(bool /*covered*/) {}
    // Nothing that was asked will be answered.
    virtual void onLineLost() {}
    // After that, for those who were covered while the player changed lines.
    virtual void askAgain() {}

private:
    friend class Questions;
    void send(int request, const Heard& done, const std::vector<Value>& arguments, bool covered);
    static void tellList(int request, const std::vector<Value>& arguments);

    bool covered_ = false;
};

}  // namespace core
