/*
 * Shows which gods of a group are home and sends more of them there. A row of the list picks the
 * group, and the answer fills its slots and marks the complete groups. A tap in a slot asks for
 * the player's gods, offers those of the fitting kind in another window, sends the chosen one home
 * and then views the group again. home_ and chosen_ carry the player's wish through these steps.
 */
#include "ui/god/TianShenGuiWei.h"

#include <algorithm>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "core/Texts.h"
#include "stage/text/TextField.h"
#include "tooltip/TooltipManager.h"
#include "ui/god/GodRows.h"
#include "ui/god/MyTianShenUI.h"
#include "ui/god/SelectGuiWeiGod.h"
#include "ui/helpLines.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;
using core::Texts;

namespace {

// The rows of the list are made in this order, and a row's index is used to find its group here:
// row 0 is p1, row 11 is p32.
constexpr const char* groups[] = {"p1", "p2", "p3", "p4", "p5", "p6", "p7", "p8", "p9", "p10", "p11", "p32"};
constexpr int slotCount = 6;
constexpr uint32_t completeColor = 0xAA7700, openColor = 0xAAAAAA;

Value definitionOf(const std::string& group) { return core::Defs::globals()->get("god_guiweis")[group]; }

}  // namespace

void TianShenGuiWei::onMade() {
    PanelScreen::onMade();
    hearAnswer(CsKeys::ACMD_VIEW_GOD_GUIWEI, CsKeys::QCMD_VIEW_GOD_GUIWEI, {this, &TianShenGuiWei::onGroups}, true);
    hearAnswer(CsKeys::ACMD_MY_GODS, CsKeys::QCMD_MY_GODS, {this, &TianShenGuiWei::onGods});
}

void TianShenGuiWei::build() {
    const coe::NarrowScreenArt narrow;
    PanelScreen::build();
    list_ = placeList<GuiWeiListItem>(*panel_, "mcListBg");
    list_->scrollPane()->setStep(godListStep);
    list_->listen(coe::ItemEvent::CLICK,
                  {this, "group",
                   [this](Event&) { askUncovered(CsKeys::QCMD_VIEW_GOD_GUIWEI, {}, groups[list_->selectedIndex()]); }});
    auto rows = make<List>();
    for (const char* group : groups) rows->add(makeRecord({{"id", group}, {"name", definitionOf(group)["name"]}}));
    fillRows(*list_, rows);
    for (int i = 1; i <= slotCount; ++i) {
        auto* clip = panel_->need<Container>(numbered("g", i));
        clip->setVisible(false);
        slots_.push_back({clip, placeIcon(*clip, "img")});
        // The kind is read at the tap, not captured, because showGroup() gives the slots new kinds
        // with each group. Clips count from 1, slots_ from 0.
        onTap(*clip, "gui_wei_btn", {this, "home", [this, i](Event&) { chooseGod(slots_[i - 1].kind); }});
    }
    if (auto* help = panel_->find<DisplayObject>("btnHelp"))
        tooltip::TooltipManager::inst().mountHelp(help, helpLines("tian_shen_help_gui_wei"));
}

void TianShenGuiWei::refresh() {
    list_->setSelectedIndex(0);
    list_->refresh();
    // The cover comes before the request, so that the answer finds covers_ set and can take it
    // off.
    coverGod(true);
    view();
}

void TianShenGuiWei::onHide() {
    coverGod(false);
    // A choice made there would still call goHome(), so the window goes with this one.
    if (SelectGuiWeiGod::exists()) SelectGuiWeiGod::inst().hide();
}

void TianShenGuiWei::view() {
    ask(CsKeys::QCMD_VIEW_GOD_GUIWEI, {this, "viewed", [this](const Value&) { coverGod(false); }},
        groups[list_->selectedIndex()]);
}

// Several paths uncover: the answer, the request's callback, hiding and a lost line. covers_ lets
// only the first of them close the wait, so each showModalWait() is matched by one
// closeModalWait().
void TianShenGuiWei::coverGod(bool cover) {
    if (covers_ == cover) return;
    covers_ = cover;
    MyTianShenUI& god = MyTianShenUI::inst();
    cover ? god.showModalWait(CsKeys::QCMD_VIEW_GOD_GUIWEI) : void(god.closeModalWait(CsKeys::QCMD_VIEW_GOD_GUIWEI));
}

void TianShenGuiWei::onGroups(const Value& homed) {
    coverGod(false);
    showGroup(homed["ls"]);
    for (const char* field : {"mhp", "mmp", "at", "re"})
        fill(*panel_, {{field, homed[std::string(field) + "_p"].integer()}});
    const List* complete = homed["gws"].list();
    // Without a list in "gws" no group counts as complete.
    for (int i = 0; i < list_->itemCount(); ++i) {
        const bool full =
            complete && std::ranges::any_of(*complete, [&](const Value& id) { return id.view() == groups[i]; });
        list_->getItem<GuiWeiListItem>(i)->setOpenText(Texts::text(full ? "tian_shen_gui_wei1" : "tian_shen_gui_wei2"),
                                                       full ? completeColor : openColor);
    }
}

// The definition decides which gods belong in the slots, and the server's list which of them are
// home. A slot without a kind is hidden: a group of four gods leaves the last two of the six
// unseen. The stars are those of the god who is home.
void TianShenGuiWei::showGroup(const Value& homed) {
    shown_ = groups[list_->selectedIndex()];
    const Value group = definitionOf(shown_);
    fill(*panel_, {{"title_txt", group["name"]}});
    for (size_t i = 0; i < slots_.size(); ++i) {
        Slot& slot = slots_[i];
        slot.kind = group["gods"][i].str();
        slot.clip->setVisible(!slot.kind.empty());
        slot.picture->setIconSrc(slot.kind);
        Value stars;
        bool home = false;
        if (const List* gods = homed.list())
            for (const Value& god : *gods)
                if (!slot.kind.empty() && godKind(god) == slot.kind) home = true, stars = god["star"];
        fill(*slot.clip, {{"name_txt", slot.kind.empty() ? "" : core::Defs::getString("god", slot.kind, "name")},
                          {"txt", Texts::text(home ? "tian_shen_gui_wei4" : "tian_shen_gui_wei3")}});
        showStars(*slot.clip, "star", stars);
    }
}

// What he is chosen for stays the same when another group shows meanwhile.
void TianShenGuiWei::chooseGod(const std::string& kind) {
    home_ = shown_;
    chosen_ = kind;
    ask(CsKeys::QCMD_MY_GODS, {});
}

// Gods are matched by kind, so the player may have several that fit. The window opens even when
// none does, and its selection is read when the callback runs.
void TianShenGuiWei::onGods(const Value& gods) {
    auto fitting = make<List>();
    for (const Value& god : allGods(gods))
        if (godKind(god) == chosen_) fitting->add(god);
    SelectGuiWeiGod::inst().open(Texts::text("tian_shen_selected"), fitting,
                                 [this] { goHome(SelectGuiWeiGod::inst().getSelected()); });
}

// Whatever comes of it, the group shows how things stand.
void TianShenGuiWei::goHome(const std::string& god) {
    // view() asks for the row selected by then, which needn't be home_ any more.
    ask(CsKeys::QCMD_GOD_GUIWEI,
        {this, "home",
         [this](const Value&) {
             if (isShowing()) view();
         }},
        home_, god);
}

}  // namespace ui
