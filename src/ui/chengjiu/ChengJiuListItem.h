/*
 * Declares the list row for one achievement, whose art is a named symbol from a library and whose
 * size follows that art.
 */
#pragma once
#include "ui/rows.h"

namespace ui {

class AchievementIcons;

// An achievement: its definition, with `reached`.
class ChengJiuListItem : public ArtRow {
public:
    ~ChengJiuListItem() override;
    double getHeight() const override { return panel_->height() + gap; }
    double getWidth() const override { return panel_->width() + gap; }

private:
    // Added to both sizes: a panel 60 high takes 62 in the list.
    static constexpr int gap = 2;

    const char* symbol() const override { return "成就栏5"; }
    const char* library() const override { return "cheng_jiu"; }
    void build(coe::ListView& owner) override;
    void show(const Value& achievement) override;

    Ref<AchievementIcons> icons_;
};

}  // namespace ui
