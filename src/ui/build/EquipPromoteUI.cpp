#include "ui/build/EquipPromoteUI.h"

#include <algorithm>

#include "coe/AutoFitButton.h"
#include "coe/CoeConfig.h"
#include "coe/DragDropEvent.h"
#include "core/CsKeys.h"
#include "core/EventConfig.h"
#include "core/Texts.h"
#include "game/utils/Utils.h"
#include "mv/Player.h"
#include "tooltip/ItemPanel.h"
#include "tooltip/TooltipManager.h"
#include "ui/PressOnHandler.h"
#include "ui/SelectItemDialog.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/build/FjAttrItem.h"
#include "ui/helpLines.h"
#include "ui/items.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;
using core::Texts;
using tooltip::CellSprite;
using tooltip::ItemPanel;

namespace {

struct Words {
    const char *tab, *panel, *button, *help;
    int request;
};
const Words words[] = {
    {"chongxing", "冲星界面", "equip_xi_lian_text3", "equip_help_stars", CsKeys::QCMD_EQUIP_XJ},
    {"pinzhi", "品质界面", "equip_xi_lian_text4", "equip_help_quality", CsKeys::QCMD_EQUIP_PZ},
    {"xilian", "洗练界面", "equip_xi_lian_text5", "", CsKeys::QCMD_EQUIP_WASH},
    {"tilian", "提炼界面", "equip_xi_lian_text1", "equip_help_refining", CsKeys::QCMD_TILIAN_EQUIP},
    {"ronglian", "熔炼界面", "equip_xi_lian_text2", "equip_help_smelting", CsKeys::QCMD_RONGLIAN_EQUIP},
};

// The cell of an item in the place that the art keeps for it.
Ref<CellSprite> cellAt(Container& panel, const char* holder, int options = 0) {
    auto* place = panel.need<DisplayObject>(holder);
    auto cell = make<CellSprite>(options);
    cell->setGridScale(place->width() / coe::CoeConfig::CELL_SPRITE_WIDTH);
    cell->create(1, 1);
    cell->setPosition(place->x(), place->y());
    panel.replace(place, cell);
    return cell;
}

}  // namespace

void EquipPromoteUI::onMade() {
    Screen::onMade();
    setDefaultXY();
    hearAnswer(CsKeys::ACMD_VIEW_ITEM, CsKeys::QCMD_VIEW_ITEM, {this, &EquipPromoteUI::onDetails}, true);
}

void EquipPromoteUI::open(const Value& equipment) {
    if (!equipment.record()) return;
    if (equipment["rid"].view() != rid()) details_ = make<Record>();
    item_ = equipment;
    reopen();
}

void EquipPromoteUI::build() {
    Ref<Container> strip = art().createObject<Container>("装备tab");
    contentPane()->add(strip);
    tabs_ = make<coe::TabController>();
    for (int work = 0; work < WORKS; ++work) {
        tabs_->add(strip->need<Clip>(words[work].tab));
        addPanel(static_cast<Work>(work));
    }
    tabs_->listen(coe::ItemEvent::CLICK, {this, &EquipPromoteUI::showWork});

    stars_ = make<coe::StarSprite>();
    place(*panels_[STARS], "bg1", stars_);
    attributes_ = placeList<FjAttrItem>(*panels_[WASHING], "bg1");
    attributes_->setUserData("lockAttr", FjAttrItem::Lock([this](const std::string& key) { lockAttribute(key); }));
    materialCell_ =
        cellAt(*panels_[SMELTING], "grid1", CellSprite::CSS_EVENTS_EVEN_EMPTY | CellSprite::CSS_HAND_CURSOR);
    materialCell_->listen(coe::ItemEvent::CLICK, {this, &EquipPromoteUI::chooseMaterial});
    const auto dropped = [this](Event& event) {
        event.stop();
        setMaterial(static_cast<coe::DragDropEvent&>(event).data["rid"].str());
    };
    panels_[SMELTING]->listen(coe::DragDropEvent::DRAG_DROPPED, {this, "material", dropped});
    showWork();
}

void EquipPromoteUI::addPanel(Work work) {
    Ref<Container>& panel = panels_[work];
    panel = art().createObject<Container>(words[work].panel);
    cells_[work] = cellAt(*panel, "grid");
    if (auto* check = panel->find<Clip>("checkpoint")) checks_[work] = make<coe::MobileCheckBoxCtrl>(check);
    if (auto* help = panel->find<DisplayObject>("btnHelp"))
        tooltip::TooltipManager::inst().mountHelp(help, helpLines(words[work].help));
    addButton(work);
}

void EquipPromoteUI::addButton(Work work) {
    auto button = make<coe::AutoFitButton>();
    button->setKind(coe::AutoFitButton::Kind::main);
    button->setText(Texts::text(words[work].button));
    place(*panels_[work], "bg", button);
    const Delegate<void(Event&)> pressed = {this, words[work].tab, [this, work](Event&) { doWork(work); }};
    // Held, stars are tried without waiting for the last answer.
    if (work == REFINING)
        button->listen(core::EventConfig::CLICK, pressed);
    else
        PressOnHandler::add(button.get(), pressed, work == STARS ? nullptr : this);
}

