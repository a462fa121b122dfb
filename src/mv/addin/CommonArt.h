#pragma once
#include <string>

#include "core/SwfLib.h"
#include "stage/display/Container.h"

namespace mv {

// A new instance of a symbol of the common library, or of another one; something empty in its place where that
// is missing, since a creature without its shadow is better than none.
inline stage::Ref<stage::DisplayObject> commonArt(const std::string& symbol,
                                                  const core::SwfLib& library = core::SwfLib::common()) {
    if (!library.ready() || library.getClass(symbol).empty()) return stage::make<stage::Container>();
    return library.createObject(symbol);
}

}  // namespace mv
