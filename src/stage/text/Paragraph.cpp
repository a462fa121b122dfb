/*
 * Keeps a paragraph as UTF-8 text with runs of style, and lays it out with Pango to tell where its
 * characters are. Edits change text and runs together and mark the layout as stale; layOut() then
 * builds the shown text, its attributes and the measured lines, which the methods that ask for
 * places read, so it has to come before them. Positions are bytes of `text_`; toShown() and
 * fromShown() translate to and from the text Pango has, which differs when it is masked or has
 * composed text in it. Runs lie in order and store only their ends.
 */
#include "stage/text/Paragraph.h"

#include <algorithm>
#include <cmath>

#include "stage/base/Utf.h"
#include "stage/text/LongText.h"

namespace stage {

namespace {

// Both take three bytes, so that positions stay the same. Pango lets spaces vanish at line ends, which
// an inline object must not.
constexpr std::string_view fullSpace = "\u3000", objectSign = "\uFFFC";
constexpr std::string_view maskSign = "\u25CF";

// Pango's channels have 16 bits: times 0x101, 0xFF becomes 0xFFFF and 0x80 becomes 0x8080, so that
// full stays full.
PangoAttribute* foreground(uint32_t color) {
    auto channel = [&](int shift) { return guint16((color >> shift & 0xFF) * 0x101); };
    return pango_attr_foreground_new(channel(16), channel(8), channel(0));
}

PangoAttribute* letterSpacing(double pixels) {
    return pango_attr_letter_spacing_new(int(std::clamp(pixels, -1000., 1000.) * PANGO_SCALE));
}

// Single bytes can be tested because UTF-8 uses none below 0x80 within a longer character. Without
// the cast, those from 0x80 on could be negative and pass as control characters.
bool unseen(char c) { return (static_cast<unsigned char>(c) < 0x20 && c != '\t') || c == 0x7F; }

// The next sign at which Pango would begin a line, or turn around what follows. People could have their words look like
// somebody else's with them. Each takes as many bytes as a full space.
size_t findUnruly(const std::string& text, size_t from = 0) {
    // The characters of both ranges begin with the byte E2 in UTF-8. Their three bytes compare in
    // the order of the characters, as string_view takes bytes as unsigned.
    for (; (from = text.find('\xE2', from)) != text.npos; ++from) {
        const std::string_view sign = std::string_view(text).substr(from, fullSpace.size());
        if ((sign >= "\u2028" && sign <= "\u202E") || (sign >= "\u2066" && sign <= "\u2069")) return from;
    }
    return from;
}

}  // namespace

Paragraph::~Paragraph() {
    if (layout_) g_object_unref(layout_);
}

void Paragraph::changed() {
    dirty_ = true;
    picture_.scaleX = 0;
}

// Gives the last mark at or before a position, which is in bytes or in units as the template
// argument says, so that a conversion counts only from there. Marks are added when they are first
// needed, about 512 bytes apart and at the start of a character: in plain ASCII, byte 1300 adds
// those at 512, 1024 and 1536 and gets 1024. Edits drop the marks behind the place they change;
// those before it stay true.
template <int Paragraph::Mark::*position>
Paragraph::Mark Paragraph::markBefore(int at) const {
    constexpr size_t step = 512;
    if (marks_.empty()) marks_.push_back({0, 0});
    while (marks_.back().*position < at) {
        const Mark last = marks_.back();
        size_t byte = size_t(last.byte) + step;
        while (byte < text_.size() && (text_[byte] & 0xC0) == 0x80) ++byte;
        if (byte >= text_.size()) break;
        const std::string_view between = std::string_view(text_).substr(size_t(last.byte), byte - size_t(last.byte));
        marks_.push_back({int(byte), last.unit + int(utf::length(between))});
    }
    auto after = std::upper_bound(marks_.begin(), marks_.end(), at,
                                  [](int wanted, const Mark& mark) { return wanted < mark.*position; });
    return after == marks_.begin() ? marks_.front() : *(after - 1);
}

int Paragraph::byteAt(int unit) const {
    const Mark mark = markBefore<&Mark::unit>(unit);
    const std::string_view rest = std::string_view(text_).substr(size_t(mark.byte));
    return mark.byte + int(utf::byteAt(rest, size_t(std::max(0, unit - mark.unit))));
}

int Paragraph::unitAt(int byte) const {
    const Mark mark = markBefore<&Mark::byte>(byte);
    const std::string_view rest = std::string_view(text_).substr(size_t(mark.byte));
    return mark.unit + int(utf::unitAt(rest, size_t(std::max(0, byte - mark.byte))));
}

// The run that holds the character there.
size_t Paragraph::runAt(int at) const {
    return size_t(std::upper_bound(runs_.begin(), runs_.end(), at,
                                   [](int position, const Run& run) { return position < run.end; }) -
                  runs_.begin());
}

// Makes a run begin at the position, and gives its index.
size_t Paragraph::cut(int at) {
    const size_t run = runAt(at);
    // Nothing is cut at the text's end or where a run begins already. With runs that end at 5 and
    // 12, a cut at 8 makes them end at 5, 8 and 12 and gives 2.
    if (run == runs_.size() || at <= (run > 0 ? runs_[run - 1].end : 0)) return run;
    runs_.insert(runs_.begin() + ptrdiff_t(run), Run{at, runs_[run].style});
    return run + 1;
}

// Joins runs of one style, where some from the first up to the last have changed.
void Paragraph::tidy(size_t first, size_t last) {
    // The run before the first takes part, since the change may have made it equal to its
    // neighbour. `kept` is the last run that stays; an equal one behind it only moves its end.
    size_t kept = first > 0 ? first - 1 : 0;
    const size_t end = std::min(last + 1, runs_.size());
    for (size_t i = kept + 1; i < end; ++i) {
        if (runs_[kept].style == runs_[i].style || runs_[kept].style->format == runs_[i].style->format)
            runs_[kept].end = runs_[i].end;
        else if (++kept != i)
            runs_[kept] = std::move(runs_[i]);
    }
    if (kept + 1 < end) runs_.erase(runs_.begin() + ptrdiff_t(kept) + 1, runs_.begin() + ptrdiff_t(end));
}

void Paragraph::replace(int from, int to, std::string_view text, const StyleRef& style) {
    // The units of the removed text have to be counted before it is gone.
    units_ += int(utf::length(text)) - int(utf::length(std::string_view(text_).substr(from, to - from)));
    text_.replace(from, to - from, text);
    std::erase_if(marks_, [from](const Mark& mark) { return mark.byte > from; });
    if (from == to && text.empty()) return;
    composed_.clear();
    int added = int(text.size());
    // size() is already that of the new text. So this is the case where nothing of the old text is
    // left, also when all of it was removed.
    if (from == 0 && added == size()) {
        runs_.clear();
        if (added > 0) runs_.push_back({added, style});
        return changed();
    }
    // The runs still describe the old text here, so both cuts take old positions, and the earlier
    // one comes first because it can shift the index of the later. Three bytes put in at 5 of a
    // run of 10 give the ends 5, 8 and 13, which tidy() joins again if the style is the same.
    size_t first = cut(from), last = cut(to);
    for (size_t i = last; i < runs_.size(); ++i) runs_[i].end += added - (to - from);
    runs_.erase(runs_.begin() + first, runs_.begin() + last);
    if (added > 0) runs_.insert(runs_.begin() + first, Run{from + added, style});
    tidy(first, first + (added > 0));
    changed();
}

void Paragraph::split(int at, Paragraph& rest) {
    // `rest` should be a new paragraph: its marks are not cleared here, and when the cut is at the
    // end of the text, only its end style is set.
    rest.end_ = end_;
    if (at == size()) return;
    composed_.clear();
    size_t first = cut(at);
    rest.text_ = text_.substr(at);
    rest.units_ = int(utf::length(rest.text_));
    rest.runs_.assign(runs_.begin() + first, runs_.end());
    for (Run& run : rest.runs_) run.end -= at;
    rest.changed();
    text_.resize(at);
    std::erase_if(marks_, [at](const Mark& mark) { return mark.byte > at; });
    units_ -= rest.units_;
    runs_.erase(runs_.begin() + first, runs_.end());
    changed();
}

void Paragraph::join(Paragraph& next) {
    setEnd(next.end_);
    if (next.text_.empty()) return;
    composed_.clear();
    // The ends of the added runs are moved by size(), so this has to happen before the text grows.
    // The styles are moved out of `next`, which is of no use afterwards. Only at the seam can two
    // equal runs meet.
    const size_t seam = runs_.size();
    for (Run& run : next.runs_) runs_.push_back({run.end + size(), std::move(run.style)});
    text_ += next.text_;
    units_ += next.units_;
    tidy(seam, seam);
    changed();
}

const StyleRef& Paragraph::styleAt(int at) const {
    const size_t run = runAt(at);
    return run < runs_.size() ? runs_[run].style : end_;
}

void Paragraph::setEnd(const StyleRef& style) {
    if (end_ == style) return;
    end_ = style;
    if (runs_.empty()) changed();
}

void Paragraph::compose(int at, std::string_view text) {
    if (composed_.empty() && text.empty()) return;
    composedAt_ = at;
    composed_ = text;
    changed();
}

// The text as it is given to Pango: the text itself unless something in it is shown in another way.
const std::string& Paragraph::shown() {
    const bool tangled = longtext::isTangled(text_);
    // If nothing has to change, Pango gets `text_` itself and no copy is made. Otherwise
    // replacements keep the number of bytes; only the mask and the composed text shift positions,
    // and toShown() and fromShown() account for these.
    bool plain = composed_.empty() && !frame_.masked && !tangled && findUnruly(text_) == text_.npos &&
                 std::none_of(text_.begin(), text_.end(), unseen) &&
                 std::none_of(runs_.begin(), runs_.end(), [this](const Run& run) { return placeholder(run); });
    if (plain) return text_;

    shown_.clear();
    if (frame_.masked) {
        for (size_t byte = 0; byte < text_.size(); utf::next(text_, byte)) shown_ += maskSign;
    } else {
        shown_ = text_;
        std::replace_if(shown_.begin(), shown_.end(), unseen, ' ');
        if (tangled) longtext::untangle(shown_);
        int start = 0;
        for (const Run& run : runs_) {
            if (placeholder(run))
                for (size_t at = shown_.find(fullSpace, start); at < size_t(run.end); at = shown_.find(fullSpace, at))
                    shown_.replace(at, fullSpace.size(), objectSign);
            start = run.end;
        }
        // A full space is not unruly itself, so the search can go on from the same place.
        for (size_t at = 0; (at = findUnruly(shown_, at)) != shown_.npos;)
            shown_.replace(at, fullSpace.size(), fullSpace);
    }
    if (!composed_.empty()) {
        int at = composedAt_;
        // Each character before the place has become one sign of three bytes, so the bytes that
        // begin a character are counted: behind two letters of two bytes each, 4 becomes 6.
        if (frame_.masked)
            at = int(maskSign.size() *
                     std::count_if(text_.begin(), text_.begin() + at, [](char c) { return (c & 0xC0) != 0x80; }));
        shown_.insert(at, composed_);
    }
    return shown_;
}

int Paragraph::toShown(int at) const {
    int shown = at;
    if (frame_.masked) {
        shown = 0;
        for (size_t byte = 0; byte < size_t(at); utf::next(text_, byte)) shown += int(maskSign.size());
    }
    // The place of the composed text itself counts as behind it: with 4 bytes composed at 10, 9
    // stays 9 and 10 becomes 14.
    return !composed_.empty() && at >= composedAt_ ? shown + int(composed_.size()) : shown;
}

int Paragraph::fromShown(int shown) const {
    if (!composed_.empty()) {
        // All places within the composed text lead back to where it stands. With 4 bytes composed
        // at 10, 12 gives 10 and 15 gives 11.
        int start = toShown(composedAt_) - int(composed_.size());
        if (shown > start) shown = std::max(start, shown - int(composed_.size()));
    }
    if (!frame_.masked) return std::min(shown, size());
    size_t byte = 0;
    for (; shown > 0 && byte < text_.size(); shown -= int(maskSign.size())) utf::next(text_, byte);
    return int(byte);
}

// The layout must have its text already, for the pieces at the end are measured on it. Attributes
// are gathered first and handed over in order of their start.
void Paragraph::setAttributes() {
    std::vector<PangoAttribute*> attributes;
    auto add = [&](PangoAttribute* attribute, int from, int to) {
        attribute->start_index = from;
        attribute->end_index = to;
        attributes.push_back(attribute);
    };
    // Pango shapes what lies between two changes on its own, so each is told only where something changes.
    auto addWhere = [&](auto valueOf, auto usual, auto attributeOf) {
        // Neighbouring runs of equal value share one attribute, and the usual value gets none. For
        // fonts that is the first style's, which layOut() sets for the whole layout.
        for (size_t run = 0, last; run < runs_.size(); run = last) {
            const auto value = valueOf(*runs_[run].style);
            for (last = run + 1; last < runs_.size() && valueOf(*runs_[last].style) == value;) ++last;
            if (value == usual) continue;
            add(attributeOf(value), toShown(run > 0 ? runs_[run - 1].end : 0), toShown(runs_[last - 1].end));
        }
    };
    addWhere([](const TextStyle& style) { return &style.font; }, &first().font,
             [](const TextFont* font) { return pango_attr_font_desc_new(font->description); });
    addWhere([](const TextStyle& style) { return *style.format.color; }, *first().format.color, foreground);
    addWhere([](const TextStyle& style) { return *style.format.underline; }, false,
             [](bool) { return pango_attr_underline_new(PANGO_UNDERLINE_SINGLE); });
    addWhere([](const TextStyle& style) { return *style.format.kerning; }, true,
             [](bool) { return pango_attr_font_features_new("kern=0"); });
    addWhere([](const TextStyle& style) { return *style.format.letterSpacing; }, 0., letterSpacing);
    int start = 0;
    for (const Run& run : runs_) {
        if (placeholder(run) && !frame_.masked) {
            // Each inline object is a box of its own: its width is not left to letter spacing.
            double width = std::max(0., run.style->font.fullWidth() + *run.style->format.letterSpacing);
            PangoRectangle box{0, 0, int(std::lround(width * PANGO_SCALE)), 0};
            for (size_t at = text_.find(fullSpace, start); at < size_t(run.end); at = text_.find(fullSpace, at + 3)) {
                int from = toShown(int(at)), to = from + int(objectSign.size());
                // This has to win over the letter spacing of the run, which may start at the same
                // byte. It does because it is added later and the sort below is stable.
                add(pango_attr_letter_spacing_new(0), from, to);
                add(pango_attr_shape_new(&box, &box), from, to);
            }
        }
        start = run.end;
    }
    if (!composed_.empty()) {
        int to = toShown(composedAt_);
        add(pango_attr_underline_new(PANGO_UNDERLINE_SINGLE), to - int(composed_.size()), to);
    }
    // A piece ends where something changes: here that fonts may stand in for others, which they may in any case.
    const std::string_view text = pango_layout_get_text(layout_);
    // Every second piece gets the attribute, which makes a change at both of its ends. In 1500
    // letters of one byte without a blank, it covers 512 to 1024.
    for (size_t from = longtext::pieceEnd(text, 0); from < text.size();) {
        const size_t to = longtext::pieceEnd(text, from);
        add(pango_attr_fallback_new(true), int(from), int(to));
        from = longtext::pieceEnd(text, to);
    }
    // The layout is used again for new text, so the attributes it had before must be taken away.
    if (attributes.empty()) return pango_layout_set_attributes(layout_, nullptr);
    // In order each is put at the list's end.
    std::stable_sort(attributes.begin(), attributes.end(), [](const PangoAttribute* one, const PangoAttribute* other) {
        return one->start_index < other->start_index;
    });
    PangoAttrList* list = pango_attr_list_new();
    // The list owns the attributes from here on, and the layout holds its own reference to the
    // list, so ours is given back below.
    for (PangoAttribute* attribute : attributes) pango_attr_list_insert(list, attribute);
    pango_layout_set_attributes(layout_, list);
    pango_attr_list_unref(list);
}

void Paragraph::layOut(const TextFrame& frame) {
    if (laidOut(frame)) return;
    // shown(), toShown() and fromShown() ask this frame whether the text is masked, so it is set
    // before they are called.
    frame_ = frame;
    dirty_ = false;
    picture_.scaleX = 0;
    const std::string& text = shown();
    if (text.empty()) return measureEmpty();
    if (!layout_) {
        layout_ = pango_layout_new(textContext());
        pango_layout_set_auto_dir(layout_, false);
    }
    pango_layout_set_wrap(layout_, frame.wholeWords ? PANGO_WRAP_WORD : PANGO_WRAP_WORD_CHAR);
    const TextFormat& format = first().format;
    pango_layout_set_font_description(layout_, first().font.description);
    pango_layout_set_text(layout_, text.data(), int(text.size()));
    setAttributes();
    // -1 means no wrapping. The limits keep the product within an int: a width of 200 with margins
    // of 10 and 20 gives 170 * 1024, and a million pixels still fit.
    int wrap = -1;
    if (frame.wrapWidth)
        wrap = int(std::clamp(*frame.wrapWidth - *format.leftMargin - *format.rightMargin, 1., 1e6) * PANGO_SCALE);
    pango_layout_set_width(layout_, wrap);
    pango_layout_set_indent(layout_, int(std::clamp(*format.indent, -1e5, 1e5) * PANGO_SCALE));
    measureLines();
}

// Every text that ends with a break has an empty line behind it, which needs no layout.
void Paragraph::measureEmpty() {
    // Pieces point into the layout, so they go with it. Without them x() gives the line's width,
    // here 0, and at() gives 0 when there is no layout.
    pieces_.clear();
    g_clear_object(&layout_);
    const TextStyle& style = first();
    lines_ = {{0, 0, 0, style.font.ascent, style.font.height, 0}};
    height_ = style.font.height + *style.format.leading;
    width_ = std::max(0., *style.format.indent) + *style.format.leftMargin + *style.format.rightMargin;
}

void Paragraph::measureLines() {
    lines_.clear();
    pieces_.clear();
    width_ = height_ = 0;
    const TextFormat& format = first().format;
    for (GSList* item = pango_layout_get_lines_readonly(layout_); item; item = item->next) {
        auto* shape = static_cast<PangoLayoutLine*>(item->data);
        // The end is that of the text until the next line is found and corrects it. `top` is the
        // height of all lines before.
        Line line{fromShown(shape->start_index), size(), height_, 0, 0, 0};
        if (!lines_.empty()) lines_.back().end = line.start;
        double width = 0;  // outside formats can make it larger than any whole number
        for (GSList* item = shape->runs; item; item = item->next) {
            auto* run = static_cast<PangoGlyphItem*>(item->data);
            // The pointer belongs to the layout and is good only while its lines are. The place is
            // in Pango's units from the line's left.
            pieces_.push_back({run, int(lines_.size()), width, 0});
            width += pango_glyph_string_get_width(run->glyphs);
        }
        line.width = width / PANGO_SCALE;

        double below = 0;
        auto add = [&](const TextStyle& style) {
            // What is above and what is below the baseline are measured apart: an ascent of 10 in
            // a height of 12 beside 8 in 14 makes a line of 10 + 6 = 16.
            line.ascent = std::max(line.ascent, style.font.ascent);
            below = std::max(below, style.font.height - style.font.ascent);
        };
        if (runs_.size() <= 1)
            add(first());
        else
            eachStyle(line.start, fromShown(shape->start_index + shape->length), add);
        // A line filled by composed text alone has no text of its own, so the style at its start
        // gives the height.
        if (line.ascent == 0) add(*styleAt(line.start));
        line.height = line.ascent + below;
        height_ += line.height + *format.leading;
        width_ = std::max(width_, line.width + (lines_.empty() ? *format.indent : 0.));
        lines_.push_back(line);
    }
    width_ += *format.leftMargin + *format.rightMargin;

    // In the order of the text, which is not everywhere that of the screen.
    std::stable_sort(pieces_.begin(), pieces_.end(),
                     [](const Piece& one, const Piece& other) { return one.start() < other.start(); });
    // Since the pieces are in order now, each count goes on from the one before, and the text is
    // walked through only once. x() relies on the same order for its search.
    const char *text = pango_layout_get_text(layout_), *counted = text;
    long characters = 0;
    for (Piece& piece : pieces_) {
        characters += g_utf8_pointer_to_offset(counted, text + piece.start());
        counted = text + piece.start();
        piece.charactersBefore = characters;
    }
}

double Paragraph::left(const Line& line, double inner) const {
    const TextFormat& format = first().format;
    double start = *format.leftMargin + (line.top == 0 ? *format.indent : 0);
    // A line that is wider than the room has no free space and begins at the left. With 200
    // inside, margins of 10 and a line of 100, 80 are free, and a centered line begins at 50.
    double free = std::max(0., inner - *format.rightMargin - start - line.width);
    if (*format.align == Align::center) return start + std::floor(free / 2);
    return *format.align == Align::right ? start + free : start;
}

int Paragraph::lineAt(int at) const {
    // A place where a line wraps belongs to the line that begins there.
    auto after = std::upper_bound(lines_.begin(), lines_.end(), at,
                                  [](int position, const Line& line) { return position < line.start; });
    return std::max(0, int(after - lines_.begin()) - 1);
}

// The place of a character's edge in its line. Pango would count all characters before it each time.
double Paragraph::x(const Line& line, int shown, bool trailing) const {
    auto after = std::upper_bound(pieces_.begin(), pieces_.end(), shown,
                                  [](int position, const Piece& piece) { return position < piece.start(); });
    if (after == pieces_.begin()) return line.width;
    const Piece& piece = *(after - 1);
    const PangoItem& part = *piece.run->item;
    // The line's index comes from its address, so it must be an element of `lines_` and no copy.
    // Where the line has no glyph for the place, such as at the end of the text, its width is the
    // answer.
    if (piece.line != int(&line - lines_.data()) || shown >= part.offset + part.length) return line.width;

    // A character made of several has one place.
    int count = 0, within = 0;
    const PangoLogAttr* attributes = pango_layout_get_log_attrs_readonly(layout_, &count);
    const char* start = pango_layout_get_text(layout_) + part.offset;
    const char *end = start + part.length, *at = start + (shown - part.offset);
    long number = piece.charactersBefore + g_utf8_pointer_to_offset(start, at);
    // For a letter with a separate accent, the trailing edge is asked of the accent and the
    // leading one of the letter. `number` counts from the start of the whole text, as the
    // attributes do.
    if (trailing)
        for (; g_utf8_next_char(at) < end && !attributes[number + 1].is_cursor_position; ++number)
            at = g_utf8_next_char(at);
    else
        for (; at > start && !attributes[number].is_cursor_position; --number) at = g_utf8_prev_char(at);
    pango_glyph_string_index_to_x(piece.run->glyphs, const_cast<char*>(start), part.length,
                                  const_cast<PangoAnalysis*>(&part.analysis), int(at - start), trailing, &within);
    return (piece.x + within) / PANGO_SCALE;
}

Rect Paragraph::box(int at, double inner) const {
    const Line& line = lines_[lineAt(at)];
    const TextFont& font = styleAt(at)->font;
    double from = x(line, toShown(at), false), to = x(line, toShown(at), true);
    // In writing to the left, a character's leading edge is its right one.
    if (to < from) std::swap(from, to);
    return {left(line, inner) + from, line.top + line.ascent - font.ascent, to - from, font.height};
}

double Paragraph::caretX(int at, double inner) const {
    const Line& line = lines_[lineAt(at)];
    return left(line, inner) + x(line, toShown(at), false);
}

double Paragraph::composedX(int into, double inner) const {
    const Line& line = lines_[lineAt(composedAt_)];
    // toShown() gives the place behind the composed text, so its size is taken off again: 6 bytes
    // composed at 10 give 16, and 2 bytes into them is 12.
    return left(line, inner) + x(line, toShown(composedAt_) - int(composed_.size()) + into, false);
}

int Paragraph::at(const Line& line, double x, double inner, bool gap) const {
    if (!layout_) return 0;
    int index = 0, trailing = 0;
    PangoLayoutLine* shape = pango_layout_get_line_readonly(layout_, int(&line - lines_.data()));
    pango_layout_line_x_to_index(shape, int(std::clamp(x - left(line, inner), -1e6, 1e6) * PANGO_SCALE), &index,
                                 &trailing);
    size_t position = size_t(fromShown(index));
    // `trailing` is not 0 in the far half of a character. Only a caller that wants the gap between
    // characters then gets the place behind it; others get the character itself.
    if (!gap || trailing == 0 || position >= text_.size()) return int(position);
    size_t next = position;
    utf::next(text_, next);
    // Behind the last character of a wrapped line the caret would be on the next one.
    bool wrapped = int(next) == line.end && &line != &lines_.back();
    return int(wrapped ? position : next);
}

}  // namespace stage
