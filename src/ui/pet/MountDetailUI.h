#pragma once
#include "stage/base/Single.h"
#include "ui/pet/CompanionUI.h"

namespace ui {

class PetImage;

// One mount: its aptitudes, its evolution, and what it gives its rider.
class MountDetailUI : public CompanionUI, public Single<MountDetailUI> {
private:
    friend class Single<MountDetailUI>;
    MountDetailUI();
    ~MountDetailUI() override;
    void build() override;
    bool isMyAnswer(int message, const Value& data) override;
    void showCompanion(const Value& mount) override;

    Ref<Container> mount_, blessing_;
    Ref<PetImage> image_;
};

}  // namespace ui
