/*
 * Leads the game through its screens and calls a function with a name at each, with texts and
 * numbers stretched so that tight layouts show. The constructor lengthens the names and hooks
 * exaggerated() into what the servers' lines tell. visit() then goes through the entrance if
 * needed, the main screen, and the registered families, which use show() and press() to open
 * screens and close them again.
 */
#include "support/Screens.h"

#include <algorithm>

#include "coe/WindowManager.h"
#include "stage/base/Utf.h"
#include "support/Seen.h"
#include "tooltip/TooltipManager.h"

namespace test {

using namespace stage;
using coe::Window;

namespace {

constexpr std::string_view levels[] = {"lv", "level", "klv"};
// Money, experience and the like grow without a limit.
constexpr std::string_view riches[] = {"mny", "money", "mon", "my_mny", "pow", "ex", "uex", "exp", "uexp", "gx"};
// Figures that nobody reads.
constexpr std::string_view places[] = {"x", "y", "ind", "own", "obj", "env", "port", "time", "rcmd"};

bool isOneOf(const auto& all, std::string_view key) { return std::ranges::find(all, key) != std::end(all); }

// Counts characters, not bytes: "ab" to length 5 gives "ababa". A longer text is cut, and an empty
// one stays empty instead of looping forever.
std::string repeated(const std::string& text, size_t length) {
    std::string all = text;
    while (!text.empty() && utf::length(all) < length) all += text;
    return utf::slice(all, 0, length);
}

// Builds a copy, record by record and list by list, and leaves what was sent untouched. The key
// decides how a number grows. Entries of a list come without a key, so plain numbers in it are
// judged by size alone.
Value exaggerated(std::string_view key, const Value& sent) {
    constexpr int manyLevels = 100, percents = 100, longestTenet = 85, largest = 2147483647;
    constexpr double large = 134000;
    if (const List* list = sent.list()) {
        auto all = make<List>();
        for (const Value& one : *list) all->add(exaggerated("", one));
        return all;
    }
    if (const Record* record = sent.record()) {
        auto all = make<Record>();
        for (const Record::Entry& entry : *record) all->set(entry.key, exaggerated(entry.key.view(), entry.value));
        // People have their names from the start. These are clans, and pets and gods.
        for (const char* name : {record->str("id").starts_with('c') ? "na" : "", record->has("rid") ? "name" : ""})
            if (record->has(name)) all->set(name, Screens::longName(record->str(name)));
        return all;
    }
    // Must stand before the test for numbers, which would send this text back unchanged.
    if (key == "ten") return repeated(sent.str(), longestTenet);
    // Zero and negative numbers stay as they are, since they may mean "none" to a screen.
    if (!sent.isNumber() || sent.num() <= 0 || isOneOf(places, key)) return sent;
    if (isOneOf(levels, key)) return sent.num() + manyLevels;
    if (isOneOf(riches, key)) return largest;
    // Up to 100 a number may be a percentage and stays; 150 becomes 134000, and 200000 stays
    // because it is larger already.
    return sent.num() > percents ? std::max(sent.num(), large) : sent.num();
}

}  // namespace

std::string Screens::longName(const std::string& start) {
    constexpr size_t longest = 12;
    return repeated(start, longest);
}

Screens::Screens(int width, int height) : StartedGame(width, height) {
    servers->roles = {
        {.id = "u1",
         .name = "云中小溪客听雨看花又一年",
         .faction = 1,
         .sex = 2,
         .level = 58,
         .clan = "c1",
         .seasoned = true},
        {.id = "u2", .name = "剑影流年踏雪无痕不负春光", .faction = 3, .sex = 1, .level = 61, .seasoned = true}};
    servers->roles[0].state->set("money", 2147483647);
    // The other people of the practice world get long names too, 12 characters like those of the
    // roles.
    for (std::deque<practice::Role>* all : {&servers->roles, &servers->people})
        for (practice::Role& role : *all) role.name = longName(role.name);
    for (const Ref<practice::GameServer>& line : servers->lines)
        line->retell = [](const Value& body) { return exaggerated("", body); };
}

// A static inside the function exists from the first call on, so families can be registered even
// before main() runs.
std::map<std::string, void (*)(Screens&)>& Screens::families() {
    static std::map<std::string, void (*)(Screens&)> all;
    return all;
}

void Screens::visit(const std::function<void(const std::string& name)>& shown) {
    // Must be set first, for entrance() already reports its screens through it. The families
    // follow in the order of their names, as the map sorts them.
    shown_ = shown;
    if (!mv::World::inst().sceneReady) entrance();
    showing("main");
    for (const auto& [name, visitFamily] : families()) visitFamily(*this);
}

void Screens::settle() {
    frames(12);
    int passed = 0;
    until([&passed] { return ++passed > 20; });
}

void Screens::showing(const std::string& name) {
    settle();
    shown_(name);
}

// The limit of 20 keeps a window that stays on top after hide() from holding the loop forever.
void Screens::closeAll() {
    tooltip::TooltipManager::inst().hide();
    for (int i = 0; i < 20; ++i) {
        Window* top = coe::WindowManager::inst().getTopWindow();
        if (!top) break;
        top->hide();
    }
    frames(12);
}

// Closes everything afterwards, so the next screen starts with no window open.
void Screens::show(const std::string& name, const std::function<void()>& open) {
    open();
    showing(name);
    closeAll();
}

// Taps even if the wait was in vain, and leaves it to controlIn() to deal with a missing control.
void Screens::press(const std::string& called) {
    const auto there = [&] { return seenIn(stage, called) || sayingIn(stage, called); };
    // On a busy machine the art may take longer than settle() waits; then its window slides in.
    if (!there() && until(there)) settle();
    tap(controlIn(stage, called));
}

void Screens::entrance() {
    if (!enter([this](const std::string& button) {
            // Drops the "btn": "btnStart" is reported as "entrance-Start".
            shown_("entrance-" + button.substr(3));
            // Only from the start button does the way lead aside to the creation of a role, and
            // back again before the entrance goes on.
            if (button != "btnStart") return;
            press("c2");
            showing("entrance-create");
            press("btnBack");
            frames(60);
        }))
        throw Error("Nobody gets in");
    settle();
}

}  // namespace test
