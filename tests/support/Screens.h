#pragma once
#include <functional>
#include <map>
#include <string>

#include "support/StartedGame.h"

namespace test {

// A player who opens every screen of the game, one after the other, as the practice servers fill them, but with the
// longest names and the largest figures that there can be. Each family
// adds its screens in a file of its own in tests/ui/screens:
//
//     const test::Screens::Family registered("mall", [](test::Screens& player) {
//         player.show("mall", [] { ui::MallUI::inst().show(); });
//     });
class Screens : public StartedGame {
public:
    Screens(int width, int height);

    struct Family {
        Family(const char* name, void (*visit)(Screens& player)) { families()[name] = visit; }
    };

    // Calls with the name of each while it shows. Who is in the world already sees no entrance.
    void visit(const std::function<void(const std::string& name)>& shown);

    // For families. Shows a screen, waits for what it asked for, and closes it again.
    void show(const std::string& name, const std::function<void()>& open);
    void showing(const std::string& name);
    // What is in view gets its answers.
    void settle();
    void closeAll();
    // A name of the greatest length that begins like this.
    static std::string longName(const std::string& start);
    // A control by its name or caption.
    void press(const std::string& called);

private:
    static std::map<std::string, void (*)(Screens&)>& families();
    void entrance();

    std::function<void(const std::string&)> shown_;
};

}  // namespace test
