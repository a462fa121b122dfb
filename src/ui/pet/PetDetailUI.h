#pragma once
#include "stage/base/Single.h"
#include "ui/pet/CompanionUI.h"

namespace ui {

class EquipPanel;
class PetImage;

// One pet: what it is and wears, its strength, its evolution, and all that one can do for it.
class PetDetailUI : public CompanionUI, public Single<PetDetailUI> {
private:
    friend class Single<PetDetailUI>;
    PetDetailUI();
    ~PetDetailUI() override;
    void build() override;
    void addPages();

    void showCompanion(const Value& pet) override;
    void showRevival(const Value& pet);
    void showWait(int seconds);
    void countDown(int seconds);
    void showPet(const Value& pet);
    void showStrength(const Value& pet);
    void showAptitudes(const Value& pet);
    void call() override;
    void refine();

    Ref<Container> pet_, strength_, information_, blessing_;
    Ref<coe::ScrollPane> petPane_;
    Ref<PetImage> image_;
    Ref<EquipPanel> equipment_;
};

}  // namespace ui
