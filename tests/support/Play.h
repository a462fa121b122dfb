#pragma once
#include <functional>
#include <string>
#include <vector>

#include "app/Game.h"
#include "app/Ports.h"
#include "practice/server/World.h"
#include "support/TemporaryFolder.h"
#include "support/Toolkit.h"

namespace test {

// A role that plays on the practice servers: the whole game on a test stage, in its first scene.
//
//     test::Play play;
//     play.role().state->set("money", 500);
//     play.open(MallUI::inst());
//     play.press("购买");
//     EXPECT_EQ(play.said.back(), "银两不足");
//
// What the servers do wrong on request stands in play.session().faults.
class Play : public TestStage, public app::GameAnswers {
public:
    // All art is there, also what the game loads when a window first opens; that way lies in test::Screens.
    explicit Play(int width = 1280, int height = 720);
    ~Play();

    stage::Ref<practice::World> servers;
    practice::Role& role() { return servers->roles[0]; }
    practice::Session& session();

    // Puts a test's own object onto the screen: above all but the windows.
    void put(const stage::Ref<stage::DisplayObject>& object);

    // Shows a window, in a slot if one is given, until its art and its answers are there.
    void open(coe::Window& window, int slot = coe::Window::AT_ONCE);
    // Presses the topmost control with this name or caption, and waits for the answers.
    using TestStage::press;
    void press(const std::string& called);

    // Until nothing more comes from the servers, and a player has seen it.
    void settle();
    // The line dies, as in a tunnel.
    void cutLine();

    // What the game told the player: messages, questions, the results of requests. And the answers to the
    // question that is open.
    std::vector<std::string> said;
    std::function<void()> yes, no;
    std::vector<std::string> chat;  // lines of the system
    // What screens asked the root to do. It does so only when a test hands it on to `game`.
    std::vector<std::string> commands;

    const stage::Ref<app::Game> game;

    void alert(const std::string& text, const std::string& caption, std::function<void()> answer) override;
    void confirm(const std::string& question, std::function<void()> yes, std::function<void()> no) override;
    void promptResult(const stage::Value& result, bool inBox) override;
    void sysMessage(const std::string& text) override;
    void handleCommand(const std::string& command) override { commands.push_back(command); }
    void doFunction(int number, const std::string&) override { commands.push_back(std::to_string(number)); }

    void onResourceLoaded1() override;

private:
    bool entered_ = false;
    TemporaryFolder documents_;
};

}  // namespace test
