#pragma once
#include <string>
#include <vector>

#include "coe/MobileCheckBoxCtrl.h"
#include "coe/PopupMenu.h"

namespace ui {

using namespace stage;

// A page of the auto-play setup: shows its part of the scheme, and changes it in place.
class BotSettings : public Object {
public:
    explicit BotSettings(Ref<Container> panel) : panel_(std::move(panel)) {}
    void show(const Ref<Record>& scheme, const Value& manaItems);

protected:
    virtual void show() = 0;

    const Ref<Container> panel_;
    Ref<Record> scheme_ = make<Record>();
    Value manaItems_;  // ids of what can be chosen to restore mana
};

// Below which percentages the servers heal the player and his pet, by sliders.
class BotProtection : public BotSettings {
public:
    using BotSettings::BotSettings;

private:
    void onMade() override;
    void show() override;
    void grab(size_t slider);
    void onMove();
    void letGo();

    size_t held_ = 0;
};

// What dropped equipment must be like to be picked up.
class BotPicking : public BotSettings {
public:
    using BotSettings::BotSettings;

private:
    void onMade() override;
    void show() override;
};

// What else the servers do for the player, and links that say whether he is healed, when, and with what.
class BotOptions : public BotSettings {
public:
    using BotSettings::BotSettings;

private:
    void onMade() override;
    void show() override;
    void onLink(TextEvent& event);
    void onChosen(coe::ItemEvent& event);
    std::string nameOf(const std::string& item) const;

    std::vector<Ref<coe::MobileCheckBoxCtrl>> boxes_;
    Ref<coe::PopupMenu> menu_;
};

}  // namespace ui
