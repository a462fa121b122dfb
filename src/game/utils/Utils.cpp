/*
 * Formats values for display, takes short structured texts apart and adjusts display objects. The
 * functions are independent of one another and keep no state of their own between calls. What
 * depends on the surroundings comes from shared instances: the names of time units from TextPort,
 * the system and its networks from Device.
 */
#include "game/utils/Utils.h"

#include <cstdio>
#include <ctime>

#include "game/ports/TextPort.h"
#include "stage/base/Numbers.h"
#include "stage/base/Utf.h"
#include "stage/device/Device.h"
#include "stage/loop/Clock.h"

namespace game {

std::string Utils::getTimeName(int seconds) {
    std::string name;
    auto append = [&](int count, const char* unit) { name += std::to_string(count) + TextPort::inst().text(unit); };
    for (auto [length, unit] : {std::pair(86400, "tian"), std::pair(3600, "xiao_shi"), std::pair(60, "fen")}) {
        // A unit is used only when the time exceeds it, so exactly 60 stays in seconds. 7500 gives
        // 2 of 3600, then 5 of 60 from the remaining 300, and no seconds.
        if (seconds <= length) continue;
        append(seconds / length, unit);
        seconds %= length;
    }
    // Zero and negative durations skip every larger unit; the empty name makes sure that they
    // still give a count of seconds.
    if (seconds > 0 || name.empty()) append(seconds, "miao");
    return name;
}

std::string Utils::formatDate(double milliseconds) {
    auto seconds = static_cast<std::time_t>(whole64(milliseconds / 1000));
    const std::tm* local = std::localtime(&seconds);
    // localtime gives null for a time that it cannot represent; the result is then empty.
    // Otherwise it points to storage that later calls may overwrite, so it is read at once.
    if (!local) return {};
    char text[64];
    std::snprintf(text, sizeof text, "%d-%02d-%02d %02d:%02d:%02d", local->tm_year + 1900, local->tm_mon + 1,
                  local->tm_mday, local->tm_hour, local->tm_min, local->tm_sec);
    return text;
}

std::string Utils::formatPrice(std::string_view digits) {
    // The sign is set apart so that no comma can follow it: "-123" must not become "-,123".
    if (digits.starts_with('-')) return "-" + formatPrice(digits.substr(1));
    std::string price;
    for (size_t left = digits.size(); left > 0; --left) {
        // `left` counts the digits from this one to the end. In "1234567" it is 6 at the "2" and 3
        // at the "5", which gives "1,234,567".
        if (!price.empty() && left % 3 == 0) price += ',';
        price += digits[digits.size() - left];
    }
    return price;
}

std::string Utils::generateUID() {
    // Drawn in a statement of its own, since C++ does not fix which of two calls within one "+"
    // runs first.
    std::string first = std::to_string(Chance::between(0, 9999));
    return first + std::to_string(Chance::between(0, 9999));
}

std::string Utils::getItemSubType(std::string_view type) {
    size_t dot = type.find('.');
    return dot == std::string_view::npos ? std::string() : std::string(type.substr(dot + 1));
}

Ref<Record> Utils::parseResultString(std::string_view text) {
    if (text.starts_with('{')) text.remove_prefix(1);
    if (text.ends_with('}')) text.remove_suffix(1);
    auto result = make<Record>();
    while (!text.empty()) {
        size_t comma = std::min(text.find(','), text.size());
        std::string_view piece = text.substr(0, comma);
        // The last piece has no comma behind it; without the limit the removal would go beyond the
        // end of the text.
        text.remove_prefix(std::min(comma + 1, text.size()));
        size_t colon = piece.find(':');
        std::string_view key = piece.substr(0, colon);
        // A piece without a colon becomes a key with a null value.
        if (colon == std::string_view::npos) {
            result->set(key, nullptr);
        } else {
            std::string_view value = piece.substr(colon + 1);
            // The value ends at a second colon: "a:b:c" sets "a" to "b".
            result->set(key, value.substr(0, value.find(':')));
        }
    }
    result->set("code", result->integer("code"));
    return result;
}

std::string Utils::getCurrentNetworkState() {
    std::string system = utf::lower(Device::inst().systemName());
    if (system.starts_with("iph") || system.starts_with("ios")) return "wifi";
    std::string found;
    for (const NetworkInterface& network : Device::inst().networkInterfaces()) {
        if (!network.active) continue;
        std::string name = utf::lower(network.name);
        if (name == "wifi") return name;
        // Only remembered, not returned, because an active "wifi" further down the list takes
        // precedence.
        if (name == "mobile") found = "3G";
    }
    return found;
}

void Utils::stopMC(Clip* clip, bool atFirst, bool atLast) {
    auto stop = [clip] { clip->stop(); };
    if (atFirst) {
        clip->gotoAndStop(1);
        clip->onFrame(1, stop);
    }
    if (atLast) clip->onFrame(clip->frameCount(), stop);
}

void Utils::setObjectAreaWithHolder(DisplayObject* target, DisplayObject* holder, bool removeHolder) {
    target->setPosition(holder->x(), holder->y());
    target->setWidth(holder->width());
    target->setHeight(holder->height());
    if (removeHolder) holder->removeFromParent();
}

}  // namespace game
