#pragma once
#include "coe/WeakMap.h"
#include "coe/Window.h"
#include "stage/base/Single.h"
#include "stage/input/PointerEvent.h"
#include "tooltip/TipWindow.h"

namespace tooltip {

// Knows the tips of all objects that have one. A tap on such an object shows its tip next to the tap,
// above all windows; a press elsewhere hides it. An object's tip does not keep the object alive.
class TooltipManager : public Object, public Single<TooltipManager> {
public:
    struct Tip {
        Ref<TipWindow> win;
        Value content = {};
        Delegate<Value(const Value& param)> call = {};  // gives the content when the tip is shown
        Value param = {};
        int showMenu = 0;
    };
    // Replaces the tip that the object has.
    void mount(DisplayObject* object, Tip tip);
    void unmount(DisplayObject* object);

    // Nothing happens for an empty text.
    void mountText(DisplayObject* object, const std::string& text);
    void mountCallback(DisplayObject* object, Delegate<Value(const Value& param)> call, Value param = {});
    // An item of a list, or a definition; the menu is its OpenType, see ItemPanel.
    void mountItem(DisplayObject* object, const Value& item, int menu = 0);
    // A skill or a trick, or a record with its definition in `def`; menu 1 offers the hotkeys.
    void mountSkill(DisplayObject* object, const Value& skill, int menu = 0);
    // A record with `title` and `desc`.
    void mountHelp(DisplayObject* object, const Value& help);

    // As if the object had been tapped at its lower left corner.
    void show(DisplayObject* object);
    void hide();

    // What is pressed while tips show: as long as it is on the stage they stand beside it.
    void keepFree(DisplayObject* panel) { free_ = panel; }
    bool keepsFree() const { return free_ && free_->stage(); }
    // From left to right, where tips stand.
    struct Room {
        double start, end;
        double width() const { return end - start; }
    };
    Room room() const;

    // Below and to the right of the point, or where there is room on the screen.
    static void setTipWinPosition(DisplayObject* window, Point at);

private:
    friend class Single<TooltipManager>;
    TooltipManager() = default;
    void onMade() override;
    void onTap(PointerEvent& event);
    void onPress(PointerEvent& event);
    void show(DisplayObject* object, Point at);

    Ref<TipWindow> text_, item_, skill_, help_, shown_;
    Weak<coe::Window> owner_;  // of the object whose tip is shown
    Weak<DisplayObject> free_;
    coe::WeakMap<Tip> tips_;
    Point tappedAt_;  // for the last tip
    double tapped_ = 0;
};

}  // namespace tooltip
