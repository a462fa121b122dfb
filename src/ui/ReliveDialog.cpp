/*
 * Shows who killed the player, two ways to revive and a countdown from 60 seconds. Both buttons
 * and the end of the countdown lead to revive(), which stops the timer, covers the screen and
 * sends 1 for the spot or 0 for the town. The answer lifts the cover and, after a refusal, lets
 * the countdown go on from left_.
 */
#include "ui/ReliveDialog.h"

#include "coe/placeOnReference.h"
#include "core/EventConfig.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/Timers.h"

namespace ui {

using coe::Form;
using core::CsKeys;
using core::GameLine;
using core::GamePort;
using core::Texts;
using game::Timers;

namespace {
constexpr int seconds = 60;
}

void ReliveDialog::onMade() {
    PromptWindow::onMade();
    setDragAnywhere(true);
    iForm->addText("killer", 250, "", 0xFF3300, Align::left, Form::MULTILINE_TEXT);
    iForm->br();
    iForm->addText("seconds", 30, "", 0xFFFF00, Align::right);
    iForm->addText("hint", {}, Texts::text("relive_prompt2"), {}, Align::left, Form::MULTILINE_TEXT);
    for (auto [text, onTheSpot] : {std::pair("relive_yuan_di", true), {"relive_chuan_song", false}})
        iForm->addActionButton(text, Texts::text(text))
            ->listen(core::EventConfig::CLICK, {this, text, [this, here = onTheSpot](Event&) { revive(here); }});
    GameLine::inst().client().addARetListener(CsKeys::QCMD_RELIVE, {this, &ReliveDialog::onResult});
}

void ReliveDialog::open(const std::string& killer) {
    iForm->setText("killer", Texts::text("relive_prompt", killer));
    left_ = seconds;
    iForm->setText("seconds", std::to_string(left_));
    Timers::inst().addCountdown(left_, {this, &ReliveDialog::onSecond});
    // Only after the texts are set, as the killer's line can change the size, and the placing
    // below needs the final width.
    fitToForm();
    coe::placeOnReference(*this, (GamePort::inst().screenWidth() - getWidth()) / 2, 100);
    show();
}

// The timer is found by the same object and method it was added with. Without this a closed dialog
// would still choose the town at 0.
void ReliveDialog::onHide() { Timers::inst().remove({this, &ReliveDialog::onSecond}); }

void ReliveDialog::onSecond(int left) {
    // Kept so that a refused request can resume from here.
    left_ = left;
    iForm->setText("seconds", std::to_string(left));
    if (left == 0) revive(false);
}

void ReliveDialog::revive(bool onTheSpot) {
    // Else the town would be chosen, too, before the answer comes.
    Timers::inst().remove({this, &ReliveDialog::onSecond});
    GamePort::inst().showModalWait(core::WaitKind::WAITING);
    GameLine::inst().client().sendRequest(CsKeys::QCMD_RELIVE, onTheSpot ? 1 : 0);
}

void ReliveDialog::onResult(core::XDataEvent& event) {
    GamePort::inst().closeModalWait();
    GamePort::inst().promptResult(event.data);
    // Then the time goes on. Once it is over only the player asks again.
    const bool refused = event.data["code"].integer() != 0;
    // Refused with 42 seconds left, it goes on from 42 and not from 60. The answer may also come
    // after the dialog was hidden, and then no timer may start again.
    if (refused && isShowing() && left_ > 0) Timers::inst().addCountdown(left_, {this, &ReliveDialog::onSecond});
}

}  // namespace ui
