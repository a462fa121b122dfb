#pragma once
#include "coe/DragDropEvent.h"
#include "coe/PopupWindow.h"
#include "stage/base/Single.h"
#include "stage/display/Bitmap.h"

namespace coe {

// The layer above all else in which windows live: it stacks them, keeps one at the left and one at the
// right, shades what lies below a modal one, hides a pop-up when the player presses elsewhere, and
// carries icons from one view to another. It must be on the stage before the first window is made.
class WindowManager : public Sprite, public Single<WindowManager> {
public:
    void showWindow(Window* window, int slot = Window::AT_ONCE);
    void hideWindow(Window* window);
    void closeAllExceptModals();
    void closeAll(const std::function<bool(Window&)>& wanted);
    // To be called when the screen has another size.
    void onResized();

    // Null for none. Pop-up menus do not count as windows here, other pop-ups do.
    Window* getTopWindow() const;
    Window* getWindowBefore(const Window* window) const;
    PopupWindow* getPopupWindow() const;
    // Whether the latest press was outside of it and so has hidden it. The button that was pressed does not show it
    // again then.
    bool hiddenByPress(const PopupWindow* popup) const;
    Window* leftWindow() const { return leftWindow_.get(); }
    Window* rightWindow() const { return rightWindow_.get(); }
    bool isModal() const { return shade_->parent(); }

    // To be called when an icon is pressed: once it has been held for a moment, its picture follows the
    // pointer, and nothing scrolls with that; when something scrolled first, nothing is carried. The view on which it
    // is let go hears DragDropEvent::DRAG_DROPPED; when none took it (stopped the event), the source hears DRAG_THREW.
    void dragIcon(DisplayObject* target, DisplayObject* source, const Value& data);
    bool dragingIcon() const { return dragSprite_->parent(); }
    void stopDragIcon(bool drop, const PointerEvent* event = nullptr);

private:
    friend class Single<WindowManager>;
    WindowManager() = default;
    void onMade() override;

    void onAdded();
    void onPress(PointerEvent& event);
    void onRelease(PointerEvent& event);
    void onPressTaken();
    void onRightClick(PointerEvent& event);
    void onPointerLeft();

    void showInSlot(const Ref<Window>& window, int slot);
    void drawShade();
    void placeShade();
    Window* windowBelow(int index) const;

    void makeDragSprite();
    void beginDrag();
    void drawDragged(DisplayObject& target);
    void onDropped(DragDropEvent& event);

    bool listening_ = false;
    Ref<Window> leftWindow_, rightWindow_;
    Ref<Sprite> shade_;
    Weak<Window> hiddenByPress_;

    Ref<Sprite> dragSprite_;
    Ref<Bitmap> dragBitmap_;
    DragDropEvent::Drag drag_;
    bool takingPress_ = false;
    Ref<Window> yielding_;  // to the icon that is carried
    Point dragStart_, dragOffset_;
};

}  // namespace coe
