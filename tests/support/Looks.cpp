/*
 * Walks a display tree in child order and writes down what would look careless, a line per flaw.
 * One Inspector serves one pass: the walk hands down the area that masks leave visible, and a
 * one-line text or a control is compared with those kept so far before it is kept itself, so a
 * pair is judged once. flawsIn() runs such a pass over one container. flawsInSight() chooses the
 * containers, visible windows first and otherwise a single screen, and adds the checks on where
 * the windows stand.
 */
#include "support/Looks.h"

#include <algorithm>
#include <cmath>

#include "coe/RichTextField.h"
#include "coe/WindowManager.h"
#include "stage/display/Clip.h"
#include "stage/display/Sprite.h"
#include "stage/display/Stage.h"
#include "stage/input/PointerEvent.h"
#include "stage/text/TextField.h"
#include "ui/login/EntryUI.h"
#include "ui/main/MainUI.h"

namespace test {

using namespace stage;

namespace {

constexpr double tolerance = 4;  // pixels: frames and shadows may touch

struct Control {
    const DisplayObject* object;
    Rect place;  // what is seen of it
    Rect reach;  // where a finger presses it
};

class Inspector {
public:
    Inspector(const Container& all, const Rect& screen) : all_(all), screen_(screen) {}

    // The window is what the masks so far leave visible, and holds nothing while there is no mask.
    // It is passed by value, so a mask narrows its own container and what is below it, not the
    // siblings. Hidden or fully transparent children are passed over with all they hold.
    void inspect(Container& parent, std::optional<Rect> window) {
        if (parent.mask()) {
            const Rect mask = placeOf(*parent.mask(), parent);
            window = window ? window->intersection(mask) : mask;
        }
        for (int i = 0; i < parent.count(); ++i) {
            DisplayObject* child = parent.at(i);
            if (!child->visible() || child->alpha() == 0) continue;
            auto* text = dynamic_cast<TextField*>(child);
            if (text && !dynamic_cast<coe::RichTextField*>(&parent)) checkText(*text, window);
            auto* sprite = dynamic_cast<Sprite*>(child);
            // A control is taken as a whole: the walk does not go into it, so a caption inside is
            // not checked as a text.
            if (sprite && sprite->handCursor()) {
                checkControl(*sprite, window);
                continue;
            }
            if (auto* inside = dynamic_cast<Container*>(child)) inspect(*inside, window);
        }
    }

    std::vector<std::string> flaws;

private:
    static Rect placeOf(const Rect& box, const DisplayObject& in) {
        // Two opposite corners are enough as long as nothing is turned, only moved and scaled.
        const Point from = in.toStage({box.x, box.y}), to = in.toStage({box.right(), box.bottom()});
        return {from.x, from.y, to.x - from.x, to.y - from.y};
    }

    static std::string nameOf(const DisplayObject& object) {
        std::string path = object.name();
        for (const Container* above = object.parent(); above; above = above->parent())
            if (!above->name().empty()) path = above->name() + "." + path;
        return path;
    }

    void checkText(TextField& text, const std::optional<Rect>& window) {
        if (text.text().empty() || text.editable()) return;
        const std::string name = text.text() + " (" + nameOf(text) + ")";
        // Whole means that the width fits within the tolerance and that the last line is in view.
        // Only if that fails does fitsText() decide.
        const bool whole =
            text.textWidth() <= text.bounds().width + tolerance && text.lastVisibleLine() == text.lineCount() - 1;
        if (!whole && !text.fitsText()) flaws.push_back("cut off: " + name);
        if (text.lineCount() != 1) return;
        // The box runs from the first character to the last, not over the whole field, so the
        // empty rest of a wide field covers nobody. If the last character has no box, the first
        // one's serves.
        const Rect first = *text.boxOf(0), last = text.boxOf(text.length() - 1).value_or(first);
        Rect words = placeOf(first.united(last), text);
        if (window) words = words.intersection(*window);
        if (words.empty()) return;
        for (const auto& [place, other] : texts_) {
            const Rect both = place.intersection(words);
            // More than half the height of the earlier text must be covered: if that is 20 high,
            // an overlap of 10 passes and one of 11 is reported, provided it is also wider than 4.
            if (both.width > tolerance && both.height > place.height / 2)
                flaws.push_back("written over: " + other + " by " + name);
        }
        texts_.emplace_back(words, name);
    }

    // Such a button can be pressed a little beside it, too.
    static Rect withoutFingerRoom(const Rect& place) {
        // A sixth of the width goes from all four sides: 60 by 60 at (0, 0) becomes 40 by 40 at
        // (10, 10).
        const double room = place.width / 6;
        return {place.x + room, place.y + room, place.width - 2 * room, place.height - 2 * room};
    }

    static bool takesMiddle(const Rect& reach, const Rect& place) {
        return reach.contains({place.x + place.width / 2, place.y + place.height / 2});
    }

    static bool isControl(const DisplayObject* object) {
        for (; object; object = object->parent())
            if (auto* sprite = dynamic_cast<const Sprite*>(object); sprite && sprite->handCursor()) return true;
        return false;
    }

