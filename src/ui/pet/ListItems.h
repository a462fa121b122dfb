#pragma once
#include "coe/UILoader.h"
#include "ui/pet/companions.h"
#include "ui/rows.h"

namespace ui {

// A pet or a mount in the list, with a button that calls it out and back.
class CompanionListItem : public ArtRow {
protected:
    explicit CompanionListItem(const CompanionKind& kind) : kind_(kind) {}
    void show(const Value& companion) override;
    // Whatever the icon shows while it loads.
    double getHeight() const override { return background_->height(); }

private:
    const char* library() const override { return "mountspets"; }
    void build(coe::ListView& owner) override;
    void call();

    const CompanionKind& kind_;
    Ref<coe::UILoader> icon_;
};

class PetListItem : public CompanionListItem {
public:
    PetListItem() : CompanionListItem(pets) {}

private:
    const char* symbol() const override { return "mobile宠物列表条目"; }
    void show(const Value& pet) override;
};

class MountListItem : public CompanionListItem {
public:
    MountListItem() : CompanionListItem(mounts) {}

private:
    const char* symbol() const override { return "mobile坐骑列表条目"; }
    void show(const Value& mount) override;
};

}  // namespace ui
