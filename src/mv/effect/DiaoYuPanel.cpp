/*
 * Loads the fishing prompts and the pull dialog, shows them when told and carries the player's
 * pull to the server. load() fetches the art and build() sets everything up when it has come;
 * until then dialog_ is null, and asking to pull or hiding does nothing. A click or auto-play goes
 * through pull(), which puts up the modal wait until the server's answer reaches onPulled().
 */
#include "mv/effect/DiaoYuPanel.h"

#include <cmath>

#include "coe/SmartPositions.h"
#include "core/CsKeys.h"
#include "core/GameLine.h"
#include "core/SwfLib.h"
#include "core/ports/GamePort.h"
#include "game/utils/Utils.h"
#include "mv/Player.h"
#include "mv/ports/NoticePort.h"
#include "stage/display/Clip.h"
#include "stage/input/PointerEvent.h"

namespace mv {

using coe::SmartPositions;
using core::CsKeys;
using core::GameLine;
using core::GamePort;

namespace {
constexpr const char* group = "diao_yu";
}

DiaoYuPanel::DiaoYuPanel() : library_(make<core::SwfLib>(group)) {}

void DiaoYuPanel::load() {
    if (!dialog_) library_->load({this, &DiaoYuPanel::build});
}

void DiaoYuPanel::build() {
    // load() can be called again while the art is still on its way; a second run would add the
    // prompts and listeners twice.
    if (dialog_) return;
    constexpr int lastPrompt = 13, without = 10;
    for (int i = 1; i <= lastPrompt; ++i) {
        const std::string number = std::to_string(i);
        if (i != without)
            NoticePort::inst().addFlash(group, number, library_->createObject("提示文字" + number), 180, 300);
    }
    dialog_ = library_->createObject<Container>("收杆提示对话框");
    dialog_->setPosition(400, 350);
    SmartPositions::add(dialog_.get(), SmartPositions::HZ_FIX_RIGHT, SmartPositions::VT_FIX_TOP);
    if (auto* countdown = dynamic_cast<Clip*>(dialog_->find("mcCountdown")))
        game::Utils::stopMC(countdown, false, true);
    if (DisplayObject* button = dialog_->find("btnAction"))
        button->listen(PointerEvent::CLICK, {this, &DiaoYuPanel::pull});
    GameLine::inst().client().addARetListener(CsKeys::QCMD_DIAOYU_LIFT, {this, &DiaoYuPanel::onPulled});
}

void DiaoYuPanel::showPrompt(int number) { NoticePort::inst().playFlash(group, std::to_string(number)); }

void DiaoYuPanel::askToPull() {
    if (!dialog_) return;
    // Stands after the check for dialog_, because build() also adds the listener that closes the
    // modal wait; a pull before that would leave the wait open.
    if (Player::inst().isGuaJiRunning()) return pull();
    SmartPositions::apply(dialog_.get());
    // The smallest screens end before its place: there it stands in the middle, beside the controls.
    const double right = GamePort::inst().screenWidth() - dialog_->width(),
                 bottom = GamePort::inst().screenHeight() - dialog_->height();
    // With a screen 500 wide and a dialog 200 wide, right is 300; a dialog placed at x 400 is
    // moved to x 150, and its y is centred too.
    if (dialog_->x() > right || dialog_->y() > bottom)
        dialog_->setPosition(std::floor(right / 2), std::floor(bottom / 2));
    if (Container* root = GamePort::inst().root()) root->add(dialog_);
    if (auto* countdown = dynamic_cast<Clip*>(dialog_->find("mcCountdown"))) countdown->gotoAndPlay(1);
}

void DiaoYuPanel::hidePull() {
    if (dialog_) dialog_->removeFromParent();
}

void DiaoYuPanel::pull() {
    hidePull();
    GamePort::inst().showModalWait();
    GameLine::inst().client().sendRequest(CsKeys::QCMD_DIAOYU_LIFT);
}

void DiaoYuPanel::onPulled(core::XDataEvent& event) {
    GamePort::inst().closeModalWait();
    GamePort::inst().promptResult(event.data);
}

}  // namespace mv
