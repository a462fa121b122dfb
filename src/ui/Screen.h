#pragma once
#include <deque>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "coe/Window.h"
#include "core/SwfLib.h"

namespace ui {

using namespace stage;

// The base of the game's windows. It knows its asset library, has it loaded when the player first opens the
// window, and talks to the server for it:
//
//     void MallUI::onMade() {
//         Screen::onMade();
//         hear(CsKeys::ACMD_GET_MALL_ITEMS, {this, &MallUI::onItems}, CsKeys::QCMD_GET_MALL_ITEMS);
//     }
//     void MallUI::build() { contentPane()->add(panel_ = art().createObject<Clip>("商城")); ... }
//     void MallUI::refresh() { ask(CsKeys::QCMD_GET_MALL_ITEMS, {}, page_); }
//     void MallUI::onBuyTapped() { ask(CsKeys::QCMD_BUY_ITEM_FROM_MALL, {this, &MallUI::onBought}, id, count); }
class Screen : public coe::Window {
public:
    // A record or whatever else the server sent.
    using Heard = Delegate<void(const Value&)>;

    explicit Screen(std::string library, bool hasFrame = true, std::string style = STYLE_LEFT);

    // What the window shows is out of date: asks anew, when it is showing.
    void update();

protected:
    void onMade() override;

    // Makes the content, once: when the window is shown and its art is there.
    virtual void build() = 0;
    // Each time the window has come onto the stage, and on update(). Only after build().
    virtual void refresh() {}
    bool built() const { return built_; }
    const core::SwfLib& art() const { return *library_; }

    // Sends a request and covers the window until its answer. The result of the request uncovers it, shows its
    // message and is given to `done`, whether it was granted (`code` 0) or refused; another window's result of the
    // same request is not. It counts even if the window was closed meanwhile.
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
    // Shows the message of such a result: as rising text.
    virtual void prompt(int request, const Value& result);
    // Whether such an answer is still to come.
    bool asked(int request) const;
    // The window is about something else now. What it asked for before no longer covers it; a refusal of that is told.
    void forget(int request);

    // What the server says under a name, for life. What comes before build() waits for that; of each name only the
    // last.
    void hear(int message, const Heard& handler);
    // A message that answers a request: heard only after the window asked, and it uncovers the window. With `unasked`
    // what the server sends by itself is heard, too.
    void hearAnswer(int message, int request, const Heard& handler, bool unasked = false);
    // Whether such a message answers this window and not another one that asked for the like.
    virtual bool isMyAnswer(int /*message*/, const Value& /*data*/) { return true; }

private:
    struct Pending {
        Heard done;
        bool forgotten = false;
    };
    struct Ear {
        Heard handler;
        int answers = 0;
        bool unasked = false;
        Value early = {};
        bool waits = false;
    };

    void onShown() final;
    void onArt();
    void onNoArt();
    void send(int request, const Heard& done, const std::vector<Value>& arguments, bool covered);
    // The handler of the oldest such request; none when the window made none.
    std::optional<Heard> takePending(int request);
    void takeAnswered(int request, bool forgotten = false);
    void onResult(int request, const Value& result);
    void onMessage(int message, const Value& data);
    void onLineChanged();

    const Ref<core::SwfLib> library_;
    bool built_ = false;
    std::map<int, std::deque<Pending>> pending_;  // by request, in the order in which they were sent
    std::set<int> listening_;
    std::map<int, Ear> ears_;
};

}  // namespace ui
