/*
 * Translates between positions in the text and places in the field, and keeps scrolling within its
 * limits. Points coming in are divided by body.scale() and boxes going out are multiplied by it;
 * in between, origin() leads to the text at rest and shift() to the text as it is scrolled. Here
 * topLine and scrollX change through scrollTo() alone, whether a setter, a new height or
 * showCaret() asks, so the limits and the SCROLL event have one place.
 */
#include <algorithm>
#include <cmath>

#include "stage/display/Stage.h"
#include "stage/text/TextFieldInside.h"

// The field's size, the places of its lines and characters, and scrolling.
namespace stage {

double TextField::width() const { return inside_->ownWidth() * std::abs(scaleX()); }
double TextField::height() const { return inside_->ownHeight() * std::abs(scaleY()); }

void TextField::setWidth(double width) {
    // At scale 0 a positive width becomes infinite and is turned away below, while 0 / 0 is NaN,
    // for which std::max returns its first argument, 0.
    width = std::max(0., width / std::abs(scaleX()));
    if (!std::isfinite(width) || width == inside_->width) return;
    inside_->width = width;
    changed(true);
    if (inside_->wraps || inside_->shrinks) inside_->frameChanged();
}

void TextField::setHeight(double height) {
    height = std::max(0., height / std::abs(scaleY()));
    if (!std::isfinite(height) || height == inside_->height) return;
    inside_->height = height;
    changed(true);
    if (inside_->shrinks) inside_->frameChanged();
    // A taller field can show the last line from a higher top line on, so topLine may now lie past
    // its limit; scrollTo() brings it back.
    if (inside_->topLine > 0) inside_->scrollTo(inside_->topLine, inside_->scrollX);
}

Rect TextField::ownBounds() const { return {0, 0, inside_->ownWidth(), inside_->ownHeight()}; }

double TextField::textWidth() const { return inside_->empty() ? 0 : inside_->body.width() * inside_->body.scale(); }
double TextField::textHeight() const { return inside_->textHeight(); }
int TextField::lineCount() const { return inside_->body.lineCount(); }

int TextField::lineOf(int position) const {
    if (position < 0 || position > length()) return -1;
    auto place = inside_->body.placeOf(position);
    int first = inside_->body.firstLine(place.paragraph);
    return first + inside_->body[place.paragraph].lineAt(place.at);
}

int TextField::lineStart(int line) const {
    // Clamped at both ends, which lets lineLength() ask for the start of the line behind the last
    // one.
    if (line < 0) return 0;
    if (line >= lineCount()) return length();
    return inside_->body.positionOf({inside_->body.paragraphOfLine(line), inside_->body.line(line).start});
}

int TextField::lineLength(int line) const {
    return line < 0 || line >= lineCount() ? 0 : lineStart(line + 1) - lineStart(line);
}

std::optional<Rect> TextField::boxOf(int position) const {
    if (position < 0 || position >= length()) return {};
    auto place = inside_->body.placeOf(position);
    Paragraph& paragraph = inside_->body[place.paragraph];
    if (place.at >= paragraph.size()) return {};
    double top = inside_->body.top(place.paragraph);
    Rect box = paragraph.box(place.at, inside_->innerWidth());
    const double scale = inside_->body.scale();
    // With origin() instead of shift() the box stays the same however far the text is scrolled.
    const Point at = inside_->origin() + Point{box.x, box.y + top};
    return Rect{at.x * scale, at.y * scale, box.width * scale, box.height * scale};
}

Point TextField::Inside::origin() {
    const double scale = body.scale();
    if (body.isHalved()) return {margin / scale, (height / scale - innerHeight()) / 2};
    // Smaller letters stand on the line of their neighbours.
    const double ascent = wraps ? 0 : body.line(0).ascent;
    // Without wrapping, the base line stays where it is at full size. With margin 2, ascent 11 and
    // scale 0.5 this gives 13 / 0.5 - 11 = 15, and the base line lies at (15 + 11) * 0.5 = 13
    // field pixels, which is margin + ascent.
    return {margin / scale, (margin + ascent) / scale - ascent};
}

double TextField::Inside::lineTop(int line) { return body.top(body.paragraphOfLine(line)) + body.line(line).top; }

TextField::Inside::Hit TextField::Inside::hit(Point point) {
    const double scale = body.scale();
    point = Point{point.x / scale, point.y / scale} - shift();
    int paragraph = body.paragraphAtHeight(point.y);
    point.y -= body.top(paragraph);
    const auto& lines = body[paragraph].lines();
    int line = 0;
    while (line + 1 < int(lines.size()) && lines[line + 1].top <= point.y) ++line;
    return {paragraph, line, point};
}

int TextField::positionAt(Point point) const {
    auto hit = inside_->hit(point);
    Paragraph& paragraph = inside_->body[hit.paragraph];
    int at = paragraph.at(paragraph.lines()[hit.line], hit.point.x, inside_->innerWidth(), true);
    return inside_->body.positionOf({hit.paragraph, at});
}

std::optional<std::string> TextField::linkAt(Point point) const {
    auto hit = inside_->hit(point);
    Paragraph& paragraph = inside_->body[hit.paragraph];
    const auto& line = paragraph.lines()[hit.line];
    double inner = inside_->innerWidth(), from = paragraph.left(line, inner);
    // hit() also answers for points beside or below the letters; these must not open a link.
    if (hit.point.x < from || hit.point.x >= from + line.width) return {};
    if (hit.point.y < 0 || hit.point.y >= line.top + line.height) return {};
    const std::string& url = *paragraph.styleAt(paragraph.at(line, hit.point.x, inner, false))->format.url;
    return url.empty() ? std::nullopt : std::optional(url);
}

int TextField::firstVisibleLine() const { return inside_->topLine; }
int TextField::lastVisibleLine() const { return inside_->bottomLine(); }

int TextField::Inside::bottomLine() {
    double bottom = lineTop(topLine) + innerHeight();
    int paragraph = body.paragraphAtHeight(bottom), last = topLine;
    const auto& lines = body[paragraph].lines();
    int first = body.firstLine(paragraph);
    for (int i = 0; i < int(lines.size()); ++i)
        if (body.top(paragraph) + lines[i].top + lines[i].height * (1 - TextBody::tails) <= bottom) last = first + i;
    // Not even the first line of that paragraph fits.
    if (last < first - 1) last = first - 1;
    // A field lower than one line would otherwise end before its own top line, since earlier lines
    // of the same paragraph pass the test above.
    return std::max(last, topLine);
}

// The highest line from which on this one can still be seen.
int TextField::Inside::topLineShowing(int line) {
    const double height = body.line(line).height, end = lineTop(line) + height;
    const double room = innerHeight() + height * TextBody::tails;
    int top = line;
    while (top > 0 && end - lineTop(top - 1) <= room) --top;
    return top;
}

// The extra pixel is room for the caret behind the longest line.
double TextField::Inside::largestScrollX() { return fits || wraps ? 0 : std::max(0., body.width() + 1 - innerWidth()); }

bool TextField::Inside::scrollTo(int line, double x) {
    line = std::max(0, line);
    // Stops where the last line comes into view, so that no empty space is scrolled in below it.
    if (line > 0) line = std::min(line, topLineShowing(body.lineCount() - 1));
    x = std::isfinite(x) ? std::clamp(x, 0., largestScrollX()) : 0;
    if (line == topLine && x == scrollX) return false;
    topLine = line;
    scrollX = x;
    field.changed(false);
    field.dispatch(Event::SCROLL);
    return true;
}

void TextField::Inside::showCaret() {
    const int line = field.lineOf(caret);
    int top = std::min(topLine, line);
    if (line > bottomLine()) top = topLineShowing(line);
    // Some of what lies beyond the caret comes into view with it.
    const double x = caretBox().x, room = innerWidth(), more = room / 4;
    // With a room of 100, scrollX 0 and the caret at 120, left becomes 121 - 100 + 25 = 46; at the
    // end of the text nothing follows, and 21 is enough. scrollTo() cuts off what goes too far.
    double left = scrollX;
    if (x < left) left = x - more;
    if (x + 1 > left + room) left = x + 1 - room + (caret < body.length() ? more : 0);
    scrollTo(top, left);
    // Who types or selects sees it without waiting for the next frame.
    if (field.stage()) field.stage()->redrawSoon();
}

void TextField::scrollToLine(int line) { inside_->scrollTo(line, inside_->scrollX); }
double TextField::scrollY() const { return inside_->lineTop(inside_->topLine); }
double TextField::scrollX() const { return inside_->scrollX; }
void TextField::setScrollX(double pixels) { inside_->scrollTo(inside_->topLine, pixels); }

}  // namespace stage
