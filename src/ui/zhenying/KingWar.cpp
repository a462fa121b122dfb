/*
 * Shows a knockout contest as two scrolling sheets under tabs, with stages counted from 0 up to
 * the winner's. show() empties every place and then walks the server's tree from the latest stage
 * down. entrants_ keeps the ids by stage and place, and a tap on a place hands its pair to enter_.
 */
#include "ui/zhenying/KingWar.h"

#include <algorithm>

#include "core/EventConfig.h"
#include "core/SwfLib.h"
#include "game/utils/Utils.h"
#include "stage/base/Numbers.h"
#include "ui/panels.h"

namespace ui {

namespace {
// The art counts both from 1: the winner's place is "mc5_1".
std::string nameOf(int stage, int place) { return "mc" + std::to_string(stage + 1) + "_" + std::to_string(place + 1); }
}  // namespace

void KingWar::onMade() {
    // Stage 2 is on both sheets, as the end of the first and the start of the second, so write()
    // fills it in each.
    addSheet("16进4", 0, 2);
    addSheet("4进1", 2, 4);
    tabs_ = makeTabs(page_, {{"tab0", sheets_[0].pane.get()}, {"tab1", sheets_[1].pane.get()}}, {});
    for (const char* next : {"next1", "next2"})
        onTap(*sheets_[0].art, next, {this, "next", [this](Event&) { tabs_->setSelectedIndex(1); }});
}

void KingWar::addSheet(const char* symbol, int firstStage, int lastStage) {
    const Ref<Container> art = core::SwfLib::createObject<Container>(symbol, "zhenying");
    auto pane = make<coe::ScrollPane>(art);
    game::Utils::setObjectAreaWithHolder(pane.get(), page_.need<DisplayObject>("mcbg"), false);
    page_.add(pane);
    // The sheet has to be in sheets_ before its places are emptied, since write() finds the art
    // there.
    sheets_.push_back({art, pane, firstStage, lastStage});
    for (int stage = firstStage; stage <= lastStage; ++stage)
        for (int place = 0; place < placesOf(stage); ++place) write(stage, place, {}, {});
}

void KingWar::show(const Value& record) {
    // writeAll() touches only places that have somebody, so the former names are cleared first.
    for (int stage = 0; stage < stages; ++stage)
        for (int place = 0; place < placesOf(stage); ++place) write(stage, place, {}, {});
    writeAll(record["kwls"], record["kwst"].integer(), 0);
    for (const Sheet& sheet : sheets_) sheet.pane->refresh();
}

// A node's children stand one stage lower at twice its place: those of place 1 in stage 3 go to
// places 2 and 3 of stage 2. It ends at stage 0 or where there are no children, and entries beyond
// a stage's places are dropped.
void KingWar::writeAll(const Value& nodes, int stage, int first) {
    if (stage < 0 || stage >= stages || !nodes.list()) return;
    const int count = std::min(int(nodes.list()->size()), placesOf(stage) - first);
    for (int i = 0; i < count; ++i) {
        const Value& node = nodes[i];
        // A place nobody holds yet stays empty, but those below it are still filled.
        if (node["id"].truthy()) write(stage, first + i, node["id"].str(), node["na"]);
        writeAll(node["lls"], stage - 1, 2 * (first + i));
    }
}

void KingWar::write(int stage, int place, const std::string& id, const Value& name) {
    entrants_[stage][place] = id;
    for (const Sheet& sheet : sheets_) {
        if (stage < sheet.firstStage || stage > sheet.lastStage) continue;
        auto* seat = sheet.art->need<Container>(nameOf(stage, place));
        fill(*seat, {{"txt", name}});
        // Empty places get no listener, but one set earlier stays when the place is emptied.
        if (id.empty()) continue;
        seat->listen(core::EventConfig::CLICK, {this, &KingWar::onPlace});
    }
}

void KingWar::onPlace(Event& event) {
    const std::string& name = static_cast<DisplayObject&>(*event.currentTarget()).name();
    // Undoes nameOf(): "mc3_12" gives stage 2 and place 11. The stage must have a single digit.
    const int stage = name[2] - '1', place = static_cast<int>(leadingWhole(name.substr(4))) - 1;
    if (stage == stages - 1) return;  // he has won
    // Opponents are neighbours, and the last bit swaps them: 4 with 5, 11 with 10. The winner has
    // none, so his stage is left out before.
    const std::string &entrant = entrants_[stage][place], &opponent = entrants_[stage][place ^ 1];
    if (!entrant.empty() || !opponent.empty()) enter_(entrant, opponent);
}

}  // namespace ui
