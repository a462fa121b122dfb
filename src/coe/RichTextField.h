#pragma once
#include <cmath>

#include "coe/ComboBox.h"
#include "coe/IHtmlObjectFactory.h"

namespace coe {

// A text with what belongs to marked up text laid over it: places to tap on links, bars behind text with
// a background, pictures, drop-downs and small text boxes. Only what lies on lines in view is on the
// display. A long text costs no more to append to than a short one.
//
// A tap on a link goes no further, and is followed as everywhere (stage/text/Link.h).
//
// The width is to be set before the text.
class RichTextField : public Sprite {
public:
    TextField* textField() const { return iTextField.get(); }
    double width() const override { return iTextField->width(); }
    double height() const override { return iTextField->height(); }
    void setWidth(double width) override { iTextField->setWidth(width); }
    void setHeight(double height) override;

    // What links look like; without it they look like the text around them. For the markup to come.
    RichTextFormat ALinkFormat;
    // Kept for screens that set it: nothing hovers on a touch screen.
    RichTextFormat AHoverFormat;
    // The format of text to come.
    const TextFormat& defaultTextFormat() const { return iTextField->defaultFormat(); }
    void setDefaultTextFormat(TextFormat format);

    const std::string& text() const { return iTextField->text(); }
    void setText(std::string_view text);
    void setHtmlText(std::string_view markup);
    void appendText(std::string_view text);
    void appendHtmlText(std::string_view markup);
    void appendParsedHtmlText(const Ref<HtmlText>& parsed);
    // Lines as they are shown. There may be fewer.
    void deleteLines(int first, int count);

    bool autoSize() const { return iTextField->fitsText(); }
    void setAutoSize(bool on) { iTextField->setFitsText(on); }
    void setMultiline(bool on) { iTextField->setMultiline(on); }
    void setWordWrap(bool on) { iTextField->setWraps(on); }
    void setBorder(std::optional<uint32_t> color) { iTextField->setBorder(color); }
    // Also whether the text takes presses at all.
    void setSelectable(bool on);
    double textWidth() const { return iTextField->textWidth(); }
    double textHeight() const { return iTextField->textHeight(); }
    int numLines() const { return iTextField->lineCount(); }

    // What can be seen of the field when something larger scrolls all of it. Pictures elsewhere are told
    // that they are out of view, and rest.
    void setSeen(double top, double bottom);

    // Asked for pictures before all that were added earlier.
    void addObjectFactory(const Ref<IHtmlObjectFactory>& factory) { iFactories.push_back(factory); }

    // A link counts once for each line that it is on. The boxes are in the coordinates of `space`; there is
    // none for what has not been in view yet.
    int getLinkCount() const;
    int getImageCount() const;
    std::optional<std::string> getLinkHref(int index) const;
    std::optional<Rect> getLinkRectByOrder(int index, const DisplayObject* space) const;
    std::optional<Rect> getLinkRectByHref(const std::string& href, const DisplayObject* space) const;
    // Of what was given this id and is in view.
    std::optional<Rect> getObjectRect(const std::string& id, const DisplayObject* space) const;

protected:
    void onMade() override;

private:
    static constexpr int standardImage = 20;  // pixels, when a picture is given no size

    enum Type { LINK, IMAGE, BAR, COMBO, TEXTFIELD };
    struct Element {
        Type type;
        int charStart, charEnd;
        Ref<HtmlText> text;  // keeps the info
        const HtmlText::Element* source;
        uint32_t bgColor = 0;
        TextFormat around = {};  // the format of the text in which a drop-down or text box stands

        // In the text as it is while nothing is scrolled.
        bool measured = false;
        Rect box = {};
        Ref<DisplayObject> sprite = {};
        Ref<IHtmlObjectFactory> objectFactory = {};
        bool awake = false;  // a picture that knows that it is in view
    };
    using Line = std::vector<Element>;

    template <class Info>
    static const Info& infoOf(const Element& element) {
        return std::get<Info>(element.source->info);
    }
    void clear();
    std::optional<TextFormat> format(const HtmlText::Element& element, int start);
    void addElements(const Ref<HtmlText>& parsed, const HtmlText::Element& source, int base,
                     const std::optional<TextFormat>& around);
    void addElement(Element element);
    void addPieces(const Element& whole, std::optional<uint32_t> background);

    void onScroll();
    void placeLines(bool moved);
    void placeAgain(int line);
    bool inView(int line) const;
    bool measure(Element& element) const;
    bool makeSprite(Element& element);
    bool makeImage(Element& element);
    void makeCombo(Element& element);
    void makeTextBox(Element& element);
    void makeLink(Element& element);
    void place(Element& element);
    void takeOut(Element& element);
    void tellStatus(Element& element);
    void destroy(Element& element);
    void onLink(Event& event);

    template <class F>
    const Element* findElement(F matches) const;
    static std::optional<Rect> boxOf(const Element* element, const DisplayObject* space);

    Ref<TextField> iTextField;
    std::vector<Line> iLines;
    std::vector<Ref<IHtmlObjectFactory>> iFactories;
    std::vector<Ref<DisplayObject>> iLinkCache, iComboCache, iTextBoxCache;
    double iScrolled = 0;
    double iSeenTop = -HUGE_VAL, iSeenBottom = HUGE_VAL;
    bool iBusy = false;  // while the text is changed here, it scrolls without consequences
};

}  // namespace coe
