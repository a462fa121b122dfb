#pragma once
#include <string>

#include "ui/rows.h"

namespace ui {

// A team and what the player can do about it, with a button. The page of teams gives the list the function behind it,
// as its user data "onClickAction".
class TeamListItem : public ArtRow {
public:
    using Action = Delegate<void(const TeamListItem& row)>;

    std::string iTeamId, iUserId;  // the team and its leader

    void setText(const std::string& title) override;
    void setButtonText(const std::string& caption);
    void setSelected(bool selected) override;

    // "云小溪队(3人)", with the names that the messages have for it.
    static std::string titleOf(const Value& team);

private:
    const char* symbol() const override { return "mobile队伍列表项目"; }
    const char* library() const override { return "snsui"; }
    void build(coe::ListView& owner) override;
    void show(const Value& team) override;
};

}  // namespace ui
