/*
 * Holds the settings and text of a field and passes each change on to its layout. The setters
 * store values in Inside; most return early when nothing differs, then call frameChanged() if the
 * lines may break or scale differently, or a form of changed() if not. frameChanged() hands the
 * body its new frame and then runs Inside::changed(), which brings caret, selection and scrolling
 * back in line with the text. Edits by code therefore have to alter the body first and call
 * changed() last.
 */
#include "stage/text/TextField.h"

#include <cmath>

#include "stage/base/Utf.h"
#include "stage/display/Stage.h"
#include "stage/text/Markup.h"
#include "stage/text/TextFieldInside.h"

namespace stage {

TextField::TextField() : inside_(std::make_unique<Inside>(*this)) {}
TextField::~TextField() = default;

// Runs after the body has changed. A shorter text pulls caret and anchor back to its end: with
// both at 8 and a text cut to 5 they become 5. The remembered column is dropped because the lines
// may have moved, and a scrolled field is scrolled anew against the new layout.
void TextField::Inside::changed() {
    if (int length = body.length(); caret > length || anchor > length) {
        caret = std::min(caret, length);
        anchor = std::min(anchor, length);
    }
    column.reset();
    field.changed(fits);
    if (topLine > 0 || scrollX > 0) scrollTo(topLine, scrollX);
}

void TextField::Inside::frameChanged() {
    // One line may lie on the margin behind it, and two in its place on those above and below.
    std::optional<TextBody::Room> room;
    // Room is set only for a shrinking field that neither fits its text nor can be edited. At 100
    // by 40 with a margin of 2, wrapped text gets 96 by 36 and unwrapped text 98 by 40.
    if (shrinks && !fits && !editable)
        room = wraps ? TextBody::Room{width - 2 * margin, height - 2 * margin} : TextBody::Room{width - margin, height};
    body.setFrame({wraps ? std::optional(width - 2 * margin) : std::nullopt, masked}, room);
    changed();
}

const std::string& TextField::text() const { return inside_->body.text(); }
int TextField::length() const { return inside_->body.length(); }

void TextField::setText(std::string_view text) {
    // Setting the same text again in the default style leaves layout, caret and the typed flag
    // alone.
    if (inside_->body.isPlain(text, inside_->style)) return;
    inside_->body.set(text, inside_->style);
    inside_->typed = false;
    inside_->changed();
}

void TextField::setMarkup(std::string_view markup) {
    inside_->body.set({}, inside_->style);
    // Each part goes to the end of the emptied body, so length() grows with the loop. A part's
    // format is laid over the default one, and parts without a format share the default style
    // object. The layout is told once, after the last part.
    for (const MarkupPart& part : readMarkup(markup)) {
        bool plain = part.format == TextFormat();
        StyleRef style = plain ? inside_->style : std::make_shared<TextStyle>(inside_->style->format.with(part.format));
        inside_->body.replace(length(), length(), part.text, style);
        if (part.format.url) setTakesPointer(true);
    }
    inside_->changed();
}

void TextField::append(std::string_view text) { replace(length(), length(), text); }

void TextField::replace(int from, int to, std::string_view text) {
    from = std::clamp(from, 0, length());
    // The end is clamped from the start upwards, so a reversed range becomes an insertion: 5 to 2
    // in a text of 9 inserts at 5.
    to = std::clamp(to, from, length());
    if (from == to && text.empty()) return;
    inside_->body.replace(from, to, text, inside_->style);
    inside_->changed();
}

const TextFormat& TextField::defaultFormat() const { return inside_->style->format; }

void TextField::setDefaultFormat(const TextFormat& format) {
    TextFormat full = defaultFormat().with(format);
    if (full == defaultFormat()) return;
    // A new style object is made instead of changing the old one, which existing text may still
    // share and must keep its look from.
    inside_->style = std::make_shared<TextStyle>(full);
    inside_->body.setStandard(inside_->style);
    if (inside_->empty()) inside_->changed();
}

void TextField::setFormat(const TextFormat& format, int from, int to) {
    if (to < 0) to = length();
    from = std::clamp(from, 0, length());
    to = std::clamp(to, from, length());
    if (format == TextFormat()) return;
    // Compares what the range has in common before and after, so that a format already in force
    // causes no new layout.
    if (const TextFormat before = formatOf(from, to); before.with(format) == before) return;
    inside_->body.setFormat(format, from, to);
    inside_->changed();
}

TextFormat TextField::formatAt(int position) const {
    return inside_->body.styleAt(std::clamp(position, 0, length()))->format;
}

TextFormat TextField::formatOf(int from, int to) const {
    std::optional<TextFormat> shared;
    inside_->body.eachStyle(
        from, to, [&](const TextStyle& style) { shared = shared ? shared->shared(style.format) : style.format; });
    // An empty range visits no style and answers with the format at its start.
    return shared ? *shared : formatAt(from);
}

bool TextField::fitsText() const { return inside_->fits; }
bool TextField::multiline() const { return inside_->multiline; }
bool TextField::wraps() const { return inside_->wraps; }
bool TextField::editable() const { return inside_->editable; }
bool TextField::selectable() const { return inside_->selectable || inside_->editable; }
bool TextField::masked() const { return inside_->masked; }
int TextField::maxLength() const { return inside_->maxLength; }

// What fitted keeps the size that it has.
void TextField::setFitsText(bool fits) {
    if (fits == inside_->fits) return;
    // Measured while the old flag still holds, since the size may come from the text until then.
    double width = inside_->ownWidth(), height = inside_->ownHeight();
    inside_->fits = fits;
    if (!fits) {
        inside_->width = width;
        inside_->height = height;
    }
    changed(true);
    if (inside_->shrinks) inside_->frameChanged();
}

void TextField::setShrinks(bool shrinks) {
    if (shrinks == inside_->shrinks) return;
    inside_->shrinks = shrinks;
    inside_->frameChanged();
}

void TextField::setMultiline(bool multiline) { inside_->multiline = multiline; }

void TextField::setWraps(bool wraps) {
    if (wraps == inside_->wraps) return;
    // Wrapping needs a width to break at, so the width the text has now is stored before the flag
    // turns.
    if (inside_->fits) inside_->width = inside_->ownWidth();
    inside_->wraps = wraps;
    inside_->frameChanged();
}

void TextField::setMasked(bool masked) {
    if (masked == inside_->masked) return;
    inside_->masked = masked;
    inside_->frameChanged();
}

void TextField::setEditable(bool editable) {
    inside_->editable = editable;
    // Editable text is not shrunk, so the room has to be worked out again.
    if (inside_->shrinks) inside_->frameChanged();
    listenForFocus();
}

void TextField::setSelectable(bool selectable) {
    inside_->selectable = selectable;
    listenForFocus();
}

void TextField::setAllowed(std::optional<std::string> characters) {
    inside_->allowed = std::move(characters);
    // Who taps a number types another one: 100 is not to become 1001 where a 1 stands. What was just
    // typed is being corrected.
    const Listener tapped{this, "number", [this](Event&) {
                              if (!inside_->typed) select(0, length());
                          }};
    // Only exactly this rule counts as a number; a rule such as "0-9." takes the listener away.
    // The typed flag it reads is set by edited() and cleared by setText() and when the focus
    // leaves.
    inside_->allowed == "0-9" ? listen(PointerEvent::CLICK, tapped) : unlisten(PointerEvent::CLICK, tapped);
}
// Text already longer stays as it is; the limit is applied in replaceSelection().
void TextField::setMaxLength(int characters) { inside_->maxLength = characters; }

void TextField::setBorder(std::optional<uint32_t> color) {
    if (color == inside_->border) return;
    inside_->border = color;
    changed(false);
}

void TextField::setBackground(std::optional<uint32_t> color) {
    if (color == inside_->background) return;
    inside_->background = color;
    changed(false);
}

}  // namespace stage
