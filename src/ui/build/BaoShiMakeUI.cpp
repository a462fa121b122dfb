#include "ui/build/BaoShiMakeUI.h"

#include <algorithm>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/Utils.h"
#include "tooltip/TooltipManager.h"
#include "ui/helpLines.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;
using core::Defs;
using game::Utils;
using tooltip::CellSprite;

namespace {
constexpr int money = 0;  // of the attributes that can be asked for
}  // namespace

void BaoShiMakeUI::onMade() {
    Screen::onMade();
    hearAnswer(CsKeys::ACMD_QUERY_ITEM_COUNT, CsKeys::QCMD_QUERY_ITEM_COUNT, {this, &BaoShiMakeUI::onCounts});
    hearAnswer(CsKeys::ACMD_QUERY_ATTR, CsKeys::QCMD_QUERY_ATTR,
               {this, "money",
                [this](const Value& answer) {
                    if (answer["type"].integer() == money)
                        fill(*panel_, {{"txtMoney", Utils::formatPrice(answer["amount"].str("0"))}});
                }},
               true);
}

void BaoShiMakeUI::open(int kind) {
    kind_ = kind;
    makingAll_ = false;
    reopen();
}

void BaoShiMakeUI::readGems() {
    const Record* items = Defs::all->record("item");
    if (!items) return;
    for (const Record::Entry& item : *items) {
        const Value& gem = item.value;
        const int kind = gem["btype"].integer() - 1, level = gem["blvl"].integer() - 1;
        if (Utils::getItemMainType(gem["type"].str()) != "baoshi" || kind < 0 || kind > 99 || level < 0 ||
            level >= levels)
            continue;
        if (kinds_.size() <= static_cast<size_t>(kind)) kinds_.resize(kind + 1);
        kinds_[kind].gems[level] = std::string(item.key.view());
        const std::string name = gem["name"].str();
        if (kinds_[kind].name.empty()) kinds_[kind].name = name.substr(0, name.find('('));
    }
}

void BaoShiMakeUI::build() {
    readGems();
    PanelScreen::build();
    for (int step = 0; step < steps; ++step)
        for (bool all : {false, true}) {
            const std::string button = numbered(all ? "btnAll" : "btnOnce", step);
            onTap(*panel_, button, {this, Name(button), [this, step, all](Event&) {
                                        makingAll_ = all;
                                        makeOnce(step);
                                    }});
        }
    check_ = make<coe::MobileCheckBoxCtrl>(panel_->need<Clip>("point"));
    cells_ = make<CellSprite>();
    cells_->createFromAssets(*panel_, "g", 0, levels - 1);
    panel_->add(cells_);
    if (auto* help = panel_->find<DisplayObject>("btnHelp"))
        tooltip::TooltipManager::inst().mountHelp(help, helpLines("equip_help_gems"));

    constexpr int rows = 10;
    std::vector<Value> names;
    for (const Kind& kind : kinds_) names.push_back(kind.name);
    choice_ = make<coe::ComboBox>();
    choice_->setItems(names);
    choice_->setMaximumRowCount(rows);
    place(*panel_, "stay", choice_);
    choice_->listen(coe::ItemEvent::CLICK, {this, "kind", [this](Event&) {
                                                kind_ = choice_->selectedIndex();
                                                update();
                                            }});
}

std::string BaoShiMakeUI::gem(int level) const {
    return kind_ >= 0 && kind_ < static_cast<int>(kinds_.size()) ? kinds_[kind_].gems[level] : "";
}

void BaoShiMakeUI::refresh() {
    choice_->setSelectedIndex(kind_);
    for (int level = 0; level < levels; ++level) {
        const std::string id = gem(level);
        id.empty() ? cells_->clearCell(level) : cells_->setCell(level, id, "0");
    }
    renew();
}

// Whoever makes all sees at the end what has come of it.
void BaoShiMakeUI::renew() {
    if (makingAll_) return;
    std::vector<Value> asked;
    for (int level = 0; level < levels; ++level)
        if (const std::string id = gem(level); !id.empty()) asked.push_back(id);
    if (!asked.empty()) askList(CsKeys::QCMD_QUERY_ITEM_COUNT, {}, asked);
    askUncovered(CsKeys::QCMD_QUERY_ATTR, {}, money);
}

// Pairs of a gem and how many there are. Other screens ask for other items.
bool BaoShiMakeUI::isMyAnswer(int message, const Value& counts) {
    if (message != CsKeys::ACMD_QUERY_ITEM_COUNT) return true;
    const List* list = counts.list();
    for (size_t i = 0; list && i < list->size(); i += 2)
        if (cells_->findCellById(list->get(i).str()) < 0) return false;
    return list;
}

void BaoShiMakeUI::onCounts(const Value& counts) {
    for (int level = 0; level < levels; ++level) cells_->setDesc(level, "");
    for (size_t i = 0; i + 1 < counts.list()->size(); i += 2)
        cells_->setDesc(cells_->findCellById(counts[i].str()), counts[i + 1].str());
}

void BaoShiMakeUI::makeOnce(int step) {
    step_ = step;
    if (gem(step).empty() || gem(step + 1).empty()) {
        makingAll_ = false;
        return;
    }
    ask(CsKeys::QCMD_MAKE_EMB, {this, &BaoShiMakeUI::onMadeGem}, gem(step), check_->checked() ? 1 : 0);
}

// The end of making all is no failure to be told.
void BaoShiMakeUI::prompt(int request, const Value& result) {
    if (request != CsKeys::QCMD_MAKE_EMB || !makingAll_ || result["code"].integer() == 0)
        Screen::prompt(request, result);
}

void BaoShiMakeUI::onMadeGem(const Value& result) {
    if (makingAll_ && result["code"].integer() == 0) return makeOnce(step_);
    makingAll_ = false;
}

}  // namespace ui
