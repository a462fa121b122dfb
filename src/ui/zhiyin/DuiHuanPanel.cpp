/*
 * Shows exchanges and upgrades in one list of names, with the details of the selected one.
 * onExchanges joins the two parts of the answer into entries_, selects the first and calls
 * showSelected, just as a tap on a name does. An entry with a did is an upgrade, one without is an
 * exchange; both are written into the same three fields, so each must set all of them. A link in
 * duiHuan ends in onLink, which sends an upgrade to the server and gives any other command to the
 * window.
 */
#include "ui/zhiyin/DuiHuanPanel.h"

#include "core/Defs.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/utils/UtilsStr.h"
#include "stage/text/TextField.h"
#include "ui/rows.h"
#include "ui/zhiyin/BossPanel.h"
#include "ui/zhiyin/ChangYongZhiYinUI.h"
#include "ui/zhiyin/names.h"

namespace ui {

using core::CsKeys;
using core::Defs;
using core::Texts;
using game::UtilsStr;

namespace {

// The first word of an upgrade's link, by which onLink tells it from the commands of wayTo, which
// begin with "move".
constexpr const char* upgradeLink = "upgrade";

// The art gives the place of the list no name: it is what stands at the left edge.
Ref<DisplayObject> leftmost(const Container& panel) {
    // The first child left of this edge is taken, not the one furthest left: of children at 30, 8
    // and 2 it is the one at 8. Another part of the art placed there ahead of it would be mistaken
    // for the list.
    constexpr double edge = 10;
    for (int i = 0; i < panel.count(); ++i)
        if (panel.at(i)->x() < edge) return panel.at(i);
    throw Error("The exchanges have no place for their list");
}

std::string link(const std::string& command, const std::string& text) {
    // The text is encoded before the tags go round it, so a name with a < in it stays text.
    return UtilsStr::linked("<u>" + UtilsStr::encodeHTML(text) + "</u>", command);
}

// "i41×3,i52×2" with the names of the items; what stands outside of such pieces is dropped.
std::string materials(const std::string& stuffs) {
    std::string text;
    for (size_t from = stuffs.find('i'); from != std::string::npos;) {
        // In "i41×3,i52×2" the first piece is "i41×3," with its comma, so the separators pass into
        // the result by themselves; the last piece runs to the end.
        const size_t comma = stuffs.find(',', from);
        const std::string piece = stuffs.substr(from, comma == std::string::npos ? comma : comma + 1 - from);
        // The id is the i and the digits after it: in "i41×3," it ends at 3, leaving "×3," to
        // follow the name. For a bare "i41" nothing is found, and min turns npos into the length,
        // so the rest is empty.
        const size_t idEnd = std::min(piece.find_first_not_of("0123456789", 1), piece.size());
        text += Defs::getString("item", piece.substr(0, idEnd), "name") + piece.substr(idEnd);
        from = comma == std::string::npos ? comma : stuffs.find('i', comma);
    }
    return text;
}

}  // namespace

void DuiHuanPanel::onMade() {
    Page::onMade();
    panel_ = core::SwfLib::createObject<Container>("itemSwap", "cy_zhi_yin");
    add(panel_);
    names_ = addNames(*panel_, leftmost(*panel_), false);
    names_->listen(coe::ItemEvent::CLICK, {this, &DuiHuanPanel::showSelected});
    panel_->need<TextField>("duiHuan")->listen(TextEvent::LINK, {this, &DuiHuanPanel::onLink});
    hearAnswer(CsKeys::ACMD_LIST_DAILY_GUIDE, CsKeys::QCMD_LIST_DAILY_GUIDE, {this, &DuiHuanPanel::onExchanges}, true);
}

void DuiHuanPanel::refresh() { ask(CsKeys::QCMD_LIST_DAILY_GUIDE, {}, 3); }

bool DuiHuanPanel::isMyAnswer(int, const Value& data) {
    // The request goes out with 3, but an answer of either type is taken, and onExchanges passes
    // over whichever part is not a list.
    const int type = data["type"].integer();
    return type == 3 || type == 4;
}

void DuiHuanPanel::onExchanges(const Value& message) {
    auto all = make<List>();
    for (const char* part : {"ls3", "ls4"})
        if (const List* entries = message[part].list())
            for (const Value& entry : *entries) all->add(entry);
    entries_ = withinReach(all);
    fillRows(*names_, entries_, [](coe::GridItem& row, const Value& entry) {
        // An upgrade is listed under the item in did, an exchange under the one in id.
        row.setText("iName", Defs::getString("item", entry["did"].str(entry["id"].str()), "name"));
    });
    names_->setSelectedIndex(0);
    names_->scrollPane()->scrollTop();
    // Called after the selection is set, because it reads the selected index.
    showSelected();
}

void DuiHuanPanel::showSelected() {
    const Value& entry = entries_[static_cast<size_t>(std::max(names_->selectedIndex(), 0))];
    // With no entry to show, the fields are emptied so that the details of an earlier one do not
    // stay.
    if (!entry.record()) return fill(*panel_, {{"shuoMing", ""}, {"duiHuan", ""}, {"open", ""}});
    entry["did"].isNothing() ? showExchange(entry) : showUpgrade(entry);
}

void DuiHuanPanel::showExchange(const Value& exchange) {
    const std::string name = Defs::getString("robot", exchange["nid"].str(), "name");
    const bool open = exchange["open"].truthy();
    fill(*panel_, {{"shuoMing", Defs::getString("item", exchange["id"].str(), "dsc")},
                   {"open", open ? Texts::text("exchange_open") : exchange["open_dsc"].str()}});
    auto* state = panel_->need<TextField>("open");
    state->setFormat({.color = open ? 0xFFFFFF : 0x771111});
    // The scenes of unreachable ones may come while the list stands.
    if (core::GamePort::inst().mapIsOK(exchange["sid"].str()))
        panel_->need<TextField>("duiHuan")->setMarkup(link(wayTo(exchange), name));
    else
        fill(*panel_, {{"duiHuan", name == Texts::text("unknown_name") ? exchange["dsc"].str() : name}});
}

void DuiHuanPanel::showUpgrade(const Value& upgrade) {
    fill(*panel_, {{"shuoMing", Defs::getString("item", upgrade["did"].str(), "dsc")},
                   {"open", materials(upgrade["stuffs"].str())}});
    // The field is shared with showExchange, which may have left it in the colour of a closed
    // exchange.
    panel_->need<TextField>("open")->setFormat({.color = 0xFFFFFF});
    panel_->need<TextField>("duiHuan")->setMarkup(
        link(std::string(upgradeLink) + " " + upgrade["id"].str() + " ", Texts::text("cy_zhi_yin_shengji")));
}

void DuiHuanPanel::onLink(TextEvent& event) {
    // "upgrade 77 " splits into the keyword and 77, the upgrade's own id and not the did under
    // which it is listed. A travel command is passed on whole.
    const std::vector<std::string> words = UtilsStr::split(event.text, ' ');
    if (words[0] != upgradeLink) return ChangYongZhiYinUI::inst().follow(event.text);
    askUncovered(CsKeys::QCMD_DAILY_UPGRADE_ITEM, {}, words.size() > 1 ? words[1] : "");
}

}  // namespace ui
