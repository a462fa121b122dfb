/*
 * Lets the player choose a sect of their faction and join it after a confirmation. build()
 * prepares a panel for each faction and moves its open buttons into two fixed places. select()
 * puts the right panel into the window and works out the number of the sect, which enter() sends.
 * shown_ has to be the panel that is in the window, since the next exchange starts from it.
 */
#include "ui/skill/SelectFamilyUI.h"

#include <algorithm>
#include <cmath>

#include "core/EventConfig.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "mv/Player.h"
#include "ui/guide/GuideUI.h"
#include "ui/panels.h"

namespace ui {

using core::Texts;

namespace {

// The buttons of a faction that are open, and in whose places they stand.
constexpr int offered[][2] = {{0, 4}, {0, 1}, {0, 2}}, places[] = {1, 3};

}  // namespace

void SelectFamilyUI::build() {
    Ref<Container> background = art().createObject<Container>("mcBgMobile");
    contentPane()->add(background);
    closeWith(background->need<DisplayObject>("btnClose"));
    for (int f = 0; f < factions; ++f) {
        Ref<Container>& panel = panels_[f];
        panel = art().createObject<Container>(Texts::g["faction_names"][f + 1].str() + "门派");
        // Both places are read before a button moves: in the second panel button 0 takes the place
        // of button 1, which itself goes to that of button 3.
        Point home[std::size(places)];
        for (size_t i = 0; i < std::size(places); ++i) {
            auto* there = panel->need<DisplayObject>(numbered("btn", places[i]));
            home[i] = {there->x(), there->y()};
        }
        for (int b = 0; b < sects; ++b) {
            panel->need<DisplayObject>(numbered("lock", b))->setVisible(false);
            auto* button = panel->need<DisplayObject>(numbered("btn", b));
            const auto* place = std::find(std::begin(offered[f]), std::end(offered[f]), b);
            button->setVisible(place != std::end(offered[f]));
            if (!button->visible()) continue;
            // The position in offered is also that in home: in the first panel button 4 comes
            // second and so gets the place of button 3.
            const Point at = home[place - std::begin(offered[f])];
            button->setPosition(at.x, at.y);
            button->listen(core::EventConfig::CLICK, {button, "select", [this, b](Event&) { select(b); }});
        }
    }
    shown_ = panels_[0];
    contentPane()->add(shown_);
    enter_ = make<coe::AutoFitButton>();
    enter_->setKind(coe::AutoFitButton::Kind::main);
    enter_->listen(core::EventConfig::CLICK, {this, &SelectFamilyUI::enter});
    contentPane()->add(enter_);
    setSize(background->width(), background->height());
    setCenterPosition();
}

void SelectFamilyUI::select(int button) {
    // Keeps the index within panels_: a faction of 0 is treated as 1.
    const int faction = std::clamp(mv::Player::inst().faction(), 1, factions);
    const Ref<Container>& panel = panels_[faction - 1];
    if (panel.get() != shown_.get()) contentPane()->replace(shown_.get(), panel);
    shown_ = panel;
    // Sects are numbered from 1 through all factions: button 1 of faction 2 gives (2 - 1) * 5 + 1
    // + 1 = 7.
    sect_ = (faction - 1) * sects + button + 1;
    enter_->setText(Texts::text("xzmp_text2", Texts::g["family_names"][sect_].str()));
    const double margin = getHeight() / 14;
    enter_->setPosition(std::floor((getWidth() - enter_->width()) / 2),
                        std::floor(getHeight() - coe::AutoFitButton::getButtonHeight() - margin));
    panel->need<Clip>("titleName")->gotoAndStop(button + 1);
    fill(*panel, {{"textDesc", Texts::g["family_desc"][sect_]}});
    if (!GuideUI::inst().runOnceFlag("sel_fmy")) return;
    // The smallest screens have no room beside the button, but below it when the window stands further up.
    const bool small = coe::CoeConfig::RES_SUFFIX == coe::SCREEN_480x320;
    if (small) setXY(x(), 12);
    GuideUI::inst().showOnSprite(this, enter_, "sel_fmy", Texts::text("guide_sel_fmy"),
                                 small ? GuideUI::DIR_UPWARD : GuideUI::DIR_LEFTWARD, true);
}

void SelectFamilyUI::enter() {
    // The number is captured when the question is put, so what is sent matches the name in the
    // question even if another button is chosen before the answer.
    const auto choose = [this, sect = sect_] {
        core::GameLine::inst().client().sendRequest(core::CsKeys::QCMD_TOUCH_NPC, "r33",
                                                    "sel_fmy_" + std::to_string(sect));
        hide();
    };
    core::GamePort::inst().confirm(Texts::text("join_men_pai", Texts::g["family_names"][sect_].str()), choose);
}

}  // namespace ui
