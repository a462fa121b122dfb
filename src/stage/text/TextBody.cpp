/*
 * Holds a text as a list of paragraphs, at least one, and turns positions counted in UTF-16 units
 * into a paragraph and a byte within it. Edits cut, join and insert paragraphs; starts, tops, the
 * joined text, the width and the scale are worked out only when asked for. startsKnown_ and
 * topsKnown_ count the leading entries that are up to date, and changedFrom() lowers them after a
 * change. Layout runs from the top down and first settles, in fit(), how far the text must shrink
 * for its room.
 */
#include "stage/text/TextBody.h"

#include <algorithm>

#include "stage/base/Utf.h"

namespace stage {

namespace {

// Calls for each line of the text, and says whether a line end follows it.
template <class F>
void eachLine(std::string_view text, F call) {
    // There is a last line without an end even if it is empty: "a\r\nb\n" gives "a", "b" and "". A
    // "\r\n" counts as one line end.
    for (;;) {
        size_t end = text.find_first_of("\r\n");
        if (end == std::string_view::npos) return call(text, false);
        call(text.substr(0, end), true);
        text.remove_prefix(end + (text.substr(end, 2) == "\r\n" ? 2 : 1));
    }
}

}  // namespace

TextBody::TextBody(const StyleRef& standard) : standard_(standard) { all_.push_back(made(standard)); }

void TextBody::setStandard(const StyleRef& style) {
    standard_ = style;
    all_.back().paragraph->setEnd(style);
    changedFrom(count() - 1);
}

// Entries before the paragraph keep their starts and tops, but width and scale depend on all of
// them. The joined text is not dropped here; whoever changes characters must clear textKnown_ too.
void TextBody::changedFrom(int paragraph) {
    startsKnown_ = std::min(startsKnown_, paragraph);
    topsKnown_ = std::min(topsKnown_, paragraph);
    width_.reset();
    scale_.reset();
}

const std::string& TextBody::text() const {
    if (textKnown_) return text_;
    text_.clear();
    for (const Entry& entry : all_) {
        if (&entry != &all_.front()) text_ += '\r';
        text_ += entry.paragraph->text();
    }
    textKnown_ = true;
    return text_;
}

void TextBody::findStarts() const {
    for (; startsKnown_ < count(); ++startsKnown_) {
        const Entry* before = startsKnown_ > 0 ? &all_[startsKnown_ - 1] : nullptr;
        // The 1 stands for the line end: in "ab\rcde" the second paragraph starts at 3.
        all_[startsKnown_].start = before ? before->start + before->paragraph->units() + 1 : 0;
    }
}

int TextBody::length() const {
    findStarts();
    return all_.back().start + all_.back().paragraph->units();
}

TextBody::Place TextBody::placeOf(int position) const {
    findStarts();
    // Finds the first paragraph that starts after the position and takes the one before it. In
    // "ab\rcde", 2 is the end of the first paragraph and 3 the beginning of the second; a negative
    // position becomes the very beginning.
    auto after = std::upper_bound(all_.begin(), all_.end(), position,
                                  [](int at, const Entry& entry) { return at < entry.start; });
    int paragraph = std::max(0, int(after - all_.begin()) - 1);
    const Entry& entry = all_[paragraph];
    return {paragraph, entry.paragraph->byteAt(std::max(0, position - entry.start))};
}

int TextBody::positionOf(Place place) const {
    findStarts();
    const Entry& entry = all_[place.paragraph];
    return entry.start + entry.paragraph->unitAt(place.at);
}

bool TextBody::isPlain(std::string_view text, const StyleRef& style) const {
    int lines = 0;
    bool same = true;
    eachLine(text, [&](std::string_view line, bool) {
        // The count is checked first, so that no paragraph past the last is looked up when the
        // text has more lines.
        same = same && lines < count() && (*this)[lines].isPlain(line, style);
        ++lines;
    });
    return same && lines == count();
}

void TextBody::set(std::string_view text, const StyleRef& style) {
    all_.resize(1);
    changedFrom(0);
    textKnown_ = false;
    insert(0, 0, (*this)[0].size(), utf::shown(text), style);
}

void TextBody::replace(int from, int to, std::string_view text, const StyleRef& style) {
    Place start = placeOf(from), end = placeOf(std::max(from, to));
    textKnown_ = false;
    // Must come after both calls of placeOf(), which mark all starts as known; the other way
    // round, starts from before the edit would pass for current.
    changedFrom(start.paragraph);

    if (end.paragraph > start.paragraph) {
        // Removing from "a|b", "cd", "e|f" between the bars leaves "a" and "f", joined to "af" in
        // the first paragraph, and the other two entries go. If the range begins at a line's
        // start, the entries before the last one go instead, and insert() takes off what remains
        // up to end.at.
        int kept = end.paragraph;  // whole lines taken off leave what follows as it is
        if (start.at > 0) {
            Paragraph &first = (*this)[start.paragraph], &last = (*this)[end.paragraph];
            first.replace(start.at, first.size(), {}, style);
            last.replace(0, end.at, {}, style);
            first.join(last);
            end.at = start.at;
            ++kept;
        }
        all_.erase(all_.begin() + start.paragraph + (start.at > 0), all_.begin() + kept);
    }
    insert(start.paragraph, start.at, end.at, utf::shown(text), style);
}

// In place of some bytes of a paragraph, which new line ends cut in two.
void TextBody::insert(int paragraph, int from, int to, std::string_view text, const StyleRef& style) {
    // Putting "X\rY" in place of the "b" of "abcd" first moves "cd" into rest, then makes "aX",
    // fills a new paragraph with "Y" and joins rest to it: "aX", "Ycd". Without a line end nothing
    // is split and the bytes are replaced where they are.
    std::vector<Entry> added;
    Paragraph rest(style);
    eachLine(text, [&](std::string_view line, bool ends) {
        Paragraph& current = added.empty() ? (*this)[paragraph] : *added.back().paragraph;
        if (ends && added.empty()) {
            // Has to happen before the replacement, which would shift the byte that `to` refers
            // to.
            current.split(to, rest);
            current.setEnd(style);
        }
        current.replace(from, to, line, style);
        from = to = 0;
        if (ends) added.push_back(made(style));
    });
    if (!added.empty()) added.back().paragraph->join(rest);
    all_.insert(all_.begin() + paragraph + 1, std::make_move_iterator(added.begin()),
                std::make_move_iterator(added.end()));
    // The last paragraph may be a new one now, and its end carries the standard style rather than
    // that of the inserted text.
    all_.back().paragraph->setEnd(standard_);
}

void TextBody::setFormat(const TextFormat& format, int from, int to) {
    const TextFormat whole = format.ofParagraph();
    const bool wholeParagraphs = whole != TextFormat();
    // Neighbours mostly share a style, and then go on sharing one.
    StyleRef before, after;
    // Remembers the last style and its result, so that a row of runs with one style gets one new
    // style. Both functions made here share that memory, and making one clears it; the first must
    // be done before the second is made.
    auto changedBy = [&](const TextFormat& change) {
        before = after = nullptr;
        return [&, change](const StyleRef& style) -> StyleRef {
            if (style == before) return after;
            TextFormat full = style->format.with(change);
            before = style;
            after = full == style->format ? style : std::make_shared<TextStyle>(full);
            return after;
        };
    };
    Place start = placeOf(from), end = placeOf(to);
    for (int i = start.paragraph; i <= end.paragraph; ++i) {
        Paragraph& paragraph = (*this)[i];
        int first = i == start.paragraph ? start.at : 0, last = i == end.paragraph ? end.at : paragraph.size();
        // A range that ends just behind a line end does not reach into the next paragraph, so that
        // one keeps its alignment and the like.
        if (i > start.paragraph && i == end.paragraph && last == 0) break;
        auto change = changedBy(format);
        paragraph.restyle(first, last, change);
        // The line end lies within the range here, so it changes along with the characters.
        if (i < end.paragraph) paragraph.setEnd(change(paragraph.styleAt(paragraph.size())));
        if (!wholeParagraphs) continue;
        auto changeAll = changedBy(whole);
        paragraph.restyle(0, paragraph.size(), changeAll);
        // The end of the last paragraph is left out, as it belongs to setStandard().
        if (i + 1 < count()) paragraph.setEnd(changeAll(paragraph.styleAt(paragraph.size())));
    }
    changedFrom(start.paragraph);
}

const StyleRef& TextBody::styleAt(int position) const {
    Place place = placeOf(position);
    return (*this)[place.paragraph].styleAt(place.at);
}

StyleRef TextBody::styleBefore(int position) const {
    Place place = placeOf(position);
    // At the start of a line this falls through to the style of the line end before it, and at the
    // start of the text to that of the first character.
    if (place.at > 0) return (*this)[place.paragraph].styleAt(place.at - 1);
    if (place.paragraph == 0) return (*this)[0].styleAt(0);
    const Paragraph& before = (*this)[place.paragraph - 1];
    return before.styleAt(before.size());
}

void TextBody::eachStyle(int from, int to, const std::function<void(const TextStyle&)>& call) const {
    Place start = placeOf(from), end = placeOf(to);
    for (int i = start.paragraph; i <= end.paragraph; ++i) {
        const Paragraph& paragraph = (*this)[i];
        paragraph.eachStyle(i == start.paragraph ? start.at : 0, i == end.paragraph ? end.at : paragraph.size(), call);
        // Line ends within the range count as well, so an empty line also reports its style.
        if (i < end.paragraph) call(*paragraph.styleAt(paragraph.size()));
    }
}

void TextBody::compose(int position, std::string_view text) {
    Place place = placeOf(position);
    // Goes through all paragraphs because an earlier composition may be in another one, which is
    // emptied then. The joined text stays valid, since composed text is no part of it.
    for (int i = 0; i < count(); ++i) {
        Paragraph& paragraph = (*this)[i];
        if (i != place.paragraph && paragraph.composed().empty()) continue;
        paragraph.compose(i == place.paragraph ? place.at : 0, i == place.paragraph ? text : "");
        changedFrom(i);
    }
}

std::string TextBody::composed() const {
    for (const Entry& entry : all_)
        if (!entry.paragraph->composed().empty()) return entry.paragraph->composed();
    return {};
}

void TextBody::setFrame(const TextFrame& frame, std::optional<Room> room) {
    if (frame_ == frame && room_ == room) return;
    frame_ = frame;
    room_ = room;
    changedFrom(0);
}

double TextBody::scale() {
    if (!scale_) fit();
    return *scale_;
}

// True when fit() had to break a text that was not meant to wrap.
bool TextBody::isHalved() {
    if (!scale_) fit();
    return fitted_.wrapWidth && !frame_.wrapWidth;
}

void TextBody::fit() {
    constexpr double smallestSize = 9, smallestOfFigures = 7, step = .05;
    // Set before anything is measured: width() and height() lay out, and layOut() calls fit() for
    // as long as there is no scale.
    scale_ = 1;
    fitted_ = frame_;
    if (!room_) return;
    const bool onlyFigures = std::ranges::none_of(text(), [](char c) { return c & 0x80; });
    const double size = *all_[0].paragraph->styleAt(0)->format.size;
    // The smallest scale follows from the size of the first character: at size 12 it is 9 / 12 =
    // .75, or 7 / 12, about .58, if all bytes are ASCII. Text already at or below the limit is not
    // shrunk.
    const double smallest = std::min(1., (onlyFigures ? smallestOfFigures : smallestSize) / size);
    if (!frame_.wrapWidth) {
        if (width() <= room_->width) return;
        // Shrinking one line comes first: a width of 160 in a room of 100 gives .625, enough at
        // size 12 for ASCII but not for other text, which goes on to two lines.
        scale_ = room_->width / width();
        if (*scale_ >= smallest) return;
        fitted_.wholeWords = true;  // half a figure is another one
        // Starts from the scale at which two lines of the present height fill the room: 30 / (2 *
        // 20) = .75.
        scale_ = std::clamp(room_->height / (2 * height()), smallest, 1.);
    }
    // Text is measured unscaled, so either its width is multiplied by the scale or the room's
    // height divided by it. The share `tails` of the last line's height may stick out below.
    const auto fits = [this] {
        if (!frame_.wrapWidth) return lineCount() <= 2 && width() * *scale_ <= room_->width;
        return height() - tails * all_.back().paragraph->lines().back().height <= room_->height / *scale_;
    };
    // Goes down in steps until the text fits, and settles for the smallest scale even if it does
    // not. A room of 200 at .8 wraps at 250.
    for (;; scale_ = std::max(smallest, *scale_ - step)) {
        // More goes into each line of smaller letters.
        fitted_.wrapWidth = frame_.wrapWidth.value_or(room_->width) / *scale_;
        // The new wrapping width makes the earlier layout and width worthless; the scale being
        // tried must stay.
        topsKnown_ = 0;
        width_.reset();
        if (*scale_ <= smallest || fits()) return;
    }
}

void TextBody::layOut(int upTo) {
    if (!scale_) fit();
    // Goes in order, because each top and line number is added up from the paragraph before, which
    // must be laid out already.
    for (; topsKnown_ <= upTo; ++topsKnown_) {
        Entry& entry = all_[topsKnown_];
        const Entry* before = topsKnown_ > 0 ? &all_[topsKnown_ - 1] : nullptr;
        entry.top = before ? before->top + before->paragraph->height() : 0;
        entry.line = before ? before->line + int(before->paragraph->lines().size()) : 0;
        entry.paragraph->layOut(fitted_);
    }
}

int TextBody::lineCount() {
    layOut(count() - 1);
    return all_.back().line + int(all_.back().paragraph->lines().size());
}

double TextBody::width() {
    // A width is only good while every paragraph is laid out.
    if (!width_ || topsKnown_ < count()) {
        layOut(count() - 1);
        width_ = 0;
        for (const Entry& entry : all_) width_ = std::max(*width_, entry.paragraph->width());
    }
    return *width_;
}

double TextBody::height() {
    layOut(count() - 1);
    const Paragraph& last = *all_.back().paragraph;
    return all_.back().top + last.height() - last.leading();
}

double TextBody::top(int paragraph) {
    layOut(paragraph);
    return all_[paragraph].top;
}

int TextBody::firstLine(int paragraph) {
    layOut(paragraph);
    return all_[paragraph].line;
}

int TextBody::paragraphOfLine(int line) {
    while (topsKnown_ < count() && (topsKnown_ == 0 || all_[topsKnown_ - 1].line <= line)) layOut(topsKnown_);
    // Only paragraphs up to the first that begins beyond the line have been laid out, so the
    // search stops there. A line past the end gives the last paragraph.
    auto after = std::upper_bound(all_.begin(), all_.begin() + topsKnown_, line,
                                  [](int wanted, const Entry& entry) { return wanted < entry.line; });
    return std::max(0, int(after - all_.begin()) - 1);
}

int TextBody::paragraphAtHeight(double y) {
    while (topsKnown_ < count() && (topsKnown_ == 0 || all_[topsKnown_ - 1].top <= y)) layOut(topsKnown_);
    // The leading below a paragraph counts as part of it; heights above the text give the first
    // paragraph and those below it the last.
    auto after = std::upper_bound(all_.begin(), all_.begin() + topsKnown_, y,
                                  [](double wanted, const Entry& entry) { return wanted < entry.top; });
    return std::max(0, int(after - all_.begin()) - 1);
}

const Paragraph::Line& TextBody::line(int line) {
    int paragraph = paragraphOfLine(line);
    const auto& lines = (*this)[paragraph].lines();
    // Numbers before the first or after the last line give the nearest one. The reference points
    // into the paragraph's own list, so it should not be kept across a new layout.
    return lines[std::clamp(line - all_[paragraph].line, 0, int(lines.size()) - 1)];
}

}  // namespace stage
