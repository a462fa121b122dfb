#include "support/Screens.h"

#include "coe/WindowManager.h"
#include "support/Seen.h"
#include "tooltip/TooltipManager.h"

namespace test {

using namespace stage;
using coe::Window;

Screens::Screens(int width, int height) : StartedGame(width, height) {
    servers->roles = {
        {.id = "u1", .name = "云中小溪客", .faction = 1, .sex = 2, .level = 58, .clan = "c1", .seasoned = true},
        {.id = "u2", .name = "剑影流年", .faction = 3, .sex = 1, .level = 61, .seasoned = true}};
    servers->roles[0].state->set("money", 123456789);
}

std::map<std::string, void (*)(Screens&)>& Screens::families() {
    static std::map<std::string, void (*)(Screens&)> all;
    return all;
}

void Screens::visit(const std::function<void(const std::string& name)>& shown) {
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

void Screens::closeAll() {
    tooltip::TooltipManager::inst().hide();
    for (int i = 0; i < 20; ++i) {
        Window* top = coe::WindowManager::inst().getTopWindow();
        if (!top) break;
        top->hide();
    }
    frames(12);
}

void Screens::show(const std::string& name, const std::function<void()>& open) {
    open();
    showing(name);
    closeAll();
}

void Screens::press(const std::string& called) {
    const auto there = [&] { return seenIn(stage, called) || sayingIn(stage, called); };
    // On a busy machine the art may take longer than settle() waits; then its window slides in.
    if (!there() && until(there)) settle();
    tap(controlIn(stage, called));
}

void Screens::entrance() {
    if (!enter([this](const std::string& button) {
            shown_("entrance-" + button.substr(3));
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
