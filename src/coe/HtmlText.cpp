/*
 * Turns markup into one plain string and a list of character ranges that say how parts of it look
 * or which object lies there. The constructor tidies the text, turns line ends into br tags,
 * checks it with isStrict(), loads it with pugixml and lets a Parser walk the tree. Parser writes
 * straight into the HtmlText and counts the characters as it goes; the ranges are taken from that
 * count. When a step refuses the markup, the constructor drops the half-made result and keeps the
 * tidied text without ranges.
 */
#include "coe/HtmlText.h"

#include <algorithm>
#include <cstring>
#include <pugixml.hpp>

#include "stage/base/Numbers.h"
#include "stage/base/Utf.h"

namespace coe {

namespace {

constexpr std::string_view placeholder = "\u3000";
constexpr int deepest = 100;
constexpr int largestObject = 4096;  // pixels; markup comes from outside

// Behind the comment or the section of plain text that begins at a position; the position itself when none
// does.
size_t afterSection(std::string_view text, size_t at) {
    // Both closing marks are three characters long, hence the 3 below. A section that is never
    // closed reaches to the end of the text.
    for (auto [opening, closing] : {std::pair("<!--", "-->"), {"<![CDATA[", "]]>"}}) {
        if (!text.substr(at).starts_with(opening)) continue;
        const size_t end = text.find(closing, at + std::strlen(opening));
        return end == text.npos ? text.size() : end + 3;
    }
    return at;
}

// The reader lets some things pass that are no XML: a bare "&", and "<" within a tag or at the end.
bool isStrict(std::string_view text) {
    // Walks the text once, knowing only whether it is in a tag and in which quotes. "a > b"
    // passes, and so does a ">" in quotes; "1 < 2" fails because the tag it seems to open never
    // ends. "&#65;" and "&amp;" pass, "&nbsp;" does not.
    bool inTag = false;
    char quote = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        if (const size_t end = afterSection(text, i); !inTag && end > i) {
            // The loop's own step then lands on the first character behind the section.
            i = end - 1;
        } else if (c == '&') {
            const size_t end = text.find(';', i);
            if (end == text.npos) return false;
            const std::string_view name = text.substr(i + 1, end - i - 1);
            static constexpr std::string_view names[] = {"amp", "lt", "gt", "apos", "quot"};
            if (!name.starts_with('#') && std::ranges::find(names, name) == std::end(names)) return false;
        } else if (c == '<') {
            if (inTag) return false;
            inTag = true;
        } else if (inTag && quote) {
            if (c == quote) quote = 0;
        } else if (inTag) {
            if (c == '"' || c == '\'') quote = c;
            if (c == '>') inTag = false;
        }
    }
    return !inTag;
}

// Line ends as tags. In comments and sections they stay what they are.
std::string withBreaks(std::string_view plain) {
    std::string text;
    for (size_t i = 0; i < plain.size();) {
        const size_t end = afterSection(plain, i);
        if (end == i) {
            // The br written here comes back as a line end in readTag().
            plain[i] == '\n' ? text += "<br/>" : text += plain[i];
            ++i;
        } else {
            text += plain.substr(i, end - i);
            i = end;
        }
    }
    return text;
}

// A missing attribute has the empty string as its value, so flag() gives false for it. pixels()
// holds sizes in range: 9000 becomes 4096 and -5 becomes 0.
int number(const pugi::xml_attribute& attribute) { return whole(textNumber(attribute.value())); }
int pixels(const pugi::xml_attribute& attribute) { return std::clamp(number(attribute), 0, largestObject); }
bool flag(const pugi::xml_attribute& attribute) { return std::string_view(attribute.value()) == "true"; }

// "#RRGGBB"
uint32_t color(const pugi::xml_attribute& attribute) {
    std::string_view value = attribute.value();
    // Drops the first character, whatever it is; taking one from an empty view would be undefined.
    // The mask then keeps the lowest 24 bits.
    if (!value.empty()) value.remove_prefix(1);
    return static_cast<uint32_t>(leadingWhole(value, 16) & 0xFFFFFF);
}

// There is one part more than there are bars: "a||b" gives "a", "" and "b", and an empty text
// gives one empty part.
std::vector<std::string> split(std::string_view text) {
    std::vector<std::string> parts;
    for (size_t end; (end = text.find('|')) != text.npos; text.remove_prefix(end + 1))
        parts.emplace_back(text.substr(0, end));
    parts.emplace_back(text);
    return parts;
}

class Parser {
public:
    explicit Parser(HtmlText& text) : text_(text) {}

