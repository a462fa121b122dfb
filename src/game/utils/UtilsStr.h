#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "stage/base/Value.h"

namespace game {

// Small jobs on texts: paths, ids, placeholders, markup.
class UtilsStr {
public:
    // The definition's part of an instance id: what stands before "@".
    static std::string getIdFromRid(std::string_view rid);

    static std::string getFileFullName(std::string_view path);
    // In lower case; a query behind the path does not matter.
    static std::string getFileExt(std::string_view path);
    static std::string removeFileExt(std::string_view path);

    // Takes away blanks and line ends, but no tabs.
    static std::string trim(std::string_view text);
    static std::string trimLeft(std::string_view text);
    static std::string trimRight(std::string_view text);
    // What stands between the separators: one more than there are.
    static std::vector<std::string> split(std::string_view text, char separator);
    // The empty text starts and ends with nothing, not even itself.
    static bool startsWith(std::string_view text, std::string_view prefix);
    static bool endsWith(std::string_view text, std::string_view suffix);

    // Ten random digits.
    static std::string generateUID();
    // "512B", "1.5K", "1.00M": cut, not rounded, to so many decimals.
    static std::string getSizeName(int bytes, int decimals = 2);

    // Puts the arguments in the places of "{0}", "{1}", ...; a missing one is an Error. Without any
    // arguments the format stays as it is.
    static std::string formatStringWith(std::string_view format, const std::vector<stage::Value>& arguments);
    template <class... A>
    static std::string formatString(std::string_view format, const A&... arguments) {
        return formatStringWith(format, {stage::Value(arguments)...});
    }

    // Text from people or servers as markup that shows it.
    static std::string encodeHTML(std::string_view text);
    // The same for text that goes into an attribute, or into the value of a tag for parseUBB: it can end
    // neither of them, nor begin a tag of its own.
    static std::string encodeAttribute(std::string_view text);
    // Turns tags such as [b], [url=...] and [color=...] into the markup of text fields. Text that is
    // not to carry markup of its own goes through encodeHTML first.
    static std::string parseUBB(std::string text);
    // Markup of a text that people or servers wrote: it can have UBB tags, but no markup of its own.
    static std::string markupOf(std::string_view text) { return parseUBB(encodeHTML(text)); }
    // Markup in a colour such as "#FF9900".
    static std::string colored(std::string_view markup, std::string_view color);
    // Markup that says a command to the game when it is tapped, see stage/text/Link.h.
    static std::string linked(std::string_view markup, std::string_view command);

    // The sizes that [size=small], [size=normal] and [size=large] stand for.
    static inline int UBB_SMALL_FONT_SIZE = 12;
    static inline int UBB_NORMAL_FONT_SIZE = 14;
    static inline int UBB_LARGE_FONT_SIZE = 16;
};

}  // namespace game
