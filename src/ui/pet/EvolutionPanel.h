#pragma once
#include "coe/MobileCheckBoxCtrl.h"
#include "stage/display/Container.h"
#include "ui/pet/PetImage.h"
#include "ui/pet/companions.h"

namespace ui {

// What a pet or a mount can become: both forms side by side, and how far it is on the way.
class EvolutionPanel : public Sprite {
public:
    EvolutionPanel(const CompanionKind& kind, const char* symbol) : kind_(kind), symbol_(symbol) {}

    void update(const Value& companion);
    DisplayObject* button() const;
    bool option() const { return option_->checked(); }

protected:
    void onMade() override;
    // Both definitions; null when there is no next form.
    virtual void compare(const Container&, const Record& /*now*/, const Record* /*next*/) {}
    // What stands before the progress.
    virtual std::string caption() const { return {}; }

private:
    Ref<PetImage> addImage(const char* holder);

    const CompanionKind& kind_;
    const char* const symbol_;
    Ref<Container> panel_;
    Ref<PetImage> before_, after_;
    Ref<coe::MobileCheckBoxCtrl> option_;
};

class PetEvolutionPanel : public EvolutionPanel {
public:
    PetEvolutionPanel() : EvolutionPanel(pets, "mobile宠物进化") {}

private:
    std::string caption() const override;
};

class MountEvolutionPanel : public EvolutionPanel {
public:
    MountEvolutionPanel() : EvolutionPanel(mounts, "mobile坐骑进化") {}

private:
    void onMade() override;
    void compare(const Container& panel, const Record& now, const Record* next) override;
};

}  // namespace ui
