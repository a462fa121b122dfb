#pragma once
#include <optional>

#include "coe/Form.h"
#include "coe/PopupWindow.h"
#include "stage/base/Single.h"

namespace ui {

using namespace stage;

// Asks for the price at which an item stands on the player's stall:
//     GuaShouUI::inst().setItem(rid, price);
//     GuaShouUI::inst().showAt(x, y);
class GuaShouUI : public coe::PopupWindow, public Single<GuaShouUI> {
public:
    // Without a price it is 1. From the backpack (open type 1) the item is put there, else its price changes.
    void setItem(const std::string& rid, std::optional<double> price, int openType = 0);

private:
    friend class Single<GuaShouUI>;
    GuaShouUI() = default;
    void onMade() override;
    void hangOn();

    std::string rid_;
    Ref<DisplayObject> background_;
    Ref<coe::Form> iForm;
};

}  // namespace ui
