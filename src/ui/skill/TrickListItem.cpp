/*
 * Shows one skill as a row: a cell with its icon and, beside it, its name and level. onMade()
 * builds the parts, setData() fills them, and setEnabled() reads the type from the skill kept
 * there, so setData() goes first.
 */
#include "ui/skill/TrickListItem.h"

#include "coe/CoeConfig.h"
#include "core/Texts.h"
#include "ui/skill/SkillUI.h"

namespace ui {

using coe::CoeConfig;

namespace {
constexpr int burst = 4, withHotkeys = 1;
constexpr double size = 1.5;  // in cells
}  // namespace

void TrickListItem::onMade() {
    cell_ = make<tooltip::CellSprite>();
    cell_->setGridScale(size);
    cell_->create(1, 1);
    text_ = make<coe::Label>(CoeConfig::SMALL_FONT_SIZE, 0xFFFFFF, Align::left);
    text_->setWidth(CoeConfig::SMALL_FONT_SIZE * 12);
    text_->setX(cell_->gridSize() + 10);
    text_->centerIn(cell_->gridSize() / 2.0);
    add(cell_);
    add(text_);
}

// The value must hold a record. Missing levels are written into that record as 0, and level 0
// leaves the brackets out; level 2 of 5 gives "2/5" within them.
void TrickListItem::setData(const Value& trick) {
    trick_ = trick;
    Record& record = *trick.record();
    for (const char* key : {"lvl", "mlvl"})
        if (!record.has(key)) record.set(key, 0);
    std::string name = record.str("name");
    if (record.integer("lvl") != 0)
        name += "(" + core::Texts::text("level_n", record.str("lvl") + "/" + record.str("mlvl")) + ")";
    text_->show(name);
    cell_->setCell(0, record.str("id"), {}, trick, withHotkeys);
}

void TrickListItem::setEnabled(bool enabled) {
    setFilters(enabled ? Filters{} : Filters{CoeConfig::GRAY_FILTER});
    // Skills of type burst can't be dragged even when enabled.
    cell_->setDragSource(enabled && trick_["type"].integer() != burst ? &SkillUI::inst() : nullptr);
}

}  // namespace ui
