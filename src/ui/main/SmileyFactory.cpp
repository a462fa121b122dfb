/*
 * Turns smiley codes in chat text into image tags and supplies the clips for those tags.
 * parseSmiley() writes the code into the image source, and createObject() later reads it from
 * there to find the symbol. Clips that a field gives back are rewound and kept in a pool by code,
 * from which createObject() serves the next request before it makes a new clip. Code and pool key
 * are lower case, however the code was typed.
 */
#include "ui/main/SmileyFactory.h"

#include <map>
#include <vector>

#include "coe/CoeConfig.h"
#include "core/SwfLib.h"
#include "stage/base/Numbers.h"
#include "stage/base/Utf.h"
#include "stage/display/Clip.h"

namespace ui {

namespace {

constexpr std::string_view library = "smiley", source = "smiley:/";
// No code is the beginning of another.
constexpr std::string_view codes[] = {"kun", "se",    "zj",   "kel",   "lh",  "jiong", "fn",  "hanx", "cy", "shou",
                                      "tp",  "shuai", "dh",   "liang", "ll",  "tx",    "xia", "yiw",  "hx", "zan",
                                      "mg",  "xin",   "qiao", "bs",    "niu", "gz",    "yun", "jk",   "wy", "bq"};

// The code xin gives _xin, or _xin2 on the 1280x720 screen.
std::string symbolOf(std::string_view code) {
    return "_" + std::string(code) + (core::SwfLib::RES_SUFFIX == coe::SCREEN_1280x720 ? "2" : "");
}

// Expects a source that begins with the prefix; createObject() checks this before calling.
std::string codeOf(const coe::HtmlText::Image& info) { return utf::lower(info.src.substr(source.size())); }

// The code at the start of a text, as it was typed; empty for none.
std::string_view codeAt(std::string_view text) {
    // Has to be at least the length of the longest code in the list, or that code could not be
    // found.
    constexpr size_t longest = 5;
    const std::string start = utf::lower(text.substr(0, longest));
    for (std::string_view code : codes)
        if (start.starts_with(code)) return text.substr(0, code.size());
    return {};
}

int iconSize() {
    // Measured once on one symbol and used for all. The library has to be loaded by then, which
    // parseSmiley() checks first.
    static const int size = whole(core::SwfLib::createObject(symbolOf("zan"), library)->width());
    return size;
}

// Clips at rest, by their code.
std::map<std::string, std::vector<Ref<Clip>>>& pool() {
    static auto& clips = *new std::map<std::string, std::vector<Ref<Clip>>>();
    return clips;
}

}  // namespace

std::string SmileyFactory::parseSmiley(const std::string& text) {
    // Without the library the codes stay in the text as they were typed.
    if (!core::SwfLib::ready(library)) return text;
    std::string result;
    bool inTag = false;
    for (size_t i = 0; i < text.size(); ++i) {
        // A slash within a tag belongs to the markup, as in a closing tag or an address, and must
        // not start a code.
        const std::string_view code =
            text[i] == '/' && !inTag ? codeAt(std::string_view(text).substr(i + 1)) : std::string_view();
        if (code.empty()) {
            if (text[i] == '<') inTag = true;
            if (text[i] == '>') inTag = false;
            result += text[i];
            continue;
        }
        const std::string size = std::to_string(iconSize());
        result += "<img width='" + size + "' height='" + size + "' src='" + std::string(source);
        result.append(code).append("'/>");
        // The index stands on the slash. Adding the code's length and the loop's own step lands
        // just behind the code: "/XINok" goes on at "o".
        i += code.size();
    }
    return result;
}

Ref<DisplayObject> SmileyFactory::createObject(const coe::HtmlText::Image& info) {
    // A null result means that the image is not a smiley. It is also returned below when the
    // library has no symbol for the code.
    if (!info.src.starts_with(source)) return {};
    const std::string code = codeOf(info);
    auto& resting = pool()[code];
    Ref<Clip> clip;
    if (!resting.empty()) {
        clip = resting.back();
        resting.pop_back();
    } else if (!core::SwfLib::getClass(symbolOf(code), library).empty()) {
        clip = core::SwfLib::createObject<Clip>(symbolOf(code), library);
    }
    return clip;
}

// Expects a clip that createObject() made. It is stopped at frame 1 before it goes into the pool,
// so a clip at rest doesn't play.
void SmileyFactory::freeObject(const coe::HtmlText::Image& info, const Ref<DisplayObject>& object) {
    Ref<Clip> clip = static_cast<Clip*>(object.get());
    clip->gotoAndStop(1);
    pool()[codeOf(info)].push_back(clip);
}

// Clips out of view stand still, and one that comes into view starts from its first frame.
void SmileyFactory::statusChanged(DisplayObject& object, bool inView) {
    auto& clip = static_cast<Clip&>(object);
    if (inView)
        clip.gotoAndPlay(1);
    else
        clip.gotoAndStop(1);
}

}  // namespace ui
