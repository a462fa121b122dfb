#pragma once
#include "coe/Form.h"
#include "core/Asking.h"
#include "tooltip/ItemFacts.h"

namespace tooltip {

// What can be done with an item where it was opened: a column of buttons.
class ItemButtons : public coe::Form, private core::Asking {
public:
    // False when there is nothing to do here.
    bool fill(const ItemFacts& item, int openType);
    // Whether the button that leaves the tip open lies under a tap.
    bool staysOpen(const Event& tap) const;

protected:
    void onMade() override;

private:
    struct Action;
    static const std::vector<Action>& actions();

    void choose();
    void use();
    void useAgain();
    void takeGemOut();
    void takeOff();
    void takeTalismanOut();
    void hangOn();
    void hangOff();
    void repair();
    void upgrade();
    void embed();
    void makeGems();
    void sell();

    ItemFacts item_;
    int openType_ = 0;
};

// How many of an offer the player buys.
class BuyForm : public coe::Form {
public:
    void fill(const ItemFacts& item);

protected:
    void onMade() override;

private:
    void buy();

    ItemFacts item_;
};

}  // namespace tooltip
