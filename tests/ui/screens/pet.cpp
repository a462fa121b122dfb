/*
 * Shows the pet and mount lists, then the tabs of one pet and one mount. Each tab opens the
 * details anew, lets them settle and presses, so a picture does not rest on the tab before it.
 */
#include "support/Screens.h"
#include "ui/pet/MountDetailUI.h"
#include "ui/pet/MountPetUI.h"
#include "ui/pet/PetDetailUI.h"

namespace {

void visit(test::Screens& player) {
    player.show("pets", [] { ui::MountPetUI::inst().showPets(); });
    player.show("mounts", [] { ui::MountPetUI::inst().showMounts(); });
    // tab + 3 drops "tab": "tabShuXing" becomes "pet-ShuXing".
    for (const char* tab : {"tabShuXing", "tabXinXi", "tabJinHua", "tabbless"})
        player.show("pet-" + std::string(tab + 3), [&] {
            ui::PetDetailUI::inst().open("p7@u1");
            player.settle();
            player.press(tab);
        });
    for (const char* tab : {"tabJinHua", "tabZhuFu"})
        player.show("mount-" + std::string(tab + 3), [&] {
            ui::MountDetailUI::inst().open("m1@u1");
            player.settle();
            player.press(tab);
        });
}

const test::Screens::Family registered("pet", &visit);

}  // namespace
