#pragma once
#include "core/Texts.h"
#include "game/utils/UtilsStr.h"
#include "stage/base/Value.h"

namespace ui {

// The help of a window, for TooltipManager::mountHelp: a title and lines in two colours, one below the other.
// `key` is a list in the text table, the title first.
inline stage::Value helpLines(const char* key) {
    std::string lines;
    const stage::List* texts = core::Texts::g[key].list();
    for (size_t i = 1; texts && i < texts->size(); ++i) {
        const char* color = i % 2 ? "#ffe0e5" : "#ffff99";
        lines += "   " + game::UtilsStr::colored(texts->get(i).str(), color) + "<br/>";
    }
    return stage::makeRecord({{"title", core::Texts::g[key][0]}, {"desc", lines}});
}

}  // namespace ui
