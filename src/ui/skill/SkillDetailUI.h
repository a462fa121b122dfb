#pragma once
#include "stage/base/Single.h"
#include "ui/skill/SkillDetails.h"
#include "ui/skill/TrickListItem.h"

namespace ui {

// A skill that is fought with: its trick, what that does, and what an improvement brings.
class SkillDetailUI : public SkillDetails, public Single<SkillDetailUI> {
public:
    // Marked are the prides of a sect.
    void open(const Value& skill, const std::string& pet, bool marked);
    // Takes the talisman out of the shown skill.
    void setLingFuid(const Value& talisman);

private:
    friend class Single<SkillDetailUI>;
    SkillDetailUI() : SkillDetails("mobile技能详情面板", tooltip::IN_SKILL) {}
    void build() override;
    void refresh() override;
    bool attacks() const override { return attacks_; }

    // The first trick that the player's faction can use; null for none.
    Record* findTrick();
    void showTrick(Record* trick);
    void showProperties(const Record* trick);

    bool marked_ = false, attacks_ = false;
    Ref<TrickListItem> trick_;
    Ref<TextField> properties_;
};

}  // namespace ui
