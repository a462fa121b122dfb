/*
 * Fills the page on which the player chooses what the bot goes after: a list of monsters to tick
 * and a text about the nearest place to fish. refresh() rebuilds the list through findTargets(),
 * which decides the order and the first ticks. After that the ticks live in the check boxes of the
 * rows alone, and chosen() reads them from there, so another refresh replaces what the player
 * ticked.
 */
#include "ui/play/BotTargets.h"

#include <algorithm>
#include <climits>
#include <cmath>

#include "coe/MobileCheckBoxCtrl.h"
#include "core/Defs.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/utils/UtilsStr.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/thing/Critter.h"
#include "ui/panels.h"
#include "ui/rows.h"

namespace ui {

using coe::CoeConfig;
using coe::ListView;
using core::Texts;

namespace {

// The record's "selected" sets the box when the row is shown but is not updated by later ticks, so
// ask checked() for the present state.
class TargetRow : public ArtRow {
public:
    bool checked() const { return box_->checked(); }
    void setChecked(bool checked) { box_->setChecked(checked); }

private:
    const char* symbol() const override { return "挂机怪物"; }
    const char* library() const override { return "guajiui"; }
    void build(ListView&) override { box_ = make<coe::MobileCheckBoxCtrl>(panel_->need<Clip>("box")); }
    void show(const Value& target) override {
        fill(*panel_, {{"box.txtName", target["name"]}});
        setChecked(target["selected"].truthy());
    }

    Ref<coe::MobileCheckBoxCtrl> box_;
};

}  // namespace

void BotTargets::onMade() {
    auto* monsters = panel_->need<Container>("mcTab0");
    auto* water = panel_->need<Container>("mcTab1");
    // The first and third tabs share one page, so the page in view does not tell which of the two
    // modes is chosen.
    modes_ = makeTabs(*panel_, {{"mcType0", monsters}, {"mcType1", water}, {"mcType2", monsters}}, {});

    list_ = placeList<TargetRow>(*monsters, "mcBg", ListView::LVS_MULTI_COLUMN | ListView::LVS_NO_SELECTION);
    list_->setBackground(false);
    // The lambdas given to tick() capture nothing, since it takes a plain function pointer from
    // the old state of a box to the new one.
    onTap(*monsters, "btnSelectAll", {this, "all", [this](Event&) { tick([](bool) { return true; }); }});
    onTap(*monsters, "btnClearAll", {this, "none", [this](Event&) { tick([](bool) { return false; }); }});
    onTap(*monsters, "btnSelectReverse", {this, "others", [this](Event&) { tick([](bool on) { return !on; }); }});

    fishing_ = make<coe::RichTextField>();
    fishing_->setDefaultTextFormat(
        {.font = CoeConfig::DEFAULT_FONT, .size = CoeConfig::SMALL_FONT_SIZE, .color = 0xFFFFFF, .leading = 5});
    fishing_->ALinkFormat.size = CoeConfig::LARGE_FONT_SIZE;
    fishing_->ALinkFormat.color = 0xFFFF00;
    fishing_->setMultiline(true);
    fishing_->setWordWrap(true);
    place(*water, "mcBg", fishing_);
    fishing_->setAutoSize(true);
    // The link's text is itself a command and goes to the game port as it is.
    fishing_->listen(TextEvent::LINK, {this, "link", [](Event& event) {
                                           core::GamePort::inst().handleCommand(static_cast<TextEvent&>(event).text);
                                       }});
}

std::vector<BotTargets::Target> BotTargets::findTargets(const Value& fought) {
    constexpr int near = 70, instance = 1;
    const mv::World& world = mv::World::inst();
    const bool running = mv::Player::inst().isGuaJiRunning();
    std::vector<Target> targets;
    // This entry is offered while the bot is not running, in instances and on one named map.
    // INT_MIN sorts it before everything else, and since it is ticked, the rule below that ticks
    // all does not apply.
    if (!running && (world.mapDef()->integer("type") == instance || world.sceneDef()->str("map") == "bc_wyt"))
        targets.push_back({Texts::text("gua_ji_fb"), "*", INT_MIN, true});

    const mv::Critter* user = mv::Player::inst().user();
    const game::Cell here = user ? user->pathPosition() : game::Cell();
    const List* before = fought.list();
    for (const Record::Entry& spawn : *world.getNPCList(true)) {
        const std::string id(spawn.key.view());
        const game::Cell cell = game::cellOf(spawn.value);
        // The distance is a straight line in cells, cut to a whole number: 30 across and 40 down
        // give 50, and 69.9 counts as 69 and so as near.
        const int distance = static_cast<int>(std::hypot(cell.x - here.x, cell.y - here.y));
        // While the bot runs, a monster has to be among those already fought to be ticked;
        // otherwise all qualify. In both cases it must also be nearer than 70 cells.
        const bool chosen =
            !running || (before && std::ranges::any_of(*before, [&](const Value& one) { return one.view() == id; }));
        targets.push_back({core::Defs::getString("robot", id, "name"), id, distance, chosen && distance < near});
    }
    // If all are too far away, or none of those fought is near, everything is ticked rather than
    // leaving the player with an empty choice.
    if (std::ranges::none_of(targets, &Target::selected))
        for (Target& each : targets) each.selected = true;
    // Nearest first; those equally far keep the order in which the world lists them.
    std::ranges::stable_sort(targets, {}, &Target::distance);
    return targets;
}

void BotTargets::refresh(const Value& fought) {
    list_->removeAllItems();
    for (const Target& target : findTargets(fought))
        list_->addItem<TargetRow>()->setData(
            makeRecord({{"name", target.name}, {"id", target.id}, {"selected", target.selected}}));
    list_->refresh();
    tellWhereToFish();
}

void BotTargets::tellWhereToFish() {
    const mv::Critter* user = mv::Player::inst().user();
    const game::Thing* spot = user ? mv::World::inst().findNearsetDiaoYuChang(*user) : nullptr;
    // The place's name goes into HTML text, so it is encoded. Without a player's figure or a place
    // in reach of the search, a general hint is shown.
    const std::string text = spot ? Texts::text("gua_ji_text7", game::UtilsStr::encodeHTML(spot->data()->str("name")))
                                  : Texts::text("fish_tips");
    fishing_->setHtmlText(game::UtilsStr::parseUBB(text));
}

void BotTargets::tick(bool (*changed)(bool ticked)) {
    for (int i = 0; i < list_->itemCount(); ++i) {
        auto* row = list_->getItem<TargetRow>(i);
        row->setChecked(changed(row->checked()));
    }
}

// The ids come in the order of the list, nearest first, and the result is empty when nothing is
// ticked, which the caller has to handle.
std::vector<std::string> BotTargets::chosen() const {
    std::vector<std::string> ids;
    for (int i = 0; i < list_->itemCount(); ++i)
        if (const auto* row = list_->getItem<TargetRow>(i); row->checked()) ids.push_back(row->data()["id"].str());
    return ids;
}

}  // namespace ui
