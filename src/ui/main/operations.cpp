/*
 * Builds numbered links from a list of operations, fits them into a given height, and finds the
 * record again from the index that a link carries.
 */
#include "ui/main/operations.h"

#include <charconv>

#include "coe/AutoFitButton.h"
#include "game/utils/UtilsStr.h"

namespace ui {

using game::UtilsStr;

std::string numberedLink(int number, const std::string& command, const std::string& label) {
    return std::to_string(number) + ". " + UtilsStr::linked(UtilsStr::encodeHTML(label), command) + "<br/>";
}

std::string operationLinks(const Value& operations, int firstNumber) {
    std::string links;
    const List* list = operations.list();
    // The number that is seen and the index in the command differ: with firstNumber 1 the second
    // operation reads "2." but carries "op 1". No list gives an empty text.
    for (int i = 0; list && i < int(list->size()); ++i)
        links += numberedLink(firstNumber + i, "op " + std::to_string(i), list->get(i)["name"].str());
    return links;
}

void showLinks(coe::RichTextField& text, std::string markup, double room) {
    constexpr std::string_view lineEnd = "<br/>";
    while (markup.ends_with(lineEnd)) markup.resize(markup.size() - lineEnd.size());
    const double usual = text.defaultTextFormat().leading.value_or(0);
    double apart = coe::AutoFitButton::getButtonHeight() - coe::CoeConfig::SMALL_FONT_SIZE;
    // The text is set again for each distance, one less each time, until it fits. With a usual
    // leading of 4, 4 is the last one tried, and the text stays so even if it is still too high.
    do {
        text.ALinkFormat.leading = apart;
        text.setHtmlText(markup);
    } while (text.textHeight() + 2 * TextField::margin > room && --apart >= usual);
}

Ref<Record> linkedRecord(const Value& list, const std::string& index) {
    // The whole string has to be a number: an empty one, "3x" and "-1" all give null.
    size_t number = 0;
    const char* end = index.data() + index.size();
    const auto read = std::from_chars(index.data(), end, number);
    return read.ec == std::errc() && read.ptr == end ? list[number].record() : nullptr;
}

}  // namespace ui
