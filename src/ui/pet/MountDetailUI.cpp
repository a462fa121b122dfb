/*
 * The window for one mount, with tabs for its attributes, its evolution and its blessing. The base
 * class asks the server and checks the ids; build here sets up the art and buttons once, and
 * showCompanion refills them with each accepted answer. The figures come from the server's record,
 * the blessing from the mount's definition.
 */
#include "ui/pet/MountDetailUI.h"

#include "coe/CoeConfig.h"
#include "coe/ScrollPane.h"
#include "core/Defs.h"
#include "core/Texts.h"
#include "game/utils/Utils.h"
#include "ui/panels.h"
#include "ui/pet/EvolutionPanel.h"
#include "ui/pet/PetImage.h"

namespace ui {

using core::Texts;
using game::Utils;

MountDetailUI::MountDetailUI() : CompanionUI(mounts) {}
MountDetailUI::~MountDetailUI() = default;

void MountDetailUI::build() {
    // Must come first, because addPage needs the placeholder that the base finds here.
    CompanionUI::build();
    mount_ = art().createObject<Container>("mobile坐骑");
    contentPane()->add(mount_);
    blessing_ = art().createObject<Container>("坐骑祝福");
    const Ref<EvolutionPanel> evolution = make<MountEvolutionPanel>();
    addEvolution(evolution);
    const Ref<Container> strip = art().createObject<Container>("mobile坐骑tabs");
    contentPane()->add(strip);
    // The attribute page stands directly in the window, while the other two get scroll panes
    // through addPage.
    keepTabs(makeTabs(
        *strip,
        {{"tabShuXing", mount_.get()}, {"tabJinHua", addPage(evolution).get()}, {"tabZhuFu", addPage(blessing_).get()}},
        {}));

    const std::string& screen = coe::CoeConfig::RES_SUFFIX;
    // A screen that is neither of the two named ones takes the largest picture.
    const auto [width, height] = screen == coe::SCREEN_480x320   ? std::pair(90, 90)
                                 : screen == coe::SCREEN_800x480 ? std::pair(150, 150)
                                                                 : std::pair(200, 170);
    image_ = placeImage(*mount_, "mcMount", width, height);

    addCare(*mount_);
    fill(*mount_, {{"txtDismiss", Texts::text("nian_zou")}});
    // The request numbers the aptitudes from 1: the button of aptitudes[0] sends 1. The order of
    // that array is thus part of what the server is told. The index is captured by value because
    // the loop is over when the button is pressed.
    for (int i = 0; i < static_cast<int>(std::size(aptitudes)); ++i)
        onPressed(*mount_, std::string("btnAdd_") + aptitudes[i] + "_zz",
                  [this, i] { change(CsKeys::QCMD_ADD_MOUNT_ZZ, rid(), i + 1); });
    onPressed(*mount_, "btnBianShen", [this] { change(CsKeys::QCMD_MOUNT_BIANSHEN, rid()); });
    // Stays hidden until showCompanion knows which mount it is.
    mount_->need<DisplayObject>("btnBianShen")->setVisible(false);
}

bool MountDetailUI::isMyAnswer(int message, const Value& data) {
    // Stricter than the base, which also accepts answers for a closed window.
    return isShowing() && CompanionUI::isMyAnswer(message, data);
}

void MountDetailUI::showCompanion(const Value& mount) {
    // Taken from rid_, which isMyAnswer has already matched with this record.
    const std::string id = defId();
    const Ref<Record> definition = core::Defs::getDef(kind_.table, id);
    image_->setDefId(id);
    // A missing price is formatted from "0".
    const auto price = [&](const char* key) { return Utils::formatPrice(mount[key].str("0")); };
    fill(*mount_,
         {{"txtName", mount["name"]},
          {"txtLvl", mount["lvl"]},
          {"txtExp", price("exp") + "/" + price("uexp")},
          {"txtCall", Texts::text(mount["sta"].truthy() ? "callback" : "callout")},
          {"btnBianShen.txt", Texts::text(mount["bs"].truthy() ? "mount_transform_back" : "mount_transform")}});
    for (const std::string key : aptitudes)
        fill(*mount_, {{"txt_" + key + "_zz", std::to_string(mount[key + "_zz"].integer64())}});
    fill(*blessing_, definition, {{"txtat", "u_at"}, {"txtre", "u_re"}, {"txthp", "u_hp"}}, "0");
    // Set anew with each answer, since the same window goes on to show other mounts.
    mount_->need<DisplayObject>("btnBianShen")->setVisible(id == "m9" || id == "m10");
}

}  // namespace ui
