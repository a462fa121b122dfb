#pragma once
#include <memory>

#include "stage/display/DisplayObject.h"
#include "stage/input/KeyEvent.h"
#include "stage/text/TextFormat.h"

namespace stage {

// Text on the stage, shown or edited. Positions count UTF-16 units from 0, lines from 0. CR LF, CR
// and LF each end a line and read back as one CR. There is an inner margin of 2 pixels. Boxes are in
// the field's coordinates as they are while nothing is scrolled.
//
// Long texts are laid out by paragraph and drawn as far as they show, so that a line costs the same
// to append to any text.
class TextField : public DisplayObject {
public:
    static constexpr double margin = 2;

    TextField();
    ~TextField() override;

    const std::string& text() const;
    void setText(std::string_view text);
    // Replaces all by text with font, a, b, i, u and br tags and entities; an unknown tag shows its
    // content, and what cannot be parsed is shown as written.
    void setMarkup(std::string_view markup);
    void append(std::string_view text);
    void replace(int from, int to, std::string_view text);
    int length() const;

    // The format of text to come. setFormat changes a range (all by default), formatAt reads a character.
    const TextFormat& defaultFormat() const;
    void setDefaultFormat(const TextFormat& format);
    void setFormat(const TextFormat& format, int from = 0, int to = -1);
    TextFormat formatAt(int position) const;
    TextFormat formatOf(int from, int to) const;

    // The field has a size of its own, which writing sets; fitting the text, it grows from its left
    // edge to the text's size, or with wrapping only downwards. A line that does not fit in the height
    // is not shown, the first one always is.
    double width() const override;
    double height() const override;
    void setWidth(double width) override;
    void setHeight(double height) override;
    bool fitsText() const;
    void setFitsText(bool fits);
    // Text that is too long for one that shrinks is written smaller, as far as it stays legible, and then in two lines.
    // Measures are those of the smaller text. What can be edited keeps its size.
    void setShrinks(bool shrinks);

    bool multiline() const;
    void setMultiline(bool multiline);
    bool wraps() const;
    void setWraps(bool wraps);
    bool editable() const;
    void setEditable(bool editable);
    bool selectable() const;  // at first nothing is; what is editable can be selected in any case
    void setSelectable(bool selectable);
    bool masked() const;
    void setMasked(bool masked);  // a password
    // Characters that can be typed: single ones and ranges ("0-9a-z"), "^" excludes what follows,
    // "\" escapes. Unset allows all. Text set by code is not checked.
    void setAllowed(std::optional<std::string> characters);
    int maxLength() const;
    void setMaxLength(int characters);  // 0 is no limit

    void setBorder(std::optional<uint32_t> color);
    void setBackground(std::optional<uint32_t> color);

    // Caret and selection; equal positions are a caret without selection.
    int selectionStart() const;
    int selectionEnd() const;
    int caret() const;
    void select(int from, int to);

    // Measures, laid out as the field stands. An empty text has no height, but one line.
    double textWidth() const;
    double textHeight() const;
    int lineCount() const;
    int lineOf(int position) const;  // -1 beyond the text
    int lineStart(int line) const;
    int lineLength(int line) const;  // its line end included
    // The box of a character; none for line ends and positions beyond the text.
    std::optional<Rect> boxOf(int position) const;
    // Where a press at this point of the shown text puts the caret.
    int positionAt(Point point) const;

    // Scrolling, by lines and by pixels. SCROLL follows every change of what is seen.
    int firstVisibleLine() const;
    int lastVisibleLine() const;
    void scrollToLine(int line);
    double scrollY() const;  // how far the first visible line is below the top of the text
    double scrollX() const;
    void setScrollX(double pixels);

    // Of Event::CHANGE: sent when a person changed the text, not for changes by code. A tap on a link
    // is followed (see Link.h) before the CLICK.

protected:
    Rect ownBounds() const override;
    void paintOwn(Painter& painter) override;

private:
    friend class Keyboard;
    friend class PointerInput;
    // What the keyboard does in an editable field.
    void key(const KeyEvent& event);
    void type(std::string_view text);
    void compose(std::string_view text, int caret);
    // Where the caret is seen, for the windows of input methods.
    Rect caretBox() const;
    // A word, or a run of signs or blanks, for a second press in the same place; all of a password.
    void selectWord(Point point);
    // The link under a point, for the pointer's tap.
    std::optional<std::string> linkAt(Point point) const;

    void listenForFocus();
    void focusChanged();
    void blink();

    struct Inside;
    std::unique_ptr<Inside> inside_;
};

}  // namespace stage
