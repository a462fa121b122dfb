#pragma once
#include "coe/ScrollPane.h"
#include "coe/UILoader.h"
#include "tooltip/CellSprite.h"
#include "tooltip/ItemPanel.h"
#include "ui/Screen.h"

namespace ui {

// One skill beside the list that it was chosen from: what it does, how far it has come, and its talismans.
class SkillDetails : public Screen {
public:
    // Of the player, or of a pet.
    void open(const Value& skill, const std::string& pet = {});
    // A newer list of the player's skills, or of the pet's. A window that shows one of them follows, none opens.
    static void showNewer(const Value& skills, const std::string& pet = {});

protected:
    SkillDetails(std::string panel, tooltip::OpenType slots)
        : Screen("skillsui", true, STYLE_RIGHT), symbol_(std::move(panel)), slotActions_(slots) {}
    void onMade() override;
    void build() override;
    void refresh() override;

    Record& skill() const { return *skill_.record(); }
    std::string id() const { return skill().str("id"); }
    // Talismans are for skills that attack.
    virtual bool attacks() const = 0;
    virtual void onTalismanTapped(int /*slot*/, Point /*at*/) {}
    // An upgrade or learning of the shown skill.
    template <class... A>
    void improve(int request, const A&... how) {
        ask(request, improved(), id(), how..., pet_);
    }
    void changeTalisman(int request, const std::string& skill, const std::string& rid);

    Ref<Container> panel_;
    Ref<tooltip::CellSprite> slots_;
    std::string pet_;

private:
    Heard improved();
    void onImproved(const std::string& pet, const Value& result);
    void onSlotTapped(Event& event);
    void showSlots();

    const std::string symbol_;
    const tooltip::OpenType slotActions_;
    Value skill_ = makeRecord({});
    Ref<coe::ScrollPane> pane_;
    Ref<coe::UILoader> icon_;
};

}  // namespace ui
