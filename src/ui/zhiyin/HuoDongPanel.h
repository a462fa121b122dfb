#pragma once
#include "coe/GridView.h"
#include "coe/RichTextArea.h"
#include "ui/Page.h"

namespace ui {

// The activities of today, or those that there always are: a list, and beside it the selected one.
class HuoDongPanel : public Page {
public:
    void refresh() override;

private:
    void onMade() override;
    bool isMyAnswer(int message, const Value& data) override;
    void onToday(const Value& message);
    void onUsual(const Value& message);
    void showActivities(const Value& message);
    void showSelected();

    Ref<Container> panel_;
    Ref<coe::GridView> names_;
    Ref<coe::RichTextArea> text_;
    Value activities_;
};

}  // namespace ui
