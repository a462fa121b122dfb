#pragma once
#include <optional>
#include <variant>

#include "game/Pool.h"
#include "stage/display/Sprite.h"
#include "stage/input/PointerEvent.h"
#include "stage/text/TextField.h"

namespace ui {

using namespace stage;

// What a pointer points at: something shown, or a rectangle or a point of the container.
using GuideTarget = std::variant<Ref<DisplayObject>, Rect, Point>;

// A pointer of the tutorial: a bubble with an arrow, and a frame around what it points at. It lets all presses
// through. GuideUI lends them out by their names.
//
// Those on the main screen, and modal ones, stand above all windows and follow their target; the others stand in
// their container.
class GuideSprite : public Sprite, public game::Pooled {
public:
    // Where the arrow points. The bubble is on the other side of the target.
    enum Direction { DIR_DOWNWARD, DIR_RIGHTWARD, DIR_LEFTWARD, DIR_UPWARD };

    void showOnSprite(Container* container, const GuideTarget& target, const std::string& text, Direction direction,
                      bool framed, bool modal);
    // On a cell of the scene, until it is hidden.
    void showOnMap(int cellX, int cellY, const std::string& text, Direction direction);
    void hide();
    // Everything else can be pressed again.
    void clearModal();
    void onWinResize();

    Container* container() const { return container_.get(); }
    bool modal() const { return modal_; }

protected:
    void onMade() override;

private:
    void layOut(const std::string& text, bool framed);
    void turn(Direction direction);
    bool hasRoomBelow(const Rect& rect) const;
    void place();
    void watch();
    void leave();
    void onPress(PointerEvent& event);
    DisplayObject* target() const;
    bool canBePressed() const;
    // In the coordinates of what the pointer stands in.
    std::optional<Rect> targetRect() const;
    Point anchorAt(const Rect& rect) const;

    Ref<Sprite> bubble_, dim_;
    Ref<DisplayObject> background_, arrow_, frame_;
    Ref<TextField> text_;

    Ref<Container> container_;
    GuideTarget target_;
    Direction direction_ = DIR_DOWNWARD;
    bool inMain_ = false, modal_ = false;
    std::optional<Rect> placed_;  // the target when the pointer was placed
    Rect hole_;                   // the frame on the stage
};

}  // namespace ui
