#pragma once
#include "coe/GridView.h"
#include "ui/Page.h"

namespace ui {

// Tables of where there is something to do; a row leads there.
class BossPanel : public Page {
public:
    enum Kind { bosses, dungeons, refreshes };
    explicit BossPanel(Kind kind) : kind_(kind) {}
    void refresh() override;

private:
    void onMade() override;
    bool isMyAnswer(int message, const Value& data) override;
    void onList(const Value& message);
    void showEntry(coe::GridItem& row, const Value& entry) const;
    void onRowTapped();
    int serverType() const;

    const Kind kind_;
    Ref<coe::GridView> table_;
    Value entries_;  // as they stand in the rows
};

// The text command that leads to an entry of the daily lists.
std::string wayTo(const Value& entry);
// Those whose scenes can be shown yet.
Value withinReach(const Value& entries);

}  // namespace ui
