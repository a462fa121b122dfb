/*
 * Translates bracket tags into markup in one walk from left to right. Each round copies the text
 * before a tag to the result, looks the tag's name up in `pairs` and adds its markup; tags with an
 * address, colour or size get theirs built on the spot. Each tag is handled by itself, with no
 * stack of open ones. When built markup contains a "[", it goes back to the front of the text and
 * is read again, a limited number of times.
 */
#include <algorithm>
#include <optional>
#include <unordered_map>

#include "game/utils/UtilsStr.h"
#include "stage/base/Numbers.h"

namespace game {

namespace {
constexpr size_t none = std::string::npos;
// Each takes as long as the text, so that thousands in one another would hold the game up.
constexpr int mostTagsInValues = 100;

// The inside of one pair of brackets, split at the first "=". `value` is a view into the parsed
// text, so it must not be used after that text changes; it is unset without a "=" and empty when
// nothing follows it.
struct Tag {
    std::string name;  // in upper case
    std::optional<std::string_view> value;
    bool closing = false;

    explicit Tag(std::string_view text) {
        closing = text.starts_with('/');
        if (closing) text.remove_prefix(1);
        size_t equals = text.find('=');
        if (equals != none) value = text.substr(equals + 1);
        // Only a to z are changed, whatever the locale, so that "[b]" and "[B]" find the same
        // entry.
        for (char character : text.substr(0, equals))
            name += character >= 'a' && character <= 'z' ? static_cast<char>(character - 'a' + 'A') : character;
    }
};

struct Pair {
    std::string_view opening, closing;
};
// An empty opening belongs to a tag whose markup depends on its value or address, which parseUBB
// builds. The empty closing of IMG makes "[/img]" vanish, since its markup is complete by then.
const std::unordered_map<std::string_view, Pair> pairs = {
    {"URL", {"", "</a>"}},
    {"IMG", {"", ""}},
    {"B", {"<b>", "</b>"}},
    {"I", {"<i>", "</i>"}},
    {"U", {"<u>", "</u>"}},
    {"SUP", {"<sup>", "</sup>"}},
    {"SUB", {"<sub>", "</sub>"}},
    {"COLOR", {"", "</font>"}},
    {"SIZE", {"", "</font>"}},
    {"MOVE", {"<marquee scrollamount=\"3\">", "</marquee>"}},
    {"FLY", {"<marquee behavior=\"alternate\" scrollamount=\"3\">", "</marquee>"}},
};

// A quotation mark in a value must not end the attribute that it is put into.
std::string quoted(std::string_view value) {
    std::string result = "\"";
    for (char character : value) {
        if (character == '"')
            result += "&quot;";
        else
            result += character;
    }
    return result + "\"";
}

std::string fontSize(std::string_view value) {
    if (value == "normal") return std::to_string(UtilsStr::UBB_NORMAL_FONT_SIZE);
    if (value == "small") return std::to_string(UtilsStr::UBB_SMALL_FONT_SIZE);
    if (value == "large") return std::to_string(UtilsStr::UBB_LARGE_FONT_SIZE);
    // A signed size counts from the small one: with the default of 12, "+2" gives 14 and "-2"
    // gives 10. Other values pass through as they are.
    if (!value.starts_with('+') && !value.starts_with('-')) return std::string(value);
    int64_t by = stage::whole(stage::textNumber(value.substr(1)));
    return std::to_string(UtilsStr::UBB_SMALL_FONT_SIZE + (value[0] == '+' ? by : -by));
}
}  // namespace

std::string UtilsStr::parseUBB(std::string text) {
    std::string result;
    size_t at = 0;  // what lies before has been moved to the result
    int tagsInValues = 0;
    while (true) {
        size_t open = text.find('[', at);
        size_t close = open == none ? none : text.find(']', open);
        if (close == none) break;
        Tag tag(std::string_view(text).substr(open + 1, close - open - 1));
        size_t after = close + 1;
        auto known = pairs.find(tag.name);
        if (known == pairs.end()) {
            // An unknown tag is copied with its brackets, so "[1]" in ordinary text survives.
            result.append(text, at, after - at);
            at = after;
            continue;
        }

        std::string html(tag.closing ? known->second.closing : known->second.opening);
        if (!tag.closing && (tag.name == "IMG" || (tag.name == "URL" && !tag.value))) {
            size_t end = text.find('[', after);
            // The address would end at the next "["; without one, the loop stops before `at` has
            // moved, and the tag stays in the text as written.
            if (end == none) break;
            std::string address = quoted(std::string_view(text).substr(after, end - after));
            if (tag.name == "IMG") {
                html = "<img src=" + address + "/>";
                // The address of an image is skipped, while that of a link is left to be read as
                // its label: "[url]a.com[/url]" gives the address, then "a.com", then "</a>".
                after = end;
            } else {
                html = "<a href=" + address + " target=\"_blank\">";
            }
        } else if (!tag.closing && tag.name == "URL") {
            html = "<a href=" + quoted(*tag.value) + " target=\"_blank\">";
        } else if (!tag.closing && tag.name == "COLOR") {
            html = "<font color=" + quoted(tag.value.value_or("null")) + ">";
        } else if (!tag.closing && tag.name == "SIZE") {
            html = "<font size=" + quoted(fontSize(tag.value.value_or("null"))) + ">";
        }

        result.append(text, at, open - at);
        at = after;
        // Tags may come out of a value.
        if (html.find('[') != none && tagsInValues++ < mostTagsInValues) {
            // Everything before `after` is in the result or in `html` by now, so it can be
            // overwritten and reading starts again at 0. Past the limit the markup goes straight
            // to the result, which keeps the loop finite.
            text.replace(0, after, html);
            at = 0;
        } else {
            result += html;
        }
    }
    return result.append(text, at);
}

}  // namespace game
