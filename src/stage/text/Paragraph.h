#pragma once
#include <vector>

#include "stage/draw/KeptImage.h"
#include "stage/text/TextStyle.h"

namespace stage {

// What a text field asks of the layout of its paragraphs.
struct TextFrame {
    std::optional<double> wrapWidth;  // between the field's inner margins
    bool masked = false;
    bool wholeWords = false;  // or else they are broken where they are too long for a line
    friend bool operator==(const TextFrame&, const TextFrame&) = default;
};

// Text up to a line end, with its styles, its layout and its picture, each made when it is needed.
// Positions in here are bytes; boxes begin at the top left of the paragraph.
class Paragraph {
public:
    struct Line {
        int start, end;
        double top, ascent, height, width;
    };

    explicit Paragraph(StyleRef end) : end_(std::move(end)) {}
    ~Paragraph();
    Paragraph(const Paragraph&) = delete;

    const std::string& text() const { return text_; }
    int size() const { return int(text_.size()); }
    int units() const { return units_; }  // in UTF-16
    int byteAt(int unit) const;
    int unitAt(int byte) const;

    bool isPlain(std::string_view text, const StyleRef& style) const {
        return text_ == text && end_ == style && composed_.empty() &&
               (runs_.empty() || (runs_.size() == 1 && runs_[0].style == style));
    }

    // The text must be clean and without line ends.
    void replace(int from, int to, std::string_view text, const StyleRef& style);
    // Moves what follows a position into an empty paragraph; takes over all of another one.
    void split(int at, Paragraph& rest);
    void join(Paragraph& next);

    // A position's style; at the end that of the line end, which is also what an empty line is in.
    const StyleRef& styleAt(int at) const;
    void setEnd(const StyleRef& style);
    // Calls for each run in the range, and gives the run what is returned.
    template <class F>
    void restyle(int from, int to, F call);
    template <class F>
    void eachStyle(int from, int to, F call) const;

    // Text that an input method has not finished yet: shown underlined, but no part of the text.
    void compose(int at, std::string_view text);
    const std::string& composed() const { return composed_; }

    bool laidOut(const TextFrame& frame) const { return !dirty_ && frame == frame_; }
    void layOut(const TextFrame& frame);

    // What follows needs the layout. `inner` is the width in which lines are aligned.
    const std::vector<Line>& lines() const { return lines_; }
    double height() const { return height_; }  // with the leading below its last line
    double leading() const { return *first().format.leading; }
    double width() const { return width_; }  // with its margins
    double left(const Line& line, double inner) const;
    int lineAt(int at) const;
    Rect box(int at, double inner) const;
    double caretX(int at, double inner) const;
    // The caret within composed text, so many bytes into it.
    double composedX(int into, double inner) const;
    // The position nearest to a place on a line: that of the character there, or the gap between two.
    int at(const Line& line, double x, double inner, bool gap) const;

    // A picture of the paragraph at a scale, at least of the part asked for.
    struct Picture {
        KeptImage image;
        Rect covers;  // in the paragraph
        double scaleX = 0, scaleY = 0;
        double inner = 0;
    };
    const Picture& picture(const Rect& part, double scaleX, double scaleY, double inner);
    void dropPicture() { picture_ = {}; }

private:
    struct Run {
        int end;
        StyleRef style;
    };
    // What Pango drew at once, on one line.
    struct Piece {
        PangoGlyphItem* run;
        int line;
        double x;  // in Pango's units
        long charactersBefore;
        int start() const { return run->item->offset; }
    };
    // A character by its byte and its unit. Some are remembered, so that no long text has to be counted
    // from its start again.
    struct Mark {
        int byte, unit;
    };
    const TextStyle& first() const { return runs_.empty() ? *end_ : *runs_.front().style; }
    template <int Mark::*position>
    Mark markBefore(int at) const;
    size_t runAt(int at) const;
    size_t cut(int at);
    void tidy(size_t first, size_t last);
    void changed();
    bool placeholder(const Run& run) const { return *run.style->format.letterSpacing != 0; }
    const std::string& shown();
    int toShown(int at) const;
    int fromShown(int at) const;
    void setAttributes();
    void measureEmpty();
    void measureLines();
    double x(const Line& line, int shown, bool trailing) const;
    void render(const Picture& picture, Image& image);

    std::string text_, composed_;
    mutable std::vector<Mark> marks_;
    std::vector<Run> runs_;
    StyleRef end_;
    int units_ = 0, composedAt_ = 0;

    bool dirty_ = true;
    TextFrame frame_;
    PangoLayout* layout_ = nullptr;  // none for an empty text
    std::string shown_;
    std::vector<Line> lines_;
    std::vector<Piece> pieces_;  // in the order of the text
    double width_ = 0, height_ = 0;
    Picture picture_;
};

template <class F>
void Paragraph::eachStyle(int from, int to, F call) const {
    size_t run = runAt(from);
    int start = run > 0 ? runs_[run - 1].end : 0;
    for (; run < runs_.size() && start < to; start = runs_[run++].end) call(*runs_[run].style);
}

template <class F>
void Paragraph::restyle(int from, int to, F call) {
    bool alike = runs_.size() == 1 && from <= 0 && to >= size() && !placeholder(runs_[0]) && composed_.empty();
    size_t first = cut(from), last = cut(to);
    for (size_t i = first; i < last; ++i) {
        StyleRef style = call(runs_[i].style);
        alike = alike && style->sameShape(*runs_[i].style);
        runs_[i].style = std::move(style);
    }
    tidy(first, last);
    if (alike)
        picture_.scaleX = 0;  // only drawn anew
    else
        changed();
}

}  // namespace stage
