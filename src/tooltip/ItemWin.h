#pragma once
#include "coe/ScrollPane.h"
#include "core/Asking.h"
#include "stage/display/Clip.h"
#include "tooltip/ItemPanel.h"
#include "tooltip/TipWindow.h"

namespace tooltip {

// An item with what can be done with it, and beside it the one that the player wears in its place. What the item's
// record does not tell is asked from the server.
class ItemWin : public TipWindow, private core::Asking {
public:
    // An item of a list or a definition, with its OpenType.
    void show(const Value& item, Point at, int openType) override;

    // Of what is seen of the panels.
    double width() const override;
    double height() const override;

protected:
    void onMade() override;

private:
    bool waiting() const { return wait_->parent(); }
    void setWaiting(bool waiting);
    void showPanels(const Value& detail);
    void fit();
    bool isMyAnswer(int message, const Value& detail) override;
    void onDetails(const Value& detail);
    void onRefused(const std::string& rid, const Value& result);

    Ref<ItemPanel> panel_, comparison_;
    Ref<Sprite> panels_;  // both
    Ref<coe::ScrollPane> pane_;
    Ref<Clip> wait_;
    Value item_;
    int openType_ = 0;
    Point at_;
};

}  // namespace tooltip
