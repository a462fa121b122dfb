#pragma once
#include "stage/base/Single.h"
#include "stage/display/Container.h"

namespace ui {

using namespace stage;

// The pointers of the tutorial.
class GuideUI : public Object, public Single<GuideUI> {
public:
    enum Direction { DIR_DOWNWARD, DIR_RIGHTWARD, DIR_LEFTWARD, DIR_UPWARD };

    // True only the first time for this player.
    bool runOnceFlag(const std::string& name);
    // A bubble that points at the target until it is pressed. Without a name it has that of the target.
    void showOnSprite(Container* container, DisplayObject* target, const std::string& name, const std::string& text,
                      Direction direction = DIR_DOWNWARD, bool bordered = false, bool modal = false);
    void hideOn(DisplayObject* target);
    void hide(const std::string& name);
    bool isShowingAny();
    void reset();

private:
    friend class Single<GuideUI>;
    GuideUI() = default;
};

}  // namespace ui
