#pragma once
#include <string>
#include <vector>

#include "ui/bangpai/ClanPage.h"

namespace coe {
class ScrollPane;
class UILoader;
}  // namespace coe

namespace ui {

// What the clan does for the player: his title with its daily gift, and the clan's skills.
class WelfarePage : public ClanPage {
public:
    WelfarePage() : ClanPage("福利") {}
    void refresh() override;

protected:
    void onMade() override;

private:
    static constexpr int slots = 5;

    void showTitle();
    void onSkills(const Value& answer);
    void showSkill(int slot, const Value& skill);
    void onLink(TextEvent& event);
    void learn(int slot);
    void raise(int slot);
    Container& slot(int index) const;

    Ref<coe::ScrollPane> pane_;
    Ref<coe::UILoader> icons_[slots];
    Value skills_;
};

}  // namespace ui
