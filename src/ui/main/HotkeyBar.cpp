/*
 * Runs the controls for fights: it keeps slots in the player's settings, draws one page of them on
 * the buttons and turns taps into skills or item requests. A tap finds its button, the page makes
 * that a slot, and fireHotkey chooses between a skill, an item handled here and a request to the
 * server. Progress reports touch just the buttons of the present page, so drawButton asks SkillCD
 * again when a page or slot changes. Rage arms a burst skill that the switch fires; while the bar
 * is hidden, the same switch asks MainUI for the full-screen layout.
 */
#include "ui/main/HotkeyBar.h"

#include <algorithm>

#include "core/Defs.h"
#include "core/EventConfig.h"
#include "core/GameLine.h"
#include "core/Personality.h"
#include "core/SwfLib.h"
#include "game/utils/UtilsStr.h"
#include "game/world/effect/SkillEffectDef.h"
#include "mv/Player.h"
#include "mv/SkillCD.h"
#include "mv/World.h"
#include "stage/display/Stage.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/main/MainUI.h"
#include "ui/main/TestUI.h"
#include "ui/panels.h"
#include "ui/skill/SkillUI.h"

namespace ui {

using core::EventConfig;
using core::Personality;
using game::SkillEffectDef;
using mv::Player;
using mv::SkillCD;

namespace {

constexpr double overlaySize = 32;  // of the pictures that lie over icons
// Rage counts from 0 to 100. The glow starts at 80, and each full 20 is one burst level, so 100
// gives level 5, the last column of the table below.
constexpr int mostRage = 100, glowingRage = 80, ragePerLevel = 20;

// By faction and level.
constexpr const char* BAO_FA_SKILL[3][5] = {
    {"k261.1", "k262.1", "k263.1", "k264.1", "k265.1"},
    {"k266.1", "k267.1", "k268.1", "k269.1", "k270.1"},
    {"k271.1", "k272.1", "k273.1", "k274.1", "k275.1"},
};

std::string settingOf(int slot) { return "hotkey." + std::to_string(slot); }
bool isItem(const std::string& value) { return value.starts_with('i'); }

// The first frame of the pictures over icons shows nothing.
int progressFrame(int percent) { return 2 + 24 * std::clamp(percent, 0, 99) / 100; }
// Here 0 percent means that nothing is going on and gives the blank frame 1. Otherwise 50 gives 2
// + 12 = 14 and 99 gives 2 + 23 = 25; the cut at 99 keeps 100 from asking for frame 26.
int frameOf(int percent) { return percent == 0 ? 1 : progressFrame(percent); }

// A hidden clip is parked on frame 1 so that it does not run on unseen.
void play(Clip& clip, bool on) {
    clip.setVisible(on);
    on ? clip.gotoAndPlay(1) : clip.gotoAndStop(1);
}

// A view for icons in the place that the art has for them.
Ref<coe::UILoader> makeIcon(Sprite& holder) {
    auto icon = make<coe::UILoader>();
    icon->setWidth(holder.width());
    icon->setHeight(holder.height());
    icon->setScaleContent(true);
    // Presses and drops have to reach the control around the icon, where the listeners are.
    icon->setTakesPointer(false);
    icon->setInsideTakesPointer(false);
    holder.add(icon);
    return icon;
}

Ref<Clip> makeOverlay(const char* symbol, Sprite& holder) {
    auto overlay = core::SwfLib::createObject<Clip>(symbol, "main");
    // The art counts as 32 by 32, so a holder 48 wide scales it by 1.5.
    overlay->setScaleX(holder.width() / overlaySize);
    overlay->setScaleY(holder.height() / overlaySize);
    overlay->setTakesPointer(false);
    overlay->setName(symbol);
    return overlay;
}

}  // namespace

// rageBottom_ is read from rageBar_ and burstIcon_ from switch_, so the members have to stay
// declared in this order. The foot of the rage bar is measured here, before updateNuQi scales it.
HotkeyBar::HotkeyBar(const Ref<Sprite>& panel)
    : panel_(panel),
      switch_(panel->need<Clip>("btnSwitch")),
      flash_(switch_->need<Clip>("shan")),
      rageGlow_(panel->need<Clip>("mcNuQiCao.effect")),
      rageBar_(panel->need<Sprite>("mcNuQiCao.pb")),
      rageBottom_(rageBar_->y() + rageBar_->height()),
      burstIcon_(makeIcon(*switch_->need<Sprite>("icon"))) {}

void HotkeyBar::onMade() {
    onTap(*panel_, "btnPrev", {this, "btnPrev", [this](Event&) { turnPage(-1); }});
    onTap(*panel_, "btnNext", {this, "btnNext", [this](Event&) { turnPage(1); }});
    onTap(*panel_, "btnShiqu", {this, "btnShiqu", [](Event&) { mv::World::inst().pickAllItem(); }});
    onTap(*panel_, "btnSwitch", {this, &HotkeyBar::onSwitchTapped});
    for (int i = 0; i < BUTTONS; ++i) makeButton(i);
    // Brings the art in line with shown_, which starts as false. The first show() then does its
    // full work, rage included.
    setShown(false);
}

void HotkeyBar::makeButton(int index) {
    Button& button = buttons_[index];
    button.art = panel_->need<Clip>("h" + std::to_string(index));
    auto& holder = *button.art->need<Sprite>("icon");
    button.icon = makeIcon(holder);
    button.icon->setName("btn" + std::to_string(index));
    // Added after the icon, so that both overlays lie over it.
    holder.add(button.preparing = makeOverlay("准备", holder));
    holder.add(button.cooling = makeOverlay("冷却", holder));
    button.art->setInsideTakesPointer(false);
    button.art->listen(EventConfig::CLICK, {this, &HotkeyBar::onButtonTapped});
    button.art->listen(PointerEvent::PRESS, {this, &HotkeyBar::onButtonPressed});
    button.art->listen(coe::DragDropEvent::DRAG_DROPPED, {this, &HotkeyBar::onDropped});
}

// --- Slots

void HotkeyBar::updateHotkeys() {
    for (int i = 0; i < SLOTS; ++i) loadSlot(i, Personality::inst().get(settingOf(i)));
}

// The button counts on the page that is shown: button 1 on page 2 is slot 9. The setting is
// written too, so that the next updateHotkeys reads the same choice.
void HotkeyBar::setHotkeyByButtonIndex(int button, const std::string& id) {
    if (button < 0 || button >= BUTTONS) return;
    const int slot = page_ * BUTTONS + button;
    Personality::inst().set(settingOf(slot), id);
    loadSlot(slot, id);
}

void HotkeyBar::loadSlot(int slot, const std::string& value) {
    const std::string iid = game::UtilsStr::getIdFromRid(value);
    // Items of this type share one cooldown in SkillCD instead of having one for each iid; isYao
    // marks them.
    slots_[slot] = {value, iid, isItem(iid) && core::Defs::getString("item", iid, "type") == "xiaohao.yaopin"};
    if (!iid.empty()) SkillEffectDef::preloadSkillEffects(iid);
    // A slot of another page is just stored; showPage draws it when its turn comes.
    if (slot / BUTTONS == page_) drawButton(slot % BUTTONS);
}

// Both overlays are set from SkillCD and not left as they are, because they may still show the
// progress of the slot that was on this button before.
void HotkeyBar::drawButton(int index) {
    const Slot& slot = slotOf(index);
    const SkillCD& book = SkillCD::inst();
    Button& button = buttons_[index];
    button.icon->setIconSrc(slot.iid);
    button.preparing->gotoAndStop(frameOf(book.getPrepareProgress(slot.iid)));
    button.cooling->gotoAndStop(frameOf(slot.isYao ? book.getYaoCdProgress() : book.getCdProgress(slot.iid)));
}

void HotkeyBar::showPage(int page) {
    page_ = page;
    for (int i = 0; i < BUTTONS; ++i) drawButton(i);
}

// A slot matches by its own id or by that of its definition, and the loop goes on after a match,
// since one skill may lie on several buttons.
void HotkeyBar::notifyPreparing(const std::string& id, int percent) {
    for (int i = 0; i < BUTTONS; ++i) {
        const Slot& slot = slotOf(i);
        if (slot.value != id && slot.iid != id) continue;
        buttons_[i].cooling->gotoAndStop(1);
        // In these reports 0 percent is a beginning and shows frame 2, while 100 is the end and
        // shows the blank frame. That differs from frameOf, where 0 is blank.
        buttons_[i].preparing->gotoAndStop(percent == 100 ? 1 : progressFrame(percent));
    }
}

void HotkeyBar::notifyCooling(const std::string& id, int percent) {
    for (int i = 0; i < BUTTONS; ++i) {
        const Slot& slot = slotOf(i);
        // The id i_Yao stands for the shared cooldown and reaches each slot of the page that has
        // isYao set.
        if (slot.value != id && slot.iid != id && !(slot.isYao && id == SkillCD::i_Yao)) continue;
        buttons_[i].preparing->gotoAndStop(1);
        buttons_[i].cooling->gotoAndStop(percent == 100 ? 1 : progressFrame(percent));
    }
}

// --- What the player presses

void HotkeyBar::fireHotkey(int slot) {
    if (slot < 0 || slot >= SLOTS || slots_[slot].value.empty()) return;
    const Slot& used = slots_[slot];
    // The request carries the value, not the iid. useItem decides first, so the cooldown has begun
    // by the time the request goes out.
    if (!isItem(used.value))
        Player::inst().useSkill(used.value);
    else if (useItem(used))
        core::GameLine::inst().client().sendRequest(core::CsKeys::QCMD_USE_ITEM, 0, "", used.value);
}

// Whether the server has to be asked for it.
bool HotkeyBar::useItem(const Slot& item) const {
    SkillCD& book = SkillCD::inst();
    if (item.isYao) {
        if (!book.canUseYao()) return false;
        book.coolDownYao();
        return true;
    }
    if (!book.canUse(item.iid)) return false;
    // An item that names a skill in "kid" is used as that skill. No request is sent for it and no
    // cooldown of the item is started here.
    if (const std::string skill = core::Defs::getString("item", item.iid, "kid"); !skill.empty()) {
        Player::inst().useSkill(skill);
        return false;
    }
    // Comes before the test for TestUI::ITEM, so that item cools down too, though it just opens a
    // window.
    book.coolDown(item.iid);
    if (item.iid != TestUI::ITEM) return true;
    TestUI::inst().show();
    return false;
}

// Counts on listeners that sit on the art itself, so that currentTarget is one of the four
// buttons. For another target the result would be 4, one past the last.
int HotkeyBar::buttonOf(const Event& event) const {
    auto found =
        std::ranges::find(buttons_, event.currentTarget(), [](const Button& button) { return button.art.get(); });
    return static_cast<int>(found - buttons_.begin());
}

void HotkeyBar::onButtonTapped(Event& event) { fireHotkey(page_ * BUTTONS + buttonOf(event)); }

void HotkeyBar::onButtonPressed(PointerEvent& event) {
    // pressed_ holds one button. Without this a second press before the release would leave the
    // first button on frame 2.
    onReleased();
    pressed_ = static_cast<Clip*>(event.currentTarget());
    pressed_->gotoAndStop(2);
    // Heard on the stage, since the pointer may have left the button when it is let go.
    Stage::inst().listen(PointerEvent::RELEASE, {this, &HotkeyBar::onReleased});
}

void HotkeyBar::onReleased() {
    if (pressed_) pressed_->gotoAndStop(1);
    pressed_ = nullptr;
    Stage::inst().unlisten(PointerEvent::RELEASE, {this, &HotkeyBar::onReleased});
}

void HotkeyBar::onDropped(coe::DragDropEvent& event) {
    event.stop();
    // The window that the drag began in tells what is dropped: the bag gives a "rid", the skill
    // window an "id". A drop from elsewhere is stopped but changes no slot.
    auto from = [&](const DisplayObject& window) { return event.source && event.source->isInside(&window); };
    if (MyItemsUI::exists() && from(MyItemsUI::inst()))
        setHotkeyByButtonIndex(buttonOf(event), event.data["rid"].str());
    else if (SkillUI::exists() && from(SkillUI::inst()))
        setHotkeyByButtonIndex(buttonOf(event), event.data["id"].str());
}

void HotkeyBar::onSwitchTapped() {
    if (!shown_) return MainUI::inst().enterFullScreen();
    if (burst_.empty()) return Player::inst().attackTheNearest();
    // The exchange empties burst_ with the use, so a second tap attacks the nearest instead, until
    // updateNuQi arms a burst again.
    Player::inst().useSkill(std::exchange(burst_, {}));
}

// --- Rage

void HotkeyBar::updateNuQi(int rage) {
    // Nothing is kept while the bar is hidden, because show() reads the rage anew from the
    // player's data.
    if (!shown_) return;
    rage = std::clamp(rage, 0, mostRage);
    rageBar_->setScaleY(static_cast<double>(rage) / mostRage);
    // Has to follow the scaling, as it uses the new height to keep the foot in place. With the
    // foot at 100 and a full height of 60, a rage of 50 gives height 30 and y 70.
    rageBar_->setY(rageBottom_ - rageBar_->height());
    play(*rageGlow_, rage >= glowingRage);
    armBurst(rage / ragePerLevel);
}

void HotkeyBar::armBurst(int level) {
    const int faction = Player::inst().faction();
    // Level 0, or a faction outside 1 to 3, arms nothing. A rage of 79 is level 3; for faction 2
    // that is row 1, column 2, "k268.1".
    burst_ = level > 0 && faction >= 1 && faction <= 3 ? BAO_FA_SKILL[faction - 1][level - 1] : "";
    if (!burst_.empty()) SkillEffectDef::preloadSkillEffects(burst_);
    burstIcon_->setIconSrc(burst_);
    // The switch has three looks: frame 1 while the bar is hidden, 2 with a burst armed, 3 for the
    // plain attack.
    switch_->gotoAndStop(burst_.empty() ? 3 : 2);
    play(*flash_, !burst_.empty());
}

void HotkeyBar::show() {
    if (shown_) return;
    // Must come before updateNuQi, which returns at once while shown_ is false.
    setShown(true);
    updateNuQi(Player::inst().data()->integer("nu_qi"));
}

void HotkeyBar::hide() {
    if (shown_) setShown(false);
}

void HotkeyBar::setShown(bool shown) {
    shown_ = shown;
    for (int i = 0; i < panel_->count(); ++i)
        if (panel_->at(i) != switch_.get()) panel_->at(i)->setVisible(shown);
    // On showing, armBurst sets the switch, flash and icon. On hiding, burst_ may keep its skill,
    // since onSwitchTapped looks at shown_ first and the next show() arms anew.
    if (shown) return;
    switch_->gotoAndStop(1);
    play(*flash_, false);
    burstIcon_->clear();
}

}  // namespace ui
