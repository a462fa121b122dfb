#pragma once
#include <string>
#include <vector>

#include "support/Play.h"

namespace test {

// What the line server gets of some requests: "NUMBER BODY", a byte below a blank written as "\N".
class Heard {
public:
    Heard(Play& play, std::initializer_list<int> commands) {
        for (int command : commands)
            play.servers->replace(command, [this, command](practice::Session&, practice::Role&, core::Packet& request) {
                all.push_back(std::to_string(command) + " " + written(request));
            });
    }
    std::vector<std::string> all;

private:
    static std::string written(core::Packet& body) {
        std::string text;
        while (body.bytesAvailable() > 0) {
            const int byte = body.readUnsignedByte();
            text += byte < ' ' ? "\\" + std::to_string(byte) : std::string(1, char(byte));
        }
        return text;
    }
};

}  // namespace test
