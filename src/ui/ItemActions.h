/*
 * Implements the port through which the tips start an action, so that the tips depend on the
 * interface alone and not on the windows behind it.
 */
#pragma once
#include "tooltip/ports/ItemActionsPort.h"

namespace ui {

// Leads the buttons of the tips to the screens that do it.
struct ItemActions : tooltip::ItemActionsPort {
    void use(const std::string& rid) override;
    int64_t countOf(const stage::Value& item) override;
    void choose(const std::string& rid, bool stay) override;
    void hangOn(const stage::Value& item, int openType, stage::Point at) override;
    // The definition's value counts as the price only if the item has neither a mall mark nor a
    // price.
    void buy(const stage::Value& item, const stage::Value& definition, int64_t count) override;
    void upgrade(const stage::Value& equipment) override;
    void embed(const stage::Value& equipment) override;
    void makeGems(int kind) override;
    void takeTalisman(const stage::Value& talisman) override;
    void setHotkey(int button, const std::string& skill) override;
};

}  // namespace ui
