/*
 * Paints the field from back to front: background, selection, letters, caret, border. paintOwn()
 * switches the painter to the text's own pixels for paintText() and back again for the border.
 * paintText() works out which lines show and clips in unscrolled text coordinates; the helpers
 * keep to these and add shift() when they hand something to the painter. Letters come from a
 * picture that each paragraph keeps, and which is dropped once the paragraph is out of sight.
 */
#include <algorithm>
#include <cmath>

#include "stage/draw/Painter.h"
#include "stage/text/TextFieldInside.h"

namespace stage {

namespace {
constexpr uint32_t selectionColor = 0x3D8EE8;
constexpr double selectionAlpha = 0.45;

void frame(Painter& painter, const Rect& box, uint32_t color) {
    // One pixel of the target in the field's units, so the border stays equally thin at every
    // scale.
    double x = 1 / painter.state.matrix.scaleX(), y = 1 / painter.state.matrix.scaleY();
    painter.rectangle({box.x, box.y, box.width, y}, color, 1);
    painter.rectangle({box.x, box.bottom() - y, box.width, y}, color, 1);
    painter.rectangle({box.x, box.y + y, x, box.height - 2 * y}, color, 1);
    painter.rectangle({box.right() - x, box.y + y, x, box.height - 2 * y}, color, 1);
}
}  // namespace

void TextField::paintOwn(Painter& painter) {
    const Rect box = ownBounds();
    if (inside_->background) painter.rectangle(box, *inside_->background, 1);
    const Matrix matrix = painter.state.matrix;
    const double scale = inside_->body.scale();
    painter.state.matrix = Matrix{.a = scale, .d = scale}.then(matrix);
    // The visible area has to be taken back through the scaled matrix, as paintText() compares it
    // with line places in text pixels.
    inside_->paintText(painter, painter.state.matrix.inverse().apply(painter.visible()));
    painter.state.matrix = matrix;
    if (inside_->border) frame(painter, box, *inside_->border);
}

// In the text's own coordinates, which begin at the top left of its first line; shift() leads from
// there to the field as it is scrolled.
void TextField::Inside::paintText(Painter& painter, const Rect& seen) {
    const bool active = focused();
    if (seen.empty() || (empty() && !active)) return;

    // All lines that fit, to their full height; in width what the field covers.
    const int last = bottomLine();
    const double top = lineTop(topLine), bottom = lineTop(last) + body.line(last).height;
    const bool all = topLine == 0 && body.paragraphOfLine(last) == body.count() - 1 && last == body.lineCount() - 1;
    // When the whole text shows, letters may reach a line's height beyond it. Otherwise one pixel
    // must do, or parts of the hidden lines next to it would appear.
    const double beyond = all ? body.line(last).height : 1;
    const Point shift = this->shift();
    Rect clip{-shift.x, top - beyond, ownWidth() / body.scale(), bottom - top + 2 * beyond};
    clip = clip.intersection({seen.x - shift.x, seen.y - shift.y, seen.width, seen.height});
    if (clip.empty()) return;

    const int first = body.paragraphAtHeight(clip.y), end = body.paragraphAtHeight(clip.bottom()) + 1;
    for (int i = 0; i < body.count(); ++i) {
        if (i < first || i >= end) {
            // Paragraphs out of sight give up their pictures, so a long text holds them just for
            // what is shown.
            body[i].dropPicture();
            continue;
        }
        if (active && anchor != caret) paintSelection(painter, i, clip);
        if (body[i].size() > 0 || !body[i].composed().empty()) paintParagraph(painter, i, clip);
    }
    if (!active || !caretShown || !field.editable()) return;
    const Rect box = caretBox();
    // Never thinner than a pixel of the target: at scale 0.5 the caret is 2 units wide.
    const double middle = box.y + box.height / 2, width = std::max(1., 1 / painter.state.matrix.scaleX());
    if (middle >= top && middle < bottom)
        painter.rectangle({box.x + shift.x, box.y + shift.y, width, box.height}, *body.styleAt(caret)->format.color, 1);
}

void TextField::Inside::paintParagraph(Painter& painter, int index, const Rect& clip) {
    const Matrix& matrix = painter.state.matrix;
    const double scaleX = matrix.scaleX(), scaleY = matrix.scaleY(), top = body.top(index);
    // The picture is made for this scale and the places below are divided by it, so zero or less
    // can't be painted.
    if (scaleX <= 0 || scaleY <= 0) return;
    const auto& picture =
        body[index].picture({clip.x, clip.y - top, clip.width, clip.height}, scaleX, scaleY, innerWidth());
    const Point origin{picture.covers.x, picture.covers.y + top};
    const Rect shown = clip.intersection({origin.x, origin.y, picture.covers.width, picture.covers.height});
    if (shown.empty()) return;
    // Only whole pixels of the picture, so that it stays sharp.
    const double left = std::floor((shown.x - origin.x) * scaleX), upper = std::floor((shown.y - origin.y) * scaleY);
    // Rounded outwards: at scale 1.5 a part from 3 to 5 units covers 4.5 to 7.5 pixels, and pixels
    // 4 to 8 are taken. The place below is computed back from the rounded values, so that picture
    // and target pixels keep matching.
    const Rect pixels{left, upper, std::ceil((shown.right() - origin.x) * scaleX) - left,
                      std::ceil((shown.bottom() - origin.y) * scaleY) - upper};
    const Point at = origin + shift() + Point{left / scaleX, upper / scaleY};
    painter.image(*picture.image.get(), pixels, {at.x, at.y, pixels.width / scaleX, pixels.height / scaleY},
                  !matrix.straight());
}

void TextField::Inside::paintSelection(Painter& painter, int index, const Rect& clip) {
    const auto from = body.placeOf(std::min(anchor, caret)), to = body.placeOf(std::max(anchor, caret));
    if (index < from.paragraph || index > to.paragraph) return;
    Paragraph& paragraph = body[index];
    const double inner = innerWidth(), top = body.top(index);
    const int start = index == from.paragraph ? from.at : 0;
    const int end = index == to.paragraph ? to.at : paragraph.size();
    for (const auto& line : paragraph.lines()) {
        // A selection that starts just where a line ends belongs to the next line. The last line
        // has none after it and stays in, so that a selection starting at the paragraph's end can
        // still show its line end.
        if (line.start > end || (line.end < start || (line.end == start && &line != &paragraph.lines().back())))
            continue;
        const double left = paragraph.left(line, inner);
        double x = start > line.start ? paragraph.caretX(start, inner) : left;
        double right = end < line.end ? paragraph.caretX(end, inner) : left + line.width;
        // A selected line end shows as a little more.
        if (&line == &paragraph.lines().back() && index < to.paragraph) right += line.height / 4;
        const Rect box = Rect{x, top + line.top, right - x, line.height}.intersection(clip);
        const Point at = Point{box.x, box.y} + shift();
        if (!box.empty()) painter.rectangle({at.x, at.y, box.width, box.height}, selectionColor, selectionAlpha);
    }
}

Rect TextField::Inside::caretBox() {
    const auto place = body.placeOf(caret);
    const double top = body.top(place.paragraph), inner = innerWidth();
    Paragraph& paragraph = body[place.paragraph];
    // While text is being composed, the line is still that of the caret's place in the body, but x
    // follows composeCaret within the composed text.
    const auto& line = paragraph.lines()[paragraph.lineAt(place.at)];
    double x =
        paragraph.composed().empty() ? paragraph.caretX(place.at, inner) : paragraph.composedX(composeCaret, inner);
    return {x, top + line.top, 1, line.height};
}

}  // namespace stage
