#pragma once
#include "coe/GridView.h"
#include "ui/Page.h"

namespace ui {

// What people take in exchange for other things, and what can be made of these at once.
class DuiHuanPanel : public Page {
public:
    void refresh() override;

private:
    void onMade() override;
    bool isMyAnswer(int message, const Value& data) override;
    void onExchanges(const Value& message);
    void showSelected();
    void showExchange(const Value& exchange);
    void showUpgrade(const Value& upgrade);
    void onLink(TextEvent& event);

    Ref<Container> panel_;
    Ref<coe::GridView> names_;
    Value entries_;  // as they stand in the rows
};

}  // namespace ui
