/*
 * Builds the auto-play window, fetches the scheme and sends it back with the player's changes when
 * the bot is started. refresh() asks for the scheme, and onScheme() stores the answer and hands it
 * to the settings pages and the target list. The pages edit that same record, so start() has just
 * the ticked targets to add before it sends it. Nothing is sent until an answer has come since the
 * last refresh, which upToDate_ keeps track of.
 */
#include "ui/play/BotSetupUI.h"

#include "coe/ScrollPane.h"
#include "core/CsKeys.h"
#include "core/Texts.h"
#include "mv/Bot.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "ui/main/TempMsgBox.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;

void BotSetupUI::onMade() {
    Screen::onMade();
    setTitleVisible(false);
    setDefaultXY();
    hearAnswer(CsKeys::ACMD_HANGING_QUERY, CsKeys::QCMD_HANGING_QUERY, {this, &BotSetupUI::onScheme}, true);
}

void BotSetupUI::build() {
    const Ref<Container> strip = art().createObject<Container>("mobile挂机tabs");
    const Ref<Container> fight = makePage("mobile挂机面板战斗"), protection = makePage("mobile挂机面板保护"),
                         picking = makePage("mobile挂机面板拾捡"), others = makePage("mobile挂机面板");
    targets_ = make<BotTargets>(fight);
    settings_ = {make<BotProtection>(protection), make<BotPicking>(picking), make<BotOptions>(others)};

    // All but the button below scrolls.
    const auto* room = others->need<DisplayObject>("mcBg");
    const auto scrolling = make<Sprite>();
    const auto scroller = make<coe::ScrollPane>(others);
    scroller->setWidth(room->width());
    scroller->setHeight(room->height());
    // The page starts right under the tab strip.
    scrolling->setY(strip->boundsIn(strip.get()).bottom());
    scrolling->add(scroller);
    // The button moves out of the scrolled page and so stays in place below it. makePage() has
    // found it and set its tap by then; afterwards it would no longer be inside that page.
    scrolling->add(others->need<DisplayObject>("guaji"));
    scroller->refresh();
    for (const Ref<DisplayObject>& page :
         std::initializer_list<Ref<DisplayObject>>{strip, fight, protection, picking, scrolling})
        contentPane()->add(page);
    tabs_ = makeTabs(
        *strip,
        {{"shuaguai", fight.get()}, {"baohu", protection.get()}, {"shiqu", picking.get()}, {"qita", scrolling.get()}},
        {this, &BotSetupUI::showSettings});
    mv::World::inst().listen(game::WorldEvent::LOAD_SCENE_COMPLETE, {this, &BotSetupUI::onSceneLoaded});
}

Ref<Container> BotSetupUI::makePage(const char* symbol) {
    const Ref<Container> page = art().createObject<Container>(symbol);
    onTap(*page, "guaji", {this, &BotSetupUI::start});
    return page;
}

void BotSetupUI::refresh() {
    // From here until the answer comes, start() will not send the scheme, which may be out of
    // date.
    upToDate_ = false;
    ask(CsKeys::QCMD_HANGING_QUERY, {});
}

void BotSetupUI::onScheme(const Value& answer) {
    upToDate_ = true;
    // An answer without a scheme gives an empty record, so the pages and start() can rely on
    // scheme_ not being null.
    scheme_ = answer["scheme"].record() ? Ref<Record>(answer["scheme"].record()) : make<Record>();
    manaItems_ = answer["mp_items"];
    showSettings();
    targets_->refresh(scheme_->get("robots"));
}

// Two pages set the same percentages, so each is filled again when it comes into view.
void BotSetupUI::showSettings() {
    for (const Ref<BotSettings>& page : settings_) page->show(scheme_, manaItems_);
}

void BotSetupUI::onSceneLoaded() {
    // A new scene brings other monsters, so the list is made again from the scheme already here. A
    // hidden window is passed over.
    if (isShowing()) targets_->refresh(scheme_->get("robots"));
}

void BotSetupUI::start() {
    // The answer was lost or refused: without it, the servers would lose what they know.
    if (!upToDate_) return refresh();
    const std::vector<std::string> chosen = targets_->chosen();
    auto robots = make<List>();
    for (const std::string& id : chosen) robots->add(id);
    scheme_->set("robots", robots);
    // The scheme goes out before the check for targets, so the settings are kept even when nothing
    // is ticked and the bot does not start.
    ask(CsKeys::QCMD_HANGING_SETUP, {}, scheme_);
    // For the bot no targets are all around.
    if (targets_->mode() != mv::Bot::FISH && chosen.empty())
        return TempMsgBox::inst().open(core::Texts::text("gua_ji_text14"), true);
    mv::Player::inst().startGuaJi(targets_->mode(), chosen);
}

}  // namespace ui
