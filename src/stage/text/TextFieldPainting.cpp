#include <algorithm>
#include <cmath>

#include "stage/draw/Painter.h"
#include "stage/text/TextFieldInside.h"

namespace stage {

namespace {
constexpr uint32_t selectionColor = 0x3D8EE8;
constexpr double selectionAlpha = 0.45;

void frame(Painter& painter, const Rect& box, uint32_t color) {
    double x = 1 / painter.state.matrix.scaleX(), y = 1 / painter.state.matrix.scaleY();
    painter.rectangle({box.x, box.y, box.width, y}, color, 1);
    painter.rectangle({box.x, box.bottom() - y, box.width, y}, color, 1);
    painter.rectangle({box.x, box.y + y, x, box.height - 2 * y}, color, 1);
    painter.rectangle({box.right() - x, box.y + y, x, box.height - 2 * y}, color, 1);
}
}  // namespace

void TextField::paintOwn(Painter& painter) {
    const Rect box = ownBounds();
    Rect seen = painter.state.matrix.inverse().apply(painter.visible());
    if (inside_->background) painter.rectangle(box, *inside_->background, 1);
    inside_->paintText(painter, seen);
    if (inside_->border) frame(painter, box, *inside_->border);
}

// The text's own coordinates begin at the top left of its first line; `shift` leads to the field's.
void TextField::Inside::paintText(Painter& painter, const Rect& seen) {
    const double scaleX = painter.state.matrix.scaleX(), scaleY = painter.state.matrix.scaleY();
    if (scaleX <= 0 || scaleY <= 0 || seen.empty()) return;
    const bool active = focused();
    if (empty() && !active) return;

    const double inner = innerWidth();
    const Point shift{margin - scrollX, margin - lineTop(topLine)};
    // All lines that fit, to their full height; in width what the field covers.
    const int last = bottomLine();
    const double top = lineTop(topLine), bottom = lineTop(last) + body.line(last).height;
    const bool whole = topLine == 0 && last == body.lineCount() - 1;
    const double beyond = whole ? body.line(last).height : 1;
    Rect clip{-shift.x, top - beyond, ownWidth(), bottom - top + 2 * beyond};
    clip = clip.intersection({seen.x - shift.x, seen.y - shift.y, seen.width, seen.height});
    if (clip.empty()) return;

    int first = body.paragraphAtHeight(clip.y), end = body.paragraphAtHeight(clip.bottom()) + 1;
    for (int i = 0; i < body.count() && i < first; ++i) body[i].dropPicture();
    for (int i = end; i < body.count(); ++i) body[i].dropPicture();
    for (int i = first; i < end; ++i) {
        Paragraph& paragraph = body[i];
        const double y = body.top(i);
        if (active && anchor != caret) paintSelection(painter, i, clip);
        if (paragraph.size() == 0 && paragraph.composed().empty()) continue;
        const Rect part = clip.intersection({clip.x, y - beyond, clip.width, paragraph.height() + 2 * beyond});
        const auto& picture = paragraph.picture({part.x, part.y - y, part.width, part.height}, scaleX, scaleY, inner);
        Rect covered{picture.covers.x, picture.covers.y + y, picture.covers.width, picture.covers.height};
        const Rect shown = covered.intersection(clip);
        if (shown.empty()) continue;
        // Only whole pixels of the picture, so that it stays sharp.
        const double left = std::floor((shown.x - covered.x) * scaleX),
                     upper = std::floor((shown.y - covered.y) * scaleY);
        const Rect pixels{left, upper, std::ceil((shown.right() - covered.x) * scaleX) - left,
                          std::ceil((shown.bottom() - covered.y) * scaleY) - upper};
        painter.image(*picture.image, pixels,
                      {covered.x + shift.x + pixels.x / scaleX, covered.y + shift.y + pixels.y / scaleY,
                       pixels.width / scaleX, pixels.height / scaleY},
                      !painter.state.matrix.straight());
    }
    if (active && caretShown && field.editable()) {
        Rect box = caretBox();
        uint32_t color = *body.styleAt(caret)->format.color;
        if (box.y + box.height / 2 >= top && box.y + box.height / 2 < bottom)
            painter.rectangle({box.x + shift.x, box.y + shift.y, std::max(1., 1 / scaleX), box.height}, color, 1);
    }
}

void TextField::Inside::paintSelection(Painter& painter, int index, const Rect& clip) {
    const auto from = body.placeOf(std::min(anchor, caret)), to = body.placeOf(std::max(anchor, caret));
    if (index < from.paragraph || index > to.paragraph) return;
    Paragraph& paragraph = body[index];
    const double inner = innerWidth(), top = body.top(index);
    const int start = index == from.paragraph ? from.at : 0;
    const int end = index == to.paragraph ? to.at : paragraph.size();
    for (const auto& line : paragraph.lines()) {
        if (line.start > end || (line.end < start || (line.end == start && &line != &paragraph.lines().back())))
            continue;
        const double left = paragraph.left(line, inner);
        double x = start > line.start ? paragraph.caretX(start, inner) : left;
        double right = end < line.end ? paragraph.caretX(end, inner) : left + line.width;
        // A selected line end shows as a little more.
        if (&line == &paragraph.lines().back() && index < to.paragraph) right += line.height / 4;
        Rect box = Rect{x, top + line.top, right - x, line.height}.intersection(clip);
        if (!box.empty())
            painter.rectangle({box.x + margin - scrollX, box.y + margin - lineTop(topLine), box.width, box.height},
                              selectionColor, selectionAlpha);
    }
}

Rect TextField::Inside::caretBox() {
    const auto place = body.placeOf(caret);
    const double top = body.top(place.paragraph), inner = innerWidth();
    Paragraph& paragraph = body[place.paragraph];
    const auto& line = paragraph.lines()[paragraph.lineAt(place.at)];
    double x =
        paragraph.composed().empty() ? paragraph.caretX(place.at, inner) : paragraph.composedX(composeCaret, inner);
    return {x, top + line.top, 1, line.height};
}

}  // namespace stage
