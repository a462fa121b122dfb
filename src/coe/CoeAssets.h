#pragma once
#include <string_view>

#include "core/SwfLib.h"
#include "stage/display/Clip.h"

namespace coe {

using namespace stage;

// The toolkit's own art, the library "coe". Symbols made for the screen class come first.
class CoeAssets {
public:
    static bool has(std::string_view symbol) { return !core::SwfLib::getClass(symbol, "coe").empty(); }
    // An Error names a symbol that is missing, or that is not of the kind asked for.
    template <class T = Clip>
    static Ref<T> createObject(std::string_view symbol) {
        return core::SwfLib::createObject<T>(symbol, "coe");
    }
    // The shared pixels of a picture symbol.
    static Ref<Image> image(std::string_view symbol) { return core::SwfLib::createImage(symbol, "coe"); }
};

}  // namespace coe