    // Itself, or the row that it is the background of.
    static const DisplayObject* whoHearsTapsOn(const DisplayObject& control) {
        // Art itself only shows that it is pressed.
        const auto hears = [](const DisplayObject& one) {
            return one.hasListener(PointerEvent::CLICK) ||
                   (one.hasListener(PointerEvent::PRESS) && !dynamic_cast<const Clip*>(&one));
        };
        // Climbs from the control to the first ancestor that listens, and gives null if there is
        // none up to the root.
        const DisplayObject* who = &control;
        while (who && !hears(*who)) who = who->parent();
        return who;
    }

    // By what is no control; those on each other are found anyway.
    void checkMiddle(const DisplayObject& object, const Rect& seen) {
        // Asks the stage what a tap in the middle would hit. That is a flaw only if the hit
        // belongs to the inspected tree, is not inside whoever hears the control's taps, does not
        // hold the control, and is not part of a control.
        const DisplayObject* hit = Stage::inst().objectAt({seen.x + seen.width / 2, seen.y + seen.height / 2});
        if (object.takesPointer() && hit && hit->isInside(&all_) && !hit->isInside(whoHearsTapsOn(object)) &&
            !object.isInside(hit) && !isControl(hit))
            flaws.push_back("covered: " + nameOf(object) + " by " + nameOf(*hit));
    }

    void checkControl(const DisplayObject& object, const std::optional<Rect>& window) {
        Rect place = object.boundsIn(object.stage());
        // reach keeps the finger room that place loses below for close buttons: place serves for
        // what is seen, reach for what a tap would get.
        Rect reach = place;
        const auto* clip = dynamic_cast<const Clip*>(&object);
        if (clip && clip->symbol().starts_with("窗口关闭按钮")) place = withoutFingerRoom(place);
        if (window) place = place.intersection(*window), reach = reach.intersection(*window);
        // What the masks leave no more than the tolerance of counts as scrolled away; it is
        // neither judged nor kept for comparison.
        if (place.width <= tolerance || place.height <= tolerance) return;
        const Rect seen = place.intersection(screen_);
        if (seen.width <= 0 || seen.height <= 0) return;  // it waits there
        // Compared with the place after the masks have cut it, so being cut by a mask alone does
        // not count as sticking out.
        if (seen.width < place.width - tolerance || seen.height < place.height - tolerance)
            flaws.push_back("out of the screen: " + nameOf(object));
        checkMiddle(object, seen);
        for (const Control& other : controls_) {
            const Rect both = place.intersection(other.place);
            // The intersection equals one of the two places just when that one lies inside the
            // other.
            const bool within = both == place || both == other.place;  // a card and what is on it
            // Even a narrow overlap counts if the reach of one takes in the middle of the other,
            // since a tap aimed at that middle may then go to the wrong one.
            const bool shut = takesMiddle(reach, other.place) || takesMiddle(other.reach, place);
            if (((both.width > tolerance && both.height > tolerance) || shut) && !within)
                flaws.push_back("on each other: " + nameOf(*other.object) + " and " + nameOf(object));
        }
        controls_.push_back({&object, place, reach});
    }

    const Container& all_;
    const Rect screen_;
    std::vector<Control> controls_;
    std::vector<std::pair<Rect, std::string>> texts_;
};

// Questions stand in the middle, and the right one of two windows as high as the left.
std::vector<std::string> misplaced(const coe::Window& window) {
    // The width is scaled before it is halved: x = 100, width 400 and scale 2 give a middle of
    // 500.
    const double middle = window.x() + window.getWidth() * window.scaleX() / 2;
    std::vector<std::string> flaws;
    if (window.modal() && std::abs(middle - Stage::inst().stageWidth() / 2.0) > tolerance)
        flaws.push_back("off the middle: the window");
    if (coe::WindowManager::inst().rightWindow() == &window && window.y() != coe::CoeConfig::WINDOW_DEFAULT_RIGHT_Y)
        flaws.push_back("lower than its neighbours: the window");
    return flaws;
}

}  // namespace

std::vector<std::string> flawsIn(Container& screen) {
    const Stage& stage = Stage::inst();
    Inspector inspector(screen, {0, 0, double(stage.stageWidth()), double(stage.stageHeight())});
    inspector.inspect(screen, {});
    return inspector.flaws;
}

std::vector<std::string> flawsInSight() {
    std::vector<std::string> all;
    const auto add = [&all](Container& screen) {
        for (std::string& flaw : flawsIn(screen)) all.push_back(std::move(flaw));
    };
    coe::WindowManager& windows = coe::WindowManager::inst();
    bool any = false;
    // A hidden window is neither inspected nor counted, while one visible window is enough to
    // leave out the screens behind.
    for (int i = 0; i < windows.count(); ++i)
        if (auto* window = dynamic_cast<coe::Window*>(windows.at(i)); window && window->visible()) {
            any = true;
            add(*window);
            std::ranges::copy(misplaced(*window), std::back_inserter(all));
        }
    if (any) return all;
    // The entrance is inspected if there is no main screen, if that is hidden, or if the entrance
    // is itself on the stage. exists() is asked first, so inst() is only called for a main screen
    // that is there.
    if (!ui::MainUI::exists() || !ui::MainUI::inst().iPanel->visible() || ui::EntryUI::inst().stage())
        add(ui::EntryUI::inst());
    else if (const ui::MainUI& main = ui::MainUI::inst(); main.iChatMax->isShowing())
        add(*main.iPanel->need<Container>("mcChatMax"));
    else
        add(*main.iPanel);
    return all;
}

}  // namespace test
