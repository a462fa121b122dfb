#pragma once
#include "coe/CoeConfig.h"
#include "coe/LoadingWait.h"
#include "core/Asking.h"
#include "stage/input/PointerEvent.h"
#include "stage/text/TextField.h"

namespace coe {

// The base of every screen and dialog: a frame, a title, a close button and a pane for the content. A
// window is made once and kept; the window layer shows and hides it. Screens derive from it, build
// their content when they are first shown, and cover themselves with a wait sign while the server
// has not answered. Hiding a window ends what it waits for.
class Window : public Sprite, public core::Asking {
public:
    static constexpr const char *STYLE_LEFT = "left", *STYLE_RIGHT = "right";
    // How show() brings a window, and where hide() lets it go.
    static constexpr int AT_ONCE = 0, LEFT = 1, RIGHT = 2;

    explicit Window(bool hasFrame = true, std::string style = STYLE_LEFT);

    // In place, or sliding into the left or right slot, out of which it pushes what was there.
    void show(int slot = AT_ONCE);
    void hide(int mode = AT_ONCE);
    // Hides the window when it is on top, else shows it.
    void toggleStatus(int mode = AT_ONCE);
    // What show() does for the slots.
    void slideIn(double from, double to);
    void bringToFront();
    // Neither is true of one that is on its way out.
    bool isShowing() const { return parent() && !leaving_; }
    bool isTop() const;

    Sprite* contentPane() const { return contentPane_.get(); }
    void setTitle(const std::string& text);
    void setTitleVisible(bool visible);

    // What lies below a modal window is shaded and cannot be pressed.
    bool modal() const { return modal_; }
    void setModal(bool modal) { modal_ = modal; }
    // Any press drags the window, not only one above its content; but what scrolls is scrolled.
    void setDragAnywhere(bool anywhere) { dragAnywhere_ = anywhere; }
    bool dragging() const { return dragging_; }
    // It isn't seen while an icon is carried out of it, to what lies beneath.
    void setYieldsToIcons(bool yields) { yieldsToIcons_ = yields; }
    bool yieldsToIcons() const { return yieldsToIcons_; }
    void startDrag();
    void stopDrag();

    // The size of the frame, also of one that is not shown; width() and height() measure all that is seen.
    double getWidth() const { return width_; }
    double getHeight() const { return height_; }
    void setSize(double width, double height);
    void setSizeForContent(double width, double height);
    // 0 keeps the size, any other kind is the big window of the screen class.
    void setDefaultSize(int kind = 0);
    // The cover reaches down from below the title.
    void setOverlaySize(double width, double height);

    // The window comes back to this place whenever it is shown.
    void setXY(double x, double y);
    // A place on the reference screen, see CoeConfig.
    void setInitXY(double x, double y);
    void setCenterPosition();
    // Of the screen class: 0 left, 1 right, any other kind the centre.
    void setDefaultXY(int kind = 0);
    virtual void setHalfScreen() {}

    // Covers the window by hand while something is under way; what it asks covers it by itself. It ends when closing
    // the cover with the same number succeeds.
    void showModalWait(int command = 0);
    bool closeModalWait(int command = 0);
    bool modalWaiting() const { return wait_->parent(); }
    // One of its pages waits, or does so no more.
    void coverForPage(bool waits);

    // Puts a view where the art has kept a place for it.
    void setObjectAreaWithHolder(DisplayObject* object, DisplayObject* holder, bool removeHolder = true);

    // A key as a lower-case character, given to the top window.
    virtual void onPressKey(const std::string&) {}
    // Menus lie above the top window without taking its place.
    virtual bool isPopupMenu() const { return false; }

protected:
    void onMade() override;

    // Each time the window has come onto the stage, in its place, and each time it has left.
    virtual void onShown() {}
    virtual void onHide() {}
    // A control of the art that closes the window, as the frame's own one does or at once. It works while the window
    // waits, too.
    void closeWith(DisplayObject* control, bool atOnce = false);
    // The close button: slides out when the window stands at the left or right edge.
    virtual void closeEventHandler(Event&);
    virtual void onRightClick(PointerEvent& event);

    // To be cleared in a constructor by windows that are placed anew at each showing.
    bool iSmartPositioning = true;

private:
    void onCovered(bool covered) override;
    void placeWait();
    double titleHeight() const { return hasFrame_ ? CoeConfig::WINDOW_TITLEBAR_HEIGHT : 0; }
    void addFrame();
    void placeTitle();
    void fitScreen();
    void onAdded();
    void onRemoved();
    void onPress(PointerEvent& event);
    void onDragged(PointerEvent& event);
    void onRelease();
    void slideTo(double x, const Delegate<void()>& done);
    void flow();
    void onSlidOut();
    void stopSliding();

    const bool hasFrame_;
    const std::string style_;
    bool modal_ = false, dragAnywhere_ = false, dragging_ = false, yieldsToIcons_ = false, leaving_ = false;
    int requesting_ = 0, askers_ = 0;  // of the cover: the number given by hand; the window and its pages that ask
    bool covered_ = false;             // by hand
    Point draggedFrom_;                // where the pointer was
    double width_ = 0, height_ = 0, halfWidth_ = 0, titleBarWidth_ = 0;
    Ref<DisplayObject> frame_, titleBar_, closeButton_;
    Weak<DisplayObject> closing_;
    Ref<TextField> title_;
    Ref<Sprite> contentPane_;
    Ref<LoadingWait> wait_;
};

}  // namespace coe
