/*
 * Lets the player pick a PK mode and send it to the server. A tap on a mode only marks it and
 * keeps it in `chosen_`; "openPk" sends it. The server's user record then comes to onUser(), which
 * stores the mode in the player's data and marks it.
 */
#include "ui/main/PKModeUI.h"

#include "core/CsKeys.h"
#include "core/EventConfig.h"
#include "core/Texts.h"
#include "mv/Player.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;
using core::Texts;
using mv::Player;

void PKModeUI::onMade() {
    Screen::onMade();
    setTitleVisible(false);
    setDefaultXY();
    setDefaultSize();
    hear(CsKeys::ACMD_VIEW_USER, {this, &PKModeUI::onUser});
}

void PKModeUI::build() {
    panel_ = art().createObject<Sprite>("mobilePK模式");
    contentPane()->add(panel_);
    // Modes count from 0, the names in the art from 1: mode 0 has "Pattern1", "item1" and the text
    // "pk_text6".
    for (int mode = 0; mode < modes; ++mode) {
        const std::string number = std::to_string(mode + 1);
        fill(*panel_, {{"Pattern" + number, Texts::text("pk_text" + std::to_string(6 + mode))}});
        buttons_[mode] = panel_->need<Clip>("item" + number);
        buttons_[mode]->setHandCursor(true);
        buttons_[mode]->listen(core::EventConfig::CLICK, {this, Name(number), [this, mode](Event&) { choose(mode); }});
    }
    onTap(*panel_, "openPk", {this, "send", [this](Event&) {
                                  ask(CsKeys::QCMD_SET_PK, {this, &PKModeUI::onSent}, chosen_);
                              }});
}

void PKModeUI::refresh() { mark(Player::inst().data()->integer("pk")); }

void PKModeUI::choose(int mode) {
    for (int i = 0; i < modes; ++i) buttons_[i]->gotoAndStop(i == mode ? 1 : 2);
    chosen_ = mode;
}

void PKModeUI::mark(int mode) {
    // A mode out of range changes nothing, so it can't get into `chosen_` and be sent.
    if (mode < 0 || mode >= modes) return;
    choose(mode);
    fill(*panel_, {{"_txtPK", Texts::text("pk_text" + std::to_string(1 + mode))}});
}

// Whatever came of it, the server knows the mode.
void PKModeUI::onSent() {
    askUncovered(CsKeys::QCMD_VIEW_USER, {}, Player::inst().id());
    hide();
}

void PKModeUI::onUser(const Value& user) {
    // Records of other users, or without a mode, are passed over.
    if (user["id"].str() != Player::inst().id() || user["pk"].isNothing()) return;
    Player::inst().data()->set("pk", user["pk"]);
    mark(user["pk"].integer());
}

}  // namespace ui
