#include "stage/text/TextStyle.h"

#include <algorithm>
#include <cmath>
#include <deque>
#include <map>
#include <tuple>

#include "stage/loop/Frames.h"

namespace stage {

namespace {

// Latin letters come from the first when the chosen font has none, Chinese ones from the second.
constexpr const char* latinFont = "Open Sans";
constexpr const char* chineseFont = "Noto Sans CJK SC";

// Names are compared without blanks and case: "DroidSansFallback" is "Droid Sans Fallback".
std::string plainName(std::string_view name) {
    std::string plain;
    for (char c : name)
        if (c != ' ') plain += c >= 'A' && c <= 'Z' ? char(c + 32) : c;
    return plain;
}

const std::map<std::string, std::string>& installedFonts() {
    static const auto fonts = [] {
        std::map<std::string, std::string> result;
        PangoFontFamily** families = nullptr;
        int count = 0;
        pango_font_map_list_families(pango_cairo_font_map_get_default(), &families, &count);
        for (int i = 0; i < count; ++i) {
            std::string name = pango_font_family_get_name(families[i]);
            result.emplace(plainName(name), name);
        }
        g_free(families);
        // The name by which phones know their Chinese font.
        if (result.contains(plainName(chineseFont))) result.emplace("黑体", chineseFont);
        return result;
    }();
    return fonts;
}

std::string firstInstalled(std::string_view list) {
    while (!list.empty()) {
        std::string_view name = list.substr(0, list.find(','));
        if (auto found = installedFonts().find(plainName(name)); found != installedFonts().end()) return found->second;
        list.remove_prefix(std::min(list.size(), name.size() + 1));
    }
    return chineseFont;
}

// What Pango looks up for each new font takes a millisecond. Windows are mostly built a while before they show, so
// their fonts get it one after the other, a frame each.
std::deque<const TextFont*>& unprepared() {
    static auto& fonts = *new std::deque<const TextFont*>;
    return fonts;
}

void prepareNext() {
    const TextFont* font = unprepared().front();
    unprepared().pop_front();
    if (unprepared().empty()) Frames::each().remove(&prepareNext);
    font->fullWidth();
}

}  // namespace

PangoContext* textContext() {
    static PangoContext* context = [] {
        PangoContext* made = pango_font_map_create_context(pango_cairo_font_map_get_default());
        cairo_font_options_t* options = cairo_font_options_create();
        cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
        cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_SLIGHT);
        cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_ON);
        pango_cairo_context_set_font_options(made, options);
        cairo_font_options_destroy(options);
        // "zh-cn" is known to have no Latin letters, and these would look for fonts of their own at each new size.
        pango_context_set_language(made, pango_language_from_string("zh"));
        return made;
    }();
    return context;
}

const TextFont& TextFont::find(const TextFormat& format) {
    // Quarters of a pixel and a largest size keep the number of fonts small, whatever markup asks for.
    int quarters = int(std::lround(std::clamp(format.size.value_or(12), 1., 1000.) * 4));
    std::string family = firstInstalled(format.font.value_or(""));
    bool bold = format.bold.value_or(false), italic = format.italic.value_or(false);

    static std::map<std::tuple<std::string, int, bool, bool>, TextFont> fonts;
    auto [entry, isNew] = fonts.try_emplace({family, quarters, bold, italic});
    TextFont& font = entry->second;
    if (!isNew) return font;

    double size = quarters / 4.;
    font.description = pango_font_description_new();
    std::string families = family + "," + latinFont;
    if (family != chineseFont) families = families + "," + chineseFont;
    pango_font_description_set_family(font.description, families.c_str());
    pango_font_description_set_absolute_size(font.description, size * PANGO_SCALE);
    if (bold) pango_font_description_set_weight(font.description, PANGO_WEIGHT_BOLD);
    if (italic) pango_font_description_set_style(font.description, PANGO_STYLE_ITALIC);
    // Chinese characters fill 0.86 above and 0.14 below the base line, Latin tails reach 0.24 down.
    font.ascent = std::ceil(size * 0.9);
    font.height = std::ceil(size * 1.15);
    unprepared().push_back(&font);
    Frames::each().add(&prepareNext);
    return font;
}

double TextFont::fullWidth() const {
    if (!fullWidth_) {
        PangoLayout* layout = pango_layout_new(textContext());
        pango_layout_set_font_description(layout, description);
        pango_layout_set_text(layout, "\u3000", -1);
        int width = 0;
        pango_layout_get_size(layout, &width, nullptr);
        g_object_unref(layout);
        fullWidth_ = double(width) / PANGO_SCALE;
    }
    return *fullWidth_;
}

const StyleRef& TextStyle::standard() {
    static const StyleRef style = std::make_shared<TextStyle>(TextFormat{.font = chineseFont,
                                                                         .size = 12,
                                                                         .color = 0,
                                                                         .bold = false,
                                                                         .italic = false,
                                                                         .underline = false,
                                                                         .url = "",
                                                                         .target = "",
                                                                         .align = Align::left,
                                                                         .leftMargin = 0,
                                                                         .rightMargin = 0,
                                                                         .indent = 0,
                                                                         .leading = 0,
                                                                         .letterSpacing = 0,
                                                                         .kerning = true});
    return style;
}

bool TextStyle::sameShape(const TextStyle& other) const {
    return &font == &other.font && format.underline == other.format.underline &&
           format.letterSpacing == other.format.letterSpacing && format.kerning == other.format.kerning &&
           format.ofParagraph() == other.format.ofParagraph();
}

}  // namespace stage
