#include "core/SwfLib.h"

#include <map>

#include "stage/base/Error.h"

namespace core {

namespace {

std::map<std::string, Ref<AssetLibrary>, std::less<>>& libs() {
    static auto& all = *new std::map<std::string, Ref<AssetLibrary>, std::less<>>();
    return all;
}

AssetLibrary& get(std::string_view library) {
    auto found = libs().find(library);
    if (found == libs().end()) throw Error("The asset library " + std::string(library) + " is not loaded");
    return *found->second;
}

std::string nameOf(const AssetLibrary& library, std::string_view symbol) {
    std::string name = std::string(symbol) + SwfLib::RES_SUFFIX;
    return library.has(name) ? name : std::string(symbol);
}

}  // namespace

void SwfLib::onLibLoaded(const std::string& library, Ref<AssetLibrary> content) { libs()[library] = content; }

bool SwfLib::has(std::string_view symbol, std::string_view library) {
    return get(library).has(nameOf(get(library), symbol));
}

Ref<DisplayObject> SwfLib::createObject(std::string_view symbol, std::string_view library) {
    return get(library).create(nameOf(get(library), symbol));
}

Ref<Image> SwfLib::image(std::string_view symbol, std::string_view library) {
    return get(library).image(nameOf(get(library), symbol));
}

}  // namespace core
