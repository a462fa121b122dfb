/*
 * Turns loosely written markup into a flat list of parts with their formats. readMarkup() mends
 * common slips with tolerated(), lets pugixml build a tree and has Reader walk it. Each level
 * hands its own copy of the format down, so that a tag's effect ends with the tag. If a step
 * fails, the text comes back whole, as one part without a format.
 */
#include "stage/text/Markup.h"

#include <algorithm>

#include <pugixml.hpp>

#include "stage/base/Numbers.h"
#include "stage/base/Utf.h"

namespace stage {

namespace {

// read() calls itself for each level, so this bounds the stack: 100 tags within each other are
// read, one more is refused.
constexpr int deepest = 100;

// What people write although it is no XML.
std::string tolerated(std::string_view markup) {
    static constexpr std::pair<std::string_view, std::string_view> replacements[] = {
        {"<br>", "<br/>"}, {"<BR>", "<br/>"}, {"&nbsp;", "\u00A0"}};
    std::string text;
    text.reserve(markup.size());
    while (!markup.empty()) {
        std::string_view from = markup.substr(0, 1), to = from;
        for (auto [loose, strict] : replacements)
            if (markup.starts_with(loose)) from = loose, to = strict;
        text += to;
        markup.remove_prefix(from.size());
    }
    return text;
}

class Reader {
public:
    std::vector<MarkupPart> parts;

    // False when it nests too deeply.
    bool read(const pugi::xml_node& node, const TextFormat& format, int depth = 0) {
        if (depth > deepest) return false;
        for (const pugi::xml_node& child : node) {
            if (child.type() == pugi::node_pcdata || child.type() == pugi::node_cdata) {
                add(child.value(), format);
                continue;
            }
            const std::string tag = utf::lower(child.name());
            if (tag == "br") {
                add("\n", format);
                continue;
            }
            // Only a note is made here, so that no line end comes before the first paragraph or
            // behind the last. "<p>a</p><p>b</p>" gives "a\nb", and several notes in a row still
            // make one line end.
            if (tag == "p" && !parts.empty()) lineDue_ = true;
            if (!read(child, formatOf(tag, child, format), depth + 1)) return false;
            if (tag == "p") lineDue_ = true;
        }
        return true;
    }

private:
    // The line end between paragraphs comes with what follows it.
    void add(std::string text, const TextFormat& format) {
        if (lineDue_) text.insert(0, "\n");
        lineDue_ = false;
        if (!parts.empty() && parts.back().format == format)
            parts.back().text += text;
        else
            parts.push_back({std::move(text), format});
    }

    static TextFormat formatOf(std::string_view tag, const pugi::xml_node& node, TextFormat format) {
        if (tag == "b") format.bold = true;
        if (tag == "i") format.italic = true;
        if (tag == "u") format.underline = true;
        if (tag != "font" && tag != "a" && tag != "p") return format;
        for (const pugi::xml_attribute& attribute : node.attributes()) {
            // Tag and attribute are compared together, so a "size" counts in a font tag but not in
            // a p tag.
            const std::string name = std::string(tag) + " " + utf::lower(attribute.name());
            const std::string_view value = attribute.value();
            if (name == "font face") format.font = value;
            if (name == "font size") format.size = double(leadingWhole(value));
            if (name == "font letterspacing") format.letterSpacing = double(leadingWhole(value));
            if (name == "font color" && value.starts_with('#'))
                format.color = uint32_t(leadingWhole(value.substr(1), 16) & 0xFFFFFF);
            if (name == "a href") format.url = value;
            if (name == "a target") format.target = value;
            if (name == "p align")
                format.align = value == "center" ? Align::center : value == "right" ? Align::right : Align::left;
        }
        return format;
    }

    bool lineDue_ = false;
};

}  // namespace

std::vector<MarkupPart> readMarkup(std::string_view markup) {
    pugi::xml_document document;
    // A fragment may have text and several tags at the top. Blank text is kept, too, or "<b>a</b>
    // <i>b</i>" would lose its space.
    constexpr unsigned options = pugi::parse_fragment | pugi::parse_cdata | pugi::parse_escapes | pugi::parse_ws_pcdata;
    const std::string text = tolerated(utf::shown(markup));
    Reader reader;
    // The library would drop a "<" at the end without a word.
    if (!text.empty() && !text.ends_with('<') &&
        document.load_buffer(text.data(), text.size(), options, pugi::encoding_utf8) && reader.read(document, {}))
        return std::move(reader.parts);
    // This takes the text as it was given, not the mended copy. Empty input ends here as well and
    // gives one empty part.
    return {{std::string(markup), {}}};
}

}  // namespace stage
