#include "core/Texts.h"

#include <string_view>

#include "game/json/JSONrev.h"
#include "game/ports/TextPort.h"

// The file as it stands, between two symbols.
asm(".section .rodata\n"
    ".hidden velmor_texts\n.hidden velmor_texts_end\n"
    ".global velmor_texts\n.global velmor_texts_end\n"
    "velmor_texts:\n.incbin \"" TEXTS_FILE "\"\n"
    "velmor_texts_end:\n"
    ".previous\n");
extern "C" const char velmor_texts[], velmor_texts_end[];

namespace core {

stage::Value Texts::g;

namespace {
struct Table : game::TextPort {
    std::string text(const std::string& key) override { return Texts::g[key].str(); }
};
}  // namespace

void Texts::init() {
    g = game::JSONrev::decode(std::string_view(velmor_texts, static_cast<size_t>(velmor_texts_end - velmor_texts)));
    static Table table;
    game::TextPort::set(&table);
}

}  // namespace core
