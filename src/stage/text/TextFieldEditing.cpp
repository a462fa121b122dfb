/*
 * Turns keys, typed text and input method text into caret moves and edits. Insertions go through
 * replaceSelection() and deletions by key or cut through remove(); both change the body and finish
 * in edited(), which places the caret and sends CHANGE, while plain moves end in moveCaret(). The
 * selection lies between anchor and caret in either order, and equal values mean none. Positions
 * count UTF-16 units but strings are walked by bytes, so neither may be used for the other without
 * conversion.
 */
#include <algorithm>

#include "stage/base/Utf.h"
#include "stage/display/Stage.h"
#include "stage/draw/Screen.h"
#include "stage/text/TextFieldInside.h"

namespace stage {

namespace {

constexpr double blinkTime = 530;

// Whether a character may be typed: the last range that holds it decides.
bool allows(std::string_view rule, char32_t character) {
    // A rule that opens with "^" starts from everything allowed, and the loop then flips to
    // excluding. In "a-z^aeiou" the letter e is first allowed by a-z and then refused by its own
    // entry, while b stays allowed.
    bool including = true, allowed = rule.starts_with('^');
    for (size_t byte = 0; byte < rule.size();) {
        if (rule[byte] == '^') {
            including = !including;
            ++byte;
            continue;
        }
        auto literal = [&] {
            if (rule[byte] == '\\' && byte + 1 < rule.size()) ++byte;
            return utf::next(rule, byte);
        };
        char32_t from = literal(), to = from;
        // A hyphen at the very end has no partner and is read as a plain character in the next
        // round.
        if (byte + 1 < rule.size() && rule[byte] == '-') {
            ++byte;
            to = literal();
        }
        if (character >= from && character <= to) allowed = including;
    }
    return allowed;
}

enum class Kind { blank, word, sign };

// Chinese text is one word up to its next punctuation mark.
Kind kindOf(char32_t character) {
    // Blanks come first, so 0x3000 is never taken for a sign. The test below 0x80 keeps the
    // argument of isalnum in its valid range; letters beyond it, such as é, fall through to word.
    if (character <= ' ' || character == 0xA0 || character == 0x3000) return Kind::blank;
    if (character < 0x80) return std::isalnum(int(character)) || character == '_' ? Kind::word : Kind::sign;
    bool sign = (character >= 0x2000 && character < 0x2E80) || (character > 0x3000 && character < 0x3040) ||
                (character >= 0xFF00 && character < 0xFF10);
    return sign ? Kind::sign : Kind::word;
}

}  // namespace

int TextField::selectionStart() const { return inside_->selectionStart(); }
int TextField::selectionEnd() const { return inside_->selectionEnd(); }
int TextField::caret() const { return inside_->caret; }

// The order is kept: select(5, 2) leaves the anchor at 5 and the caret at 2, so extending with
// shift goes on from 2.
void TextField::select(int from, int to) {
    from = std::clamp(from, 0, length());
    to = std::clamp(to, 0, length());
    if (from == inside_->anchor && to == inside_->caret) return;
    inside_->anchor = from;
    inside_->moveCaret(to, true);
}

bool TextField::Inside::focused() const { return field.stage() && field.stage()->focus() == &field; }

void TextField::listenForFocus() {
    if (!selectable()) return;
    listen(Event::FOCUS_IN, {this, &TextField::focusChanged});
    listen(Event::FOCUS_OUT, {this, &TextField::focusChanged});
    // The field may already hold the focus when it becomes editable, and no event would come then.
    focusChanged();
}

void TextField::focusChanged() {
    const bool edited = inside_->focused() && editable();
    if (edited && !inside_->blinking) {
        inside_->blinking = make<SystemTimer>(blinkTime, Delegate<void()>(this, &TextField::blink));
        inside_->blinking->start();
    }
    if (!edited && inside_->blinking) {
        inside_->blinking->stop();
        // The timer is let go before unfinished input is dropped. A field that is only selectable
        // never gets a timer, so its caret stays hidden.
        inside_->blinking = nullptr;
        compose("", 0);
    }
    if (!edited) inside_->typed = false;
    inside_->caretShown = edited;
    changed(false);
}

void TextField::blink() {
    inside_->caretShown = !inside_->caretShown;
    changed(false);
}

void TextField::type(std::string_view text) {
    if (!editable()) return;
    // Unfinished input is ended first, so that the final text takes its place instead of standing
    // beside it.
    compose("", 0);
    inside_->replaceSelection(text);
}

void TextField::compose(std::string_view text, int caret) {
    if (text.empty() && inside_->composeCaret == 0 && inside_->body.composed().empty()) return;
    // Composing over a selection deletes it first, as typing would, and this deletion does send
    // CHANGE. The composed text itself sends none.
    if (!text.empty() && inside_->anchor != inside_->caret) inside_->replaceSelection("");
    std::string clean = utf::shown(text);
    std::erase_if(clean, [](char c) { return c == '\r' || c == '\n'; });
    size_t byte = 0;
    // The caret arrives in characters and is kept in bytes: behind one two-byte character, 1
    // becomes 2. A caret beyond the text stops at its end.
    for (int i = 0; i < caret && byte < clean.size(); ++i) utf::next(clean, byte);
    inside_->composeCaret = int(byte);
    inside_->body.compose(inside_->caret, clean);
    inside_->changed();
    inside_->showCaret();
}

Rect TextField::caretBox() const {
    const Rect box = inside_->caretBox();
    const Point at = Point{box.x, box.y} + inside_->shift();
    return {at.x, at.y, box.width, box.height};
}

void TextField::selectWord(Point point) {
    // Picking single words would reveal where the blanks of a password are.
    if (masked()) return select(0, length());
    const Inside& in = *inside_;
    const auto hit = inside_->hit(point);
    const Paragraph& paragraph = in.body[hit.paragraph];
    // The search stays within the paragraph, so its line end is never selected and an empty
    // paragraph yields a bare caret. In "Hello, world" a press on the w selects 7 to 12.
    const int first = in.body.positionOf({hit.paragraph, 0}), last = first + paragraph.units();
    int from = in.body.positionOf(
        {hit.paragraph, paragraph.at(paragraph.lines()[hit.line], hit.point.x, inside_->innerWidth(), false)});
    // Behind the text its last word counts.
    if (from == last && from > first) from = in.beside(from, -1);
    int to = from;
    const Kind kind = kindOf(in.characterAt(from));
    while (from > first && kindOf(in.characterAt(in.beside(from, -1))) == kind) from = in.beside(from, -1);
    while (to < last && kindOf(in.characterAt(to)) == kind) to = in.beside(to, 1);
    select(from, to);
}

void TextField::key(const KeyEvent& event) {
    Inside& in = *inside_;
    const bool shift = event.keys.shift, ctrl = event.keys.ctrl;
    // While an input method composes, the keys are its own.
    if (!in.body.composed().empty()) return;

    if (ctrl && !event.keys.alt) switch (event.code) {
            case 'A':
                return select(0, length());
            case 'C':
                return in.copy(false);
            case 'X':
                return in.copy(editable());
            case 'V':
                if (editable() && stage() && stage()->screen()) in.replaceSelection(stage()->screen()->clipboard());
                return;
        }
    const bool selected = in.anchor != in.caret;
    auto step = [&](int direction) {
        // A plain arrow collapses a selection to its edge: with 3 to 7 selected, left goes to 3
        // and right to 7.
        if (selected && !shift && !ctrl) return direction < 0 ? in.selectionStart() : in.selectionEnd();
        return ctrl ? in.wordBeside(in.caret, direction) : in.beside(in.caret, direction);
    };
    auto remove = [&](int direction) {
        if (!editable()) return;
        int other = selected ? in.anchor : ctrl ? in.wordBeside(in.caret, direction) : in.beside(in.caret, direction);
        in.remove(std::min(in.caret, other), std::max(in.caret, other));
    };
    auto vertically = [&](int lines) {
        // The first vertical move records the column and later ones reuse it, so passing a short
        // line does not lose it. It is set before caretAbove(), which reads it, and again after
        // moveCaret(), which clears it.
        double column = in.column.value_or(in.caretBox().x);
        in.column = column;
        in.moveCaret(in.caretAbove(lines), shift);
        in.column = column;
    };
    const int page = std::max(1, lastVisibleLine() - firstVisibleLine());
    const int line = lineOf(in.caret);
    switch (event.code) {
        case key::left:
            return in.moveCaret(step(-1), shift);
        case key::right:
            return in.moveCaret(step(1), shift);
        case key::up:
            return vertically(1);
        case key::down:
            return vertically(-1);
        case key::pageUp:
            return vertically(page);
        case key::pageDown:
            return vertically(-page);
        case key::home:
            return in.moveCaret(ctrl ? 0 : lineStart(line), shift);
        case key::end: {
            int end = lineStart(line + 1);
            return in.moveCaret(ctrl || line + 1 >= lineCount() ? length() : in.beside(end, -1), shift);
        }
        case key::backspace:
            return remove(-1);
        case key::remove:
            return remove(1);
        case key::enter:
            if (editable() && multiline()) in.replaceSelection("\r");
            return;
    }
}

void TextField::Inside::moveCaret(int to, bool selecting) {
    caret = to;
    if (!selecting) anchor = to;
    column.reset();
    // Restarting the timer keeps the caret visible while it is being moved.
    if (blinking) {
        caretShown = true;
        blinking->stop();
        blinking->start();
    }
    if (focused()) showCaret();
    field.changed(false);
}

void TextField::Inside::replaceSelection(std::string_view given) {
    std::string text = accepted(given);
    const int from = selectionStart(), to = selectionEnd();
    // The selection makes room for what replaces it: with a limit of 10, a length of 9 and 3
    // selected, 4 units may come in.
    if (maxLength > 0) text = utf::slice(text, 0, std::max(0, maxLength - (body.length() - (to - from))));
    // If filter or limit leave nothing of the given text, the selection survives; only an empty
    // text passed on purpose deletes it.
    if (text.empty() && (from == to || !given.empty())) return;

    body.replace(from, to, text, body.styleBefore(from));
    edited(from + int(utf::length(text)));
}

void TextField::Inside::remove(int from, int to) {
    if (from == to) return;
    body.replace(from, to, "", style);
    edited(from);
}

// The caret is set before changed(), which clamps and scrolls by it, and shown once the layout
// knows the new text. CHANGE goes last, so that listeners find text and caret in their final
// state.
void TextField::Inside::edited(int caretAt) {
    anchor = caret = caretAt;
    typed = true;
    changed();
    moveCaret(caretAt, false);
    field.dispatch(Event::CHANGE);
}

void TextField::Inside::copy(bool cutting) {
    Screen* screen = field.stage() ? field.stage()->screen() : nullptr;
    // A password is neither copied nor cut.
    if (!screen || anchor == caret || masked) return;
    std::string text = utf::slice(body.text(), selectionStart(), selectionEnd());
    std::replace(text.begin(), text.end(), '\r', '\n');
    screen->setClipboard(text);
    if (cutting) remove(selectionStart(), selectionEnd());
}

// The caret's place so many lines further up; beyond the text its start or end.
int TextField::Inside::caretAbove(int lines) {
    // Negative counts go down. The column must be set before the call, as it is read without a
    // check.
    const int line = field.lineOf(caret) - lines;
    if (line < 0) return 0;
    if (line >= body.lineCount()) return body.length();
    const int paragraph = body.paragraphOfLine(line);
    return body.positionOf({paragraph, body[paragraph].at(body.line(line), *column, innerWidth(), true)});
}

char32_t TextField::Inside::characterAt(int position) const {
    const auto place = body.placeOf(position);
    const Paragraph& paragraph = body[place.paragraph];
    size_t byte = size_t(place.at);
    // The place within a paragraph is a byte offset. Its end reads as a line end, also at the end
    // of the text, which kindOf() counts as blank.
    return place.at < paragraph.size() ? utf::next(paragraph.text(), byte) : U'\r';
}

int TextField::Inside::beside(int position, int direction) const {
    if (direction > 0) return std::min(body.length(), position + (characterAt(position) >= 0x10000 ? 2 : 1));
    // Within a pair its start counts, which lies one further back.
    return position > 0 ? body.positionOf(body.placeOf(position - 1)) : 0;
}

// To the right a run is passed and then the blanks behind it, to the left first the blanks and
// then the run, so both stop at the start of a word. In "one two" right from 0 gives 4, and left
// from 4 gives 0.
int TextField::Inside::wordBeside(int position, int direction) const {
    auto kind = [&] { return kindOf(characterAt(direction > 0 ? position : beside(position, -1))); };
    const int end = direction > 0 ? body.length() : 0;
    auto skip = [&](Kind wanted) {
        while (position != end && kind() == wanted) position = beside(position, direction);
    };
    if (direction < 0) skip(Kind::blank);
    if (position != end) skip(kind());
    if (direction > 0) skip(Kind::blank);
    return position;
}

// CR LF and LF become one CR, and other control characters, tabs included, are dropped. Line ends
// depend on multiline alone and not on the allowed characters, so a pasted "a\nb" becomes "ab" in
// a field of one line.
std::string TextField::Inside::accepted(std::string_view text) const {
    std::string result;
    for (size_t byte = 0; byte < text.size();) {
        char32_t character = utf::next(text, byte);
        if (character == '\r' && text.substr(byte, 1) == "\n") ++byte;
        const bool lineEnd = character == '\r' || character == '\n';
        if (lineEnd)
            character = '\r';
        else if (character < ' ' || character == 0x7F)
            continue;
        if (lineEnd ? multiline : !allowed || allows(*allowed, character)) utf::append(result, character);
    }
    return result;
}

}  // namespace stage
