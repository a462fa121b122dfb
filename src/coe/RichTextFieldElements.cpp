/*
 * Makes the sprites for links, bars, pictures, drop-downs and text boxes, and keeps them in step
 * with the text as it scrolls. An element is measured in unscrolled coordinates and gets its
 * sprite when place() first needs it; after that the sprite is moved, taken out and put back as
 * its line leaves and enters the view. destroy() hands it to a cache or to its factory. Pictures
 * also learn through tellStatus() whether they can be seen, which depends on both the field's own
 * scrolling and the stretch given to setSeen().
 */
#include <cmath>

#include "coe/CoeConfig.h"
#include "coe/Label.h"
#include "coe/RichTextField.h"
#include "core/EventConfig.h"
#include "stage/text/Link.h"

// What lies over the text of a rich text field, and behind it.
namespace coe {

namespace {

// Takes the taps on one line of a link.
class LinkButton : public Sprite {
public:
    HtmlText::Link data;

protected:
    void onMade() override {
        setHandCursor(true);
        // Gives the button an area to tap and something that setWidth() and setHeight() can
        // stretch to the size of the link.
        graphics().fill(0, 0).rect(0, 0, 10, 10);
    }
};

// The cast is unchecked, so a cache must hold objects of one type only, as destroy() sees to. A
// reused object still has the state of its last use; callers have to set anew whatever differs.
template <class T>
Ref<T> takeOr(std::vector<Ref<DisplayObject>>& cache) {
    if (cache.empty()) return make<T>();
    Ref<T> object = static_cast<T*>(cache.back().get());
    cache.pop_back();
    return object;
}

// The place of text of another size in the line of a character that has this box.
Rect placeInLine(const Rect& box, const TextFormat& own, const TextFormat& other) {
    // Neighbours mostly look alike.
    static TextFormat lastOwn, lastOther;
    // Shared by all fields, and a height of 0 means that nothing has been measured yet.
    static double down = 0, height = 0;
    if (height == 0 || own != lastOwn || other != lastOther) {
        auto sample = make<TextField>();
        sample->setText("国国");
        sample->setFormat(own, 0, 1);
        sample->setFormat(other, 1, 2);
        const Rect from = *sample->boxOf(0), to = *sample->boxOf(1);
        // Both characters stand on one line, so their boxes differ just by format. If the first is
        // at 2 and the second at 6 with a height of 14, a box at 100 becomes one at 104, 14 high.
        down = to.y - from.y;
        height = to.height;
        lastOwn = own;
        lastOther = other;
    }
    return {box.x, box.y + down, box.width, height};
}

}  // namespace

void RichTextField::onScroll() {
    // While the text is being changed, iLines doesn't match it yet. The methods that set iBusy
    // take over the new scroll position themselves.
    if (iBusy) return;
    // place() allows for vertical scrolling only, so the text must not stay shifted sideways.
    if (iTextField->scrollX() != 0) iTextField->setScrollX(0);
    const double scrolled = iTextField->scrollY();
    // Compared before iScrolled is overwritten. setHeight() comes here too, and when the text
    // hasn't moved, what is already on the display is left alone.
    const bool moved = scrolled != iScrolled;
    iScrolled = scrolled;
    placeLines(moved);
}

bool RichTextField::inView(int line) const {
    return line >= iTextField->firstVisibleLine() && line <= iTextField->lastVisibleLine();
}

void RichTextField::placeLines(bool moved) {
    const int first = iTextField->firstVisibleLine(), last = iTextField->lastVisibleLine();
    // Goes through lines out of view as well, since their sprites may still have to be taken out.
    for (int line = 0; line < static_cast<int>(iLines.size()); ++line)
        for (Element& element : iLines[line]) {
            const bool shown = element.sprite && element.sprite->parent();
            if (line < first || line > last)
                takeOut(element);
            else if (moved || !shown)
                place(element);
        }
}

// What is larger than the rest moves a whole line down when it is added there.
void RichTextField::placeAgain(int line) {
    if (line < 0 || line >= static_cast<int>(iLines.size())) return;
    for (Element& element : iLines[line]) {
        // Lines out of view are only marked, and measured when they are scrolled to.
        element.measured = false;
        if (inView(line)) place(element);
    }
}

// False while one of its characters has no place.
bool RichTextField::measure(Element& element) const {
    auto from = iTextField->boxOf(element.charStart), to = iTextField->boxOf(element.charEnd);
    // The element stays unmeasured, and place() tries again the next time it is called for it.
    if (!from || !to) return false;
    double right = to->right();
    if (element.type == LINK || element.type == BAR) right = std::min(right, iTextField->width() - TextField::margin);
    // Only the first and the last character are looked at, so an element must lie on a single
    // line; addPieces() cuts links and bars to that.
    element.box = {from->x, std::min(from->y, to->y), std::floor(right - from->x),
                   std::floor(std::max(from->height, to->height))};
    if (element.type == LINK) {
        // So that no tap is lost between two of them.
        const double between = std::max(0.0, iTextField->formatAt(element.charStart).leading.value_or(0));
        // With a leading of 5 the box starts 2 higher and grows by 5, so 3 of them are below.
        element.box.y -= std::floor(between / 2);
        element.box.height += between;
    }
    if (element.type == IMAGE) {
        // Low in its line, which is a little higher than the picture: there the text has its middle.
        const int height = infoOf<HtmlText::Image>(element).height;
        // In a line box at 40 that is 24 high, a picture of 20 goes to 40 + 24 - 20 - 1 = 43 and
        // ends one pixel above the bottom of the line.
        element.box.y += element.box.height - (height ? height : standardImage) - 1;
    } else if (element.type == COMBO || element.type == TEXTFIELD) {
        // The placeholder character has a font size of its own, so its box is turned into the one
        // that the surrounding text would have in this place.
        element.box = placeInLine(element.box, iTextField->formatAt(element.charStart), element.around);
    }
    // A text field keeps a margin around its text. Moved up by that much, its text is level with
    // the line; makeTextBox() adds the margin to the height twice to match.
    if (element.type == TEXTFIELD) element.box.y -= TextField::margin;
    element.measured = true;
    return true;
}

// Called for elements on lines in view. One that can't be measured, made or fitted in stays off
// the display and is tried again on later calls.
void RichTextField::place(Element& element) {
    if (!element.measured && !measure(element)) return;
    if (!element.sprite && !makeSprite(element)) return;
    DisplayObject& sprite = *element.sprite;
    // The box doesn't change with scrolling: at 300 in the text, with 250 scrolled, the sprite
    // goes to 50.
    sprite.setPosition(element.box.x, element.box.y - iScrolled);
    if (sprite.parent()) return;
    // A picture is as wide as its factory made it, which need not be the width of its placeholder.
    const double width = element.type == IMAGE ? sprite.width() : element.box.width;
    const bool fits = element.box.x + width <= iTextField->width() - TextField::margin;
    switch (element.type) {
        case BAR:
            // At the very back, so that bars are behind the text and the pictures too.
            addAt(&sprite, 0);
            break;
        case IMAGE:
            if (!fits) return;
            // Directly beneath the text, which puts it above the bars.
            addAt(&sprite, indexOf(iTextField.get()));
            tellStatus(element);
            break;
        case LINK:
            // Needs no check for room, because measure() has already cut the link off at the
            // margin.
            add(&sprite);
            break;
        default:
            if (fits) add(&sprite);
    }
}

void RichTextField::takeOut(Element& element) {
    if (!element.sprite || !element.sprite->parent()) return;
    remove(element.sprite.get());
    // After the removal, since tellStatus() takes a sprite without a parent as out of view.
    tellStatus(element);
}

void RichTextField::tellStatus(Element& element) {
    // Only pictures have a factory; makeImage() sets it.
    if (!element.objectFactory) return;
    const DisplayObject& sprite = *element.sprite;
    // Touching isn't enough: for a stretch from 100 to 300, a picture that ends at 100 or starts
    // at 300 is out of view.
    const bool seen = sprite.parent() && sprite.y() < iSeenBottom && sprite.y() + sprite.height() > iSeenTop;
    // The factory hears of changes only, not of every scroll.
    if (seen == element.awake) return;
    element.awake = seen;
    element.objectFactory->statusChanged(*element.sprite, seen);
}

void RichTextField::setSeen(double top, double bottom) {
    // RichTextArea calls this from a timer all the time, so an unchanged stretch must not cost a
    // walk through all elements.
    if (top == iSeenTop && bottom == iSeenBottom) return;
    iSeenTop = top;
    iSeenBottom = bottom;
    for (Line& line : iLines)
        for (Element& element : line) tellStatus(element);
}

// The element has to be dropped afterwards, as both clear() and deleteLines() do: its sprite may
// soon serve another one. Without a sprite there is nothing to give back.
void RichTextField::destroy(Element& element) {
    if (!element.sprite) return;
    element.sprite->removeFromParent();
    if (element.type == LINK) iLinkCache.push_back(element.sprite);
    if (element.type == IMAGE) element.objectFactory->freeObject(infoOf<HtmlText::Image>(element), element.sprite);
    if (element.type == COMBO) iComboCache.push_back(element.sprite);
    if (element.type == TEXTFIELD) iTextBoxCache.push_back(element.sprite);
}

bool RichTextField::makeSprite(Element& element) {
    switch (element.type) {
        case LINK:
            makeLink(element);
            break;
        case IMAGE:
            // The only case that can fail, when no factory makes the picture.
            return makeImage(element);
        case COMBO:
            makeCombo(element);
            break;
        case TEXTFIELD:
            makeTextBox(element);
            break;
        case BAR:
            auto bar = make<Shape>();
            bar->graphics().fill(element.bgColor).rect(0, 0, element.box.width, element.box.height);
            element.sprite = bar;
    }
    return true;
}

void RichTextField::makeLink(Element& element) {
    const auto& info = infoOf<HtmlText::Link>(element);
    auto button = takeOr<LinkButton>(iLinkCache);
    button->data = info;
    button->setName(info.id);
    button->setWidth(element.box.width);
    button->setHeight(element.box.height);
    button->listen(core::EventConfig::CLICK, {this, &RichTextField::onLink});
    element.sprite = button;
}

bool RichTextField::makeImage(Element& element) {
    const auto& info = infoOf<HtmlText::Image>(element);
    // Starts at the factory added last and stops at the first that returns an object. That one is
    // remembered, because it also has to be told of the status and get the object back. The
    // default factory from onMade() comes last.
    for (size_t i = iFactories.size(); i-- > 0 && !element.sprite;) {
        element.sprite = iFactories[i]->createObject(info);
        element.objectFactory = element.sprite ? iFactories[i] : nullptr;
    }
    if (!element.sprite) return false;
    element.sprite->setName(info.id);
    return true;
}

// Drop-downs are made so small that they fit into a line of the text around them.
void RichTextField::makeCombo(Element& element) {
    const auto& info = infoOf<HtmlText::Combo>(element);
    auto combo = takeOr<ComboBox>(iComboCache);
    combo->setItems({info.items.begin(), info.items.end()});
    combo->setSelectedIndex(info.selected);
    combo->setName(info.id);
    // Shrinks but never enlarges. For a box 60 wide and 14 high and a drop-down 28 high the scale
    // is 0.5, and a width of 60 / 0.5 = 120 then shows as 60.
    const double scale = std::min(1.0, element.box.height / combo->height());
    combo->setScaleX(scale);
    combo->setScaleY(scale);
    combo->setWidth(element.box.width / scale);
    element.sprite = combo;
}

void RichTextField::makeTextBox(Element& element) {
    const auto& info = infoOf<HtmlText::TextBox>(element);
    auto box = takeOr<TextField>(iTextBoxCache);
    box->setTakesPointer(false);
    // The format of the text around it, which format() saved before the placeholder's replaced it.
    box->setDefaultFormat(element.around);
    box->setText(info.value);
    box->setName(info.id);
    box->setWidth(element.box.width);
    box->setHeight(element.box.height + 2 * TextField::margin);
    element.sprite = box;
}

void RichTextField::onLink(Event& event) {
    event.stop();
    // A copy, because following the link may change this text, and then the button goes to the
    // cache and can be given another link.
    const std::string url = static_cast<LinkButton*>(event.currentTarget())->data.url;
    followLink(*this, url);
}

// Goes line by line and, within a line, in the order in which elements were added. The result
// points into iLines and holds only until the text changes.
template <class F>
const RichTextField::Element* RichTextField::findElement(F matches) const {
    for (const Line& line : iLines)
        for (const Element& element : line)
            if (matches(element)) return &element;
    return nullptr;
}

int RichTextField::getLinkCount() const {
    int count = 0;
    // The comma adds to the count and then yields false, so that the search never stops early.
    findElement([&](const Element& element) { return count += element.type == LINK, false; });
    return count;
}

int RichTextField::getImageCount() const {
    int count = 0;
    findElement([&](const Element& element) { return count += element.type == IMAGE, false; });
    return count;
}

std::optional<std::string> RichTextField::getLinkHref(int index) const {
    // Only links count the index down: for index 1 among a picture and two links, the first link
    // takes it to 0 and the second matches.
    auto* element = findElement([&](const Element& element) { return element.type == LINK && index-- == 0; });
    return element ? std::optional(infoOf<HtmlText::Link>(*element).url) : std::nullopt;
}

std::optional<Rect> RichTextField::boxOf(const Element* element, const DisplayObject* space) {
    // Reads the sprite without a check, so callers must only match elements that have one.
    return element ? std::optional(element->sprite->boundsIn(space)) : std::nullopt;
}

std::optional<Rect> RichTextField::getLinkRectByOrder(int index, const DisplayObject* space) const {
    return boxOf(
        findElement([&](const Element& element) { return element.type == LINK && element.sprite && index-- == 0; }),
        space);
}

std::optional<Rect> RichTextField::getLinkRectByHref(const std::string& href, const DisplayObject* space) const {
    return boxOf(findElement([&](const Element& element) {
                     return element.type == LINK && element.sprite && infoOf<HtmlText::Link>(element).url == href;
                 }),
                 space);
}

std::optional<Rect> RichTextField::getObjectRect(const std::string& id, const DisplayObject* space) const {
    // Searches by the name each sprite was given from its markup's id, so links, pictures,
    // drop-downs and text boxes can be found, but bars can't.
    const DisplayObject* object = id.empty() ? nullptr : find(id);
    return object ? std::optional(object->boundsIn(space)) : std::nullopt;
}

}  // namespace coe
