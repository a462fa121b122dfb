#include "coe/RichTextField.h"

#include <cmath>

#include "coe/CoeConfig.h"
#include "coe/DefaultHtmlObjectFactory.h"

namespace coe {

namespace {

constexpr int standardCombo = 60, standardTextBox = 20;
constexpr double controlSize = 11;  // of the placeholders of drop-downs and text boxes

// How wide an ideographic space is, for all fields.
double widthOfSpace(double size) {
    static std::map<double, double> widths;
    auto [entry, isNew] = widths.try_emplace(size);
    if (isNew) {
        auto sample = make<TextField>();
        sample->setDefaultFormat({.font = CoeConfig::DEFAULT_FONT, .size = size});
        sample->setText("\u3000");
        entry->second = sample->textWidth();
    }
    return entry->second;
}

// Makes an ideographic space so wide, in a line of at least so large a font.
TextFormat placeholder(double width, double size) {
    double spacing = width - widthOfSpace(size);
    // Without any spacing it would be a blank like others, which may vanish at the end of a line.
    if (spacing == 0) spacing = 0.01;
    return {.font = CoeConfig::DEFAULT_FONT,
            .size = size,
            .bold = false,
            .italic = false,
            .underline = false,
            .letterSpacing = spacing};
}

class Busy {
public:
    explicit Busy(bool& flag) : flag_(flag) { flag_ = true; }
    ~Busy() { flag_ = false; }

private:
    bool& flag_;
};

}  // namespace

void RichTextField::onMade() {
    setTakesPointer(false);
    iTextField = make<TextField>();
    iTextField->setTakesPointer(false);
    iTextField->listen(Event::SCROLL, {this, &RichTextField::onScroll});
    add(iTextField);
    iFactories.push_back(make<DefaultHtmlObjectFactory>());
}

void RichTextField::setHeight(double height) {
    if (height == iTextField->height()) return;
    iTextField->setHeight(height);
    onScroll();
}

void RichTextField::setSelectable(bool on) {
    iTextField->setSelectable(on);
    iTextField->setTakesPointer(on);
}

// Text after a link or an inline object must not take over what makes those.
void RichTextField::setDefaultTextFormat(TextFormat format) {
    format.underline = format.underline.value_or(false);
    format.letterSpacing = format.letterSpacing.value_or(0);
    format.kerning = format.kerning.value_or(false);
    iTextField->setDefaultFormat(format);
}

void RichTextField::clear() {
    for (Line& line : iLines)
        for (Element& element : line) destroy(element);
    iLines.clear();
    Busy busy(iBusy);
    iTextField->setText("");
    iScrolled = 0;
}

void RichTextField::setText(std::string_view text) {
    clear();
    appendText(text);
}

void RichTextField::setHtmlText(std::string_view markup) {
    clear();
    if (!markup.empty()) appendHtmlText(markup);
}

void RichTextField::appendText(std::string_view text) {
    const int base = iTextField->length();
    iTextField->append(text);
    placeAgain(iTextField->lineOf(base));
}

void RichTextField::appendHtmlText(std::string_view markup) { appendParsedHtmlText(make<HtmlText>(markup)); }

void RichTextField::appendParsedHtmlText(const Ref<HtmlText>& parsed) {
    Busy busy(iBusy);
    const int base = iTextField->length();
    iTextField->append(parsed->iParsedText);
    // From the outer elements to those within them, whose formats win.
    const auto& elements = parsed->iElements;
    std::vector<std::optional<TextFormat>> around(elements.size());
    for (size_t i = elements.size(); i-- > 0;) around[i] = format(elements[i], base);
    iScrolled = iTextField->scrollY();
    placeAgain(iTextField->lineOf(base));
    for (size_t i = 0; i < elements.size(); ++i) addElements(parsed, elements[i], base, around[i]);
}

// Gives the format that was there before, where an element needs it.
std::optional<TextFormat> RichTextField::format(const HtmlText::Element& element, int base) {
    const int start = base + element.start, end = base + element.end + 1;
    auto apply = [&](const TextFormat& format) { iTextField->setFormat(format, start, end); };
    if (std::holds_alternative<HtmlText::Link>(element.info)) {
        apply(ALinkFormat);
    } else if (auto* image = std::get_if<HtmlText::Image>(&element.info)) {
        apply(placeholder(image->width ? image->width : standardImage, image->height ? image->height : standardImage));
    } else if (std::holds_alternative<std::monostate>(element.info)) {
        apply(element.textFormat);
    } else {
        TextFormat around = iTextField->formatAt(start);
        auto* combo = std::get_if<HtmlText::Combo>(&element.info);
        const int width = combo ? combo->width : std::get<HtmlText::TextBox>(element.info).width;
        apply(placeholder(width ? width : combo ? standardCombo : standardTextBox, controlSize));
        return around;
    }
    return {};
}

void RichTextField::addElements(const Ref<HtmlText>& parsed, const HtmlText::Element& source, int base,
                                const std::optional<TextFormat>& around) {
    Element element{LINK, base + source.start, base + source.end, parsed, &source};
    if (std::holds_alternative<HtmlText::Link>(source.info)) return addPieces(element, ALinkFormat.backgroundColor);
    if (std::holds_alternative<std::monostate>(source.info)) {
        element.type = BAR;
        if (source.textFormat.backgroundColor) addPieces(element, source.textFormat.backgroundColor);
        return;
    }
    element.type = std::holds_alternative<HtmlText::Image>(source.info)   ? IMAGE
                   : std::holds_alternative<HtmlText::Combo>(source.info) ? COMBO
                                                                          : TEXTFIELD;
    if (around) element.around = *around;
    addElement(std::move(element));
}

void RichTextField::addElement(Element element) {
    const int line = iTextField->lineOf(element.charStart);
    if (line >= static_cast<int>(iLines.size())) iLines.resize(line + 1);
    iLines[line].push_back(std::move(element));
    if (inView(line)) place(iLines[line].back());
}

// One for each line, without the line ends; with a background a bar of that colour too.
void RichTextField::addPieces(const Element& whole, std::optional<uint32_t> background) {
    const int last = iTextField->lineOf(whole.charEnd);
    for (int line = iTextField->lineOf(whole.charStart); line <= last; ++line) {
        Element piece = whole;
        piece.charStart = std::max(whole.charStart, iTextField->lineStart(line));
        piece.charEnd = std::min(whole.charEnd, iTextField->lineStart(line) + iTextField->lineLength(line) - 1);
        // Line ends have no box.
        while (piece.charStart < piece.charEnd && !iTextField->boxOf(piece.charStart)) ++piece.charStart;
        while (piece.charStart < piece.charEnd && !iTextField->boxOf(piece.charEnd)) --piece.charEnd;
        if (whole.type == LINK) addElement(piece);
        if (background.value_or(0) == 0) continue;
        piece.type = BAR;
        piece.bgColor = *background;
        addElement(piece);
    }
}

void RichTextField::deleteLines(int first, int count) {
    count = std::min(count, numLines() - first);
    if (first < 0 || count <= 0) return;
    Busy busy(iBusy);
    const int start = iTextField->lineStart(first);
    const int end = iTextField->lineStart(first + count);  // the end of the text after the last line
    const double height = textHeight();
    // What stands before in the same paragraph must not run on into what follows.
    const bool cuts = start > 0 && iTextField->boxOf(start - 1);
    iTextField->replace(start, end, cuts ? "\r" : "");

    const int lines = static_cast<int>(iLines.size());
    auto from = iLines.begin() + std::min(first, lines), to = iLines.begin() + std::min(first + count, lines);
    for (auto line = from; line != to; ++line)
        for (Element& element : *line) destroy(element);
    from = iLines.erase(from, to);

    // The rest moves up as it is: nothing in it has to be measured again.
    const int removed = end - start - cuts;
    const double up = height - textHeight();
    for (auto line = from; line != iLines.end(); ++line)
        for (Element& element : *line) {
            element.charStart -= removed;
            element.charEnd -= removed;
            element.box.y -= up;
        }
    iScrolled = iTextField->scrollY();
    placeLines(true);
}

}  // namespace coe
