#pragma once
#include <functional>
#include <map>
#include <string>

#include "stage/base/Single.h"
#include "stage/base/Value.h"
#include "ui/guide/GuideSprite.h"

namespace game {
class Thing;
}

namespace ui {

using namespace stage;

// The pointers of the tutorial, by their names. A pointer leaves by itself when its target is pressed, or leaves
// the screen:
//
//     GuideUI::inst().showOnSprite(this, enter_, "sel_fmy", Texts::text("guide_enter"), GuideUI::DIR_LEFTWARD, true);
class GuideUI : public Object, public Single<GuideUI> {
public:
    using Direction = GuideSprite::Direction;
    static constexpr Direction DIR_DOWNWARD = GuideSprite::DIR_DOWNWARD, DIR_RIGHTWARD = GuideSprite::DIR_RIGHTWARD,
                               DIR_LEFTWARD = GuideSprite::DIR_LEFTWARD, DIR_UPWARD = GuideSprite::DIR_UPWARD;

    // Without a container it is the target's parent, or the main screen; without a name it has that of the target.
    // While a modal one can be followed, nothing but its target can be pressed.
    GuideSprite* showOnSprite(Container* container, const GuideTarget& target, std::string name,
                              const std::string& text, Direction direction = DIR_DOWNWARD, bool framed = false,
                              bool modal = false);
    // On the cell that holds this id, in a container that has getGrid(id).
    template <class Grids>
    void showOnGrid(Grids* container, const std::string& id, const std::string& name, const std::string& text,
                    Direction direction = DIR_DOWNWARD, bool modal = false) {
        if (DisplayObject* cell = container->getGrid(id)) showOnCell(container, *cell, name, text, direction, modal);
    }
    // Above a thing of the scene, until the player comes there. The height is that of the thing if none is given.
    void showOnThing(game::Thing* thing, const std::string& name, const std::string& text, double height = 0);
    void showOnThingById(const std::string& definition, const std::string& name, const std::string& text,
                         double height = 0);
    GuideSprite* showOnMap(int cellX, int cellY, std::string name, const std::string& text,
                           Direction direction = DIR_DOWNWARD);

    void hide(const std::string& name);
    void hideOn(DisplayObject* container);
    void hideAll();
    void reset() { hideAll(); }
    void clearModals();

    bool isShowing(const std::string& name) const { return shown_.contains(name); }
    bool isShowingAny() const { return !shown_.empty(); }
    bool isShowingAnyOnThing() const;
    void onWinResize();

    // True only the first time for this player.
    bool runOnceFlag(const std::string& name);
    // Values that hints remember while the game runs.
    Value getProp(const std::string& name) const { return props_->get(name); }
    void setProp(const std::string& name, const Value& value) { props_->set(name, value); }

private:
    friend class Single<GuideUI>;
    GuideUI() = default;
    void onMade() override;

    void showOnCell(Container* container, const DisplayObject& cell, const std::string& name, const std::string& text,
                    Direction direction, bool modal);
    void hideWhere(const std::function<bool(const GuideSprite&)>& wanted);

    std::map<std::string, Ref<GuideSprite>> shown_;
    const Ref<Record> props_ = make<Record>();
};

}  // namespace ui
