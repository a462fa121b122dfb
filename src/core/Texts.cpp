/*
 * Decodes the embedded JSON table into g and looks texts up in it by key, filling in their parts.
 * init() has to run before the first lookup; it also registers Table, through which code that
 * knows only TextPort gets its texts, without parts.
 */
#include "core/Texts.h"

#include <string_view>

#include "game/Logger.h"
#include "game/json/JSONrev.h"
#include "game/ports/TextPort.h"
#include "game/utils/UtilsStr.h"
#include "stage/base/Embedded.h"

EMBEDDED_FILE(velmor_texts, TEXTS_FILE);

namespace core {

stage::Value Texts::g;

namespace {
struct Table : game::TextPort {
    std::string text(const std::string& key) override { return Texts::text(key); }
};
}  // namespace

void Texts::init() {
    g = game::JSONrev::decode(std::string_view(velmor_texts, velmor_texts_end));
    // Static because the port is given its address, which must outlive this call.
    static Table table;
    game::TextPort::set(&table);
}

std::string Texts::find(std::string_view key) {
    const stage::Value& text = g[key];
    if (text.isNothing()) game::Logger::print("no text for \"" + std::string(key) + "\"");
    return text.str();
}

std::string Texts::fill(const std::string& format, const std::vector<stage::Value>& parts) {
    return game::UtilsStr::formatStringWith(format, parts);
}

}  // namespace core
