#pragma once
#include <string>
#include <string_view>

#include "stage/art/AssetLibrary.h"

namespace core {

using namespace stage;

// The named asset libraries. A symbol is looked up with the ending of the screen class first.
class SwfLib {
public:
    static inline std::string RES_SUFFIX = "_800x480";

    static void onLibLoaded(const std::string& library, Ref<AssetLibrary> content);
    static bool has(std::string_view symbol, std::string_view library);
    static Ref<DisplayObject> createObject(std::string_view symbol, std::string_view library);
    static Ref<Image> image(std::string_view symbol, std::string_view library);
};

}  // namespace core
