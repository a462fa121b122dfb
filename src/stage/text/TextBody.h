#pragma once
#include <functional>

#include "stage/text/Paragraph.h"

namespace stage {

// The paragraphs of a text field. Positions count UTF-16 units over the whole text, where each line
// end is one. Where a paragraph lies is worked out from those before it when it is asked for, and
// forgotten from the first change on.
class TextBody {
public:
    struct Place {
        int paragraph, at;
    };

    // The standard style is that of an empty last line.
    explicit TextBody(const StyleRef& standard);
    void setStandard(const StyleRef& style);

    const std::string& text() const;
    int length() const;
    // Outside text is cleaned and its line ends are made one kind.
    void set(std::string_view text, const StyleRef& style);
    void replace(int from, int to, std::string_view text, const StyleRef& style);
    // Whether the text is exactly this, all in one style.
    bool isPlain(std::string_view text, const StyleRef& style) const;

    void setFormat(const TextFormat& format, int from, int to);
    const StyleRef& styleAt(int position) const;
    // That of the character before a position, which what is typed there takes over.
    StyleRef styleBefore(int position) const;
    void eachStyle(int from, int to, const std::function<void(const TextStyle&)>& call) const;

    int count() const { return int(all_.size()); }
    Paragraph& operator[](int paragraph) const { return *all_[paragraph].paragraph; }
    Place placeOf(int position) const;
    int positionOf(Place place) const;
    // Text that an input method has not finished yet; empty ends it.
    void compose(int position, std::string_view text);
    std::string composed() const;

    // So much of a line may reach beyond its field: the room for tails and leading.
    static constexpr double tails = 0.3;
    // What is too large for the room is laid out to be drawn smaller, at the scale. A line that would be too small to
    // read then is halved.
    struct Room {
        double width, height;
        friend bool operator==(const Room&, const Room&) = default;
    };
    void setFrame(const TextFrame& frame, std::optional<Room> room = {});
    double scale();
    bool isHalved();
    // These lay out as much as they need.
    int lineCount();
    double width();
    double height();
    double top(int paragraph);
    int firstLine(int paragraph);
    int paragraphOfLine(int line);
    int paragraphAtHeight(double y);
    const Paragraph::Line& line(int line);

private:
    struct Entry {
        std::unique_ptr<Paragraph> paragraph;
        int start = 0, line = 0;
        double top = 0;
    };
    Entry made(const StyleRef& style) const { return {std::make_unique<Paragraph>(style)}; }
    void insert(int paragraph, int from, int to, std::string_view text, const StyleRef& style);
    void changedFrom(int paragraph);
    void findStarts() const;
    void layOut(int upTo);
    void fit();

    mutable std::vector<Entry> all_;
    // So many paragraphs know their start, and their first line and top.
    mutable int startsKnown_ = 0;
    int topsKnown_ = 0;
    TextFrame frame_, fitted_;
    std::optional<Room> room_;
    std::optional<double> scale_;
    StyleRef standard_;
    std::optional<double> width_;
    mutable std::string text_;
    mutable bool textKnown_ = true;
};

}  // namespace stage
