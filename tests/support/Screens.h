#pragma once
#include <functional>
#include <string>

#include "support/StartedGame.h"

namespace test {

// A player who opens every screen of the game, one after the other, as the practice servers fill them.
class Screens : public StartedGame {
public:
    Screens(int width, int height);

    // Calls with the name of each while it shows.
    void visit(const std::function<void(const std::string& name)>& shown);

private:
    void entrance();
    void mainScreen();
    void people();
    void goods();
    void character();
    void skills();
    void forge();
    void dialogs();

    // Shows the screen, waits for what it asked for, and closes it again.
    void show(const std::string& name, const std::function<void()>& open);
    void showing(const std::string& name);
    // What is in view gets its answers.
    void settle();
    void closeAll();
    void press(const std::string& name);

    std::function<void(const std::string&)> shown_;
};

}  // namespace test
