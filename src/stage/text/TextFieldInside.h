#pragma once
#include <algorithm>

#include "stage/loop/SystemTimer.h"
#include "stage/text/TextBody.h"
#include "stage/text/TextField.h"

namespace stage {

struct TextField::Inside {
    explicit Inside(TextField& owner) : field(owner) {}

    TextField& field;
    StyleRef style = TextStyle::standard();  // of text to come
    TextBody body{style};

    double width = 100, height = 100;
    bool fits = false, shrinks = false, multiline = false, wraps = false, editable = false, selectable = false,
         masked = false;
    std::optional<std::string> allowed;
    int maxLength = 0;
    std::optional<uint32_t> border, background;

    // The caret is the end of the selection that moves.
    int anchor = 0, caret = 0;
    bool typed = false;            // a person has changed the text since the field got the focus
    std::optional<double> column;  // where the caret wants to be when it moves up and down
    int composeCaret = 0;          // in bytes of the composed text
    Ref<SystemTimer> blinking;
    bool caretShown = false;

    int topLine = 0;
    double scrollX = 0;

    // Text or its layout has changed: by code, by a person.
    void changed();
    void frameChanged();
    bool focused() const;
    bool empty() const { return body.count() == 1 && body[0].size() == 0 && body[0].composed().empty(); }

    double ownWidth() { return fits && !wraps ? (empty() ? 0 : body.width()) + 2 * margin : width; }
    double ownHeight() { return fits ? textHeight() + 2 * margin : height; }
    double textHeight() { return empty() ? 0 : body.height() * body.scale(); }

    // From here on in the text's own pixels, which are body.scale() of the field's. This is the width in which lines
    // are aligned.
    double innerWidth() { return fits && !wraps ? body.width() : (width - 2 * margin) / body.scale(); }
    double innerHeight() {
        return body.isHalved() ? 2 * body.line(0).height : (ownHeight() - 2 * margin) / body.scale();
    }

    // Where the text begins, and where as it is scrolled.
    Point origin();
    Point shift() { return origin() - Point{scrollX, lineTop(topLine)}; }
    // From the top of the text.
    double lineTop(int line);
    int bottomLine();
    int topLineShowing(int line);
    double largestScrollX();
    bool scrollTo(int line, double x);
    void showCaret();

    // The caret's box in the unscrolled text, from its top left.
    Rect caretBox();
    // A point of the field as it is shown.
    struct Hit {
        int paragraph, line;  // the line within the paragraph
        Point point;          // in the paragraph
    };
    Hit hit(Point point);

    void paintText(Painter& painter, const Rect& seen);
    void paintParagraph(Painter& painter, int paragraph, const Rect& clip);
    void paintSelection(Painter& painter, int paragraph, const Rect& clip);

    // Editing; all of these count as done by a person.
    void replaceSelection(std::string_view text);
    void remove(int from, int to);
    void edited(int caretAt);
    void moveCaret(int to, bool selecting);
    void copy(bool cutting);
    int caretAbove(int lines);
    int beside(int position, int direction) const;
    int wordBeside(int position, int direction) const;
    char32_t characterAt(int position) const;
    std::string accepted(std::string_view text) const;
    int selectionStart() const { return std::min(anchor, caret); }
    int selectionEnd() const { return std::max(anchor, caret); }
};

}  // namespace stage
