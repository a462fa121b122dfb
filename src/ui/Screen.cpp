/*
 * Loads a window's art at its first showing, builds the content once and refreshes it at each
 * later showing. Messages that arrive before the content exists are held back and delivered
 * between build() and the first refresh(). Changes to the player's belongings are gathered by one
 * flag and a short timer.
 */
#include "ui/Screen.h"

#include <algorithm>
#include <utility>

#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/Timers.h"
#include "game/update/UpdatePlan.h"
#include "stage/loop/Loop.h"
#include "ui/Page.h"
#include "ui/login/EntryUI.h"

namespace ui {

Screen::Screen(std::string library, bool hasFrame, std::string style)
    : Window(hasFrame, std::move(style)), library_(make<core::SwfLib>(std::move(library))) {}

void Screen::update() {
    // Makes a pending catchUp() do nothing, since the refresh already brings the news.
    outdated_ = false;
    if (built_ && isShowing()) refresh();
}

void Screen::onBelongingsChanged() {
    constexpr int moment = 3;  // ticks, as one change is told by several messages
    // Only the first change starts the timer; those within the next 3 ticks find the flag set.
    if (!std::exchange(outdated_, true)) game::Timers::inst().add(moment, 1, {this, &Screen::catchUp});
}

void Screen::catchUp() {
    if (std::exchange(outdated_, false) && built_ && isShowing()) inBackground([this] { renew(); });
}

void Screen::reopen(int slot) {
    endWaits();
    // Read before show(), which changes it. A hidden window refreshes through onShown(), so only
    // one already showing needs update().
    const bool shown = isShowing();
    show(slot);
    if (shown) update();
}

void Screen::refreshPage(Page* page) {
    if (Page* before = page_.get(); before && before != page) before->endWaits();
    page_ = page;
    if (page) page->refresh();
}

void Screen::onShown() {
    outdated_ = false;
    if (built_) return refresh();
    if (library_->ready()) return onArt();
    showModalWait();
    library_->load({this, &Screen::onArt}, {}, {this, &Screen::onNoArt});
}

void Screen::onArt() {
    // The art may arrive after the window was closed; the next showing then finds it ready and
    // builds. A second arrival must not build again.
    if (built_ || !isShowing()) return;
    build();
    // Set before the held messages are delivered, so that what comes from now on goes straight to
    // its handler.
    built_ = true;
    closeModalWait();
    for (const Early& one : std::exchange(early_, {})) Loop::inst().guard([&] { one.handler(one.data); });
    refresh();
}

void Screen::onNoArt() {
    closeModalWait();
    hide();
    // Damaged or lost art would keep the window shut for ever.
    if (EntryUI::exists() && EntryUI::inst().mend(core::SwfLib::pathOf(library_->iLibName), game::LIB_VER, true))
        core::GamePort::inst().alert(core::Texts::text("files_damaged"));
}

void Screen::receive(int, const Heard& handler, const Value& data) {
    if (built_) return handler(data);
    // A repeated message replaces the earlier one and moves to the end, so delivery follows the
    // latest arrivals.
    std::erase_if(early_, [&](const Early& one) { return one.handler == handler; });
    early_.push_back({handler, data});
}

}  // namespace ui