    // False when it nests too deeply.
    bool read(const pugi::xml_node& node, int depth = 0) {
        // read() and readRun() call each other once per level, so this bounds the stack. The
        // document itself has depth 0: a hundred tags within one another pass, one more fails the
        // whole text.
        if (depth > deepest) return false;
        for (const pugi::xml_node& child : node) {
            if (child.type() == pugi::node_pcdata || child.type() == pugi::node_cdata)
                add(child.value());
            else if (child.type() == pugi::node_element && !readTag(child, depth))
                return false;
        }
        return true;
    }

private:
    void add(std::string text) {
        // Escapes such as "&#13;" can bring carriage returns back after the constructor has
        // removed them. Below, length_ grows by characters while the string grows by bytes, so the
        // two must not be mixed.
        std::erase(text, '\r');
        text_.iParsedText += text;
        length_ += static_cast<int>(utf::length(text));
    }

    bool readTag(const pugi::xml_node& tag, int depth) {
        const std::string_view name = tag.name();
        // Whatever stands between the opening and the closing of these four tags is not read.
        if (name == "br") {
            add("\n");
        } else if (name == "img") {
            addObject(HtmlText::Image{tag.attribute("id").value(), tag.attribute("src").value(),
                                      pixels(tag.attribute("width")), pixels(tag.attribute("height")),
                                      number(tag.attribute("halign")), number(tag.attribute("valign")),
                                      flag(tag.attribute("scale"))});
        } else if (name == "combo") {
            addObject(HtmlText::Combo{tag.attribute("id").value(), split(tag.attribute("items").value()),
                                      number(tag.attribute("selected")), pixels(tag.attribute("width"))});
        } else if (name == "textfield") {
            addObject(HtmlText::TextBox{tag.attribute("id").value(), pixels(tag.attribute("width")),
                                        tag.attribute("value").value()});
        } else {
            return readRun(tag, name, depth);
        }
        return true;
    }

    template <class Info>
    void addObject(Info info) {
        // The range is taken before the placeholder is added, so that it covers just that
        // character: behind "ab" an object has 2 as start and end.
        text_.iElements.push_back({length_, length_, {}, std::move(info)});
        add(std::string(placeholder));
    }

    bool readRun(const pugi::xml_node& tag, std::string_view name, int depth) {
        // With "yz" in bold behind an "x", start is 1, the count is 3 after read(), and end
        // becomes 2. Without content the count stays at start, and no element is made.
        HtmlText::Element run{.start = length_};
        const int linksBefore = links_;
        bool known = true;
        if (name == "b")
            run.textFormat.bold = true;
        else if (name == "i")
            run.textFormat.italic = true;
        else if (name == "u")
            run.textFormat.underline = true;
        else if (name == "font")
            run.textFormat = fontOf(tag);
        else if (name == "a")
            run.info = HtmlText::Link{tag.attribute("id").value(), tag.attribute("href").value(),
                                      tag.attribute("target").value()};
        else
            known = false;

        if (!read(tag, depth + 1)) return false;
        run.end = length_ - 1;
        if (name == "a") {
            // Of links in one another only the innermost can be tapped.
            known = links_ == linksBefore;
            // An empty link is not counted, so it does not take the tap from the link around it. A
            // link with content raises the count before the outer one compares it, and the outer
            // one is dropped.
            links_ += length_ > run.start;
        }
        if (known && length_ > run.start) text_.iElements.push_back(std::move(run));
        return true;
    }

    static RichTextFormat fontOf(const pugi::xml_node& tag) {
        // Attributes with other names are passed over, and what is not given keeps the default of
        // RichTextFormat.
        RichTextFormat format;
        for (const pugi::xml_attribute& attribute : tag.attributes()) {
            const std::string_view name = attribute.name();
            if (name == "size") format.size = number(attribute);
            if (name == "color") format.color = color(attribute);
            if (name == "italic") format.italic = flag(attribute);
            if (name == "underline") format.underline = flag(attribute);
            if (name == "face") format.font = attribute.value();
            if (name == "backgroundColor") format.backgroundColor = color(attribute);
        }
        return format;
    }

    HtmlText& text_;
    // length_ is also the index of the next character to be added.
    int length_ = 0, links_ = 0;
};

}  // namespace

HtmlText::HtmlText(std::string_view markup) {
    const std::string plain = [&] {
        std::string text = utf::shown(markup);
        std::erase(text, '\r');
        return text;
    }();
    const std::string text = withBreaks(plain);

    pugi::xml_document document;
    // Text may stand outside a root element, and blanks between two tags are kept, since they are
    // part of what is shown.
    constexpr unsigned options = pugi::parse_fragment | pugi::parse_cdata | pugi::parse_escapes | pugi::parse_ws_pcdata;
    if (text.empty()) return;
    if (isStrict(text) && document.load_buffer(text.data(), text.size(), options, pugi::encoding_utf8) &&
        Parser(*this).read(document))
        return;
    // This takes plain and not text, or the added br tags would show. Parser may have filled both
    // fields before it gave up, so both are set anew.
    iParsedText = plain;
    iElements.clear();
}

}  // namespace coe
