#pragma once
#include <vector>

#include "coe/DragDropEvent.h"
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace coe {
class ComboBox;
}

namespace ui {

class ArenaPage;
class CharacterPages;

// The player's own character: its pages, and all that one can do for it. It is made before the game begins.
class MyInfoUI : public Screen, public Single<MyInfoUI> {
private:
    friend class Single<MyInfoUI>;
    MyInfoUI();
    ~MyInfoUI() override;
    void onMade() override;
    void build() override;
    void refresh() override;
    void renew() override { refresh(); }
    bool isMyAnswer(int message, const Value& data) override;

    void onCharacter(const Value& character);
    void showRealmButtons();
    void placeManaButton();
    void onTabChosen();
    void askArena();
    void onDropped(coe::DragDropEvent& event);
    // The result of what was done for the character.
    void onDone(const Value& result);

    void onEquip();
    void onRealm();
    void openTribulations();
    void onAura();

    void onManaPressed();
    void onManaHeld();
    void onManaReleased();
    void raiseMana();

    void onAchievements(const Value& list);
    void selectTitle();
    void onTitleChosen();

    Value character_ = makeRecord({});
    Ref<CharacterPages> pages_;
    Ref<ArenaPage> arena_;
    int ticksHeld_ = 0;
    Ref<coe::ComboBox> titles_;
    std::vector<std::string> titled_;  // the achievements behind the titles
};

}  // namespace ui
