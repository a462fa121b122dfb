/*
 * Takes texts apart, fills in placeholders and builds escaped markup. Texts come in as views and
 * go out as new strings, so a result does not depend on the life of its source. Many of the cuts
 * rely on npos when a search finds nothing: substr() up to npos keeps the whole text, and npos + 1
 * wraps round to 0. The two encoders share one replacement pass, and linked() uses
 * encodeAttribute() for its command.
 */
#include "game/utils/UtilsStr.h"

#include <algorithm>

#include "stage/base/Numbers.h"
#include "stage/base/Utf.h"
#include "stage/loop/Clock.h"

namespace game {

using namespace stage;

namespace {
constexpr std::string_view blanks = " \n\r";
constexpr size_t none = std::string_view::npos;

// The position of a character in `characters` picks its replacement, so both lists must have the
// same order and length. One pass over the source means that the "&" of an inserted "&lt;" is not
// escaped again.
std::string replaced(std::string_view text, std::string_view characters,
                     std::initializer_list<std::string_view> replacements) {
    std::string result;
    result.reserve(text.size());
    for (char character : text) {
        size_t index = characters.find(character);
        if (index == none)
            result += character;
        else
            result += replacements.begin()[index];
    }
    return result;
}
}  // namespace

std::string UtilsStr::getIdFromRid(std::string_view rid) { return std::string(rid.substr(0, rid.find('@'))); }

std::string UtilsStr::getFileFullName(std::string_view path) {
    // Without a slash, npos + 1 is 0 and the whole path is the name.
    return std::string(path.substr(path.find_last_of("/\\") + 1));
}

std::string UtilsStr::getFileExt(std::string_view path) {
    // The query goes first, because a dot in it would otherwise be taken for the one before the
    // extension: "a.png?v=1.2" gives "png".
    path = path.substr(0, path.rfind('?'));
    size_t dot = path.rfind('.');
    return dot == none ? std::string() : utf::lower(path.substr(dot + 1));
}

std::string UtilsStr::removeFileExt(std::string_view path) { return std::string(path.substr(0, path.rfind('.'))); }

std::vector<std::string> UtilsStr::split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    size_t start = 0;
    for (size_t end; (end = text.find(separator, start)) != none; start = end + 1)
        parts.emplace_back(text.substr(start, end - start));
    // The rest behind the last separator is added even when empty: "a,,b," gives "a", "", "b" and
    // "", and an empty text gives one empty part.
    parts.emplace_back(text.substr(start));
    return parts;
}

std::string UtilsStr::trim(std::string_view text) { return trimLeft(trimRight(text)); }

std::string UtilsStr::trimLeft(std::string_view text) {
    // A text of nothing but blanks gives npos, which substr() would answer with an exception;
    // limited to the size, it gives an empty text.
    return std::string(text.substr(std::min(text.find_first_not_of(blanks), text.size())));
}

std::string UtilsStr::trimRight(std::string_view text) {
    return std::string(text.substr(0, text.find_last_not_of(blanks) + 1));
}

bool UtilsStr::startsWith(std::string_view text, std::string_view prefix) {
    return !text.empty() && text.starts_with(prefix);
}

bool UtilsStr::endsWith(std::string_view text, std::string_view suffix) {
    return !text.empty() && text.ends_with(suffix);
}

std::string UtilsStr::generateUID() {
    // Adding 100000 and cutting off the leading 1 keeps the zeros in front: 42 becomes 100042 and
    // then "00042".
    auto half = [] { return std::to_string(100000 + Chance::between(0, 99999)).substr(1); };
    std::string first = half();
    return first + half();
}

std::string UtilsStr::getSizeName(int bytes, int decimals) {
    if (bytes < 1024) return std::to_string(bytes) + "B";
    bool large = bytes >= 1024 * 1024;
    std::string size = numberText(bytes / (large ? 1024.0 * 1024 : 1024.0));
    size_t point = size.find('.');
    // Cuts the digits off as text and adds no zeros: 1600 bytes are 1.5625, which gives "1.56K"
    // with two decimals, while 1536 bytes stay "1.5K". Without decimals the point goes, too.
    if (point != none) size.resize(decimals > 0 ? std::min(size.size(), point + 1 + decimals) : point);
    return size + (large ? "M" : "K");
}

std::string UtilsStr::formatStringWith(std::string_view format, const std::vector<Value>& arguments) {
    if (arguments.empty()) return std::string(format);
    std::string result;
    size_t at = 0;
    while (at < format.size()) {
        size_t open = std::min(format.find('{', at), format.size());
        result += format.substr(at, open - at);
        at = open;
        size_t close = format.find_first_not_of("0123456789", open + 1);
        if (open == format.size()) break;
        // A brace without digits and a closing brace behind it is plain text. Only the brace
        // itself is copied before the search goes on, so "{a{0}" still finds its "{0}".
        if (close == none || close == open + 1 || format[close] != '}') {
            result += format[at++];
            continue;
        }
        std::string digits(format.substr(open + 1, close - open - 1));
        auto index = static_cast<size_t>(leadingWhole(digits));
        // "{01}" names no argument.
        if (std::to_string(index) != digits || index >= arguments.size() || arguments[index].isNothing())
            throw Error("argument missing " + digits);
        // Only the format is searched, so a "{1}" inside an argument is put in as it stands.
        result += arguments[index].str();
        at = close + 1;
    }
    return result;
}

std::string UtilsStr::encodeHTML(std::string_view text) {
    return replaced(text, "&<>'", {"&amp;", "&lt;", "&gt;", "&apos;"});
}

std::string UtilsStr::encodeAttribute(std::string_view text) {
    return replaced(text, "&<>'\"[]", {"&amp;", "&lt;", "&gt;", "&apos;", "&quot;", "&#91;", "&#93;"});
}

std::string UtilsStr::linked(std::string_view markup, std::string_view command) {
    // Only the command is escaped here. The markup goes in unchanged, so plain text has to pass
    // through encodeHTML before.
    return "<a href=\"event:" + encodeAttribute(command) + "\">" + std::string(markup) + "</a>";
}

std::string UtilsStr::colored(std::string_view markup, std::string_view color) {
    return "<font color=\"" + std::string(color) + "\">" + std::string(markup) + "</font>";
}

}  // namespace game
