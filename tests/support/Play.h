#pragma once
#include <functional>
#include <string>
#include <vector>

#include "core/ports/EntryPort.h"
#include "core/ports/PlayerPort.h"
#include "practice/server/World.h"
#include "support/Toolkit.h"

namespace test {

// A role that plays on the practice servers, with the real screens on a test stage:
//
//     test::Play play({"mall"});
//     play.role().state->set("money", 500);
//     MallUI::inst().show();
//     play.settle();
//     play.tap(...);
//     EXPECT_EQ(play.said.back(), "银两不足");
//
// What the servers do wrong on request stands in play.session().faults.
class Play : public Toolkit {
public:
    explicit Play(std::initializer_list<const char*> libraries = {}, int width = 1280, int height = 720);
    ~Play();

    stage::Ref<practice::World> servers;
    practice::Role& role() { return servers->roles[0]; }
    practice::Session& session();

    // Until nothing more comes from the servers.
    void settle();
    // The line dies, as in a tunnel.
    void cutLine();

    // What the game told the player: messages, questions, the results of requests. And the answers to the
    // question that is open.
    std::vector<std::string> said;
    std::vector<std::string> chat;  // lines of the system
    std::function<void()> yes, no;

    // The game's root, as far as screens call it.
    void alert(const std::string& text, const std::string& caption, std::function<void()> answer) override;
    void confirm(const std::string& question, std::function<void()> yes, std::function<void()> no) override;
    void promptResult(const stage::Value& result, bool inBox) override;
    void sysMessage(const std::string& text) override { chat.push_back(text); }
    void handleCommand(const std::string& command) override { commands.push_back(command); }
    void doFunction(int number, const std::string&) override { commands.push_back(std::to_string(number)); }
    std::vector<std::string> commands;

private:
    struct Entry;
    stage::Ref<stage::Object> held_;
    Entry* entry_;
};

}  // namespace test
