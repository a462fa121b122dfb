#pragma once
#include <string>
#include <variant>
#include <vector>

#include "coe/RichTextFormat.h"
#include "stage/base/Object.h"

namespace coe {

// A marked up text, parsed once, which any number of rich text fields can show any number of times. The
// markup is XML with the tags font, a, b, i, u, br, img, combo and textfield; of other tags the content
// is shown. What is not well formed is shown as written. Text from people and servers has to be escaped
// (UtilsStr::encodeHTML) before it becomes a part of it.
class HtmlText : public Object {
public:
    struct Link {
        std::string id, url, target;
    };
    struct Image {
        std::string id, src;
        int width = 0, height = 0;   // 0 when not given
        int halign = 0, valign = 0;  // 0 left or top, 1 centre, 2 right or bottom
        bool scale = false;
    };
    struct Combo {
        std::string id;
        std::vector<std::string> items;
        int selected = 0, width = 0;
    };
    struct TextBox {
        std::string id;
        int width = 0;
        std::string value;
    };
    struct Element {
        int start, end;  // the first and the last character
        RichTextFormat textFormat = {};
        std::variant<std::monostate, Link, Image, Combo, TextBox> info = {};
    };

    explicit HtmlText(std::string_view markup);

    // Each inline object has an ideographic space in here, over which it lies.
    std::string iParsedText;
    // In the order in which their tags close, so that each comes after those within it.
    std::vector<Element> iElements;
};

}  // namespace coe
