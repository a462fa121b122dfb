#include "tooltip/CellSprite.h"

namespace tooltip {

CellSprite::CellSprite(int) {}
void CellSprite::setGridScale(double) {}
void CellSprite::create(int, int, double, double, const Filters&) {}
void CellSprite::createFromAssets(const Container&, const std::string&, int, int, const Filters&) {}
void CellSprite::createOnPositions(const std::vector<Point>&, const Filters&) {}
int CellSprite::count() const { return 0; }
int CellSprite::itemCount() const { return 0; }
int CellSprite::rowCount() const { return 0; }
int CellSprite::colCount() const { return 0; }
int CellSprite::gridSize() const { return 0; }
bool CellSprite::isCellEmpty(int) const { return true; }
std::string CellSprite::getCellId(int) const { return {}; }
std::string CellSprite::getCellDefId(int) const { return {}; }
Value CellSprite::getCellData(int) const { return {}; }
std::string CellSprite::getDesc(int) const { return {}; }
bool CellSprite::isLock(int) const { return false; }
coe::UILoader* CellSprite::getImageSprite(int) const { return nullptr; }
Point CellSprite::getCellPosition(int, bool) const { return {}; }
int CellSprite::findCellById(const std::string&) const { return -1; }
int CellSprite::getCellUnderPoint(Point) const { return -1; }
void CellSprite::setCell(int, const std::string&, const std::string&, const Value&, int) {}
void CellSprite::clearCell(int) {}
void CellSprite::clearAll() {}
void CellSprite::setDesc(int, const std::string&) {}
void CellSprite::setEmptyText(int, const std::string&) {}
void CellSprite::setEmptyTips(int, const std::string&) {}
void CellSprite::setEnabled(int, bool) {}
void CellSprite::setLock(int, bool) {}
int CellSprite::selectedIndex() const { return -1; }
void CellSprite::setSelectedIndex(int) {}
void CellSprite::fireClickEvent(int) {}
DisplayObject* CellSprite::dragSource() const { return nullptr; }
void CellSprite::setDragSource(DisplayObject*) {}
int CellSprite::draggingIndex() const { return -1; }
void CellSprite::setDisplayRows(int) {}
void CellSprite::refreshScrollPane() {}

}  // namespace tooltip
