/*
 * Shows the skill windows, a master who teaches, a pet's skills and the choice of a sect. The
 * first role's faction is changed for the master and set again afterwards.
 */
#include "support/Screens.h"
#include "ui/skill/LearnSkillUI.h"
#include "ui/skill/PetSkillUI.h"
#include "ui/skill/SelectFamilyUI.h"
#include "ui/skill/SkillDetailUI.h"
#include "ui/skill/SkillUI.h"

using namespace stage;
using coe::Window;

namespace {

void visit(test::Screens& player) {
    player.show("skills", [] { ui::SkillUI::inst().show(Window::LEFT); });
    // The record holds nothing but an id, so the window has to find the rest by itself.
    player.show("skill-details", [] { ui::SkillDetailUI::inst().open(makeRecord({{"id", "k179"}}), {}, false); });
    player.show("skills-others", [&player] {
        ui::SkillUI::inst().show(Window::LEFT);
        player.settle();
        player.press("tabAssistent");
    });
    player.show("master", [&player] {
        player.servers->roles[0].faction = 2;  // whose skills he has still to learn
        ui::LearnSkillUI::inst().open("r5@1", "青松道人");
    });
    // Without this the windows below, and families visited later, would meet the role with faction
    // 2.
    player.servers->roles[0].faction = 1;
    player.show("pet-skills", [] { ui::PetSkillUI::inst().open("p1@u1", "小白听雪看花又逢一年春天"); });
    player.show("sects", [] { ui::SelectFamilyUI::inst().show(); });
}

const test::Screens::Family registered("skill", &visit);

}  // namespace