void EquipPromoteUI::showWork() {
    for (const Ref<Container>& panel : panels_) panel->removeFromParent();
    contentPane()->add(panels_[std::max(0, tabs_->selectedIndex())]);
}

void EquipPromoteUI::refresh() {
    if (!details_->has("rid")) showDetails();  // not those of the piece before
    ask(CsKeys::QCMD_VIEW_ITEM, {}, "", std::string(rid()));
}

void EquipPromoteUI::onDetails(const Value& details) {
    details_ = details.record();
    showDetails();
}

// With the glows of its quality and stars.
void EquipPromoteUI::showPiece() {
    const Value known = details_->has("rid") ? Value(details_) : item_;
    auto shown = makeRecord({{"rid", item_["rid"]}, {"pz", known["pz"]}, {"xj", known["xj"]}});
    completeItem(shown, mv::Player::inst().id());
    for (const Ref<CellSprite>& cell : cells_)
        cell->setCell(0, game::Utils::getIdFromRid(rid()), {}, shown, tooltip::NO_ACTIONS);
}

void EquipPromoteUI::showDetails() {
    showPiece();
    showStars();
    showQuality();
    showAttributes();
}

void EquipPromoteUI::showStars() {
    const int stars = details_->integer("xj");
    stars_->setStarCount(stars);
    stars_->setVisible(stars > 0);
    fill(*panels_[STARS],
         {{"txt_XJ", stars},
          {"txt_xinYun", Texts::text("equip_xing_yu_zhi") + std::to_string(details_->integer("xj_luck"))}});
}

void EquipPromoteUI::showQuality() {
    const int quality = ItemPanel::qualityTier(details_->get("pz"));
    const Ref<Container>& panel = panels_[QUALITY];
    const std::string luck = details_->has("rid") ? std::to_string(details_->integer("pz_luck")) + "/" +
                                                        std::to_string(details_->integer("max_pz_luck"))
                                                  : "";
    fill(*panel,
         {{"txt_pz", Texts::g["pinzi_names"][quality]}, {"txt_xinYun", Texts::text("equip_xing_yu_zhi") + luck}});
    panel->need<TextField>("txt_pz")->setFormat({.color = ItemPanel::PZ_COLOR[quality]});
}

void EquipPromoteUI::showAttributes() {
    auto attributes = make<List>();
    for (const char* key : ItemPanel::FJ_KEYS) {
        const std::string field = std::string("fj_") + key;
        const int value = details_->integer(field), most = details_->integer(field + "_m");
        if (value == 0) continue;
        const Value& name = Texts::g["attr_names"][key];
        const std::string room =
            value < most ? Texts::text("tips_text17") + "+" + std::to_string(most) : Texts::text("tips_text18");
        attributes->add(makeRecord({{"id", field},
                                    {"text", name.str(key) + "+" + std::to_string(value) + "  " + room},
                                    {"locked", details_->flag(field + "_lk")}}));
    }
    fillRows(*attributes_, attributes);
}

void EquipPromoteUI::doWork(Work work) {
    const int request = words[work].request;
    const std::string equipment(rid());
    const Heard done = {this, words[work].panel, [this, work, equipment](const Value& result) {
                            if (rid() == equipment) onWorked(work, result);
                        }};
    if (equipment.empty()) return;
    if (work == SMELTING) {
        materialCell_->clearCell(0);
        ask(request, done, equipment, std::exchange(material_, {}));
    } else if (checks_[work]) {
        ask(request, done, equipment, checks_[work]->checked() ? 1 : 0);
    } else {
        ask(request, done, equipment);
    }
}

void EquipPromoteUI::onWorked(Work work, const Value& result) {
    const bool failed = result["code"].integer() != 0;
    if (failed && work != WASHING) return;
    if (work != STARS && work != QUALITY) return update();
    if (!details_->has("rid")) return;  // nothing is known of the item yet
    const std::string key = work == STARS ? "xj" : "pz";
    if (!result[key].isNothing()) details_->set(key, result[key]);
    if (!result["luck"].isNothing()) details_->set(key + "_luck", result["luck"]);
    showPiece();
    work == STARS ? showStars() : showQuality();
}

void EquipPromoteUI::lockAttribute(const std::string& key) {
    const std::string equipment(rid());
    const Heard done = {this, "locked", [this, equipment](const Value& result) {
                            if (rid() == equipment) onLocked(result);
                        }};
    ask(CsKeys::QCMD_EQUIP_LOCK_ATTR, done, equipment, key);
}

void EquipPromoteUI::onLocked(const Value& result) {
    const Record* attributes = result["fjs"].record();
    if (result["code"].integer() != 0 || !attributes || !details_->has("rid")) return;
    const Ref<Record> old = details_->copy();
    for (const Record::Entry& field : *old)
        if (field.key.view().starts_with("fj_")) details_->remove(field.key.view());
    for (const Record::Entry& field : *attributes) details_->set(field.key, field.value);
    showAttributes();
}

void EquipPromoteUI::chooseMaterial() {
    SelectItemDialog::inst().open(Texts::text("embed_text3"), "ronglian", {},
                                  [this](const std::string& rid) { setMaterial(rid); });
}

void EquipPromoteUI::setMaterial(const std::string& rid) {
    if (rid.empty()) return;
    material_ = rid;
    showItem(*materialCell_, 0, rid, mv::Player::inst().id());
}

}  // namespace ui
