/*
 * Fills one of three daily tables, chosen by kind_, and leads the player to the entry he taps.
 * onMade sets the columns for the kind, refresh asks for its list, and isMyAnswer sorts out
 * answers of other types, since the same message also serves the other kinds and the exchanges.
 * onList keeps the reachable entries in entries_ in the order of the rows, which is how
 * onRowTapped finds its entry again. wayTo and withinReach are shared with DuiHuanPanel.
 */
#include "ui/zhiyin/BossPanel.h"

#include <cstdio>

#include "core/Defs.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "ui/rows.h"
#include "ui/zhiyin/ChangYongZhiYinUI.h"
#include "ui/zhiyin/names.h"

namespace ui {

using core::CsKeys;
using core::Defs;
using core::Texts;

namespace {

// "01:02:05".
std::string clockText(int seconds) {
    // Enough for any int that is not negative: the largest gives 596523:14:07, twelve characters
    // and the terminator.
    char text[16];
    // For 3725 seconds: 3725 / 3600 is 1, 3725 / 60 is 62 and leaves 2, 3725 % 60 is 5, hence
    // 01:02:05. Hours do not wrap at a day, so 90000 gives 25:00:00.
    std::snprintf(text, sizeof text, "%02d:%02d:%02d", seconds / 3600, seconds / 60 % 60, seconds % 60);
    return text;
}

std::string robotName(const Value& id) { return Defs::getString("robot", id.str(), "name"); }

std::string mapName(const Value& scene) {
    // Two steps: the scene's definition names its map, and the map's entry in the globals has the
    // name to show. The table of bosses shows the scene's own name instead.
    return Defs::globals()->get("maps")[Defs::getString("scene", scene.str(), "map")]["name"].str();
}

}  // namespace

std::string wayTo(const Value& entry) {
    // With nid 12, pos A3 and sid 7 this gives "move 12|A3 7", and without a pos "move 12 7".
    // Where there is no nid, the id takes its place.
    const std::string who = entry["nid"].str(entry["id"].str()), cell = entry["pos"].str();
    return "move " + who + (cell.empty() ? "" : "|" + cell) + " " + entry["sid"].str();
}

Value withinReach(const Value& entries) {
    auto reachable = make<List>();
    // Anything but a list yields an empty list. The order of the entries is kept, and the filter
    // reflects what is reachable at the time of the call.
    if (const List* all = entries.list())
        for (const Value& entry : *all)
            if (core::GamePort::inst().mapIsOK(entry["sid"].str())) reachable->add(entry);
    return reachable;
}

void BossPanel::onMade() {
    Page::onMade();
    auto panel = core::SwfLib::createObject<Container>("dailyTable", "cy_zhi_yin");
    add(panel);
    table_ = placeTable(*panel, "mcList", {});
    makeRowsPressable(*table_);
    const auto caption = [](const char* key) { return Texts::text(key); };
    const coe::GridColumnOptions green{.color = 0x22EE44};
    if (kind_ == bosses)
        addColumns(*table_, {{"bName", caption("cy_zhi_yin_v1b"), .36},
                             {"bMap", caption("cy_zhi_yin_v1m"), .32},
                             {"bTime", caption("cy_zhi_yin_v1t")}});
    if (kind_ == dungeons)
        addColumns(*table_, {{"fName", caption("cy_zhi_yin_v2n"), .3},
                             {"bTiLi", caption("cy_zhi_yin_v2t"), .14},
                             {"bXiueWei", caption("cy_zhi_yin_v2x"), .18},
                             {"bNpc", caption("cy_zhi_yin_v2np"), .22},
                             {"bOpen", caption("cy_zhi_yin_v2o")}});
    if (kind_ == refreshes)
        addColumns(*table_, {{"bName", "", .22, Align::center, false, green},
                             {"bMap", caption("cy_zhi_yin_v5m"), .2},
                             {"bTj", caption("cy_zhi_yin_v5t"), .28},
                             {"bDown", caption("cy_zhi_yin_v5d")}});
    table_->listen(coe::ItemEvent::CLICK, {this, &BossPanel::onRowTapped});
    hearAnswer(CsKeys::ACMD_LIST_DAILY_GUIDE, CsKeys::QCMD_LIST_DAILY_GUIDE, {this, &BossPanel::onList}, true);
}

// The number is used three times: in the request, in isMyAnswer, and in the key of the list, so
// bosses read ls1, dungeons ls2 and refreshes ls5. DuiHuanPanel uses 3 and 4.
int BossPanel::serverType() const { return kind_ == bosses ? 1 : kind_ == dungeons ? 2 : 5; }

void BossPanel::refresh() { ask(CsKeys::QCMD_LIST_DAILY_GUIDE, {}, serverType()); }

bool BossPanel::isMyAnswer(int, const Value& data) { return data["type"].integer() == serverType(); }

void BossPanel::onList(const Value& message) {
    // The stamina comes along with the list but is shown by the window around the pages.
    ChangYongZhiYinUI::inst().updateTiLi(message["tl"]);
    entries_ = withinReach(message["ls" + std::to_string(serverType())]);
    fillRows(*table_, entries_, [this](coe::GridItem& row, const Value& entry) { showEntry(row, entry); });
}

void BossPanel::showEntry(coe::GridItem& row, const Value& entry) const {
    constexpr uint32_t waiting = 0x999999, here = 0x22EE44;
    if (kind_ == bosses) {
        // An rt of 3725 shows 01:02:05 in grey; 0 or less shows the fixed text in green. The time
        // is written when the row is filled, and nothing here counts it down.
        const int seconds = entry["rt"].integer();
        fill(row, {{"bName", robotName(entry["id"])},
                   {"bMap", Defs::getString("scene", entry["sid"].str(), "name")},
                   {"bTime", seconds > 0 ? clockText(seconds) : Texts::text("cy_zhi_yin_jisha")}});
        row.setColor("bTime", seconds > 0 ? waiting : here);
    } else if (kind_ == dungeons) {
        fill(row, {{"fName", entry["na"]},
                   {"bTiLi", entry["tl"]},
                   {"bXiueWei", entry["xw"]},
                   {"bNpc", robotName(entry["nid"])},
                   {"bOpen", entry["open"].truthy() ? outOf(entry["pc"], entry["mc"]) : Texts::text("no")}});
    } else {
        fill(row, {{"bName", robotName(entry["nid"])},
                   {"bMap", mapName(entry["sid"])},
                   {"bTj", entry["cnd"]},
                   {"bDown", entry["iid"]}});
    }
}

void BossPanel::onRowTapped() {
    // With no row selected the index may be negative, and the cast would make it huge, so it is
    // raised to 0. The check for a record then keeps a missing entry from being followed.
    const Value& entry = entries_[static_cast<size_t>(std::max(table_->selectedIndex(), 0))];
    if (entry.record()) ChangYongZhiYinUI::inst().follow(wayTo(entry));
}

}  // namespace ui
