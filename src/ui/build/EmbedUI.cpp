#include "ui/build/EmbedUI.h"

#include <map>

#include "coe/DragDropEvent.h"
#include "core/CsKeys.h"
#include "core/Texts.h"
#include "game/utils/Utils.h"
#include "stage/text/TextField.h"
#include "tooltip/ItemPanel.h"
#include "tooltip/TooltipManager.h"
#include "ui/SelectItemDialog.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/helpLines.h"
#include "ui/items.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;
using core::Texts;
using tooltip::CellSprite;

namespace {

// The hint for a kind of equipment, and the names of the hidden attributes in it.
struct Hint {
    const char *text, *names;
    int count;
};
const std::map<std::string, Hint> hints = {
    {"jiezhi", {"ycsx_text1", "ycsx_jz_txt", 3}},    {"shoulian", {"ycsx_text2", "ycsx_sl_txt", 4}},
    {"xianglian", {"ycsx_text3", "ycsx_xl_txt", 3}}, {"maozi", {"ycsx_text4", "ycsx_mz_txt", 4}},
    {"xiezi", {"ycsx_text5", "ycsx_xz_txt", 3}},     {"yifu", {"ycsx_text6", "ycsx_yf_txt", 4}},
    {"jian", {"ycsx_text7", "ycsx_bj_txt", 2}},      {"dao", {"ycsx_text8", "ycsx_bd_txt", 2}},
    {"fu", {"ycsx_text9", "ycsx_bf_txt", 2}},        {"faqi", {"ycsx_text10", "ycsx_bfq_txt", 2}},
    {"mianju", {"ycsx_text11", "ycsx_mj_txt", 4}},   {"tuijia", {"ycsx_text12", "ycsx_tz_txt", 3}},
    {"hujia", {"ycsx_text13", "ycsx_hj_txt", 4}},    {"xiangquan", {"ycsx_text14", "ycsx_xq_txt", 3}},
    {"jiaoshi", {"ycsx_text15", "ycsx_js_txt", 4}},  {"huyi", {"ycsx_text16", "ycsx_hy_txt", 3}},
};

}  // namespace

void EmbedUI::onMade() {
    Screen::onMade();
    hearAnswer(CsKeys::ACMD_VIEW_ITEM, CsKeys::QCMD_VIEW_ITEM, {this, &EmbedUI::onDetails}, true);
}

void EmbedUI::open(const Value& equipment, const std::string& owner) {
    if (!equipment.record()) return;
    item_ = equipment;
    owner_ = owner;
    reopen();
}

void EmbedUI::build() {
    PanelScreen::build();
    auto* place = panel_->need<DisplayObject>("mcGrid");
    equipment_ = make<CellSprite>();
    equipment_->createOnPositions({{place->x(), place->y()}});
    panel_->add(equipment_);
    gems_ = make<CellSprite>(CellSprite::CSS_EVENTS_EVEN_EMPTY | CellSprite::CSS_HAND_CURSOR);
    gems_->createFromAssets(*panel_, "mcGrid", 0, holes - 1, {coe::CoeConfig::GRAY_FILTER});
    gems_->listen(coe::ItemEvent::CLICK, {this, &EmbedUI::onHoleTapped});
    panel_->add(gems_);
    for (int i = 0; i < holes; ++i)
        onTap(*panel_, numbered("btnBuild", i), {this, "punch", [this](Event&) { change(CsKeys::QCMD_MAKE_EMBC); }});
    for (int i = 0; i < links; ++i)
        onTap(*panel_, numbered("mcLink", i) + ".btnBuild",
              {this, "link", [this](Event&) { change(CsKeys::QCMD_JOIN_EMBC); }});
    if (auto* help = panel_->find<DisplayObject>("btnHelp"))
        tooltip::TooltipManager::inst().mountHelp(help, helpLines("equip_help_embed"));
    const auto dropped = [this](Event& event) {
        const auto& drag = static_cast<coe::DragDropEvent&>(event);
        if (drag.source.get() != &MyItemsUI::inst()) return;
        event.stop();
        change(CsKeys::QCMD_EMBED_ON, drag.data["rid"].str());
    };
    listen(coe::DragDropEvent::DRAG_DROPPED, {this, "gem", dropped});
}

void EmbedUI::refresh() {
    if (!item_.record()) return;
    equipment_->setCell(0, item_["rid"].str(), {}, item_, tooltip::NO_ACTIONS);
    fill(*panel_, {{"txtName", item_["name"]}});
    ask(CsKeys::QCMD_VIEW_ITEM, {}, owner_, item_["rid"].str());
}

bool EmbedUI::isMyAnswer(int, const Value& details) {
    return item_.record() && details["rid"].view() == item_["rid"].view();
}

void EmbedUI::onDetails(const Value& details) {
    const int punched = details["embc"].integer(), linked = details["ltc"].integer();
    for (int i = 0; i < holes; ++i) {
        const std::string rid = details["ems"][i].str();
        const bool locked = rid.empty() && i >= punched;
        gems_->clearCell(i);
        gems_->setLock(i, locked);
        panel_->need<DisplayObject>(numbered("btnBuild", i))->setVisible(locked);
        if (rid.empty()) continue;
        auto gem = makeRecord({{"rid", rid}, {"equipRid", item_["rid"]}});
        completeItem(gem, owner_);
        gems_->setCell(i, rid, {}, gem, tooltip::IN_SOCKET);
    }
    for (int i = 0; i < links; ++i) {
        auto* link = panel_->need<Container>(numbered("mcLink", i));
        const bool made = linked > i;
        link->setVisible(!gems_->isLock(i) && !gems_->isLock(i + 1));
        link->need<Clip>("mcStatus")->gotoAndStop(made ? 2 : 1);
        link->need<DisplayObject>("btnBuild")->setVisible(!made);
    }
    showHint(details["tz"]);
}

void EmbedUI::showHint(const Value& sets) {
    auto* field = panel_->need<TextField>("tz");
    const auto found = hints.find(game::Utils::getItemSubType(item_["def"]["type"].str()));
    if (found == hints.end()) return field->setMarkup("");
    const Hint& hint = found->second;
    std::vector<Value> colors(holes, "#999999");
    const std::string active = sets[0]["na"].str();
    for (int i = 0; i < hint.count && !active.empty(); ++i)
        if (Texts::text(numbered(hint.names, i + 1)) == active) colors[i] = "#00FF00";
    field->setMarkup(Texts::text(hint.text, colors[0], colors[1], colors[2], colors[3]));
}

void EmbedUI::onHoleTapped(Event& event) {
    const int hole = static_cast<coe::ItemEvent&>(event).index;
    if (!gems_->isCellEmpty(hole) || gems_->isLock(hole)) return;
    const std::string type = item_["def"]["type"].str();
    const char* gem = type == "fangju.bishou"   ? "baoshi.gongji"
                      : type == "fangju.dunpai" ? "baoshi.fangyu"
                                                : "baoshi.putong";
    SelectItemDialog::inst().open(Texts::text("embed_text3"), gem, {},
                                  [this](const std::string& rid) { change(CsKeys::QCMD_EMBED_ON, rid); });
}

void EmbedUI::change(int request, const std::string& gem) {
    if (!item_.record()) return;
    const Heard done = {this, "changed", [this](const Value& result) {
                            if (result["code"].integer() == 0) update();
                        }};
    if (gem.empty())
        ask(request, done, item_["rid"].str());
    else
        ask(request, done, item_["rid"].str(), gem);
}

}  // namespace ui
