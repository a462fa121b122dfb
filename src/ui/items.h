#pragma once
#include "stage/base/Value.h"
#include "stage/display/Container.h"
#include "tooltip/CellSprite.h"
#include "tooltip/ItemPanel.h"

// Items in the cells of screens.
namespace ui {

using namespace stage;

// Adds to an item of the server's lists what its tip needs: its definition, its name, and whose it is.
void completeItem(const Value& item, const std::string& owner);

// Shows an item of which only the id is known. Nobody's is one that can be had.
void showItem(tooltip::CellSprite& cells, int cell, const std::string& rid, const std::string& owner = {},
              tooltip::OpenType type = tooltip::NO_ACTIONS);

// Shows a list of items from the first cell on, and empties the cells behind it.
void fillCells(tooltip::CellSprite& cells, const Value& items, const std::string& owner, tooltip::OpenType type);

// Puts a grid into the place that the art keeps for it, which it fills with its cells.
Ref<tooltip::CellSprite> makeCells(Container& panel, const std::string& holder, int rows, int columns, int options);

// The cells of a form lie in a box, as those of panels do.
void addBoxBehind(Container& form, const tooltip::CellSprite& cells);

// What the player has, as every shop shows it: with commas.
std::string moneyText();
// Pays; what a player does not have is not missed.
void payMoney(int64_t price);

}  // namespace ui
