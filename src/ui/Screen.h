#pragma once
#include <string>
#include <vector>

#include "coe/Window.h"
#include "core/SwfLib.h"

namespace ui {

using namespace stage;

class Page;

// The base of the game's windows. It knows its asset library, has it loaded when the player first opens the
// window, and is covered while the server has not answered what it asked (see core::Asking):
//
//     void MallUI::onMade() {
//         Screen::onMade();
//         hearAnswer(CsKeys::ACMD_GET_MALL_ITEMS, CsKeys::QCMD_GET_MALL_ITEMS, {this, &MallUI::onItems});
//     }
//     void MallUI::build() { contentPane()->add(panel_ = art().createObject<Container>("商城")); ... }
//     void MallUI::refresh() { ask(CsKeys::QCMD_GET_MALL_ITEMS, {}, page_); }
//     void MallUI::onBuyTapped() { ask(CsKeys::QCMD_BUY_ITEM_FROM_MALL, {this, &MallUI::onBought}, id_, count_); }
class Screen : public coe::Window {
public:
    explicit Screen(std::string library, bool hasFrame = true, std::string style = STYLE_LEFT);

    // What the window shows is out of date: asks anew, when it is showing.
    void update();
    // The player's belongings have changed (see Belongings): the window catches up in a moment, once with all that
    // changes meanwhile, unless it has asked anew by then.
    void onBelongingsChanged();

protected:
    // Makes the content, once: when the window is shown and its art is there.
    virtual void build() = 0;
    // Each time the window has come onto the stage, and on update(). Only after build().
    virtual void refresh() {}
    // Asks again for what it shows of the player's belongings. That covers nobody, and is to leave alone what the
    // player has chosen, typed or closed.
    virtual void renew() {}
    bool built() const { return built_; }
    const core::SwfLib& art() const { return *library_; }

    // Shows the window for another subject, be it showing or not: what it asked before no longer covers it.
    void reopen(int slot = AT_ONCE);
    // Refreshes the page that is in view; the one before it waits no more.
    void refreshPage(Page* page);

private:
    void onShown() final;
    void catchUp();
    void onArt();
    void onNoArt();
    // What comes before build() waits for that; for each handler only the last.
    void receive(int message, const Heard& handler, const Value& data) final;
    void askAgain() final { update(); }

    struct Early {
        Heard handler;
        Value data;
    };
    const Ref<core::SwfLib> library_;
    bool built_ = false, outdated_ = false;
    std::vector<Early> early_;
    Weak<Page> page_;
};

}  // namespace ui
