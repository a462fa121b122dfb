#pragma once
#include "coe/TabController.h"
#include "stage/base/Value.h"
#include "stage/display/Sprite.h"

namespace coe {
class ScrollPane;
}

namespace ui {

using namespace stage;

class Attire;

// A character under tabs: what it wears, its strength, its standing. The windows of the player and of others share
// the pages and what they say; each adds or takes away what can be done there.
class CharacterPages : public Sprite {
public:
    enum Page { EQUIPMENT, STRENGTH, STANDING };

    CharacterPages();
    ~CharacterPages() override;

    Container& page(Page page) const { return *pages_[page]; }
    coe::TabController& tabs() const { return *tabs_; }
    // One more page, under a tab of that name.
    void addPage(const std::string& tab, const Ref<Container>& page);
    void removeTab(const std::string& tab);

    // The server's record of a character.
    void show(const Value& character);

protected:
    void onMade() override;

private:
    void showEquipment(const Value& character);
    void showStrength(const Value& character);
    void showStanding(const Value& character);

    Ref<Container> tabRow_;
    Ref<DisplayObject> place_;
    Ref<coe::TabController> tabs_;
    Ref<Container> pages_[3];
    Ref<coe::ScrollPane> panes_[3];
    Ref<Attire> attire_;
};

}  // namespace ui
