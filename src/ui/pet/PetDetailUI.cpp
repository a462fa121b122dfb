/*
 * Shows one pet on five tabbed pages and sends the requests that equip, strengthen, refine or
 * revive it. showCompanion() receives the pet's record and fills the pages from it, while most
 * buttons read rid() or companion() at the press, so they act on the pet then in view. A dead pet
 * gets a countdown, and its call button asks for a revival instead; when the countdown ends, the
 * window updates itself.
 */
#include "ui/pet/PetDetailUI.h"

#include <algorithm>

#include "coe/CoeConfig.h"
#include "coe/ScrollPane.h"
#include "core/Defs.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/Timers.h"
#include "game/utils/Utils.h"
#include "mv/Player.h"
#include "ui/character/DaoHengUI.h"
#include "ui/character/EquipPanel.h"
#include "ui/panels.h"
#include "ui/pet/EvolutionPanel.h"
#include "ui/pet/PetImage.h"
#include "ui/skill/PetSkillUI.h"

namespace ui {

using core::Defs;
using core::Texts;
using game::Timers;
using game::Utils;

namespace {

constexpr double second = 1000;

// "drt" is the time left until revival, in milliseconds, as its division by second in
// showRevival() shows; any positive rest means dead.
bool isDead(const Value& pet) { return pet["drt"].num() > 0; }

std::string whole(const Value& number) { return std::to_string(number.integer64()); }

// Pets that have no next form of their own lead to this one.
void completeNextForm(const std::string& id) {
    constexpr const char* last = "p52";
    constexpr int numberOfLast = 52;
    const Ref<Record> definition = Defs::getDef(pets.table, id);
    // The number is what follows the first 'p'. Without a 'p', npos + 1 wraps to 0 and the whole
    // id is taken; the min keeps the start within the id, as substr would throw beyond it.
    const std::string number = id.substr(std::min(id.size(), id.find('p') + 1));
    // For "p7" the number 7 is below 52, so an empty "next" becomes "p52". "p52" itself keeps its
    // empty "next", or it would lead to itself. The write goes into the definition, not into the
    // pet's record.
    if (definition->str("next").empty() && Value(number).integer() < numberOfLast) definition->set("next", last);
}

}  // namespace

PetDetailUI::PetDetailUI() : CompanionUI(pets) {}
PetDetailUI::~PetDetailUI() = default;

void PetDetailUI::build() {
    CompanionUI::build();
    // This makes pet_, strength_, information_ and blessing_, which everything below looks into,
    // so it has to come first.
    addPages();

    constexpr int width = 200, height = 170, smallWidth = 120, smallHeight = 100;
    const bool small = coe::CoeConfig::RES_SUFFIX == coe::SCREEN_480x320;
    image_ = placeImage(*pet_, "mcPet", small ? smallWidth : width, small ? smallHeight : height);
    equipment_ = make<EquipPanel>(*pet_->need<Container>("mcEquips"), EquipPanel::ofPets);

    addCare(*pet_);
    fill(*pet_, {{"txtDismiss", Texts::text("nian_zou")}});
    onPressed(*pet_, "btnTiShengPinZhi", [this] { refine(); });
    onPressed(*pet_, "btnChangeEquip", [this] { change(CsKeys::QCMD_AUTO_EQUIP, kind_.number, rid()); });
    onPressed(*pet_, "btnSkill", [this] { PetSkillUI::inst().open(rid(), companion()["name"].str()); });
    onPressed(*strength_, "btnUpgradeMaxMp", [this] { change(CsKeys::QCMD_XQ_UP_MP, kind_.number, rid()); });
    onPressed(*strength_, "btnDaoHeng", [this] { DaoHengUI::inst().open(DaoHengUI::PET, rid()); });
    onPressed(*strength_, "btnAdd_at_zz", [this] { change(CsKeys::QCMD_ADD_PET_ZZ, rid()); });
    // The request takes the place in aptitudes plus one: "btn_at" sends 1 and "btn_sb" sends 6.
    // Reordering that array would therefore change what the buttons ask for.
    for (int i = 0; i < static_cast<int>(std::size(aptitudes)); ++i)
        onPressed(*blessing_, std::string("btn_") + aptitudes[i],
                  [this, i] { change(CsKeys::QCMD_ADD_PET_BLESSING_ZZ, rid(), i + 1); });
}

void PetDetailUI::addPages() {
    pet_ = art().createObject<Container>("mobile宠物");
    strength_ = art().createObject<Container>("mobile宠物详细");
    information_ = art().createObject<Container>("mobile宠物信息");
    blessing_ = art().createObject<Container>("宠物祝福");
    for (const Ref<Container>& page : {strength_, information_})
        if (auto* background = page->find<DisplayObject>("mcBg")) background->setVisible(false);
    const Ref<EvolutionPanel> evolution = make<PetEvolutionPanel>();
    addEvolution(evolution);
    // This pane is kept apart from the others because showCompanion() refreshes it each time the
    // pet page is filled.
    petPane_ = addPage(pet_);
    const Ref<Container> strip = art().createObject<Container>("mobile宠物tabs");
    contentPane()->add(strip);
    // The elements of a braced list are evaluated from left to right, so the remaining pages are
    // added in the order of their tabs.
    keepTabs(makeTabs(*strip,
                      {{"tabChongWu", petPane_.get()},
                       {"tabShuXing", addPage(strength_).get()},
                       {"tabXinXi", addPage(information_).get()},
                       {"tabJinHua", addPage(evolution).get()},
                       {"tabbless", addPage(blessing_).get()}},
                      {}));
}

void PetDetailUI::showCompanion(const Value& pet) {
    showRevival(pet);
    showPet(pet);
    showStrength(pet);
    showAptitudes(pet);
    completeNextForm(defId());
    // The pane comes last, so that it is refreshed with the new texts, picture and equipment
    // already in place.
    petPane_->refresh();
}

// ---- life and death

void PetDetailUI::showRevival(const Value& pet) {
    // A countdown left from earlier data has to go first; otherwise it would go on writing its
    // seconds into "txtStatus", even for a living pet.
    Timers::inst().remove({this, &PetDetailUI::countDown});
    if (isDead(pet)) {
        // Fractions are cut off: 12900 ms gives 12 seconds. With 400 ms left the lower bound still
        // gives 1, so a dead pet starts with at least a second, and the upper bound keeps the
        // result within an int.
        const int seconds = static_cast<int>(std::clamp(pet["drt"].num() / second, 1., 1e9));
        showWait(seconds);
        fill(*pet_, {{"txtCall", Texts::text("relive")}});
        return Timers::inst().addCountdown(seconds, {this, &PetDetailUI::countDown});
    }
    fill(*pet_, {{"txtStatus", ""}, {"txtCall", Texts::text(pet["sta"].truthy() ? "rest" : "can_zhan")}});
}

void PetDetailUI::showWait(int seconds) {
    fill(*pet_, {{"txtStatus", Texts::text("waiting_relive") + "(" + std::to_string(seconds) + ")"}});
}

void PetDetailUI::countDown(int seconds) {
    showWait(seconds);
    // At zero the text still says that the pet waits. It is cleared when showRevival() gets a
    // record whose "drt" is no longer positive; if some time is left, a new countdown starts.
    if (seconds == 0) update();
}

void PetDetailUI::call() {
    // One button serves both cases: showRevival() labels it for revival under the same condition,
    // so label and action agree as long as both look at the same record.
    if (!isDead(companion())) return CompanionUI::call();
    askUncovered(CsKeys::QCMD_RELIVE_RETINUE, {this, &PetDetailUI::onChanged}, kind_.number, rid());
}

// ---- the pages

void PetDetailUI::showPet(const Value& pet) {
    image_->setDefId(defId());
    fillAttributes(*pet_, pet);
    showPetName(*pet_, pet);
    fill(*pet_, {{"txtLvl", pet["lvl"]}, {"pzProgress", whole(pet["pz_exp"]) + "/" + whole(pet["m_pz_exp"])}});
    // The bar has 25 frames, and progressState() also gives a valid one when the maximum is zero.
    pet_->need<Clip>("loadBar")->gotoAndStop(progressState(pet["pz_exp"], pet["m_pz_exp"]));
    // Not every version of the art need have this text, hence the search before filling. A missing
    // value shows as "0%".
    for (const Ref<Container>& page : {pet_, information_})
        if (page->find<TextField>("txtshjm")) fill(*page, {{"txtshjm", pet["jm_sh"].str("0") + "%"}});

    equipment_->setOwnerId(mv::Player::inst().id(), rid());
    // The panel outlives the pet shown, so it is emptied first; otherwise slots that the new pet
    // leaves free would keep the former one's items. A record without "eqs" leaves it empty.
    equipment_->clearEquips();
    if (const List* worn = pet["eqs"].list())
        for (const Value& item : *worn) equipment_->setEquip(item);
}

void PetDetailUI::showStrength(const Value& pet) {
    // Experience goes through formatPrice(), unlike the plain whole numbers around it, and a
    // missing value counts as "0".
    const auto price = [&](const char* key) { return Utils::formatPrice(pet[key].str("0")); };
    showPetName(*strength_, pet);
    fill(*strength_, {{"txtLvl", pet["lvl"]},
                      {"txtZz", whole(pet["zz"])},
                      {"txtHp", whole(pet["mhp"])},
                      {"txtMp", whole(pet["mmp"])},
                      {"txtExp", price("exp") + "/" + price("uexp")},
                      {"txtAttack", whole(pet["at"])},
                      {"txtRecovery", whole(pet["re"])},
                      {"txtDaoXing", whole(pet["dh"]) + Texts::text("jia_zi")},
                      {"txtWuXing", Texts::g["wuxing_names"][pet["wh"].integer()]},
                      {"txtAttackSpeed", pet["atsd"].str() + Texts::text("ci_mei_miao")}});
    // The key names both the value and its field: "mz_m" goes into "txt_mz_m". A new key therefore
    // needs a text of that name on the information page.
    for (const std::string key : {"mz_m", "sb_m", "at_m", "re_m", "sd_m"})
        fill(*information_, {{"txt_" + key, whole(pet[key])}});
}

// The value comes from the pet and its ceiling from the definition: for "at", the pet's "at_zz" is
// set against the definition's "max_at_zz" and written into "txtat_m".
void PetDetailUI::showAptitudes(const Value& pet) {
    const Ref<Record> definition = Defs::getDef(kind_.table, defId());
    for (const std::string key : aptitudes)
        fill(*blessing_, {{"txt" + key + "_m", outOf(pet[key + "_zz"], definition->get("max_" + key + "_zz"))}});
}

void PetDetailUI::refine() {
    // The rid is taken when the question is asked, not when it is answered, so the request
    // concerns the pet named in the question even if the window has moved on to another.
    core::GamePort::inst().confirm(Texts::text("ti_lian_jing_po_confirm", companion()["name"]),
                                   [this, pet = rid()] { change(CsKeys::QCMD_TILIAN_PET_JINGPO, pet); });
}

}  // namespace ui
