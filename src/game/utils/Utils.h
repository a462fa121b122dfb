#pragma once
#include <cmath>
#include <string>
#include <string_view>

#include "game/utils/UtilsStr.h"
#include "stage/display/Clip.h"

namespace game {

using namespace stage;

// Small helpers that screens and rules share. What UtilsStr does as well is here by its name, too.
class Utils {
public:
    // A duration in words: "2小时5分".
    static std::string getTimeName(int seconds);
    // The local time of a moment given in milliseconds since 1970, with all its digits.
    static std::string formatDate(double milliseconds);
    // Commas between the thousands of a whole number.
    static std::string formatPrice(std::string_view digits);
    // 0 for nothing, false and the empty text; not a number for text that is none.
    static double toNumber(const Value& value) { return value.truthy() ? value.num(NAN) : 0; }

    static std::string trim(std::string_view text) { return UtilsStr::trim(text); }
    static bool startsWith(std::string_view text, std::string_view prefix) {
        return UtilsStr::startsWith(text, prefix);
    }
    static std::string getIdFromRid(std::string_view rid) { return UtilsStr::getIdFromRid(rid); }
    template <class... A>
    static std::string formatString(std::string_view format, const A&... arguments) {
        return UtilsStr::formatString(format, arguments...);
    }
    // A short one, to name things within a run.
    static std::string generateUID();

    // An item's type is "main.sub".
    static std::string getItemMainType(std::string_view type) { return std::string(type.substr(0, type.find('.'))); }
    static std::string getItemSubType(std::string_view type);
    static bool isEmptyMap(const Record* map) { return !map || map->size() == 0; }

    // The status text of a store channel, "{code:0,uid:123}"; `code` is always a number.
    static Ref<Record> parseResultString(std::string_view text);
    // "wifi", "3G" or "".
    static std::string getCurrentNetworkState();

    // Keeps a clip from playing on whenever it shows its first or its last frame. It starts at the
    // first one then.
    static void stopMC(Clip* clip, bool atFirst, bool atLast);
    // Puts a view where the art has kept a place for it.
    static void setObjectAreaWithHolder(DisplayObject* target, DisplayObject* holder, bool removeHolder = true);
};

}  // namespace game
