/*
 * Fills and empties the cells of a grid and keeps what is drawn in them in step with their state.
 * The setters look the cell up with find and do nothing when there is none; labels, glows and the
 * lock are made when first needed and then passed to arrange. A cell counts as empty while its
 * data is nothing, which, with the lock and the image's filters, decides the cursor. setCell and
 * clearCell change id and data first, because glows, tip and cursor are worked out from them.
 */
#include <algorithm>
#include <cmath>

#include "coe/CoeConfig.h"
#include "coe/Label.h"
#include "coe/UILoader.h"
#include "core/Defs.h"
#include "core/SwfLib.h"
#include "game/utils/Utils.h"
#include "game/world/JtSprite.h"
#include "tooltip/CellSprite.h"
#include "tooltip/TooltipManager.h"

// What the cells show.
namespace tooltip {

using coe::CoeConfig;

namespace {

const Filters outline = {Glow{.color = 0, .blurX = 2, .blurY = 2, .strength = 1}};

// Height is the small font size and 4 more; setEmptyText replaces both size and height for small
// cells.
Ref<coe::Label> makeLabel(uint32_t color, Align align) {
    auto label = make<coe::Label>(CoeConfig::SMALL_FONT_SIZE, color, align);
    label->setHeight(CoeConfig::SMALL_FONT_SIZE + 4);
    label->setFilters(outline);
    return label;
}

// Which glow belongs to an item's quality and to its stars; 0 for none.
int qualityGlow(int quality) { return quality == 2 ? 1 : quality == 4 ? 3 : quality == 6 ? 4 : quality == 8 ? 9 : 0; }
// The limits are tested from the highest down, so 12 stars fail the test for 15, pass the one for
// 10 and give 3; 1 to 4 stars give 1.
int starGlow(int stars) { return stars == 0 ? 0 : stars >= 15 ? 4 : stars >= 10 ? 3 : stars >= 5 ? 2 : 1; }

}  // namespace

void CellSprite::setCell(int index, const std::string& id, const std::string& desc, const Value& data, int menuMode) {
    Cell* cell = find(index);
    if (!cell) return;
    itemCount_ = std::max(itemCount_, index + 1);
    cell->id = id;
    cell->defId = game::Utils::getIdFromRid(id);
    // Without a record the id itself becomes the data, so that the cell does not count as empty.
    cell->data = data.isNothing() ? Value(id) : data;
    const std::string icon = cell->data["icon"].str();
    // An icon named in the record goes before the one of the definition.
    cell->img->setIconSrc(icon.empty() ? cell->defId : icon);
    setText(*cell, desc);
    if (cell->emptyLabel) cell->emptyLabel->setVisible(false);
    showGlows(*cell);
    if (!data.isNothing()) showTips(*cell, menuMode);
    updateCursor(*cell);
}

void CellSprite::clearCell(int index) {
    Cell* cell = find(index);
    if (!cell) return;
    if (index == itemCount_ - 1) --itemCount_;
    if (index == selectedIndex_) selectedIndex_ = -1;
    cell->id.clear();
    cell->defId.clear();
    cell->data = {};
    cell->img->clear();
    setText(*cell, {});
    if (cell->emptyLabel) cell->emptyLabel->setVisible(true);
    // With defId cleared both levels come out as 0, which disposes of the glows left from the
    // item.
    showGlows(*cell);
    TooltipManager::inst().unmount(cell->img.get());
    TooltipManager::inst().mountText(cell->img.get(), cell->emptyTips);
    updateCursor(*cell);
}

// The count is zeroed first, so the test in clearCell compares with -1 and no cell lowers it
// further.
void CellSprite::clearAll() {
    itemCount_ = 0;
    for (int i = 0; i < count(); ++i) clearCell(i);
}

void CellSprite::setDesc(int index, const std::string& text) {
    if (Cell* cell = find(index)) setText(*cell, text);
}

// An empty text makes no label, but is passed on to one that exists, to replace the old count.
void CellSprite::setText(Cell& cell, const std::string& text) {
    if (!cell.label) {
        if (text.empty()) return;
        cell.label = makeLabel(0xFFFFFF, Align::right);
        cell.label->setDefaultFormat({.font = "Arial"});
        cell.label->setWidth(CoeConfig::SMALL_FONT_SIZE * 2 + 10);
        // Puts the label's lower right corner on that of the image, in whole pixels. With a font
        // size of 12 the label is 34 wide, so an image of 32 at x = 4 puts it at 4 + 32 - 34 = 2.
        cell.label->setPosition(std::trunc(cell.img->x() + imageSize_ - cell.label->width()),
                                std::trunc(cell.img->y() + imageSize_ - cell.label->height()));
        arrange(cell);
    }
    cell.label->show(text);
}

void CellSprite::setEmptyText(int index, const std::string& text) {
    Cell* cell = find(index);
    if (!cell) return;
    if (!cell->emptyLabel) {
        if (text.empty()) return;
        constexpr double characters = 2.3;  // a name of two, and air
        // The font shrinks with the cell but never exceeds the small size: a cell of 23 allows 10,
        // one of 40 allows 17, which is then cut to SMALL_FONT_SIZE if that is less.
        const double size = std::min<double>(CoeConfig::SMALL_FONT_SIZE, std::floor(gridSize_ / characters));
        cell->emptyLabel = makeLabel(0x0099CC, Align::center);
        cell->emptyLabel->setDefaultFormat({.size = size});
        cell->emptyLabel->setHeight(size + 4);
        cell->emptyLabel->setWidth(gridSize_);
        cell->emptyLabel->setPosition(cell->place.x,
                                      cell->place.y + std::floor((gridSize_ - cell->emptyLabel->height()) / 2));
        // The text may be set while the cell is filled; it then stays hidden until clearCell shows
        // it.
        cell->emptyLabel->setVisible(cell->data.isNothing());
        arrange(*cell);
    }
    cell->emptyLabel->show(text);
}

void CellSprite::setEmptyTips(int index, const std::string& text) {
    Cell* cell = find(index);
    if (!cell) return;
    cell->emptyTips = text;
    // In a filled cell the text is just kept, so as not to replace the item's tip; clearCell
    // mounts it later.
    if (!cell->data.isNothing()) return;
    TooltipManager::inst().unmount(cell->img.get());
    TooltipManager::inst().mountText(cell->img.get(), text);
}

void CellSprite::setEnabled(int index, bool enabled) {
    Cell* cell = find(index);
    if (!cell) return;
    // The filter is the only record of being disabled: updateCursor takes an image with any filter
    // for a disabled one, so it has to run after this.
    cell->img->setFilters(enabled ? Filters{} : Filters{CoeConfig::GRAY_FILTER});
    updateCursor(*cell);
}

void CellSprite::setLock(int index, bool locked) {
    Cell* cell = find(index);
    // The lock object is itself the locked state, so asking for the state the cell already has
    // ends here and no second lock is made.
    if (!cell || locked == (cell->lock != nullptr)) return;
    if (locked) {
        cell->lock = core::SwfLib::createObject("锁", "ui_common");
        cell->lock->setTakesPointer(false);
        cell->lock->setPosition(cell->place.x + (gridSize_ - cell->lock->width()) / 2,
                                cell->place.y + (gridSize_ - cell->lock->height()) / 2);
        arrange(*cell);
    } else {
        cell->lock->removeFromParent();
        cell->lock = nullptr;
    }
    updateCursor(*cell);
}

// Worked out anew from data, lock and filters, so call it after a change to any of them.
void CellSprite::updateCursor(Cell& cell) {
    const bool reacts = !cell.data.isNothing() || has(CSS_EVENTS_EVEN_EMPTY);
    cell.img->setHandCursor(has(CSS_HAND_CURSOR) && reacts && !cell.lock && cell.img->filters().empty());
}

// The first letter of defId picks the kind of tip: k for a skill, i for an item, and anything else
// shows the data as plain text.
void CellSprite::showTips(Cell& cell, int menuMode) {
    TooltipManager& tips = TooltipManager::inst();
    if (cell.defId.starts_with("k"))
        tips.mountSkill(cell.img.get(), cell.data, menuMode);
    else if (cell.defId.starts_with("i"))
        tips.mountItem(cell.img.get(), cell.data, menuMode);
    else
        tips.mountText(cell.img.get(), cell.data.str());
}

// A level in the definition goes before one worked out from the record. Without eff1 and eff2, a
// pz of 6 gives quality 4 and an xj of 12 gives stars 3, so setGlow loads effect/item/h4 and
// effect/item/e3.
void CellSprite::showGlows(Cell& cell) {
    int quality = 0, stars = 0;
    if (!has(CSS_DISABLE_EFFECT) && cell.defId.starts_with("i")) {
        Ref<Record> definition = core::Defs::getDef("item", cell.defId);
        quality = definition->integer("eff1");
        if (!quality) quality = qualityGlow(cell.data["pz"].integer());
        stars = definition->integer("eff2");
        if (!stars) stars = starGlow(cell.data["xj"].integer());
    }
    setGlow(cell, cell.effect1, 'h', quality);
    setGlow(cell, cell.effect2, 'e', stars);
    playGlows(cell);
}

// At level 0 the sprite is disposed of but its Ref is kept, so a later level calls create on the
// same sprite and skips the setup below.
void CellSprite::setGlow(Cell& cell, Ref<game::JtSprite>& glow, char kind, int level) {
    if (!level) {
        if (glow) glow->dispose();
        return;
    }
    if (!glow) {
        glow = make<game::JtSprite>();
        glow->setTakesPointer(false);
        glow->setInsideTakesPointer(false);
        glow->setPosition(cell.place.x + gridSize_ / 2.0, cell.place.y + gridSize_ / 2.0);
        glow->setScaleX(imageSize_ / 32.0);
        glow->setScaleY(imageSize_ / 32.0);
        // Told apart by address, so `glow` must be the cell's own member and not a copy of the
        // Ref.
        if (&glow == &cell.effect2) {
            glow->setBlend(Blend::add);
            glow->setAlpha(0.6);
        }
        arrange(cell);
    }
    glow->create(std::string("effect/item/") + kind + std::to_string(level));
}

// Only while they can be seen.
void CellSprite::playGlows(Cell& cell) {
    for (const Ref<game::JtSprite>& glow : {cell.effect1, cell.effect2})
        if (glow) glow->setPlaying(stage() && cell.shown);
}

// playGlows looks at stage() only when it is called, so the cells have to be gone through again
// when the grid enters or leaves the stage.
void CellSprite::onStageChanged() {
    for (Cell& cell : cells_) playGlows(cell);
}

}  // namespace tooltip
